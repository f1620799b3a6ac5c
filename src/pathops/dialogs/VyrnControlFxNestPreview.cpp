#include "pathops/dialogs/VyrnControlFxNestPreview.h"

#include <cmath>

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"

namespace {

constexpr double kInch = 96;    // the mat lies that far from the corner,
constexpr double kMargin = 20;  // and points besides
constexpr double kBand = 20;    // of a ruler
constexpr double kStep = 0.1, kMostZoom = 64;
constexpr unsigned kGround = 0x777777, kMat = 0xFFFFFF, kRuler = 0xDDDDDD, kInk = 0;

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

void CZR_VyrnControlFxNestPreview::SetUnit(Unit unit) {
  m_tick = unit == Unit::Inch ? kInch : kInch / 2.54;
  m_perTick = unit == Unit::Millimetre ? 10 : 1;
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
    CZR_DoubleRect all = m_objects.front()->GetBounds();
    for (const CZR_VyrnObject* object : m_objects) all.Include(object->GetBounds());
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
  context.Save();
  context.Translate(ToView({}).x, ToView({}).y);
  context.Scale(m_zoom, m_zoom);
  context.SetScale(m_zoom);
  context.FillRect({0, 0, m_mat.x, m_mat.y}, kMat);
  context.Translate(-m_corner.x, -m_corner.y);
  for (const CZR_VyrnObject* object : m_objects) {
    if (const CZR_VyrnObject* const shown = Shown(*object)) DrawAsOnMat(*shown, context);
  }
  context.SetScale(1);
  context.Restore();
  DrawRulers(context);
}

void CZR_VyrnControlFxNestPreview::DrawRulers(CZR_DrawContext& context) const {
  const auto [left, top, right, bottom] = CZR_DoubleRect(GetVisibleRect());
  const CZR_DoubleRect bands[] = {{left, top, right, top + kBand}, {left, top, left + kBand, bottom}};
  CZR_FontInfo font;
  font.size = 8;
  context.SelectFont(font);
  context.SetLineWidth(1);
  const double room = m_perTick > 1 ? 22 : 14;  // of a number
  const int labelled = int(std::ceil(room / (m_tick * m_zoom)));
  for (const bool isTop : {true, false}) {
    context.FillRect(bands[!isTop], kRuler);
    for (int tick = 0; tick * m_tick <= (isTop ? m_mat.x : m_mat.y); ++tick) {
      const Point at = ToView(Point{m_tick, m_tick} * tick);
      const double x = std::floor(at.x), y = std::floor(at.y);
      context.FillRect(isTop ? CZR_DoubleRect{x, top + kBand - 4, x + 1, top + kBand}
                             : CZR_DoubleRect{left + kBand - 4, y, left + kBand, y + 1},
                       kInk);
      if (tick % labelled != 0) continue;
      context.SetColor(kInk);
      context.DrawTextAligned(
          std::to_string(tick * m_perTick),
          isTop ? CZR_DoubleRect{x - 20, top, x + 20, top + 10} : CZR_DoubleRect{left, y - 4, left + kBand - 5, y + 4},
          isTop ? TextAlign::Center : TextAlign::Right);
    }
  }
  context.FillRect({left, top, left + kBand, top + kBand}, kRuler);
  for (const CZR_DoubleRect& band : bands) {
    context.StrokeRect({band.left + 0.5, band.top + 0.5, band.right - 0.5, band.bottom - 0.5}, kInk);
  }
}
