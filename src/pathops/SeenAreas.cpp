#include "pathops/SeenAreas.h"

#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/NearParts.h"

namespace Seen {

using ClipperBridge::AsLines, ClipperBridge::CombinedArea, ClipperBridge::LengthOf;

namespace {

constexpr double kNothing = 5 * kSeam * kClipperScale;  // steps of a line that do not count

bool IsShorter(const IntPolygons& area, const IntPolygons& lines) {
  return LengthOf(AsLines({area})) < LengthOf(lines) - kNothing;
}

// Whether a part of the ring runs out and back on the same way.
bool GoesBack(const IntPolygon& ring) {
  const auto united = ClipperBridge::Unite(std::array{IntPolygons{ring}});
  return united && IsShorter(*united, {ring});
}

// A stroked spike that goes out and back on the same way has no area, but is seen.
bool HasLinesBeside(const IntPolygons& area, const IntPolygons& lines) {
  const auto grown = ClipperBridge::Grow({area, {}}, {.distance = kSeam * kClipperScale});
  const auto beside = grown ? ClipperBridge::Combine({{}, lines}, *grown, BoolOp::Difference) : std::nullopt;
  return beside && LengthOf(beside->open) > kNothing;
}

// Gives a test: whether the area holds the first corner of a ring.
auto BeginsIn(const IntPolygons& area) {
  return [&area](const IntPolygon& ring) {
    const auto isAround = [&](const IntPolygon& edge) { return ClipperLib::PointInPolygon(ring.front(), edge) != 0; };
    return std::ranges::count_if(area, isAround) % 2 != 0;
  };
}

}  // namespace

Shape::Shape(CZR_VyrnObject& drawn, std::size_t number)
    : object(&drawn),
      group(number),
      color(ZR_GetOnlyColor(drawn)),
      hides(ZR_IsOpaque(drawn)),
      hasLine(ZR_HasLineOfItsOwn(drawn)),
      isByPen(ZR_IsDrawn(drawn)),
      hasOpenSide(!isByPen && ZR_HasOpenSide(drawn)),  // a pen leaves it open
      box(drawn.GetRenderPathList(RenderFlags::All).GetCurveBounds()) {}

// The shape cannot be cut as it is drawn where its outline crosses itself, as a star does that is drawn in one go, or
// where it runs out and back, as a circle's may do to its middle. Then the area's outline is shorter than what is
// drawn.
void Shape::Read() {
  const bool byWinding = ZR_FillsByWinding(*object, RenderFlags::All);  // then it is united as it is read
  auto figure = ClipperBridge::Read(*object, {.read = RenderFlags::All});
  std::optional<IntPolygons> united;
  if (figure) united = byWinding ? std::move(figure->closed) : ClipperBridge::Unite({&figure->closed, 1});
  if (united && IsSomething(*united)) area = std::move(*united);  // without an area, the shape is a line
  isChanged = hasOpenSide && !area.empty();
  if (isChanged || KeepsToItsLine()) return;
  const IntPolygons lines = ReadLines(*object);
  // Several rings that fill by even and odd are judged one by one: patches that touch in one shape stay apart.
  const bool isShorter = byWinding || lines.size() == 1 ? IsShorter(area, lines) : std::ranges::any_of(lines, GoesBack);
  isChanged = isShorter && !(hasLine && HasLinesBeside(area, lines));
}

double Shape::GetReach() const {
  return kSeam / 2 + (ZR_HasVisibleStroke(*object) ? object->GetOwn(Attributes::StrokeWidth) / 2 : 0);
}

bool Shape::IsPartWith(const Shape& other) const {
  return drawing && drawing == other.drawing && group == other.group && tool == other.tool && color &&
         color == other.color && !hasLine && !other.hasLine && !seen.empty() && !other.seen.empty();
}

bool Shape::MeltsInto(const Shape& behind) const {
  return color && color == behind.color && tool == behind.tool && (!hasLine || IsPartOfWhatIsBehind());
}

const CZR_DoubleRect& Line::GetBox() const { return object->GetRenderPathList(RenderFlags::All).GetCurveBounds(); }

bool Line::IsUnder(const Shape& shape) const {
  return shape.hides && shape.group == group && shape.object->GetTreeOrder() > object->GetTreeOrder();
}

bool Line::IsOnPart(const Shape& shape) const {
  return drawing && drawing == shape.drawing && shape.group == group && HasColorOf(shape);
}

void Line::EndUnder(const IntFigure& cover) {
  const IntPolygons whole = ReadLines(*object);
  auto rest = ClipperBridge::Combine({{}, whole}, cover, BoolOp::Difference);
  if (!rest || LengthOf(rest->open) > LengthOf(whole) - kSeam * kClipperScale) return;
  std::erase_if(rest->open, [](const IntPolygon& part) { return LengthOf({part}) < kSeam * kClipperScale; });
  seen = ClipperBridge::NewShape({{}, std::move(rest->open)}, true, {object});
  if (*seen) ZR_TakePlaceOf(*object, **seen);
}

bool IsSomething(const IntPolygon& polygon) {
  const CZR_DoubleRect box = ClipperBridge::BoxOf(polygon);
  return std::abs(ClipperLib::Area(polygon)) > kSeam * kClipperScale * std::max(box.Width(), box.Height()) / 2;
}
bool IsSomething(const IntPolygons& area) {
  return std::ranges::any_of(area, [](const IntPolygon& polygon) { return IsSomething(polygon); });
}

bool Overlap(const IntPolygons& area, const Shape& shape) {
  return IsSomething(CombinedArea(ZR_GetNear(area, shape.box), shape.area, BoolOp::Intersection));
}

// This takes less time than to intersect them.
bool AreApart(const IntPolygons& a, const IntPolygons& b) {
  return std::ranges::none_of(a, BeginsIn(b)) && std::ranges::none_of(b, BeginsIn(a)) && !ZR_MayMeet(a, b, 0);
}

bool LiesWellIn(const IntPolygons& area, const IntPolygons& ground, double apart) {
  if (!std::ranges::all_of(area, BeginsIn(ground)) || std::ranges::any_of(ground, BeginsIn(area))) return false;
  if (!ZR_MayMeet(area, ground, apart)) return true;  // most do not, and this is quick
  const IntPolygons grown = ClipperBridge::GrownArea(area, apart);
  return !grown.empty() && CombinedArea(grown, ground, BoolOp::Difference).empty();
}

IntPolygons ReadLines(const CZR_VyrnObject& object) {
  return AsLines(ClipperBridge::Read(object, {.read = RenderFlags::All, .asLines = true}).value_or(IntFigure()));
}

std::optional<IntFigure> UniteNear(std::span<const IntPolygons* const> areas, const CZR_DoubleRect& box,
                                   double growth) {
  std::vector<IntPolygons> near;
  for (const IntPolygons* const area : areas) near.push_back(ZR_GetNear(*area, box));
  const auto united = ClipperBridge::Unite(near);
  return united ? ClipperBridge::Grow({*united, {}}, {.distance = growth * kClipperScale}) : std::nullopt;
}

}  // namespace Seen
