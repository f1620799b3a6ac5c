#include "canvas/preview/VyrnControlObjectPreview.h"

#include <algorithm>
#include <cmath>

#include "geometry/PageUnits.h"
#include "ui/Theme.h"

namespace {
constexpr unsigned kPaper = 0xFFFFFF, kLines = 0xEEEEEE;
}  // namespace

void ZR_DrawSquaredPaper(CZR_DrawContext& context, const CZR_Rect& dirty, unsigned paper, unsigned lines) {
  constexpr long kSquare = 16;
  context.FillRect(dirty, paper);
  for (long x = std::max(dirty.left / kSquare, 1L) * kSquare; x < dirty.right; x += kSquare)
    context.FillRect(CZR_Rect{x, dirty.top, x + 1, dirty.bottom}, lines);
  for (long y = std::max(dirty.top / kSquare, 1L) * kSquare; y < dirty.bottom; y += kSquare)
    context.FillRect(CZR_Rect{dirty.left, y, dirty.right, y + 1}, lines);
}

void CZR_VyrnControlObjectPreview::SetObjects(const std::vector<const CZR_VyrnObject*>& objects, DrawFlags flags) {
  m_painter.ClearObjects();
  m_painter.AddObjects(objects);
  m_flags = flags;
  OnContentChanged();
}

void CZR_VyrnControlObjectPreview::SetArea(const std::optional<CZR_DoubleRect>& units) {
  m_painter.SetArea(units);
  OnContentChanged();
}

CZR_DoubleRect CZR_VyrnControlObjectPreview::GetTarget() const {
  const CZR_DoubleRect all = GetClientRect();
  return ZR_Inset(all, std::trunc(std::min(0.05 * all.Width(), 0.25 * all.Height())));
}

void CZR_VyrnControlObjectPreview::DrawUnder(CZR_DrawContext& context, const CZR_Rect& dirty) const {
  ZR_DrawSquaredPaper(context, dirty, kPaper, kLines);
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(GetClientRect(), 0.5), ZR_GetTheme().line);
}

void CZR_VyrnControlObjectPreview::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  DrawUnder(context, dirty);
  m_painter.Draw(context, GetTarget(), m_flags);
  DrawOver(context);
}

void CZR_VyrnControlObjectPreviewScrollable::SetPage(Point inches, bool withGrid) {
  m_hasPage = true;
  m_hasGrid = withGrid;
  SetArea(CZR_DoubleRect{0, 0, inches.x * kUnitsPerInch, inches.y * kUnitsPerInch});
}

Point CZR_VyrnControlObjectPreviewScrollable::GetPaddedSize() const {
  const double margins = (m_hasPage ? 1 : 0.5) * kUnitsPerInch;
  const CZR_DoubleRect content = GetPainter().GetContentBounds();
  return {content.Width() + margins, content.Height() + margins};
}

CZR_DoubleRect CZR_VyrnControlObjectPreviewScrollable::GetTarget() const {
  const CZR_DoubleRect content = GetPainter().GetContentBounds();
  const auto half = [this](double side) { return (side > 1e-9 ? side : kUnitsPerInch) * m_zoom / 2; };
  const auto [x, y] = CZR_DoubleRect(GetClientRect()).Center();
  return {x - half(content.Width()), y - half(content.Height()), x + half(content.Width()), y + half(content.Height())};
}

void CZR_VyrnControlObjectPreviewScrollable::ZoomToFit() {
  m_isFitted = true;
  SetContentSize(0, 0);
  const CZR_DoubleRect view = GetClientRect();
  const Point size = GetPaddedSize();
  m_zoom = std::min(view.Width() / size.x, view.Height() / size.y);
  Redraw();
}

void CZR_VyrnControlObjectPreviewScrollable::ZoomTo(double zoom) {
  constexpr double kLargest = 1e6;  // points: cairo counts no further than 2^23
  const Point size = GetPaddedSize() * zoom;
  if (std::max(size.x, size.y) > kLargest) return;
  const CZR_DoubleRect visible = GetVisibleRect();
  const Point corner = ViewToDoc({visible.left, visible.top});
  m_isFitted = false;
  m_zoom = zoom;
  SetContentSize(long(size.x), long(size.y));
  const Point scrolled = DocToView(corner);
  ScrollTo(std::lround(scrolled.x), std::lround(scrolled.y));
  Redraw();
}

void CZR_VyrnControlObjectPreviewScrollable::OnSize(long, long) {
  if (m_isFitted) ZoomToFit();
}

void CZR_VyrnControlObjectPreviewScrollable::OnMouseMove(const MouseEvent& event) {
  if (!m_grabbed) return;
  const CZR_Rect visible = GetVisibleRect();
  const Point by = *m_grabbed - event.at;
  ScrollTo(visible.left + std::lround(by.x), visible.top + std::lround(by.y));
}

void CZR_VyrnControlObjectPreviewScrollable::DrawUnder(CZR_DrawContext& context, const CZR_Rect& dirty) const {
  constexpr double kShadow = 20;  // units
  context.FillRect(dirty, kPaper);
  if (!m_hasPage) return;
  const CZR_DoubleRect page = GetPainter().GetContentBounds();
  GetFit().Draw(context, [&] {
    context.FillRect({kShadow, kShadow, page.right + kShadow, page.bottom + kShadow}, 0x777777);
    context.FillRect(page, kPaper);
    for (double x = 0; m_hasGrid && x <= page.right; x += kUnitsPerInch)
      context.StrokeRect({x, 0, x, page.bottom}, kLines);
    for (double y = 0; m_hasGrid && y <= page.bottom; y += kUnitsPerInch)
      context.StrokeRect({0, y, page.right, y}, kLines);
    context.StrokeRect(page, 0x333333);
  });
}
