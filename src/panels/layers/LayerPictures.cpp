#include "panels/layers/LayerPictures.h"

#include "canvas/preview/VyrnObjectPreviewPainter.h"
#include "document/objects/TreeDrawing.h"
#include "ui/Theme.h"

namespace {

void DrawPicture(CZR_DrawContext& context, const CZR_VyrnObject& object) {
  constexpr std::size_t kMostMembers = 2000;  // in so few pixels, more of them look no different
  constexpr DrawFlags kLook =
      DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::Hidden | DrawFlags::Hairline;
  std::vector<const CZR_VyrnObject*> members;
  object.Walk([&members](const CZR_VyrnObject& one) {
    const bool isWhole = !one.IsContainer() || ZR_IsClipping(one);
    if (isWhole) members.push_back(&one);
    return !isWhole;
  });
  CZR_VyrnObjectPreviewPainter painter;
  for (std::size_t i = 0; i < members.size(); i += members.size() / kMostMembers + 1)
    painter.AddObject(*members[i], true);
  context.FillAll(0xFFFFFF);
  painter.Draw(context, ZR_Inset(context.GetRect(), 3), kLook);
}

}  // namespace

void LayerPictures::DrawPreview(CZR_DrawContext& context, const CZR_VyrnObject& object, double x, double y) {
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
  context.StrokeRect(ZR_Inset({x, y, x + kSize, y + kSize}, 0.5), ZR_GetTheme().line);
}

void LayerPictures::KeepOnly(LayerRows rows) {
  std::erase_if(m_pictures, [rows](const auto& picture) {
    return std::ranges::find(rows, picture.first, &LayerRow::id) == rows.end();
  });
}
