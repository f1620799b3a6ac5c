#include "output/CoveredGaps.h"

#include <cmath>
#include <map>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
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
  std::optional<IntPolygons> cover;
  std::vector<IntPolygons> covered;
  for (const auto& [size, reach] : reaches) {
    ZR_StopIfAsked();
    const IntPolygons gaps = ClipperBridge::FindGaps(area, reach);
    if (gaps.empty()) continue;
    if (!cover) cover = UniteStripes(lines);
    const IntPolygons open = ClipperBridge::CombinedArea(gaps, *cover, BoolOp::Difference);
    const IntPolygons seen = ClipperBridge::GrownArea(open, -Seen::kSeam / 2);
    const IntPolygons acrossFromSeen = ClipperBridge::GrownArea(seen, Seen::kSeam / 2 + 2 * reach);
    covered.push_back(ClipperBridge::CombinedArea(gaps, acrossFromSeen, BoolOp::Difference));
  }
  return ClipperBridge::Unite(covered).value_or(IntPolygons());
}
