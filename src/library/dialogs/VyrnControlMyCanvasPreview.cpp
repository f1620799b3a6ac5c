/*
 * Shows the page with a mat template on it, under rulers that stay at the edges of the visible
 * part. ToView turns inches into pixels for all drawing, and each change of scale ends in SetZoom,
 * which adjusts the content's size and the scroll position. While m_isFitted is set, resizing fits
 * the page again; zooming in another way clears it. Dragging does not move the template here but
 * reports the distance in inches through m_OnMove.
 */
#include "library/dialogs/VyrnControlMyCanvasPreview.h"

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/PageUnits.h"

using Preview = CZR_VyrnControlMyCanvasPreview;

constexpr double kMargin = 20, kRuler = 16;  // pixels
constexpr Point kSpace{1, 1};                // inches before the page

// At 50 pixels per inch, the point (2, 0) lies at (3 * 50 + 20, 1 * 50 + 20), so at (170, 70).
Point Preview::ToView(Point inches) const {
  return (inches + kSpace) * (kUnitsPerInch * m_zoom) + Point{kMargin, kMargin};
}

// Only the pointer is kept, so the object must live until another one or null is set. With null
// the bare page is drawn.
void Preview::SetCanvas(const CZR_VyrnObject* canvas) {
  m_canvas = canvas;
  Redraw();
}

void Preview::SetZoom(double zoom, Point scroll) {
  // The zoom must be set before ToView is used, and the new size before scrolling, so that the
  // target lies within the content.
  m_zoom = zoom;
  const Point end = ToView(m_page) + Point{kMargin, kMargin};
  SetContentSize(long(end.x), long(end.y));
  ScrollTo(long(scroll.x), long(scroll.y));
  Redraw();
}

void Preview::ShowWhole(const CZR_DoubleRect& inches) {
  const CZR_DoubleRect seen = GetVisibleRect();
  // In pixels per inch, despite the name; the tighter direction decides. A view of 540 by 340 and
  // an area of 10 by 10 inches give 50 and 30, so 30. The lower limits avoid a division by zero
  // and, in a tiny view, a zoom of zero or less.
  const double zoom = std::min((seen.Width() - 2 * kMargin) / std::max(inches.Width(), 0.1),
                               (seen.Height() - 2 * kMargin) / std::max(inches.Height(), 0.1));
  const double perInch = std::max(zoom, 1.0);
  // Leaves kMargin out of the scroll position, so that the margin stays visible before the area.
  SetZoom(perInch / kUnitsPerInch, (Point{inches.left, inches.top} + kSpace) * perInch);
}

void Preview::ZoomToPage() {
  m_isFitted = true;
  ShowWhole({-kSpace.x, -kSpace.y, m_page.x, m_page.y});
}

void Preview::ZoomToCanvas() {
  m_isFitted = false;
  // Without a template this step leads to a zoom of exactly 1.
  if (!m_canvas) return ZoomBy(1 - m_zoom);
  const Point from = m_canvas->GetPosition(), to = from + m_canvas->GetSize();
  ShowWhole({from.x, from.y, to.x, to.y});
}

void Preview::ZoomBy(double step) {
  m_isFitted = false;
  const CZR_DoubleRect seen = GetVisibleRect();
  // Zooming out stops at 0.1. If fitting has already gone below that, to 0.05 say, the present
  // zoom is the limit, so a step outwards does not enlarge the picture.
  const double zoom = std::max(m_zoom + step, std::min(m_zoom, 0.1));
  SetZoom(zoom, Point{seen.left, seen.top} * (zoom / m_zoom));
}

void Preview::OnSize(long, long) {
  if (m_isFitted) ZoomToPage();
}

void Preview::OnMouseMove(const MouseEvent& event) {
  // Reports only the way since the last event and remembers the new point: 25 pixels at 50 per
  // inch are half an inch.
  if (m_grabbed) m_OnMove.Fire((event.at - *std::exchange(m_grabbed, event.at)) * (1 / (kUnitsPerInch * m_zoom)));
}

void Preview::DrawPage(CZR_DrawContext& context) const {
  const Point from = ToView({}), to = ToView(m_page);
  context.FillRect({from.x, from.y, to.x, to.y}, 0xFFFFFF);
  for (double inch = 0; inch <= std::max(m_page.x, m_page.y); ++inch) {
    const Point at = ToView({inch, inch});
    const double x = std::floor(at.x), y = std::floor(at.y);
    if (inch <= m_page.x) context.FillRect({x, from.y, x + 1, to.y}, 0xEEEEEE);
    if (inch <= m_page.y) context.FillRect({from.x, y, to.x, y + 1}, 0xEEEEEE);
  }
  if (!m_canvas) return;
  context.Save();
  context.Translate(from.x, from.y);
  context.Scale(m_zoom, m_zoom);
  context.SetScale(m_zoom);  // for objects, whose hairlines keep their width; Restore does not put it back
  // Scale multiplies the width by the zoom, so this gives a line of one pixel.
  context.SetLineWidth(1 / m_zoom);
  ZR_DrawTree(*m_canvas, context, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::PreviewFill,
              {.previewFill = 0.9});
  context.SetScale(1);
  context.Restore();
}

void Preview::DrawRulers(CZR_DrawContext& context) const {
  constexpr unsigned kBand = 0xDDDDDD, kInk = 0;
  const CZR_DoubleRect seen = GetVisibleRect();
  const double right = seen.left + kRuler, bottom = seen.top + kRuler;
  // Labels need 16 pixels each. At 5 pixels per inch that is 3.2, rounded up to 4, so 0, 4 and 8
  // are labelled while each inch keeps its tick.
  const int labelled = int(std::ceil(kRuler / (kUnitsPerInch * m_zoom)));  // every so many inches
  context.FillRect({seen.left, seen.top, seen.right, bottom}, kBand);
  context.FillRect({seen.left, seen.top, right, seen.bottom}, kBand);
  context.SelectFont({.size = 8});
  for (int inch = 0; inch <= std::max(m_page.x, m_page.y); ++inch) {
    const Point at = ToView({double(inch), double(inch)});
    const double x = std::floor(at.x), y = std::floor(at.y);
    const std::string label = inch % labelled == 0 ? std::to_string(inch) : "";
    if (inch <= m_page.x) {
      context.FillRect({x, bottom - 4, x + 1, bottom}, kInk);
      context.SetColor(kInk);
      context.DrawTextAligned(label, {x - 20, seen.top, x + 20, bottom - 6}, TextAlign::Center);
    }
    if (inch <= m_page.y) {
      context.FillRect({right - 4, y, right, y + 1}, kInk);
      context.SetColor(kInk);
      context.DrawTextAligned(label, {seen.left, y - 4, right - 5, y + 4}, TextAlign::Right);
    }
  }
  // Drawn after the ticks, to cover those that have scrolled into the corner.
  context.FillRect({seen.left, seen.top, right, bottom}, kBand);
  context.FillRect({seen.left, bottom, seen.right, bottom + 1}, kInk);
  context.FillRect({right, seen.top, right + 1, seen.bottom}, kInk);
}

void Preview::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  // The order matters: the page covers the background, and the rulers must lie over both.
  context.FillRect(dirty, 0x777777);
  DrawPage(context);
  DrawRulers(context);
}
