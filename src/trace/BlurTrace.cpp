#include "trace/BlurTrace.h"

#include <cmath>

#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "geometry/Lines.h"
#include "raster/VyrnObjectImage.h"
#include "raster/filters/Blur.h"
#include "trace/TracedShape.h"

namespace {

constexpr double kMargin = 50, kBlurRadius = 5;  // a pixel is a unit
constexpr int kInkLevel = 220;

// Paints pictures with transparent parts all black: what they show belongs to the shape, also where it is white.
void PaintCutOutPictures(std::span<const CZR_VyrnObject* const> objects, CZR_DrawContext& context) {
  const auto isAnother = [](const CZR_VyrnObject& leaf) {
    const CZR_VyrnObjectImage* const image = ZR_AsImage(leaf);
    return !image || !image->GetPicture()->HasHoles();
  };
  context.PushGroup();
  for (const CZR_VyrnObject* object : objects)
    ZR_DrawTree(*object, context, DrawFlags::Fill | DrawFlags::Members, {}, isAnother);
  DrawPattern mask = context.PopGroup();
  context.PushGroup();
  context.FillAll(0);
  context.PopGroupAndMask(std::move(mask));
}

CZR_Image RenderBlurred(std::span<const CZR_VyrnObject* const> objects, Point origin, long width, long height) {
  CZR_DrawContext context;
  if (!context.CreateSurface(width, height, SurfaceKind::Rgb) || context.GetRect() != CZR_Rect{0, 0, width, height})
    return {};
  context.FillAll(0xFFFFFF);
  context.Translate(-origin.x, -origin.y);
  const CZR_Color black;
  const DrawFlags flags =
      DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::CallerFill | DrawFlags::CallerStroke;
  for (const CZR_VyrnObject* object : objects) ZR_DrawTree(*object, context, flags, {.fill = &black, .stroke = &black});
  PaintCutOutPictures(objects, context);
  return ZR_GaussianBlur(context.CreateImage(), kBlurRadius);
}

}  // namespace

ObjectPtr ZR_BlurTrace(std::span<const CZR_VyrnObject* const> objects) {
  if (objects.empty()) return nullptr;
  CZR_DoubleRect box = objects[0]->GetBounds();
  for (const CZR_VyrnObject* object : objects) box.Include(object->GetBounds());
  if (!ZR_IsFinite(box)) return nullptr;
  const Point origin{std::trunc(box.left - kMargin), std::trunc(box.top - kMargin)};
  const CZR_Image blurred =
      RenderBlurred(objects, origin, std::lround(box.Width() + 2 * kMargin), std::lround(box.Height() + 2 * kMargin));
  ObjectPtr shape = ZR_TraceShape(ZR_InkOf(blurred, kInkLevel), {.cornerThreshold = ZR_CornerThreshold(60)});
  if (!shape) return nullptr;
  shape->SetStrokeType(StrokeType::None);
  shape->ApplyMatrix(CZR_Matrix::Translation(origin.x, origin.y), TransformFlags::Bake);
  return shape;
}
