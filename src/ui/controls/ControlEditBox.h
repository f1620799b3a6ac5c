// One line of text or a number.
#pragma once

#include <optional>

#include "ui/controls/Control.h"

// What can be typed or pasted, wherever it stands in the text. A decimal comma is as good as a point.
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
  // The number that the box holds already leaves it alone, with its caret and what is being typed.
  void SetInt(long value);
  void SetDouble(double value, int decimals);

  // Empty: nothing readable. While the text is as SetDouble left it, the value is too, with all its decimals.
  std::optional<double> GetDouble() const;
  std::optional<long> GetInt() const;  // the number that is shown, without its decimals

  void SetRange(double min, double max, double step = 0);  // of the arrows; a step of 0 leaves it as it was
  void AddSpinArrows(double min, double max, double step);
  void SetSpinPrecision(int decimals) { m_spinDecimals = decimals; }
  void Step(int delta);  // up or down; only the limit on that side holds

 protected:
  void OnEditEnd() override;  // an unreadable text in place of a number becomes the number again
  virtual std::optional<double> Read(std::string_view text) const;
  virtual CZR_String Write(double value, int decimals) const;

  virtual void LimitTyping();

  void Display(double value, int decimals);
  void ReadAnew();  // the text that is shown has come to mean something else
  int GetDecimals() const { return m_decimals; }
  std::optional<double> GetShownValue() const { return m_value; }

 private:
  void Update(double value, int decimals);

  EditFilter m_filter = EditFilter::Any;
  long m_maxLength = 0;
  double m_min = 0, m_max = 100, m_step = 1;
  int m_spinDecimals = 2, m_decimals = 2;
  std::optional<double> m_value;  // what m_shown stands for
  CZR_String m_shown{};
};
