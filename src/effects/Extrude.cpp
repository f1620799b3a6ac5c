#include "effects/Extrude.h"

#include <array>
#include <atomic>

#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "geometry/Lines.h"
#include "pathops/Booleans.h"
#include "trace/core/Trace.h"

namespace {

constexpr int kByWinding = 0, kEvenOdd = 1;

// Paints the sides between front and back. All run the same way round and are filled at once, or there would be seams
// between them that are traced as holes.
void PaintSides(CZR_DrawContext& context, const CZR_VyrnPathList& front, const PointMap& toBack) {
  for (const auto& path : front.GetPaths()) {
    const std::vector<Point> line = path->Flatten({.step = 2});
    for (std::size_t i = 1; i < line.size(); ++i) {
      std::array face{line[i - 1], line[i], toBack(line[i]), toBack(line[i - 1])};
      if (ZR_Cross(face[2] - face[0], face[3] - face[1]) < 0) std::ranges::reverse(face);
      context.MoveTo(face[3].x, face[3].y);
      for (const Point& corner : face) context.LineTo(corner.x, corner.y);
    }
  }
  context.SetFillRule(kByWinding);
  context.Fill();
}

// A pixel a unit, unless the picture would be larger than cairo or the memory allows.
double FindScale(const CZR_DoubleRect& box) {
  constexpr double kLongestSide = 30'000, kMostPixels = 100e6;
  return std::min(
      {1., kLongestSide / std::max(box.Width(), box.Height()), std::sqrt(kMostPixels / (box.Width() * box.Height()))});
}

// Gives the outline of what is painted, in pixels. Null: it has failed.
ObjectPtr TracePicture(CZR_DrawContext& picture) {
  constexpr std::uint8_t kHalfCovered = 128;
  picture.Flush();
  BitPlane ink(picture.GetPixelWidth(), picture.GetPixelHeight());
  ink.AddInk([pixels = picture.GetPixelData(), stride = picture.GetStride()](long x, long y) {
    return pixels[y * stride + x] >= kHalfCovered;
  });
  ObjectPtr outline = ZR_NewShape();
  const bool isTraced = ZR_Trace(ink, outline->GetPathList(), {.cornerThreshold = ZR_CornerThreshold(60)});
  return isTraced ? std::move(outline) : nullptr;
}

// Paints the front and the sides, and traces the picture. Null: the projection is not defined for the object, or goes
// too far out.
ObjectPtr ExtrudeObject(const CZR_VyrnObject& object, const PointMap& toBack) {
  const ObjectPtr outline = ZR_NewShape();
  ZR_AddOutline(object, *outline);
  const CZR_VyrnPathList& front = outline->GetPathList();
  CZR_DoubleRect box = front.GetNodeBounds();
  // The projection only moves and shrinks, so two corners tell where the back's box lies.
  for (const Point corner : {Point{box.left, box.top}, Point{box.right, box.bottom}}) {
    const Point back = toBack(corner);
    if (!ZR_IsWithinReach({corner.x, corner.y, back.x, back.y})) return nullptr;
    box.Include(back);
  }
  box = {std::floor(box.left) - 2, std::floor(box.top) - 2, box.right + 2, box.bottom + 2};
  const double scale = FindScale(box);

  CZR_DrawContext picture;
  if (!picture.CreateSurface(long(box.Width() * scale) + 1, long(box.Height() * scale) + 1, SurfaceKind::Mask))
    return nullptr;
  picture.Scale(scale, scale);
  picture.Translate(-box.left, -box.top);
  PaintSides(picture, front, toBack);
  for (const auto& path : front.GetPaths()) ZR_AddPath(picture, *path);
  picture.SetFillRule(ZR_FillsByWinding(*outline, RenderFlags::None) ? kByWinding : kEvenOdd);
  picture.Fill();

  ObjectPtr solid = TracePicture(picture);
  if (!solid) return nullptr;
  CZR_VyrnPathList& traced = solid->GetPathList();
  traced.MapPoints([&](Point at) { return at * (1 / scale) + Point{box.left, box.top}; });
  traced.CommitPositions();
  traced.UpdateBoundsAndNotify();
  ZR_MergeDataIds(*solid, object);
  return solid;
}

Backdrop ExtrudeAll(ObjectSpan pieces, const PointMap& toBack) {
  std::atomic<bool> hasNoImage = false;
  ObjectPtr all = ZR_UniteNear(pieces, [&](const CZR_VyrnObject& piece) {
    ObjectPtr solid = ExtrudeObject(piece, toBack);
    if (!solid) hasNoImage = true;
    return solid;
  });
  if (hasNoImage) return {.fault = Fx::Fault::NoImage};
  if (!all) return {.fault = Fx::Fault::NothingLeft};
  return {std::move(all)};
}

}  // namespace

PointMap ZR_MakeProjection(const CZR_VyrnFxExtrudeParams& params, const CZR_DoubleRect& box) {
  const Point point =
      Point{params.pointX, params.pointY} * kUnitsPerInch + (params.relativeToCenter ? box.Center() : Point{});
  const double shrink = params.relativeToCenter ? 1 / (1 + params.length) : 1;
  return [shrink, shift = point * params.length](Point at) { return (at + shift) * shrink; };
}

Backdrop ZR_MakeBackdrop(const CZR_VyrnFxExtrudeParams& params, Foreground& foreground, Purpose purpose) {
  if (foreground.GetPieces().empty()) return {.fault = Fx::Fault::NoOutline};
  // Only these values shape the solid: with other colours, the last one is given again.
  const Backdrop& solid = foreground.GetSolid(
      {params.pointX, params.pointY, params.length, double(params.relativeToCenter)},
      [&] { return ExtrudeAll(foreground.GetPieces(), ZR_MakeProjection(params, foreground.GetBounds())); });
  if (!solid.object) return {.fault = solid.fault};
  const bool isResult = purpose == Purpose::Result, isCut = isResult && params.mergeWithSource;
  ObjectPtr all = isCut ? foreground.RemoveFrom(*solid.object) : ZR_CopyAsSeen(*solid.object);
  if (!all) return {.fault = Fx::Fault::NothingLeft};
  if (isResult && !isCut) ZR_SimplifyUnion(*all);
  all->SetStrokeType(StrokeType::Color);
  all->SetFillType(params.outlineOnly ? FillType::None : FillType::Color);
  all->SetFillColor(params.color);
  all->SetStrokeColor(params.color);
  all->SetName("3D Extrude");
  return {std::move(all)};
}
