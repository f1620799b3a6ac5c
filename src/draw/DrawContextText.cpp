// Text: the selected font is part of cairo's state, so that Save and Restore keep it.
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <mutex>

#include "draw/DrawContext.h"
#include "draw/FontFace.h"

namespace {
// The size is kept in the font matrix; cairo's own standard is 10.
double SelectedSize(cairo_t* cairo) {
  cairo_matrix_t matrix;
  cairo_get_font_matrix(cairo, &matrix);
  return matrix.yy;
}

// Beyond what FreeType can render, cairo would paint nothing at all any more.
bool IsTooLarge(cairo_t* cairo) {
  constexpr double kLargest = 16000;  // pixels
  cairo_matrix_t matrix;
  cairo_get_matrix(cairo, &matrix);
  return !(SelectedSize(cairo) * std::max(std::hypot(matrix.xx, matrix.yx), std::hypot(matrix.xy, matrix.yy)) <
           kLargest);
}

FontFace::Line Shape(cairo_t* cairo, std::string_view text, double x, double y) {
  if (IsTooLarge(cairo)) return {};
  return FontFace::Of(cairo).Shape(text, SelectedSize(cairo), x, y);
}

// When one thread lets go of a font at a size while another one takes it up, cairo 1.16 ends the program. So only one
// thread at a time has any.
std::mutex g_sizedFonts;

// Calls for each run with its face selected. Its font at this size goes with the state in which it was used.
template <class Use>
void ForEachRun(cairo_t* cairo, const FontFace::Line& line, Use use) {
  const std::lock_guard lock(g_sizedFonts);
  for (const FontFace::Run& run : line.runs) {
    cairo_save(cairo);
    cairo_set_font_face(cairo, run.face->GetCairo());
    use(run.glyphs.data(), static_cast<int>(run.glyphs.size()));
    cairo_restore(cairo);
  }
}

void Show(cairo_t* cairo, const FontFace::Line& line) {
  ForEachRun(cairo, line, [cairo](const cairo_glyph_t* glyphs, int count) { cairo_show_glyphs(cairo, glyphs, count); });
}

CZR_DoubleRect InkOf(cairo_t* cairo, const FontFace::Line& line) {
  CZR_DoubleRect ink{};
  bool isFirst = true;
  ForEachRun(cairo, line, [&](const cairo_glyph_t* glyphs, int count) {
    cairo_text_extents_t box;
    cairo_glyph_extents(cairo, glyphs, count, &box);
    if (box.width <= 0 || box.height <= 0) return;
    const double left = glyphs[0].x + box.x_bearing, top = glyphs[0].y + box.y_bearing;
    const CZR_DoubleRect run{left, top, left + box.width, top + box.height};
    if (isFirst) ink = run;
    isFirst = false;
    ink.Include(run);
  });
  return ink;
}
}  // namespace

void CZR_DrawContext::SelectFont(const CZR_FontInfo& font) {
  static const cairo_font_options_t* const kUnhinted = [] {
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    return options;
  }();
  cairo_set_font_face(GetCairo(), FontFace::Find(font).GetCairo());
  cairo_set_font_size(GetCairo(), static_cast<double>(font.size));
  cairo_set_font_options(GetCairo(), kUnhinted);
}

void CZR_DrawContext::DrawText(std::string_view text, double x, double y) {
  if (!FontFace::IsSelectedIn(GetCairo())) SelectFont({});
  Show(GetCairo(), Shape(GetCairo(), text, x, y));
}

void CZR_DrawContext::DrawTextAligned(std::string_view text, const CZR_DoubleRect& rect, TextAlign align) {
  if (!FontFace::IsSelectedIn(GetCairo())) SelectFont({});
  const double share = align == TextAlign::Left ? 0 : align == TextAlign::Center ? 0.5 : 1;
  FontFace::Line line = Shape(GetCairo(), text, rect.left, rect.bottom);
  const double shift = (rect.Width() - line.advance) * share;
  for (FontFace::Run& run : line.runs)
    for (cairo_glyph_t& glyph : run.glyphs) glyph.x += shift;
  Show(GetCairo(), line);
}

std::optional<CZR_Point<long>> CZR_DrawContext::MeasureText(std::string_view text) const {
  if (!FontFace::IsSelectedIn(GetCairo())) return std::nullopt;
  const CZR_DoubleRect ink = InkOf(GetCairo(), Shape(GetCairo(), text, 0, 0));
  return CZR_Point<long>{static_cast<long>(ink.Width() + 1), static_cast<long>(ink.Height() + 1)};
}
