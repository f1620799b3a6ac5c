#include "generators/VyrnLatticeSettings.h"

#include "document/objects/VyrnObject.h"
#include "generators/Stretches.h"
#include "geometry/Boxes.h"
#include "pathops/Booleans.h"

namespace {

constexpr double kThinnestBar = 0.001;  // inches
constexpr double kMostPieces = 60000;   // cells, and ends of bars

// Parallel bars, side by side along x in a frame of their own.
struct BarSet {
  double count, length;  // length: units
  CZR_Matrix toGrid;     // from that frame to the grid, in which both sets cross; it is moved onto the page afterwards
};

}  // namespace

std::vector<ObjectPtr> CZR_VyrnLatticeSettings::BuildBars(const CZR_DoubleRect& box) const {
  const double width = m_dWidth * kUnitsPerInch, pitch = width + m_dGap * kUnitsPerInch;
  // Slanted or turned bars must still reach the box's corners. One diagonal would do; but the bars are centred by the
  // area that they would fill, so with another one those of older projects would move.
  const double more = m_dAngle != 0 || m_dRotate != 0 ? 2 * std::hypot(box.Width(), box.Height()) : 0;
  const Point area{box.Width() + more, box.Height() + more};
  std::vector<BarSet> sets;
  const auto add = [&](double across, double along, CZR_Matrix toGrid, double degrees) {
    constexpr double kRounding = 1e-7;
    toGrid.RotateAbout(degrees, area * 0.5);
    sets.push_back({std::floor(across / pitch + kRounding) + 1, along, toGrid});
  };
  if (HasAny(m_nLineTypes, LatticeBars::Vertical)) add(area.x, area.y, {}, m_dAngle + m_dRotate);
  if (HasAny(m_nLineTypes, LatticeBars::Horizontal))
    add(area.y, area.x, CZR_Matrix::Affine(0, 1, 1, 0, 0, 0), m_dRotate);  // x and y swapped

  CZR_DoubleRect grid{INFINITY, INFINITY, -INFINITY, -INFINITY};
  for (const auto& [count, length, toGrid] : sets)
    grid.Include(ZR_MapBox(toGrid, {0, 0, (count - 1) * pitch + width, length}));
  const Point toMiddleOfBox = box.Center() - grid.Center();

  std::vector<ObjectPtr> shapes;
  for (const BarSet& set : sets) {
    CZR_Matrix toPage = set.toGrid;
    toPage.Translate(toMiddleOfBox.x, toMiddleOfBox.y);
    const CZR_DoubleRect needed = ZR_MapBox(toPage.GetInverse(), box);  // only bars in it touch the box
    CZR_VyrnObject& bars = *shapes.emplace_back(ZR_NewShape());
    for (double i = std::max(0.0, std::floor(needed.left / pitch)); i < set.count && i * pitch < needed.right; ++i)
      bars.GetPathList().AddRect({i * pitch, needed.top - 1, i * pitch + width, needed.bottom + 1});
    bars.Transform(toPage, TransformFlags::Store);
  }
  return shapes;
}

double CZR_VyrnLatticeSettings::GetWork(const CZR_VyrnObject& source) const {
  const bool isSensible = m_dWidth >= kThinnestBar && m_dGap >= 0 && m_dWidth + m_dGap <= kLongestSetting &&
                          std::abs(m_dAngle) + std::abs(m_dRotate) <= kWidestAngle;
  if (!isSensible) return INFINITY;
  const double pitch = (m_dWidth + m_dGap) * kUnitsPerInch;
  const double bars = std::hypot(source.GetBounds().Width(), source.GetBounds().Height()) / pitch;
  const double cells = m_nLineTypes == LatticeBars::Both ? bars * bars / 2 : bars * bars / 100;
  return (cells + ZR_EstimateLength(source) / pitch) / kMostPieces;
}

ObjectPtr CZR_VyrnLatticeSettings::BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject&) const {
  std::vector<ObjectPtr> bars = BuildBars(outline.GetBounds());
  if (bars.size() == 2) bars[0] = ZR_Combine(*bars[0], *bars[1], BoolOp::Union, Smoothing(false));
  if (bars.empty() || !bars[0]) return nullptr;
  return ZR_Combine(outline, *bars[0], m_bInverse ? BoolOp::Difference : BoolOp::Intersection, Smoothing(true));
}
