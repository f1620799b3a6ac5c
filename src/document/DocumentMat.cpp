#include "document/DocumentMat.h"

#include <cmath>

static bool IsWithin(MatSize size, MatSize smallest, MatSize largest) {
  return size.width >= smallest.width && size.width <= largest.width && size.height >= smallest.height &&
         size.height <= largest.height;
}

static Point ToInches(MatSize size) { return {ZR_FromThousandths(size.width), ZR_FromThousandths(size.height)}; }

// A mat may lie with its long side either way, so both are tried.
bool MatLimits::Allow(MatSize size) const {
  return IsWithin(size, smallest, largest) || IsWithin({size.height, size.width}, smallest, largest);
}

constexpr MatSize kLargest{200000, 200000};  // 5 m; a roll may run either way

MatLimits& ZR_MatLimits() {
  static MatLimits limits{.largest = kLargest};
  return limits;
}

void ZR_SetMatLimitsOfEdition(int bundleKind) {
  constexpr MatSize kKov{5905512, 74803};  // 150 m, and 1.9 m across the cutter
  ZR_MatLimits().largest = bundleKind == 1 ? kKov : kLargest;
}

std::int64_t ZR_ToThousandths(double inches) {
  if (!(std::abs(inches) < 1e12)) return 0;
  // 8.27 x 1000 is a hair below 8270, which must not lose a thousandth.
  return static_cast<std::int64_t>(inches * 1000 + std::copysign(1e-6, inches));
}

double ZR_FromThousandths(std::int64_t units) { return static_cast<double>(units) / 1000; }

Point DocumentMat::GetMatSize() const { return ToInches(m_size); }
Point DocumentMat::GetOrientedMatSize() const { return Oriented(GetMatSize()); }
Point DocumentMat::GetMaterialSize() const { return ToInches(m_material); }
Point DocumentMat::GetOrientedMaterialSize() const { return Oriented(GetMaterialSize()); }

// The corners are those of an upright mat: 0 top left, 1 top right, 2 bottom left, 3 bottom right. A horizontal mat is
// an upright one that was turned to the left: the first corner is then at the bottom left.
Point DocumentMat::GetCutterOriginOnMat(int corner) const {
  const auto [w, h] = GetMatSize();  // of a horizontal mat; a vertical one is h wide
  const bool vertical = m_orientation == Vertical;
  switch (corner) {
    case 0:
      return vertical ? Point{0, 0} : Point{0, h};
    case 1:
      return vertical ? Point{h, 0} : Point{0, 0};
    case 2:
      return vertical ? Point{0, w} : Point{w, h};
    case 3:
      return vertical ? Point{h, w} : Point{w, 0};
    default:
      return {};
  }
}

bool DocumentMat::SetMatSizeUnits(MatSize size) {
  if (!ZR_MatLimits().Allow(size)) return false;
  m_size = m_material = size;
  return true;
}

bool DocumentMat::SetMatSize(Point inches) {
  return SetMatSizeUnits({ZR_ToThousandths(inches.x), ZR_ToThousandths(inches.y)});
}

bool DocumentMat::SetMaterialSizeUnits(MatSize size) {
  if (!IsWithin(size, {1000, 1000}, m_size)) return false;
  m_material = size;
  return true;
}

void DocumentMat::UpdateUsableArea(const CutterFrame& cutter) {
  const auto [w, h] = GetMatSize();
  const CZR_DoubleRect& margins = cutter.margins;
  m_usable = {margins.left, margins.top, w - margins.right, h - margins.bottom};
}
