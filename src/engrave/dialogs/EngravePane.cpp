#include "engrave/dialogs/EngravePane.h"

#include <cmath>

void EngravePane::Attach(Code code, CZR_Control& control) {
  AttachControls({{code, &control}});
  m_all[code] = &control;
}

CZR_Control& EngravePane::Need(Code code) {
  if (!m_all.contains(code)) Attach(code, m_others[code]);
  return *m_all[code];
}

void EngravePane::AddNumber(Number number) {
  NumberRow& added = m_numbers.try_emplace(number.box, number).first->second;
  if (number.measure == Measure::None) {
    added.box = std::make_unique<CZR_ControlEditBox>();
    Attach(number.box, *added.box);
  } else {
    auto box = std::make_unique<CZR_ControlEditBoxMeasure>();
    Attach(number.box, *box);
    box->SetUnit(number.measure == Measure::Millimetres ? Unit::Millimetre : m_owner.GetUnit());
    added.box = std::move(box);
  }
  const bool isSigned = number.range.least < 0;
  const EditFilter whole = isSigned ? EditFilter::SignedInteger : EditFilter::Digits;
  const EditFilter decimal = isSigned ? EditFilter::SignedDecimal : EditFilter::UnsignedDecimal;
  added.box->SetFilter(number.decimals > 0 ? decimal : whole);
  added.box->AddSpinArrows(number.range.least, number.range.most, number.step);
  added.box->SetSpinPrecision(number.decimals);
  if (number.slider) Attach(number.slider, added.slider);
}

void EngravePane::AddLength(Code box, Value value, int decimals) {
  AddNumber({.box = box, .slider = 0, .value = std::move(value), .decimals = decimals, .measure = Measure::Length});
}

void EngravePane::AddCheck(Code code, Value value, long off, long on) {
  Attach(code, *m_checks.emplace(code, CheckRow{std::move(value), off, on}).first->second.box);
}

void EngravePane::AddList(Code code, Value value, std::function<Choices()> choices) {
  Attach(code, *m_lists.emplace(code, ListRow{std::move(value), std::move(choices)}).first->second.list);
}

void EngravePane::AddList(Code code, Value value, TextId first, long count) {
  AddList(code, std::move(value), [=] { return ListTexts(first, count); });
}

EngravePane::Choices EngravePane::ListTexts(TextId first, long count) {
  Choices choices;
  for (long i = 0; i < count; ++i) choices.emplace_back(CZR_String(TextId(long(first) + i)), i);
  return choices;
}

void EngravePane::ShowIf(bool isShown, std::initializer_list<Code> codes) {
  for (const Code code : codes) Need(code).Show(isShown);
}

void EngravePane::EnableIf(bool isEnabled, std::initializer_list<Code> codes) {
  for (const Code code : codes) Need(code).Enable(isEnabled);
}

double EngravePane::GetFactor(const Number& number) const {
  const double perInch = ZR_GetUnitInfo(m_owner.GetUnit()).perInch;
  return number.measure == Measure::Length                ? perInch
         : number.measure == Measure::LengthInMillimetres ? perInch / 25.4
                                                          : 1;
}

void EngravePane::ShowNumber(NumberRow& number) {
  const Number& row = number.row;
  const double value = Get(row.value), factor = GetFactor(row);
  number.box->SetRange(row.range.least * factor, row.range.most * factor);
  number.box->SetDouble(value * factor, row.decimals);
  number.slider.SetRange(std::lround(row.range.least / row.sliderStep), std::lround(row.range.most / row.sliderStep));
  number.slider.SetPos(std::lround(value / row.sliderStep));
}

void EngravePane::Refresh() {
  ShowRules();
  for (auto& [code, number] : m_numbers) ShowNumber(number);
  for (auto& [code, check] : m_checks) check.box->SetCheck(long(Get(check.value)) == check.on);
  for (auto& [code, row] : m_lists) {
    if (Choices choices = row.choices(); choices != row.shown) {
      row.shown = std::move(choices);
      std::vector<CZR_String> texts;
      for (const auto& [text, value] : row.shown) texts.push_back(text);
      row.list->SetItems(texts);
    }
    const auto chosen = std::ranges::find(row.shown, long(Get(row.value)), &Choices::value_type::second);
    row.list->SetCurSel(chosen == row.shown.end() ? 0 : int(chosen - row.shown.begin()));
  }
}

void EngravePane::Store(const Value& value, double number) {
  constexpr double kBeyondAll = 1e8;  // larger than any limit, and within the range of every type
  const auto change = [&](Preset& preset) {
    value.set(preset, preset.pens[GetPenIndex()], std::clamp(number, -kBeyondAll, kBeyondAll));
  };
  // A value that was refused, or limited to the old one, is replaced in its control by the old one.
  if (number != Get(value) && GetPresets().Edit(change))
    m_owner.OnPresetEdited();
  else
    Refresh();
}

bool EngravePane::OnCommand(Code command) {
  if (const auto found = m_checks.find(command); found != m_checks.end()) {
    const CheckRow& check = found->second;
    Store(check.value, double(check.box->GetCheck() ? check.on : check.off));
    return true;
  }
  if (const auto found = m_lists.find(command); found != m_lists.end()) {
    const ListRow& row = found->second;
    Store(row.value, double(row.shown.at(std::size_t(std::max(row.list->GetCurSel(), 0))).second));
    return true;
  }
  for (const auto& [code, number] : m_numbers) {
    if (number.row.slider != command) continue;
    const double perUnit = std::round(1 / number.row.sliderStep);  // whole: 3 steps of 0.1 are 0.3 exactly
    Store(number.row.value, double(number.slider.GetPos()) / perUnit);
    return true;
  }
  return false;
}

void EngravePane::OnEditEnd(CZR_Control& control) {
  const auto found = m_numbers.find(control.GetCode());
  if (found == m_numbers.end()) return;
  const Number& row = found->second.row;
  const std::optional<double> typed = found->second.box->GetDouble();
  if (typed && *typed != Get(row.value) * GetFactor(row))
    Store(row.value, *typed / GetFactor(row));
  else
    Refresh();
}
