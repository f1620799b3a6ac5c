// One line of text or a number.
#pragma once

#include <optional>

#include "ui/controls/Control.h"

// What can be typed or pasted, wherever it stands in the text. A decimal comma is as good as a point. Identifier:
// letters, digits and "_".
enum class EditFilter { Any, Letters, SignedInteger, Digits, SignedDecimal, UnsignedDecimal, Identifier };
bool ZR_CanType(EditFilter filter, char16_t unit);

// A number as people write it, and what follows it: "1,5", "+2.5 mm", ".5". Empty: no number, or more than one.
struct TypedNumber {
  double value = 0;
  std::string_view rest{};
};
std::optional<TypedNumber> ZR_ReadTypedNumber(std::string_view text);

// The dialog's OnEditEnd hears of typed text and of the arrows alike.
class CZR_ControlEditBox : public CZR_Control {
 public:
  void SetFilter(EditFilter filter);
  void SetMaxLength(long length);  // in UTF-16 units; 0: any
  void SelectAllText() { m_impl.SelectText(); }

  void SetText(std::string_view text);
  // Shows a number. If the box holds it already, the text stays as it is, with its caret and what is being typed.
  void SetInt(long value);
  void SetDouble(double value, int decimals);

  // Empty: the text is no number. The value that SetDouble gave keeps all its decimals, until
  // the user changes the text.
  std::optional<double> GetDouble() const;
  std::optional<long> GetInt() const;  // the number that is shown, without its decimals; empty: none

  void SetRange(double min, double max, double step = 0);  // for the arrows; a step of 0 leaves the last step
  void AddSpinArrows(double min, double max, double step);
  void SetSpinPrecision(int decimals) { m_spinDecimals = decimals; }
  void Step(int delta);  // as the arrows do: +1 is up, -1 down. Only the limit on that side holds

 protected:
  void OnEditEnd() override;  // text that is no number gives way to the last number
  virtual std::optional<double> Read(std::string_view text) const;
  virtual CZR_String Write(double value, int decimals) const;

  virtual void LimitTyping();

  void Display(double value, int decimals);
  void ReadAnew();  // takes the value from the text again: a change of unit has given it another meaning
  int GetDecimals() const { return m_decimals; }
  std::optional<double> GetShownValue() const { return m_value; }

 private:
  void Update(double value, int decimals);

  EditFilter m_filter = EditFilter::Any;
  long m_maxLength = 0;
  double m_min = 0, m_max = 100, m_step = 1;
  int m_spinDecimals = 2, m_decimals = 2;
  std::optional<double> m_value;  // the number that m_shown stands for
  CZR_String m_shown{};
};
