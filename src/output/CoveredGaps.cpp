#include "output/CoveredGaps.h"

#include <cmath>
#include <map>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "pathops/Offset.h"
#include "pathops/SeenAreas.h"

static IntPolygons UniteStripes(const ObjectList& lines) {
  std::vector<IntPolygons> stripes(lines.size());
  ZR_RunInParallel(lines.size(), [&](std::size_t i) {
    ZR_StopIfAsked();
    const auto stripe = ZR_BuildStripe(*lines[i], RenderFlags::All);
    if (auto figure = stripe && *stripe ? ClipperBridge::ReadUnited({stripe->get()}) : std::nullopt)
      stripes[i] = std::move(figure->closed);
  });
  return ClipperBridge::Unite(stripes).value_or(IntPolygons());
}

// Gives the lines that may cover some of the gaps: of thousands that shade a drawing, these are few. A sharp corner
// reaches beyond its line's width.
static ObjectList FindNear(const IntPolygons& gaps, const ObjectList& lines) {
  std::vector<CZR_DoubleRect> boxes;
  for (const IntPolygon& gap : gaps) boxes.push_back(ZR_ScaledBox(ClipperBridge::BoxOf(gap), 1 / kClipperScale));
  const BoxTree tree(boxes);
  ObjectList near;
  std::ranges::copy_if(lines, std::back_inserter(near), [&tree](const CZR_VyrnObject* line) {
    const double reach = line->GetOwn(Attributes::StrokeWidth) * std::max(line->GetOwn(Attributes::StrokeMiter), 1.);
    return !tree.FindOverlapping(ZR_Inset(line->GetBounds(), -reach)).empty();
  });
  return near;
}

bool ZR_HasOpaqueLine(const CZR_VyrnObject& object) {
  return ZR_HasVisibleStroke(object) && object.GetOwn(Attributes::StrokeAlpha) == 1;
}

// Lines of about the same width are tried together, and others by themselves: for a broad one, a slit and the open
// notch at its end are one gap.
IntPolygons ZR_FindCoveredGaps(const ObjectList& lines, const IntPolygons& area) {
  std::map<int, double> reaches;
  for (const CZR_VyrnObject* const line : lines) {
    const double reach = line->GetOwn(Attributes::StrokeWidth) / 2;
    if (reach > 0) reaches[std::ilogb(reach)] = std::max(reaches[std::ilogb(reach)], reach);
  }
  std::vector<std::pair<double, IntPolygons>> found;
  IntPolygons all;
  for (const auto& [size, reach] : reaches) {
    ZR_StopIfAsked();
    IntPolygons gaps = ClipperBridge::FindGaps(area, reach);
    all.insert(all.end(), gaps.begin(), gaps.end());
    if (!gaps.empty()) found.emplace_back(reach, std::move(gaps));
  }
  if (found.empty()) return {};
  const IntPolygons cover = UniteStripes(FindNear(all, lines));
  std::vector<IntPolygons> covered;
  for (const auto& [reach, gaps] : found) {
    ZR_StopIfAsked();
    const IntPolygons open = ClipperBridge::CombinedArea(gaps, cover, BoolOp::Difference);
    const IntPolygons seen = ClipperBridge::GrownArea(open, -Seen::kSeam / 2);
    const IntPolygons acrossFromSeen = ClipperBridge::GrownArea(seen, Seen::kSeam / 2 + 2 * reach);
    covered.push_back(ClipperBridge::CombinedArea(gaps, acrossFromSeen, BoolOp::Difference));
  }
  return ClipperBridge::Unite(covered).value_or(IntPolygons());
}
