#include "ui/controls/ControlEditBoxMeasure.h"

#include <algorithm>
#include <utility>

#include "ui/Notice.h"

namespace {

struct Measure {
  std::string_view suffix{};
  double perInch = 0;  // 0: no length
};

// In the order of MeasureUnit.
constexpr Measure kMeasures[] = {{},    {"in", 1},     {"mm", 25.4},     {"cm", 2.54}, {"pt", 72},
                                 {"%"}, {"m", 0.0254}, {"ft", 1 / 12.0}, {"\u00b0"}};

const Measure& InfoOf(MeasureUnit unit) { return kMeasures[std::size_t(unit)]; }

// What people write.
constexpr std::pair<std::string_view, MeasureUnit> kNames[] = {
    {"in", MeasureUnit::Inch},
    {"inch", MeasureUnit::Inch},
    {"inche", MeasureUnit::Inch},
    {"\"", MeasureUnit::Inch},
    {"''", MeasureUnit::Inch},
    {"\u2033", MeasureUnit::Inch},
    {"\u201d", MeasureUnit::Inch},
    {"mm", MeasureUnit::Millimetre},
    {"millimeter", MeasureUnit::Millimetre},
    {"millimetre", MeasureUnit::Millimetre},
    {"cm", MeasureUnit::Centimetre},
    {"centimeter", MeasureUnit::Centimetre},
    {"centimetre", MeasureUnit::Centimetre},
    {"pt", MeasureUnit::Points},
    {"point", MeasureUnit::Points},
    {"%", MeasureUnit::Percent},
    {"percent", MeasureUnit::Percent},
    {"m", MeasureUnit::Metre},
    {"meter", MeasureUnit::Metre},
    {"metre", MeasureUnit::Metre},
    {"ft", MeasureUnit::Foot},
    {"foot", MeasureUnit::Foot},
    {"feet", MeasureUnit::Foot},
    {"'", MeasureUnit::Foot},
    {"\u2032", MeasureUnit::Foot},
    {"\u2019", MeasureUnit::Foot},
    {"\u00b0", MeasureUnit::Degrees},
    {"degree", MeasureUnit::Degrees},
};

// In any case, with an "s" or a point at the end. Empty: no unit that we know, and so no number either.
std::optional<MeasureUnit> ReadUnit(std::string_view text) {
  if (text.size() > 1 && text.ends_with('.')) text.remove_suffix(1);
  if (text.size() > 2 && (text.back() | 0x20) == 's') text.remove_suffix(1);
  const auto found =
      std::ranges::find_if(kNames, [text](const auto& row) { return ZR_IsEqualNoCase(row.first, text); });
  return found == std::end(kNames) ? std::nullopt : std::optional(found->second);
}

// What follows a number: "5 mm", but "45°".
std::string Ending(MeasureUnit unit) {
  const std::string suffix(InfoOf(unit).suffix);
  return unit == MeasureUnit::None || unit == MeasureUnit::Degrees ? suffix : " " + suffix;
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
  if (!typed && !GetText().empty()) ZR_ShowRefused(m_impl.GetWidget(), GetText());
  if (const std::optional<double> value = typed ? typed : GetShownValue()) Display(*value, GetDecimals());
}

std::optional<double> CZR_ControlEditBoxMeasure::Read(std::string_view text) const {
  const std::optional<TypedNumber> number = ZR_ReadTypedNumber(text);
  if (!number) return std::nullopt;
  if (number->rest.empty() || (m_unit == MeasureUnit::None && number->rest == "\u00b0")) return number->value;
  std::optional<MeasureUnit> typed = ReadUnit(number->rest);
  // A double click marks only the number: "100 mm" is then typed in front of the unit that was shown.
  const std::string shown = Ending(m_unit);
  if (!typed && m_unit != MeasureUnit::None && number->rest.ends_with(shown))
    typed = ReadUnit(number->rest.substr(0, number->rest.size() - shown.size()));
  if (typed == m_unit) return number->value;
  if (!typed || typed == MeasureUnit::Degrees) return std::nullopt;
  if (typed == MeasureUnit::Percent) return number->value / 100 * GetShownValue().value_or(0);
  if (InfoOf(m_unit).perInch == 0) return std::nullopt;
  return Convert(number->value, *typed, m_unit);
}

CZR_String CZR_ControlEditBoxMeasure::Write(double value, int decimals) const {
  return CZR_ControlEditBox::Write(value, decimals) + Ending(m_unit);
}
