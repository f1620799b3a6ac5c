/*
 * Collects the outlines of the letters in one path list and only then paints them, in a single
 * fill or stroke, clipped to the rectangle and a little above it.
 */
#include "text/FontSample.h"

#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "geometry/VyrnPathList.h"

void ZR_DrawFontSample(CZR_DrawContext& context, const CZR_VyrnFontRef& font, const CZR_Rect& rect,
                       const CZR_Color& color, double size, std::u16string_view words) {
  constexpr double kAboveBottom = 4;
  const FontFace* const face = rect.Width() > 0 && rect.Height() > 0 && !font.IsMissing() ? font.GetFace() : nullptr;
  if (!face) return;
  const bool isFile = font.GetSource() == CZR_VyrnFontRef::Source::File;
  const auto contours = font.IsOpenPath() ? FontFace::Contours::Open : FontFace::Contours::Closed;
  CZR_VyrnPathList outline;
  Point at{double(rect.left), rect.bottom - kAboveBottom};
  if (words.empty()) words = isFile ? u"abcdeABCDE" : u"ABCDEabcde";  // lists have always told them apart so
  for (const char16_t character : words) {
    // A character without a result leaves the pen where it is, so the next one takes its place.
    if (const auto sign = face->AddOutline(character, contours, size * rect.Height(), at, outline))
      at.x += sign->advance;
  }
  context.Save();
  // The top moves up by 4 and the height grows by 4, so the bottom stays: a rectangle from 10 to
  // 30 is clipped to 6 to 30.
  context.ClipRect(rect.left, rect.top - kAboveBottom, rect.Width(), rect.Height() + kAboveBottom);
  for (const auto& path : outline.GetPaths()) ZR_AddPath(context, *path);
  context.SetColor(color);
  context.SetFillRule(0);
  context.SetLineWidth(1);
  if (font.IsOpenPath())
    context.Stroke();
  else
    context.Fill();
  context.Restore();
}
