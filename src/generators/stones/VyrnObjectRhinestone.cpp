#include "generators/stones/VyrnObjectRhinestone.h"

#include <cairo.h>

#include "document/objects/ObjectMarkers.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/verbs/Grouping.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "generators/stones/Shapes.h"

ObjectPtr CZR_VyrnObjectRhinestone::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CZR_VyrnObjectShape::Duplicate(what, properties);
  auto& stones = static_cast<CZR_VyrnObjectRhinestone&>(*copy);
  stones.m_settings = m_settings;
  stones.m_shape = m_shape;
  stones.isSingle = isSingle;
  return copy;
}

void CZR_VyrnObjectRhinestone::SetRhinestoneSettings(const CZR_VyrnRhinestoneSettings& settings) {
  m_settings = settings;
  m_shape = ZR_FindStoneShape(settings.stone);
}

void CZR_VyrnObjectRhinestone::AddStones(std::span<const Point> centers) {
  const double radius = m_settings.GetDiameter() / 2;
  for (const auto [x, y] : centers) GetPathList().AddEllipse({x - radius, y - radius, x + radius, y + radius});
}

bool CZR_VyrnObjectRhinestone::CanBeCut() const {
  const CutDrawType type = GetOwn(Attributes::CutDrawType);
  if (!IsVisible() || type == CutDrawType::PrintCutPrint || type == CutDrawType::None) return false;
  return isSingle || GetPathList().HasDrawablePath();
}

void CZR_VyrnObjectRhinestone::Transform(const CZR_Matrix& matrix, TransformFlags flags) {
  const double x = std::abs(matrix.m[0][0]), y = std::abs(matrix.m[1][1]);
  if (x == y || matrix.m[0][1] != 0 || matrix.m[1][0] != 0) return CZR_VyrnObjectShape::Transform(matrix, flags);
  const double factor = std::abs(x - 1) > std::abs(y - 1) ? x : y;  // the one that changes more counts for both
  CZR_Matrix even = CZR_Matrix::Scaling(std::copysign(factor, matrix.m[0][0]), std::copysign(factor, matrix.m[1][1]));
  const Point center = GetAccumulatedMatrix().TransformPoint(GetPathList().GetOriginalBounds().Center());
  const Point shift = matrix.TransformPoint(center) - even.TransformPoint(center);
  even.Translate(shift.x, shift.y);
  CZR_VyrnObjectShape::Transform(even, flags);
}

static bool IsPale(const CZR_Color& color) {
  const ZR_RGBA rgb(color.GetPacked());
  return std::min({rgb.red, rgb.green, rgb.blue}) > 204;
}

using Holes = std::span<const CZR_VyrnPath* const>;

static std::vector<const CZR_VyrnPath*> FindSeen(const CZR_DrawContext& context, const CZR_VyrnPathList& holes) {
  CZR_DoubleRect clip;
  cairo_clip_extents(context.GetCairo(), &clip.left, &clip.top, &clip.right, &clip.bottom);
  const double reach = 5 / context.GetScale();  // the lines of holes reach so far beyond them
  clip = {clip.left - reach, clip.top - reach, clip.right + reach, clip.bottom + reach};
  std::vector<const CZR_VyrnPath*> seen;
  for (const auto& hole : holes.GetPaths())
    if (clip.Overlaps(hole->GetCurveBounds())) seen.push_back(hole.get());
  return seen;
}

using Outline = std::vector<std::vector<Point>>;

static std::vector<Outline> ReadOutlines(const CZR_VyrnObject& clip) {
  std::vector<Outline> outlines;
  clip.Walk([&outlines](const CZR_VyrnObject& leaf) {
    if (leaf.IsGroup()) return;
    Outline& rings = outlines.emplace_back();
    ZR_VisitDrawnPaths(leaf, [&rings](const CZR_VyrnPath& path) { rings.push_back(path.Flatten({.step = 2})); });
  });
  return outlines;
}

// Whether the point is inside by the even-odd rule.
static bool IsInside(const Outline& rings, Point at) {
  return std::ranges::count_if(rings, [at](const auto& ring) { return ZR_PolygonContains(ring, at); }) % 2 == 1;
}

// Drops the stones that a clip cuts into, as they are not cut either: half a hole holds no stone. A mask has no edge
// that could cut into them.
static void DropCutOff(std::vector<const CZR_VyrnPath*>& holes, const CZR_VyrnObject& owner) {
  for (const CZR_VyrnObject* member = &owner; member->GetParent() && !holes.empty(); member = member->GetParent()) {
    const CZR_VyrnObject& group = *member->GetParent();
    const CZR_VyrnObject& clip = *group.GetChildren().back();
    if (group.GetOwn(Attributes::ClipMode) != ClipMode::Path || &clip == member) continue;
    const std::vector<Outline> outlines = ReadOutlines(clip);
    const auto isShown = [&outlines](Point at) {
      return std::ranges::any_of(outlines, [at](const Outline& rings) { return IsInside(rings, at); });
    };
    std::erase_if(holes, [&isShown](const CZR_VyrnPath* hole) {
      return !std::ranges::all_of(hole->Flatten({.step = 2}), isShown);
    });
  }
}

// Draws one stone and copies its pixels, as all are alike: a shirt has thousands. Gives false when they are too large
// on the screen for that.
static bool Stamp(CZR_DrawContext& context, Holes holes, const std::function<void(CZR_DrawContext&, Holes)>& draw) {
  constexpr double kLargest = 24, kMargin = 6;  // pixels
  if (holes.empty()) return true;
  const CZR_DoubleRect& first = holes.front()->GetCurveBounds();
  const double scale = context.GetScale() * context.GetDeviceScale();
  const double pixels = std::max(first.Width(), first.Height()) * scale, side = std::ceil(pixels) + kMargin;
  CZR_DrawContext stamp;
  if (!(pixels <= kLargest) || !stamp.CreateSurface(long(side), long(side), SurfaceKind::Argb)) return false;
  stamp.Translate(side / 2, side / 2);
  stamp.Scale(scale, scale);
  stamp.Translate(-first.Center().x, -first.Center().y);
  draw(stamp, holes.first(1));
  context.Save();
  context.Scale(1 / scale, 1 / scale);
  for (const CZR_VyrnPath* hole : holes) {
    const Point at = hole->GetCurveBounds().Center() * scale;
    stamp.DrawTo(context, at.x - side / 2, at.y - side / 2);
  }
  context.Restore();
  return true;
}

namespace {

struct StoneLook {
  const CZR_VyrnObject& object;
  const StoneShape* shape;  // null: only the holes are drawn
  DrawFlags flags;
  const CZR_Color &fill, &stroke;
  double lineWidth;
};

void DrawStones(CZR_DrawContext& context, Holes holes, const StoneLook& look) {
  const auto has = [&look](DrawFlags flag) { return HasAny(look.flags, flag); };
  std::vector<CZR_DoubleRect> boxes;
  for (const CZR_VyrnPath* hole : holes) {
    boxes.push_back(hole->GetCurveBounds());
    ZR_AddPath(context, *hole);
  }
  if (has(DrawFlags::PathOnly)) return;
  context.Save();
  context.SetLineWidth(look.lineWidth);
  context.SetColor(has(DrawFlags::OutlineAll) && IsPale(look.fill) ? CZR_Color() : look.stroke);
  if (has(DrawFlags::CutPreview)) ZR_PrepareCutPreview(context, look.object, look.flags, 1);
  context.Stroke();
  if (look.shape && has(DrawFlags::Fill) && !has(DrawFlags::NoRhinestones | DrawFlags::OutlineAll))
    look.shape->Draw(context, boxes, &look.fill);
  context.Restore();
}

}  // namespace

void CZR_VyrnObjectRhinestone::Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const {
  const auto has = [flags](DrawFlags flag) { return HasAny(flags, flag); };
  const bool isResult = GetEffectOwner();  // true: the effect's owner hands its colors in
  // A template that has an effect shows that one's result in place of stones.
  const bool isPlain = has(DrawFlags::PathOnly | DrawFlags::Nodes | DrawFlags::Hidden) || GetEffectObject();
  if (!isResult && isPlain) return CZR_VyrnObjectShape::Draw(context, flags, colors);
  if (ZR_IsLeftOut(*this, flags) || !has(DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::CutPreview)) return;
  const auto isGiven = [&](DrawFlags flag) { return isResult || has(flag); };
  const CZR_Color* const givenFill = isGiven(DrawFlags::CallerFill) ? colors.fill : nullptr;
  const CZR_Color* const givenStroke = isGiven(DrawFlags::CallerStroke) ? colors.stroke : nullptr;
  const CZR_Color& fill = givenFill ? *givenFill : GetOwn(Attributes::FillColor);
  const CZR_Color& stroke = givenStroke ? *givenStroke : GetOwn(Attributes::StrokeColor);

  const double linePixels = has(DrawFlags::PreviewFill) ? 0.5 : 1;  // on the mat, they have always been thinner
  const StoneLook look{*this, m_shape, flags, fill, stroke, linePixels / context.GetScale()};
  const auto draw = [&look](CZR_DrawContext& target, Holes holes) { DrawStones(target, holes, look); };
  std::vector<const CZR_VyrnPath*> seen = FindSeen(context, GetPathList());
  const CZR_VyrnObject* const source = isResult ? GetEffectOwner() : this;
  DropCutOff(seen, *source);
  // One stone is drawn and stamped for all, unless the picture must be exact, or the holes of a finished template may
  // differ.
  const bool isExact = !isResult || has(DrawFlags::FullResolution | DrawFlags::PathOnly | DrawFlags::CutPreview);
  if (isExact || !Stamp(context, seen, draw)) draw(context, seen);
}
