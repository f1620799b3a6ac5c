// Surfaces, drawing state, paths and painting.
#include "draw/DrawContext.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <tuple>

#include "core/LargePages.h"
#include "draw/VyrnGradient.h"

namespace {
constexpr long kLargestSide = 0x7FFF;
constexpr double kNothing = 1e-6;            // cairo paints nothing any more after a scale of 0
constexpr cairo_user_data_key_t kSurface{};  // under it, the cairo context names our own surface

cairo_format_t FormatOf(SurfaceKind kind) {
  switch (kind) {
    case SurfaceKind::Argb:
      return CAIRO_FORMAT_ARGB32;
    case SurfaceKind::Rgb:
      return CAIRO_FORMAT_RGB24;
    case SurfaceKind::Mask:
      return CAIRO_FORMAT_A8;
  }
  return CAIRO_FORMAT_INVALID;
}

long PixelsOf(long units, double deviceScale) {
  return std::clamp(std::lround(std::ceil(static_cast<double>(units) * deviceScale)), 1L, kLargestSide);
}
}  // namespace

void PatternDeleter::operator()(cairo_pattern_t* pattern) const { cairo_pattern_destroy(pattern); }
void CZR_DrawContext::CairoDeleter::operator()(cairo_t* cairo) const { cairo_destroy(cairo); }

cairo_t* CZR_DrawContext::Inert() { return cairo_create(nullptr); }  // static in cairo: nothing to free

CZR_DrawContext::CZR_DrawContext(cairo_t* target) : m_cairo(target ? cairo_reference(target) : nullptr) {
  if (target) cairo_set_fill_rule(target, CAIRO_FILL_RULE_EVEN_ODD);
}

bool CZR_DrawContext::CreateSurface(long width, long height, SurfaceKind kind, double deviceScale) {
  width = std::clamp(width, 1L, kLargestSide);
  height = std::clamp(height, 1L, kLargestSide);
  if (m_cairo && std::tie(width, height, kind, deviceScale) == std::tie(m_width, m_height, m_kind, m_deviceScale))
    return true;
  m_cairo.reset();
  m_width = m_height = 0;
  cairo_surface_t* surface = cairo_image_surface_create(FormatOf(kind), static_cast<int>(PixelsOf(width, deviceScale)),
                                                        static_cast<int>(PixelsOf(height, deviceScale)));
  const bool made = cairo_surface_status(surface) == CAIRO_STATUS_SUCCESS;
  if (made) {
    ZR_UseLargePages(cairo_image_surface_get_data(surface),
                     std::size_t(cairo_image_surface_get_stride(surface)) * cairo_image_surface_get_height(surface));
    cairo_surface_set_device_scale(surface, deviceScale, deviceScale);
    m_cairo.reset(cairo_create(surface));
    cairo_set_user_data(GetCairo(), &kSurface, surface, nullptr);  // cairo forgets its target after an error
    cairo_set_fill_rule(GetCairo(), CAIRO_FILL_RULE_EVEN_ODD);
    std::tie(m_width, m_height, m_kind, m_deviceScale) = std::tie(width, height, kind, deviceScale);
  }
  cairo_surface_destroy(surface);
  return made;
}

namespace {
// Null over somebody else's context: its pixels are not ours to touch. After an error in cairo, what was painted before
// is still there.
cairo_surface_t* OwnSurface(const CZR_DrawContext& context) {
  if (!context.HasSurface() || context.GetRect().right <= 0) return nullptr;
  return static_cast<cairo_surface_t*>(cairo_get_user_data(context.GetCairo(), &kSurface));
}
}  // namespace

std::uint8_t* CZR_DrawContext::GetPixelData() const {
  cairo_surface_t* surface = OwnSurface(*this);
  return surface ? cairo_image_surface_get_data(surface) : nullptr;
}

long CZR_DrawContext::GetStride() const {
  cairo_surface_t* surface = OwnSurface(*this);
  return surface ? cairo_image_surface_get_stride(surface) : 0;
}

long CZR_DrawContext::GetPixelWidth() const {
  cairo_surface_t* surface = OwnSurface(*this);
  return surface ? cairo_image_surface_get_width(surface) : 0;
}

long CZR_DrawContext::GetPixelHeight() const {
  cairo_surface_t* surface = OwnSurface(*this);
  return surface ? cairo_image_surface_get_height(surface) : 0;
}

int CZR_DrawContext::GetBitsPerPixel() const { return m_kind == SurfaceKind::Mask ? 8 : 32; }

void CZR_DrawContext::Flush() const {
  if (cairo_surface_t* surface = OwnSurface(*this)) cairo_surface_flush(surface);
}

void CZR_DrawContext::MarkDirty() {
  if (cairo_surface_t* surface = OwnSurface(*this)) cairo_surface_mark_dirty(surface);
}

void CZR_DrawContext::Save() { cairo_save(GetCairo()); }
void CZR_DrawContext::Restore() { cairo_restore(GetCairo()); }
void CZR_DrawContext::Translate(double dx, double dy) { cairo_translate(GetCairo(), dx, dy); }
void CZR_DrawContext::Scale(double sx, double sy) { Transform(CZR_Matrix::Scaling(sx, sy)); }
void CZR_DrawContext::Rotate(double degrees) { cairo_rotate(GetCairo(), degrees * std::numbers::pi / 180); }

void CZR_DrawContext::Transform(const CZR_Matrix& matrix) {
  const auto& m = matrix.m;
  cairo_matrix_t map{m[0][0], m[0][1], m[1][0], m[1][1], m[2][0], m[2][1]};
  cairo_matrix_t inverse = map;
  if (cairo_matrix_invert(&inverse) != CAIRO_STATUS_SUCCESS) cairo_matrix_init_scale(&map, kNothing, kNothing);
  cairo_transform(GetCairo(), &map);
}

void CZR_DrawContext::SetFillRule(int rule) {
  if (rule == 0) cairo_set_fill_rule(GetCairo(), CAIRO_FILL_RULE_WINDING);
  if (rule == 1) cairo_set_fill_rule(GetCairo(), CAIRO_FILL_RULE_EVEN_ODD);
}

void CZR_DrawContext::SetOperator(int mode) {
  if (mode == 0) cairo_set_operator(GetCairo(), CAIRO_OPERATOR_OVER);
}

void CZR_DrawContext::SetLineWidth(double width) { cairo_set_line_width(GetCairo(), width); }
void CZR_DrawContext::SetLineCap(int cap) { cairo_set_line_cap(GetCairo(), static_cast<cairo_line_cap_t>(cap)); }
void CZR_DrawContext::SetLineJoin(int join) { cairo_set_line_join(GetCairo(), static_cast<cairo_line_join_t>(join)); }
void CZR_DrawContext::SetMiterLimit(double limit) { cairo_set_miter_limit(GetCairo(), limit); }

void CZR_DrawContext::SetDash(std::span<const double> lengths) {
  cairo_set_dash(GetCairo(), lengths.data(), static_cast<int>(lengths.size()), 0);
}

void CZR_DrawContext::SetDashStyle(int style) {
  static constexpr double kShort[] = {2, 2};
  if (style == 0) SetDash({});
  if (style == 1) SetDash(kShort);
}

void CZR_DrawContext::SetGray(int level) { SetColor(Rgb{level / 255.0, level / 255.0, level / 255.0}); }
void CZR_DrawContext::SetColor(const DrawColor& color) { SetColorAlpha(color, 1); }

void CZR_DrawContext::SetColorAlpha(const DrawColor& color, double alpha) {
  cairo_set_source_rgba(GetCairo(), color.red, color.green, color.blue, alpha);
}

void CZR_DrawContext::MoveTo(double x, double y) { cairo_move_to(GetCairo(), x, y); }
void CZR_DrawContext::LineTo(double x, double y) { cairo_line_to(GetCairo(), x, y); }

void CZR_DrawContext::CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) {
  cairo_curve_to(GetCairo(), x1, y1, x2, y2, x3, y3);
}

void CZR_DrawContext::ClosePath() { cairo_close_path(GetCairo()); }
void CZR_DrawContext::ClearPath() { cairo_new_path(GetCairo()); }

void CZR_DrawContext::AddRectangle(double x, double y, double width, double height) {
  cairo_rectangle(GetCairo(), x, y, width, height);
}

void CZR_DrawContext::AddCircle(double x, double y, double radius) {
  cairo_arc(GetCairo(), x, y, radius, 0, 2 * std::numbers::pi);
}

void CZR_DrawContext::AddTriangle(const CZR_Rect& rect, bool pointsRight) {
  const double base = static_cast<double>(pointsRight ? rect.left : rect.right);
  const double tip = static_cast<double>(pointsRight ? rect.right : rect.left);
  MoveTo(base, static_cast<double>(rect.top));
  LineTo(tip, std::trunc(static_cast<double>(rect.Height()) * 0.5 + static_cast<double>(rect.top)));
  LineTo(base, static_cast<double>(rect.bottom));
  LineTo(base, static_cast<double>(rect.top));
}

void CZR_DrawContext::Stroke(bool keep) {
  if (keep)
    cairo_stroke_preserve(GetCairo());
  else
    cairo_stroke(GetCairo());
}
void CZR_DrawContext::Fill(bool keep) {
  if (keep)
    cairo_fill_preserve(GetCairo());
  else
    cairo_fill(GetCairo());
}
void CZR_DrawContext::Clip(bool keep) {
  if (keep)
    cairo_clip_preserve(GetCairo());
  else
    cairo_clip(GetCairo());
}

void CZR_DrawContext::FillGradient(const CZR_VyrnGradient& gradient, double opacity, bool keep, bool asMask) {
  const GradientPoints& at = gradient.m_displayed;
  const bool isRadial = gradient.m_nType == CZR_VyrnGradient::kRadial;
  const GradientPoints::Circles circles = isRadial ? at.GetCircles() : GradientPoints::Circles{};
  const auto& [start, end, startRadius, endRadius, matrix] = circles;
  const DrawPattern ramp(isRadial ? cairo_pattern_create_radial(start.x, start.y, startRadius, end.x, end.y, endRadius)
                                  : cairo_pattern_create_linear(at.start.x, at.start.y, at.end.x, at.end.y));
  if (!matrix.IsIdentity()) {
    const auto& m = matrix.GetInverse().m;  // cairo wants the way from the page to the pattern
    const cairo_matrix_t toCircles{m[0][0], m[0][1], m[1][0], m[1][1], m[2][0], m[2][1]};
    cairo_pattern_set_matrix(ramp.get(), &toCircles);
  }
  for (const CZR_VyrnGradientStop& stop : gradient.GetStops()) {
    const DrawColor color = stop.m_color.GetPacked();
    const double alpha = asMask ? stop.m_color.GetLuminance() : static_cast<double>(stop.m_fOpacity);
    cairo_pattern_add_color_stop_rgba(ramp.get(), static_cast<double>(stop.m_fOffset), color.red, color.green,
                                      color.blue, alpha * opacity);
  }
  Save();
  cairo_set_source(GetCairo(), ramp.get());
  Fill(keep);
  Restore();
}

void CZR_DrawContext::BeginClip(bool keep) {
  Save();
  Clip(keep);
}

void CZR_DrawContext::ClipRect(double x, double y, double width, double height) {
  AddRectangle(x, y, width, height);
  Clip();
}

void CZR_DrawContext::PushGroup() { cairo_push_group(GetCairo()); }
DrawPattern CZR_DrawContext::PopGroup() { return DrawPattern(cairo_pop_group(GetCairo())); }

void CZR_DrawContext::PopGroupAndMask(DrawPattern mask) {
  cairo_pop_group_to_source(GetCairo());
  cairo_mask(GetCairo(), mask.get());
}

void CZR_DrawContext::FillAll(const DrawColor& color) {
  SetColor(color);
  cairo_paint(GetCairo());
}

void CZR_DrawContext::PaintAll(const DrawColor& color, double alpha, int cairoOperator) {
  Save();
  SetColorAlpha(color, alpha);
  cairo_set_operator(GetCairo(), static_cast<cairo_operator_t>(cairoOperator));
  cairo_paint(GetCairo());
  Restore();
}

void CZR_DrawContext::FillAllReplace(const DrawColor& color, double alpha) {
  PaintAll(color, alpha, CAIRO_OPERATOR_SOURCE);
}

void CZR_DrawContext::Clear() { PaintAll(0, 0, CAIRO_OPERATOR_CLEAR); }

void CZR_DrawContext::StrokeRect(const CZR_DoubleRect& rect, const DrawColor& color) {
  SetColor(color);
  AddRectangle(rect);
  Stroke();
}

void CZR_DrawContext::FillRect(const CZR_DoubleRect& rect, const DrawColor& color) {
  SetColor(color);
  AddRectangle(rect);
  Fill();
}

void CZR_DrawContext::FillRectBlend(const CZR_DoubleRect& rect, const DrawColor& color, double alpha) {
  Save();
  SetColorAlpha(color, alpha);
  SetOperator(0);
  AddRectangle(rect);
  Fill();
  Restore();
}

void CZR_DrawContext::FillRoundRect(const CZR_DoubleRect& rect, const DrawColor& color, double radius) {
  const auto [left, top, right, bottom] = rect;
  SetColor(color);
  MoveTo(left, top);
  LineTo(right - radius, top);
  CurveTo(right, top, right, top, right, top + radius);
  LineTo(right, bottom - radius);
  CurveTo(right, bottom, right, bottom, right - radius, bottom);
  LineTo(left + radius, bottom);
  CurveTo(left, bottom, left, bottom, left, bottom - radius);
  LineTo(left, top + radius);
  CurveTo(left, top, left, top, left + radius, top);
  Fill();
}

void CZR_DrawContext::StrokeLines(std::initializer_list<Point> points, double gray) {
  SetColor(Rgb{gray, gray, gray});
  for (const Point& point : points) LineTo(point.x, point.y);
  Stroke();
}

void CZR_DrawContext::DrawBevelFrame(const CZR_Rect& rect) {
  const CZR_DoubleRect r = rect;
  SetLineWidth(1);
  StrokeLines({{r.right, r.top}, {r.left, r.top}, {r.left, r.bottom}}, 130 / 255.0);
  StrokeLines({{r.right, r.top + 1.5}, {r.left - 1.5, r.top + 1.5}, {r.left - 1.5, r.bottom - 1.5}}, 0);
  StrokeLines({{r.left, r.bottom}, {r.right, r.bottom}, {r.right, r.top}}, 1);
  StrokeLines({{r.left + 1.5, r.bottom - 1.5}, {r.right - 1.5, r.bottom - 1.5}, {r.right - 1.5, r.top - 1.5}},
              195 / 255.0);
}

void CZR_DrawContext::DrawToAlpha(CZR_DrawContext& target, double x, double y, double alpha) {
  if (!HasSurface()) return;
  cairo_set_source_surface(target.GetCairo(), cairo_get_target(GetCairo()), x, y);
  cairo_paint_with_alpha(target.GetCairo(), alpha);
}

void CZR_DrawContext::BlitTo(CZR_DrawContext& target, double toX, double toY, double fromX, double fromY, double width,
                             double height) {
  if (!HasSurface()) return;
  cairo_set_source_surface(target.GetCairo(), cairo_get_target(GetCairo()), toX - fromX, toY - fromY);
  target.AddRectangle(toX, toY, width, height);
  target.Fill();
}

void CZR_DrawContext::BlitRectTo(const CZR_Rect* source, CZR_DrawContext& target, const CZR_Rect* destination) {
  const CZR_DoubleRect from = source ? *source : GetRect();
  const CZR_DoubleRect to = destination ? *destination : target.GetRect();
  BlitTo(target, to.left, to.top, from.left, from.top, to.Width(), to.Height());
}
