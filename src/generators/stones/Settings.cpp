#include "generators/stones/Settings.h"

#include "generators/Stretches.h"
#include "generators/stones/Layout.h"
#include "generators/stones/VyrnObjectRhinestone.h"

namespace {

constexpr double kSmallestStone = 0.001, kLargestStone = 1000;  // millimetres
constexpr double kMostStones = 300000;
constexpr double kMostTriedLength = 5e6;  // units; auto spacing walks each outline many times

// The centres of existing stones, which get another diameter. They stay, except that a single stone keeps its top left
// corner.
std::vector<Point> PlacesOfStones(const CZR_VyrnObject& outline, double diameter) {
  std::vector<Point> centers;
  for (const auto& path : outline.GetPathList().GetPaths()) centers.push_back(path->GetCurveBounds().Center());
  if (centers.size() == 1)
    centers[0] = {outline.GetBounds().left + diameter / 2, outline.GetBounds().top + diameter / 2};
  return centers;
}

}  // namespace

double CZR_VyrnRhinestoneSettings::GetWork(const CZR_VyrnObject& source) const {
  if (!(m_dStoneSize >= kSmallestStone && m_dSpacing >= 0 && m_dStoneSize + m_dSpacing <= kLargestStone))
    return INFINITY;
  const double pitch = GetPitch(), length = ZR_EstimateLength(source);
  const CZR_DoubleRect& box = source.GetBounds();
  if (m_bFill) return ((box.Width() / pitch + 1) * (box.Height() / pitch + 1) + length / pitch) / kMostStones;
  return std::max(length / pitch / kMostStones, m_bAutoSpacing ? length / kMostTriedLength : 0);
}

ObjectPtr CZR_VyrnRhinestoneSettings::BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const {
  auto stones = std::make_unique<CZR_VyrnObjectRhinestone>();
  stones->SetRhinestoneSettings(*this);
  stones->AddStones(source.GetKind() == ObjectKind::Stones ? PlacesOfStones(outline, GetDiameter())
                                                           : ZR_LayStones(outline, *this));
  return stones;
}
