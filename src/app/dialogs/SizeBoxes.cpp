#include "app/dialogs/SizeBoxes.h"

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
    const MatSize named = preset.size;
    if (named.width % kHalfInch == 0 && named.height % kHalfInch == 0) continue;
    if (std::abs(named.width - size.width) <= kRounded && std::abs(named.height - size.height) <= kRounded)
      return named;
  }
  return size;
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
  m_unit = unit;
  for (const auto& [box, side] : kSides) {
    (this->*box).SetUnit(unit, true);
    (this->*box).SetRange(InUnit(m_limits.smallest.*side, unit), InUnit(m_limits.largest.*side, unit));
  }
}

void SizeBoxes::SetSize(MatSize size) {
  m_shown = size;
  for (const auto& [box, side] : kSides) (this->*box).SetDouble(InUnit(size.*side, m_unit), 2);
}

MatSize SizeBoxes::GetSize() const {
  MatSize size;
  for (const auto& [box, side] : kSides)
    size.*side = ZR_ToThousandths((this->*box).GetDouble().value_or(0) / ZR_GetUnitInfo(m_unit).perInch);
  return size == m_shown || m_unit == Unit::Inch ? size : AsMetricPreset(size);
}

std::optional<MatSize> SizeBoxes::TakeSize() {
  const MatSize size = GetSize();
  for (const auto& [box, side] : kSides) {
    const std::int64_t least = m_limits.smallest.*side, most = m_limits.largest.*side;
    if (size.*side == m_shown.*side || (size.*side >= least && size.*side <= most)) continue;
    ZR_RefuseValue(ZR_FormatText(CZR_String(Text::kSizeLimits), InUnit(least, m_unit), InUnit(most, m_unit),
                                 ZR_GetUnitInfo(m_unit).name));
    (this->*box).SetFocus();
    (this->*box).SelectAllText();
    return std::nullopt;
  }
  return size;
}
