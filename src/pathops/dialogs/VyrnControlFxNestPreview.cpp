#include "pathops/dialogs/VyrnControlFxNestPreview.h"

#include <cmath>

#include "canvas/preview/VyrnObjectPreviewPainter.h"
#include "canvas/render/Rulers.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"

namespace {

constexpr double kInch = 96;    // the mat lies that far from the corner,
constexpr double kMargin = 20;  // and points besides
constexpr double kStep = 0.1, kMostZoom = 64;
constexpr unsigned kGround = 0x777777, kMat = 0xFFFFFF;

// A print-and-cut group stands for its contour.
const CZR_VyrnObject* Shown(const CZR_VyrnObject& object) {
  if (!object.GetOwn(Attributes::PrintCutGroup)) return &object;
  for (const CZR_VyrnObject* member : {object.GetChild(0), object.GetChild(1)}) {
    if (member && member->GetKind() != ObjectKind::Image) return member;
  }
  return nullptr;
}

// No line is thinner than a pixel, and what is cut is seen.
void DrawAsOnMat(const CZR_VyrnObject& object, CZR_DrawContext& context) {
  constexpr DrawFlags kLook = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members;
  ZR_DrawTree(object, context, kLook, {.isOnMat = true});
  object.Walk([&context](const CZR_VyrnObject& each) {
    const DrawFlags more = ZR_FlagsToShowCutLine(each);
    if (more != DrawFlags{}) each.Draw(context, kLook | more, {.isOnMat = true});
  });
}

}  // namespace

void CZR_VyrnControlFxNestPreview::SetMatSize(Point inches) {
  m_mat = inches * kInch;
  Zoom(Zooming::Page);
}

void CZR_VyrnControlFxNestPreview::SetObjects(PieceList objects) {
  m_objects = std::move(objects);
  Redraw();
}

Point CZR_VyrnControlFxNestPreview::ToView(Point units) const {
  return (units + Point{kInch, kInch}) * m_zoom + Point{kMargin, kMargin};
}

void CZR_VyrnControlFxNestPreview::Zoom(Zooming how) {
  const CZR_DoubleRect seen = GetVisibleRect();
  m_showsPage = how == Zooming::Page || (how == Zooming::Objects && m_objects.empty());
  if (m_showsPage) {
    const double fit = std::min((seen.Width() - kMargin - 10) / m_mat.x, (seen.Height() - kMargin - 10) / m_mat.y);
    const double zoom = std::max(fit * 0.95, 1e-3);
    return ZoomTo(zoom, Point{kInch, kInch} * zoom);
  }
  if (how == Zooming::Objects) {
    const CZR_DoubleRect all = ZR_UniteBoxes(m_objects, &CZR_VyrnObject::GetBounds);
    const double zoom =
        std::min({(seen.Width() - 2 * kMargin) / all.Width(), (seen.Height() - 2 * kMargin) / all.Height(), kMostZoom});
    return ZoomTo(zoom, (Point{all.left + kInch, all.top + kInch} - m_corner) * zoom);
  }
  const double zoom =
      how == Zooming::In ? std::min(m_zoom + kStep, kMostZoom) : std::max(m_zoom - kStep, std::min(m_zoom, kStep));
  ZoomTo(zoom, Point{seen.left, seen.top} * (zoom / m_zoom));
}

void CZR_VyrnControlFxNestPreview::ZoomTo(double zoom, Point scrolled) {
  if (!(zoom > 0) || !std::isfinite(scrolled.x + scrolled.y)) return;
  m_zoom = zoom;
  const Point size = ToView(m_mat) + Point{kMargin, kMargin};
  SetContentSize(long(size.x), long(size.y));
  ScrollTo(std::lround(std::clamp(scrolled.x, 0., size.x)), std::lround(std::clamp(scrolled.y, 0., size.y)));
  Redraw();
}

void CZR_VyrnControlFxNestPreview::OnSize(long, long) {
  if (m_showsPage) Zoom(Zooming::Page);
}

void CZR_VyrnControlFxNestPreview::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  context.FillRect(dirty, kGround);
  PreviewFit{m_zoom, ToView({})}.Draw(context, [&] {
    context.FillRect({0, 0, m_mat.x, m_mat.y}, kMat);
    context.Translate(-m_corner.x, -m_corner.y);
    for (const CZR_VyrnObject* object : m_objects) {
      if (const CZR_VyrnObject* const shown = Shown(*object)) DrawAsOnMat(*shown, context);
    }
  });

  const CZR_DoubleRect seen = GetVisibleRect();
  context.Save();
  context.Translate(seen.left, seen.top);
  ZR_DrawRulers(context, {.view = {seen.Width(), seen.Height()},
                          .origin = ToView({}) - Point{seen.left, seen.top},
                          .mat = m_mat * (1 / kInch),
                          .zoom = m_zoom,
                          .unit = m_unit});
  context.Restore();
}
