// A dialog whose controls stand for values: each is added once, in InitControls, and from then on shows its value and
// stores what the user enters.
#pragma once

#include <cmath>
#include <limits>

#include "core/Unit.h"
#include "core/color/Color.h"
#include "ui/Dialog.h"

// A number, or something that is shown as one. False from `set`: the value is refused, and stays as it was.
struct FieldValue {
  template <class Number>
  FieldValue(Number& value) requires std::is_arithmetic_v<Number>
      : get([&value] { return double(value); }), set([&value](double next) {
        value = Number(std::is_integral_v<Number> ? std::round(next) : next);
        return true;
      }) {}
  FieldValue(std::function<double()> getter, std::function<bool(double)> setter)
      : get(std::move(getter)), set(std::move(setter)) {}

  std::function<double()> get;
  std::function<bool(double)> set;
};

// What a list stands for, as the position of the chosen item: a number, or an enum whose numbers are those positions.
struct ListItem {
  ListItem(std::function<int()> getter, std::function<void(int)> setter)
      : get(std::move(getter)), set(std::move(setter)) {}
  template <class Choice>
  ListItem(Choice& value)
      : get([&value] { return int(value); }), set([&value](int item) { value = static_cast<Choice>(item); }) {}

  std::function<int()> get;
  std::function<void(int)> set;
};

struct FieldRange {
  static constexpr double kAny = std::numeric_limits<double>::max(), kAboveZero = 1e-9;

  double min = -100, max = 100, step = 1;  // of the arrows; a length's limits are inches, its step is in the shown unit
  int decimals = 3;                        // 0: whole numbers
  double least = -kAny, most = kAny;       // a typed value beyond these is refused
  bool reverts = false;                    // the box then shows the old value again; else the refused text stays
  bool clamps = false;                     // a typed value beyond min or max becomes that one
};

class FieldsDialog : public CZR_Dialog {
 public:
  explicit FieldsDialog(Unit unit = Unit::Inch);
  ~FieldsDialog() override;
  Unit GetUnit() const { return m_unit; }

  // The values must outlive the dialog's window.
  void AddLength(Code code, FieldValue inches, const FieldRange& range);
  // Length and range are in that unit.
  void AddMeasure(Code code, FieldValue length, Unit unit, const FieldRange& range);
  void AddPercent(Code code, FieldValue factor, const FieldRange& range);  // the range is in percent
  void AddNumber(Code code, FieldValue value, const FieldRange& range);
  void AddSlider(Code code, FieldValue value, long min, long max);
  void AddList(Code code, ListItem item, const std::vector<TextId>& items, std::function<void()> chosen = {});
  void AddList(Code code, ListItem item, std::function<std::vector<CZR_String>()> items,  // which may change
               std::function<void()> chosen = {});
  void AddCheck(Code code, FieldValue isOn, std::function<void()> clicked = {});  // 0: it is not ticked
  // The switch is looked for each time.
  void AddCheck(Code code, std::function<bool&()> findSwitch, std::function<void()> clicked = {});
  void AddButtons(std::initializer_list<Code> codes, const ListItem& item);  // sticky ones, in the items' order
  void AddColor(Code code, CZR_Color& color);
  void AddText(Code code, std::function<CZR_String()> text);    // a label that says what follows from the values
  void EnableWhen(Code code, std::function<bool()> isEnabled);  // for a field that was added before, or a button
  void EnableWhen(std::initializer_list<Code> codes, const std::function<bool()>& isEnabled);
  void ShowWhen(Code code, std::function<bool()> isShown);  // for a field that was added before, or a label
  void ShowWhen(std::initializer_list<Code> codes, const std::function<bool()>& isShown);

  bool OnCommand(Code command) override;

 protected:
  bool IsBox(Code code) const;             // one in which the user types
  virtual void OnValueChanged(Code) {}     // the value is stored, and the other controls show what follows from it
  virtual void OnValueRefused(Code) {}     // the old value stays
  void UpdateControlsFromData() override;  // call it also after the program has changed values
  bool UpdateDataFromControls() override;  // false: a box holds a refused value, which the user was told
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
