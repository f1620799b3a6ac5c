#include "output/Shading.h"

#include "core/threads/Stopping.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"
#include "geometry/Lines.h"
#include "pathops/CutLook.h"
#include "pathops/NearParts.h"
#include "pathops/SeenShapes.h"

namespace {

constexpr float kSeen = 0.1F;  // opacity

Point PointAt(const ClipperLib::IntPoint& at) { return Point{double(at.X), double(at.Y)} * (1 / kClipperScale); }

bool Fades(const CZR_VyrnObject* object) {
  const GradientPtr& gradient = object->GetOwn(Attributes::Gradient);
  return ZR_IsCutArea(*object) && !ZR_HasVisibleStroke(*object) &&
         object->GetOwn(Attributes::FillType) == FillType::Gradient && gradient &&
         std::ranges::any_of(gradient->GetStops(), [](const auto& stop) { return stop.m_fOpacity < kSeen; });
}

// The circles of a radial ramp are taken to have one center.
float OpacityAt(const CZR_VyrnGradient& gradient, Point at) {
  const GradientPoints& ramp = gradient.m_displayed;
  const Point way = ramp.end - ramp.start;
  double offset = ZR_Dot(at - ramp.start, way) / ZR_Dot(way, way);
  if (gradient.m_nType == CZR_VyrnGradient::kRadial) {
    auto [start, end, startRadius, endRadius, matrix] = ramp.GetCircles();
    matrix.Invert();
    offset = (ZR_Distance(matrix.TransformPoint(at), end) - startRadius) / (endRadius - startRadius);
  }
  const std::vector<CZR_VyrnGradientStop>& stops = gradient.GetStops();
  const auto next = std::ranges::find_if(stops, [offset](const auto& stop) { return stop.m_fOffset >= offset; });
  if (next == stops.begin() || next == stops.end()) return (next == stops.end() ? stops.back() : *next).m_fOpacity;
  const CZR_VyrnGradientStop& last = *(next - 1);
  return std::lerp(last.m_fOpacity, next->m_fOpacity,
                   (float(offset) - last.m_fOffset) / (next->m_fOffset - last.m_fOffset));
}

const CZR_DoubleRect& BoxOf(const CZR_VyrnObject& object) {
  return object.GetRenderPathList(RenderFlags::All).GetCurveBounds();
}

// Whether the user sees where the shape ends: its outline runs beside the solid area, and it has not faded there.
bool HasEdge(const CZR_VyrnObject& shape, const IntPolygons& solid) {
  constexpr double kWithin = 0.4;   // units: many end where the shape ends that they lie on
  constexpr double kNothing = 0.1;  // of the outline
  const auto area = ClipperBridge::ReadUnited({&shape});
  if (!area) return true;
  const IntPolygons outline = ClipperBridge::AsLines({ClipperBridge::GrownArea(area->closed, -kWithin)});
  const auto beside = ClipperBridge::Combine({{}, outline}, {solid, {}}, BoolOp::Difference);
  if (!beside) return true;
  const CZR_VyrnGradient& gradient = *shape.GetOwn(Attributes::Gradient);
  double seen = 0;  // units of the outline
  for (const IntPolygon& line : beside->open) {
    for (std::size_t i = 1; i < line.size(); ++i) {
      constexpr int kParts = 8;  // of a line; the middle of each tells for all of it
      const Point from = PointAt(line[i - 1]), way = PointAt(line[i]) - from;
      for (int k = 0; k < kParts; ++k) {
        const Point middle = from + way * ((k + 0.5) / kParts);
        if (OpacityAt(gradient, middle) >= kSeen) seen += ZR_Length(way) / kParts;
      }
    }
  }
  return seen * kClipperScale > kNothing * ClipperBridge::LengthOf(outline);
}

}  // namespace

std::unordered_map<const CZR_VyrnObject*, ObjectPtr> ZR_FindShading(ObjectSpan objects) {
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> found;
  PieceList fading, solid;
  std::ranges::copy_if(objects, std::back_inserter(fading), Fades);
  std::ranges::copy_if(objects, std::back_inserter(solid), [](const auto* object) { return ZR_HidesOthers(*object); });
  if (fading.empty() || solid.empty()) return found;
  std::erase_if(solid, [&fading](const CZR_VyrnObject* shape) {
    return std::ranges::none_of(fading, [shape](const auto* on) { return BoxOf(*on).Overlaps(BoxOf(*shape)); });
  });
  const auto area = ClipperBridge::ReadUnited(solid);
  for (const CZR_VyrnObject* const shape : fading) {
    ZR_StopIfAsked();
    const bool isShading = area && !HasEdge(*shape, ZR_GetNear(area->closed, BoxOf(*shape)));
    if (isShading) found[shape] = nullptr;  // nothing is cut in its place
  }
  return found;
}
