#include "panels/layers/LayerPictures.h"

#include <cmath>
#include <set>

#include "canvas/preview/VyrnObjectPreviewPainter.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectShape.h"
#include "geometry/Lines.h"
#include "ui/Theme.h"

namespace {

constexpr std::size_t kMostPoints = 5000;  // of an object

// A traced photograph would take seconds to draw. Its picture in the list is made of fewer points, as many as so few
// pixels can show, and at most kMostPoints: where long lines cross each other, time grows with their square.
ObjectPtr Coarsened(const CZR_VyrnObject& object) {
  // The longer side is split into 52 steps, two for each point of kSize: an object 5200 wide has a
  // step of 100.
  const double step = std::max(object.GetBounds().Width(), object.GetBounds().Height()) / (2 * LayerPictures::kSize);
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  std::set<std::pair<long, long>> specks;  // of all tiny shapes in one pixel, one is drawn
  for (const auto& path : object.GetRenderPathList(RenderFlags::All).GetPaths()) {
    const CZR_DoubleRect& box = path->GetCurveBounds();
    if (std::max(box.Width(), box.Height()) < 2 * step) {
      // The corner is rounded to whole steps. With a step of 100, corners at 130 and 90 both give
      // 1, so the second speck is left out.
      if (specks.emplace(std::lround(box.left / step), std::lround(box.top / step)).second)
        shape->GetPathList().AddRect(box);
      continue;
    }
    std::vector<Point> points;
    for (const CZR_VyrnPathPoint* const node : path->GetPoints()) {
      // Measured from the last point kept, not from the last node, so a long run of close nodes
      // still leaves a point at every step.
      if (points.empty() || ZR_Distance(points.back(), node->position) >= step) points.push_back(node->position);
    }
    // Up to 4999 points the stride is 1. With 12000 it is 12000 / 5000 + 1 = 3, and 4000 points
    // remain.
    for (std::size_t i = 0; i < points.size(); i += points.size() / kMostPoints + 1)
      shape->GetPathList().LineTo(points[i].x, points[i].y);
    shape->GetPathList().EndPath(path->IsClosed() ? PathEnd::Close : PathEnd::Open);
  }
  ZR_CopyStyleTo(object, *shape);
  ZR_CopyFillingTo(object, *shape, RenderFlags::All);
  return shape;
}

void DrawPicture(CZR_DrawContext& context, const CZR_VyrnObject& object) {
  constexpr std::size_t kMostMembers = 2000;  // in so few pixels, more members look no different
  constexpr DrawFlags kLook =
      DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::Hidden | DrawFlags::Hairline;
  std::vector<const CZR_VyrnObject*> members;
  // The walk goes into plain containers only. A clipping one is taken whole, since its members
  // alone would be drawn without the clipping.
  object.Walk([&members](const CZR_VyrnObject& one) {
    const bool isWhole = !one.IsContainer() || ZR_IsClipping(one);
    if (isWhole) members.push_back(&one);
    return !isWhole;
  });
  CZR_VyrnObjectPreviewPainter painter;
  // Owns the coarse shapes until the painter has drawn them; their addresses stay the same when
  // the vector grows.
  std::vector<ObjectPtr> standIns;
  for (std::size_t i = 0; i < members.size(); i += members.size() / kMostMembers + 1) {
    const bool isFine =
        !members[i]->IsGroup() && members[i]->GetRenderPathList(RenderFlags::All).GetPointCount() > kMostPoints;
    painter.AddObject(isFine ? *standIns.emplace_back(Coarsened(*members[i])) : *members[i], true);
  }
  context.FillAll(0xFFFFFF);
  painter.Draw(context, ZR_Inset(context.GetRect(), 3), kLook | ZR_FlagsToShowCutLine(object));
}

}  // namespace

void LayerPictures::DrawPreview(CZR_DrawContext& context, const CZR_VyrnObject& object, double x, double y) {
  // On first use this makes an entry without a surface, which counts as not current below.
  Picture& picture = m_pictures[object.GetId()];
  const double scale = context.GetDeviceScale();
  const bool isCurrent = picture.surface.HasSurface() && picture.surface.GetDeviceScale() == scale &&
                         picture.stamp == object.GetChangeStamp() && picture.bounds == object.GetBounds();
  if (!isCurrent && picture.surface.CreateSurface(kSize, kSize, SurfaceKind::Rgb, scale)) {
    picture.stamp = object.GetChangeStamp();
    picture.bounds = object.GetBounds();
    DrawPicture(picture.surface, object);
  }
  picture.surface.DrawTo(context, x, y);
  context.SetLineWidth(1);
  // Inset by half the line's width, so the frame stays within the picture's square.
  context.StrokeRect(ZR_Inset({x, y, x + kSize, y + kSize}, 0.5), ZR_GetTheme().line);
}

// Empty rows drop every picture.
void LayerPictures::KeepOnly(LayerRows rows) {
  std::erase_if(m_pictures, [rows](const auto& picture) {
    return std::ranges::find(rows, picture.first, &LayerRow::id) == rows.end();
  });
}
