// A dialog whose controls stand for values: each is added once, in InitControls, and from then on shows its value and
// stores what the user enters.
#pragma once

#include <limits>

#include "core/Unit.h"
#include "core/color/Color.h"
#include "ui/Dialog.h"

// A number, or what stands for one. False: it is refused, and stays as it was.
struct FieldValue {
  FieldValue(double& value);
  FieldValue(std::function<double()> getter, std::function<bool(double)> setter)
      : get(std::move(getter)), set(std::move(setter)) {}

  std::function<double()> get;
  std::function<bool(double)> set;
};

// A place in a list: a number, or a choice whose numbers are those places.
struct ListItem {
  template <class Choice>
  ListItem(Choice& value)
      : get([&value] { return int(value); }), set([&value](int item) { value = static_cast<Choice>(item); }) {}

  std::function<int()> get;
  std::function<void(int)> set;
};

struct FieldRange {
  static constexpr double kAny = std::numeric_limits<double>::max(), kAboveZero = 1e-9;

  double min = -100, max = 100, step = 1;  // of the arrows; a length's limits are inches, its step is as it is shown
  int decimals = 3;                        // 0: whole numbers
  double least = -kAny, most = kAny;       // what is typed beyond is refused,
  bool reverts = false;                    // and then stays in the box, or gives way to the value
};

class FieldsDialog : public CZR_Dialog {
 public:
  explicit FieldsDialog(Unit unit = Unit::Inch);
  ~FieldsDialog() override;
  Unit GetUnit() const { return m_unit; }

  // Values outlive the dialog's window.
  void AddLength(Code code, FieldValue inches, const FieldRange& range);
  void AddMeasure(Code code, FieldValue length, Unit unit, const FieldRange& range);  // all of it in that unit
  void AddPercent(Code code, FieldValue factor, const FieldRange& range);             // the range is in percent
  void AddNumber(Code code, FieldValue value, const FieldRange& range);
  void AddSlider(Code code, FieldValue value, long min, long max);
  void AddList(Code code, ListItem item, const std::vector<TextId>& items, std::function<void()> chosen = {});
  void AddCheck(Code code, bool& isOn, std::function<void()> clicked = {});
  void AddColor(Code code, CZR_Color& color);
  void EnableWhen(Code code, std::function<bool()> isEnabled);  // of one that was added
  void ShowWhen(Code code, std::function<bool()> isShown);      // of one that was added, or of a label

  bool OnCommand(Code command) override;

 protected:
  virtual void OnValueChanged(Code) {}     // it is stored, and the other controls show what follows from it
  virtual void OnValueRefused(Code) {}     // the old one stays
  void UpdateControlsFromData() override;  // also after the program has changed values
  bool UpdateDataFromControls() override;  // false: a box holds what was refused, which the user is told
  void OnEditEnd(CZR_Control& control) override;

 private:
  struct Field;
  template <class Control>
  Control& Add(Code code);
  template <class Box>
  Box& AddBox(Code code, FieldValue value, const FieldRange& range, double factor);
  Field* Find(Code code) const;
  void Take(Field& field);
  void ShowValues(const Field* except);

  Unit m_unit;
  std::vector<std::unique_ptr<Field>> m_fields;
};
