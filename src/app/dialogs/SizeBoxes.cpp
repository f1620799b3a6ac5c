#include "app/dialogs/SizeBoxes.h"

#include <cmath>

#include "core/text/Lengths.h"
#include "ui/RefuseValue.h"
#include "workspace/MatSizes.h"

namespace Text {
constexpr TextId kSizeLimits{3121};
}  // namespace Text

namespace {

// A document keeps its mat as it lies horizontally.
constexpr struct {
  CZR_ControlEditBoxMeasure SizeBoxes::*box;
  std::int64_t MatSize::*side;
} kSides[] = {{&SizeBoxes::width, &MatSize::height}, {&SizeBoxes::height, &MatSize::width}};

double InUnit(std::int64_t thousandths, Unit unit) {
  return ZR_FromThousandths(thousandths) * ZR_GetUnitInfo(unit).perInch;
}

// The metric presets are rounded, by up to an eighth of a millimetre: 210 by 297 mm must be the A4 of the menu.
MatSize AsMetricPreset(MatSize size) {
  constexpr std::int64_t kRounded = 5, kHalfInch = 500;
  for (const MatPreset& preset : kMatPresets) {
    const auto [width, height] = preset.size;
    if (width % kHalfInch == 0 && height % kHalfInch == 0) continue;
    for (const MatSize named : {preset.size, MatSize{height, width}}) {  // a turned one, too
      if (std::abs(named.width - size.width) <= kRounded && std::abs(named.height - size.height) <= kRounded)
        return named;
    }
  }
  return size;
}

MatSize FromUnit(Point lengths, Unit unit) {
  const double perInch = ZR_GetUnitInfo(unit).perInch;
  const MatSize size{ZR_ToThousandths(lengths.x / perInch), ZR_ToThousandths(lengths.y / perInch)};
  return unit == Unit::Inch ? size : AsMetricPreset(size);
}

// Sizes are kept in thousandths of an inch, in which 210 mm become 210.007. What was typed is the roundest of all
// lengths that are kept as the same thousandths.
Point GetRoundest(MatSize size, Unit unit) {
  const Point exact{InUnit(size.width, unit), InUnit(size.height, unit)};
  for (const double parts : {1.0, 10.0}) {  // of a millimetre
    const double steps = parts * ZR_GetUnitInfo(Unit::Millimetre).perInch / ZR_GetUnitInfo(unit).perInch;
    const Point round{std::round(exact.x * steps) / steps, std::round(exact.y * steps) / steps};
    if (unit != Unit::Inch && FromUnit(round, unit) == size) return round;
  }
  return exact;
}

}  // namespace

void SizeBoxes::SetUp(MatSize size, Unit unit) {
  for (const auto& [box, side] : kSides) {
    (this->*box).SetFilter(EditFilter::UnsignedDecimal);
    (this->*box).AddSpinArrows(0, 0, 1);
  }
  SetUnit(unit);
  SetSize(size);
}

void SizeBoxes::SetUnit(Unit unit) {
  const bool isUntouched = GetSize() == m_shown;
  m_unit = unit;
  for (const auto& [box, side] : kSides) {
    (this->*box).SetUnit(unit, true);
    (this->*box).SetRange(InUnit(m_limits.smallest.*side, unit), InUnit(m_limits.largest.*side, unit));
  }
  if (isUntouched) SetSize(m_shown);
}

void SizeBoxes::SetLimits(const MatLimits& limits) {
  m_limits = limits;
  SetUnit(m_unit);
}

void SizeBoxes::SetSize(MatSize size) {
  m_shown = size;
  const Point shown = GetRoundest(size, m_unit);
  width.SetDouble(shown.y, 2);
  height.SetDouble(shown.x, 2);
}

void SizeBoxes::Turn() {
  const MatSize given = m_shown, seen = GetSize();
  SetSize({seen.height, seen.width});
  m_shown = {given.height, given.width};  // what was typed is still held to the limits
}

MatSize SizeBoxes::GetSize() const {
  const Point lengths{height.GetDouble().value_or(0), width.GetDouble().value_or(0)};
  return lengths == GetRoundest(m_shown, m_unit) ? m_shown : FromUnit(lengths, m_unit);
}

std::optional<MatSize> SizeBoxes::TakeSize() {
  const MatSize size = GetSize();
  for (const auto& [box, side] : kSides) {
    const std::int64_t least = m_limits.smallest.*side, most = m_limits.largest.*side;
    if (size.*side == m_shown.*side || (size.*side >= least && size.*side <= most)) continue;
    ZR_RefuseValue(ZR_FormatText(CZR_String(Text::kSizeLimits), ZR_SayLength(ZR_FromThousandths(least), m_unit),
                                 ZR_SayLength(ZR_FromThousandths(most), m_unit)));
    (this->*box).SetFocus();
    (this->*box).SelectAllText();
    return std::nullopt;
  }
  return size;
}
