/*
 * Keeps a list of fields, each a control with closures that show its value and store what the user
 * enters. The Add functions make these closures, and InitControls is the place to call them.
 * Clicks arrive through OnCommand and finished typing through OnEditEnd; both lead to Take, which
 * stores the value and then refreshes the other fields. A refused entry is remembered in its
 * field, and UpdateDataFromControls keeps the dialog open as long as it finds one.
 */
#include "ui/FieldsDialog.h"

#include "core/MessageBox.h"
#include "ui/Notice.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlEditBoxMeasure.h"
#include "ui/controls/ControlSlider.h"

// Closures may be empty: a label has no `store`, and a control added just to be enabled or hidden
// has neither `show` nor `store`. `refused` is set from a refusal until a value is accepted or
// shown again, or, with `reverts`, until the user has been told or the time in Take is up.
struct FieldsDialog::Field {
  std::unique_ptr<CZR_Control> control;
  std::function<void()> show{};
  std::function<bool()> store{};  // false: refused
  std::function<bool()> isEnabled{}, isShown{};
  bool isBox = false, reverts = false;
  std::optional<CZR_String> refused{};  // what was typed
};

FieldsDialog::FieldsDialog(Unit unit) : m_unit(unit) {}
// Defined here because the header only declares Field, and the vector's unique_ptrs need the
// complete type to delete it.
FieldsDialog::~FieldsDialog() = default;

template <class Control>
Control& FieldsDialog::Add(Code code) {
  // Each field has its own allocation, so its address stays the same when the vector grows; the
  // timer in Take keeps a reference to it.
  m_fields.push_back(std::make_unique<Field>(Field{std::make_unique<Control>()}));
  AttachControls({{code, m_fields.back()->control.get()}});
  return static_cast<Control&>(*m_fields.back()->control);
}

// The box shows the value times the factor.
template <class Box>
Box& FieldsDialog::AddBox(Code code, FieldValue value, const FieldRange& range, double factor) {
  // The range is in the shown unit, and only the stored number is divided by the factor. With a
  // factor of 100, a value of 0.25 shows as 25, and a typed 30 is tested as 30 and stored as 0.3.
  Box& box = Add<Box>(code);
  const bool isWhole = range.decimals == 0;
  if (range.min < 0)
    box.SetFilter(isWhole ? EditFilter::SignedInteger : EditFilter::SignedDecimal);
  else
    box.SetFilter(isWhole ? EditFilter::Digits : EditFilter::UnsignedDecimal);
  box.SetSpinPrecision(range.decimals);
  box.AddSpinArrows(range.min, range.max, range.step);

  Field& field = *m_fields.back();
  field.isBox = true;
  field.reverts = range.reverts;
  field.show = [&box, value, range, factor] { box.SetDouble(value.get() * factor, range.decimals); };
  field.store = [&box, value, range, factor, isWhole] {
    const std::optional<double> typed = box.GetDouble();
    // True makes Take go on as after a stored value, although `set` was not called.
    if (!typed) return true;  // the box itself has put its last number back
    double number = isWhole ? std::round(*typed) : *typed;
    // Clamping comes before the test against least and most. The box is rewritten here because
    // Take does not refresh the field that was just used.
    if (range.clamps) {
      number = std::clamp(number, range.min, range.max);
      box.SetDouble(number, range.decimals);
    }
    return number >= range.least && number <= range.most && value.set(number / factor);
  };
  return box;
}

void FieldsDialog::AddLength(Code code, FieldValue inches, const FieldRange& range) {
  const double perInch = ZR_GetUnitInfo(m_unit).perInch;
  FieldRange shown = range;
  // Only the limits are converted, as the step is in the shown unit already. At 25.4 per inch, a
  // maximum of 5 becomes 127. An unlimited bound may overflow to infinity, which still lets every
  // number pass.
  for (double* const limit : {&shown.min, &shown.max, &shown.least, &shown.most}) *limit *= perInch;
  AddBox<CZR_ControlEditBoxMeasure>(code, std::move(inches), shown, perInch).SetUnit(m_unit);
}

void FieldsDialog::AddMeasure(Code code, FieldValue length, Unit unit, const FieldRange& range) {
  AddBox<CZR_ControlEditBoxMeasure>(code, std::move(length), range, 1).SetUnit(unit);
}

void FieldsDialog::AddPercent(Code code, FieldValue factor, const FieldRange& range) {
  AddBox<CZR_ControlEditBoxMeasure>(code, std::move(factor), range, 100).SetUnit(MeasureUnit::Percent);
}

void FieldsDialog::AddNumber(Code code, FieldValue value, const FieldRange& range) {
  AddBox<CZR_ControlEditBox>(code, std::move(value), range, 1);
}

void FieldsDialog::AddSlider(Code code, FieldValue value, long min, long max) {
  auto& slider = Add<CZR_ControlSlider>(code);
  slider.SetRange(min, max);
  m_fields.back()->show = [&slider, value] { slider.SetPos(long(value.get())); };
  m_fields.back()->store = [&slider, value] { return value.set(double(slider.GetPos())); };
}

void FieldsDialog::AddList(Code code, ListItem item, const std::vector<TextId>& items, std::function<void()> chosen) {
  AddList(
      code, std::move(item), [texts = std::vector<CZR_String>(items.begin(), items.end())] { return texts; },
      std::move(chosen));
}

void FieldsDialog::AddList(Code code, ListItem item, std::function<std::vector<CZR_String>()> items,
                           std::function<void()> chosen) {
  auto& list = Add<CZR_ControlDropList>(code);
  // The items are fetched anew each time and set before the selection, whose position refers to
  // the new list.
  m_fields.back()->show = [&list, get = std::move(item.get), items = std::move(items)] {
    list.SetItems(items());
    list.SetCurSel(get());
  };
  // `chosen` runs before Take refreshes the other fields, so they also show what it has changed.
  m_fields.back()->store = [&list, set = std::move(item.set), chosen = std::move(chosen)] {
    set(list.GetCurSel());
    if (chosen) chosen();
    return true;
  };
}

void FieldsDialog::AddCheck(Code code, FieldValue isOn, std::function<void()> clicked) {
  auto& box = Add<CZR_ControlCheckBox>(code);
  m_fields.back()->show = [&box, get = std::move(isOn.get)] { box.SetCheck(get() != 0); };
  m_fields.back()->store = [&box, set = std::move(isOn.set), clicked = std::move(clicked)] {
    set(box.GetCheck());
    if (clicked) clicked();
    return true;
  };
}

void FieldsDialog::AddCheck(Code code, std::function<bool&()> findSwitch, std::function<void()> clicked) {
  const auto set = [findSwitch](double isOn) {
    findSwitch() = isOn != 0;
    return true;
  };
  // The same function serves as getter, since its bool converts to 0 or 1.
  AddCheck(code, {findSwitch, set}, std::move(clicked));
}

// A button stands for its place in the list: of three, a click on the second sets 1. The others
// come up when Take refreshes them, because their places differ from the item's new value.
void FieldsDialog::AddButtons(std::initializer_list<Code> codes, const ListItem& item) {
  int place = 0;
  for (const Code code : codes) {
    auto& button = Add<CZR_ControlButtonSticky>(code);
    m_fields.back()->show = [&button, item, place] { button.SetPressed(item.get() == place); };
    m_fields.back()->store = [&button, item, place] {
      item.set(place);
      button.SetPressed(true);  // also when it was down already
      return true;
    };
    ++place;
  }
}

void FieldsDialog::AddColor(Code code, CZR_Color& color) {
  auto& button = Add<CZR_ControlColorButton>(code);
  button.FollowPicker();
  m_fields.back()->show = [&button, &color] { button.SetColor(color); };
  m_fields.back()->store = [&button, &color] {
    color = button.GetColor();
    return true;
  };
}

void FieldsDialog::AddText(Code code, std::function<CZR_String()> text) {
  auto& label = Add<CZR_Control>(code);
  m_fields.back()->show = [&label, text = std::move(text)] { label.SetText(text()); };
}

// Call it after the field's own Add function. For an unknown code it adds a bare control, and
// Find, which returns the first match, would then keep finding that one instead of a field added
// later. The same holds for ShowWhen.
void FieldsDialog::EnableWhen(Code code, std::function<bool()> isEnabled) {
  if (!Find(code)) Add<CZR_Control>(code);
  Find(code)->isEnabled = std::move(isEnabled);
}

void FieldsDialog::EnableWhen(std::initializer_list<Code> codes, const std::function<bool()>& isEnabled) {
  for (const Code code : codes) EnableWhen(code, isEnabled);
}

void FieldsDialog::ShowWhen(Code code, std::function<bool()> isShown) {
  if (!Find(code)) Add<CZR_Control>(code);
  Find(code)->isShown = std::move(isShown);
}

void FieldsDialog::ShowWhen(std::initializer_list<Code> codes, const std::function<bool()>& isShown) {
  for (const Code code : codes) ShowWhen(code, isShown);
}

FieldsDialog::Field* FieldsDialog::Find(Code code) const {
  const auto found = std::ranges::find(m_fields, code, [](const auto& field) { return field->control->GetCode(); });
  return found == m_fields.end() ? nullptr : found->get();
}

bool FieldsDialog::IsBox(Code code) const {
  const Field* const field = Find(code);
  return field && field->isBox;
}

bool FieldsDialog::OnCommand(Code command) {
  Field* const field = Find(command);
  // Boxes are left to OnEditEnd, and controls without `store`, such as plain buttons, to the base
  // class.
  if (!field || field->isBox || !field->store) return CZR_Dialog::OnCommand(command);
  Take(*field);
  return true;
}

void FieldsDialog::OnEditEnd(CZR_Control& control) {
  if (Field* const field = Find(control.GetCode())) Take(*field);
}

void FieldsDialog::Take(Field& field) {
  const Code code = field.control->GetCode();
  if (field.store()) {
    field.refused.reset();
    ShowValues(&field);
    return OnValueChanged(code);
  }
  // The text must be read before `show` puts the old value over it.
  field.refused = field.control->GetText();
  if (field.reverts) {
    ZR_ShowRefused(m_impl.FindOwnWidget(code), *field.refused, Confirming::Free);
    field.show();
  }
  OnValueRefused(code);  // a refusal may take its time, in a message box
  // The Return or the click that has ended the typing must not confirm the old value unseen.
  if (field.reverts) After(std::chrono::milliseconds(500), [&field] { field.refused.reset(); });
}

// Enabling and showing are brought up to date for all fields, also for `except`; only its value is
// left alone, so that the control the user has just used is not rewritten. In the others a refused
// text is replaced by the stored value, and its mark goes with it.
void FieldsDialog::ShowValues(const Field* except) {
  for (const auto& field : m_fields) {
    if (field->isEnabled) field->control->Enable(field->isEnabled());
    if (field->isShown) field->control->Show(field->isShown());
    if (field.get() == except || !field->show) continue;
    field->refused.reset();
    field->show();
  }
}

void FieldsDialog::UpdateControlsFromData() { ShowValues(nullptr); }

bool FieldsDialog::UpdateDataFromControls() {
  const auto wrong = std::ranges::find_if(m_fields, [](const auto& field) { return field->refused.has_value(); });
  if (wrong == m_fields.end()) return true;
  Field& field = **wrong;
  // A copy, since the reset below destroys the text that the message still needs.
  const CZR_String typed = *field.refused;
  // The box shows the old value again, so one warning is enough and the next OK may pass. Without
  // `reverts` the wrong text is still in the box, and each OK is held back until it is replaced.
  if (field.reverts) field.refused.reset();
  ZR_MessageBoxById(Text::kValueRefused, typed);
  field.control->SetFocus();
  return false;
}
