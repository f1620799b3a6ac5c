#include "ui/controls/ControlEditBoxMeasure.h"

#include <utility>

namespace {

struct Measure {
  std::string_view suffix{};
  double perInch = 0;  // 0: no length
};

// In the order of MeasureUnit.
constexpr Measure kMeasures[] = {{},         {"in", 1}, {"mm", 25.4},  {"cm", 2.54},
                                 {"pt", 72}, {"%"},     {"m", 0.0254}, {"ft", 1 / 12.0}};

const Measure& InfoOf(MeasureUnit unit) { return kMeasures[std::size_t(unit)]; }

// "in", "inches" and "IN." are inches, but only "m" itself is metres. None: no unit that we know.
MeasureUnit ReadUnit(std::string_view text) {
  for (std::size_t i = 1; i < std::size(kMeasures); ++i) {
    const std::string_view suffix = kMeasures[i].suffix;
    if (ZR_IsEqualNoCase(suffix, suffix.size() > 1 ? text.substr(0, suffix.size()) : text)) return MeasureUnit(i);
  }
  return MeasureUnit::None;
}

double Convert(double value, MeasureUnit from, MeasureUnit to) {
  const double before = InfoOf(from).perInch, after = InfoOf(to).perInch;
  return from == to || before == 0 || after == 0 ? value : value / before * after;
}

}  // namespace

void CZR_ControlEditBoxMeasure::SetUnit(MeasureUnit unit, bool convert) {
  if (unit == m_unit) return;
  const std::optional<double> value = GetDouble();
  const MeasureUnit before = std::exchange(m_unit, unit);
  if (convert && value)
    Display(Convert(*value, before, unit), GetDecimals());
  else
    ReadAnew();
}

void CZR_ControlEditBoxMeasure::SetText(std::string_view text) {
  if (const std::optional<double> value = Read(text)) return Display(*value, GetDecimals());
  CZR_ControlEditBox::SetText(text);
}

void CZR_ControlEditBoxMeasure::OnEditEnd() {
  const std::optional<double> typed = GetDouble();
  if (const std::optional<double> value = typed ? typed : GetShownValue()) Display(*value, GetDecimals());
}

std::optional<double> CZR_ControlEditBoxMeasure::Read(std::string_view text) const {
  const std::optional<TypedNumber> number = ZR_ReadTypedNumber(text);
  if (!number) return std::nullopt;
  const MeasureUnit typed = ReadUnit(number->rest);
  if (typed == MeasureUnit::None || typed == m_unit) return number->value;
  if (m_unit == MeasureUnit::Percent) return std::nullopt;
  if (typed == MeasureUnit::Percent) return number->value / 100 * GetShownValue().value_or(0);
  return Convert(number->value, typed, m_unit);
}

CZR_String CZR_ControlEditBoxMeasure::Write(double value, int decimals) const {
  const CZR_String number = CZR_ControlEditBox::Write(value, decimals);
  return m_unit == MeasureUnit::None ? number : CZR_String(number + " " + std::string(InfoOf(m_unit).suffix));
}
