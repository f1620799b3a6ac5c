#include "canvas/render/Overlay.h"

#include <cmath>

#include "canvas/render/Lines.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/picking/VyrnSnapGuides.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "draw/Icon.h"
#include "geometry/Boxes.h"
#include "ui/Theme.h"

namespace {

// 0xBBGGRR, as all packed colours.
constexpr unsigned kFrame = 0x888888, kActive = 0xFF0000, kDimmed = 0x505050, kDragged = 0xFF7800;
constexpr unsigned kBlack = 0, kWhite = 0xFFFFFF;
constexpr double kSquare = 6, kIcon = 32;

CZR_DoubleRect ViewOf(const MatGeometry& geometry) {
  const CZR_Rect& visible = geometry.GetVisible();
  return CZR_Rect{0, 0, visible.Width(), visible.Height()};
}

void DrawHandles(CZR_DrawContext& context, std::span<const Point> places, Handles handles) {
  for (std::size_t i = 0; i < places.size(); ++i) {
    const double left = std::floor(places[i].x - handles.size / 2), top = std::floor(places[i].y - handles.size / 2);
    context.FillRect({left, top, left + handles.size, top + handles.size},
                     static_cast<int>(i) + 1 == handles.active ? kActive : kFrame);
  }
}

}  // namespace

std::array<Point, 8> ZR_GetHandlePlaces(const CZR_DoubleRect& frame) {
  const auto [x, y] = frame.Center();
  return {{{frame.left, frame.top},
           {x, frame.top},
           {frame.right, frame.top},
           {frame.right, y},
           {frame.right, frame.bottom},
           {x, frame.bottom},
           {frame.left, frame.bottom},
           {frame.left, y}}};
}

void ZR_ApplyViewTransform(CZR_DrawContext& context, const MatGeometry& geometry) {
  const Point zero = geometry.DocToView({0, 0});
  context.Translate(zero.x, zero.y);
  context.Scale(geometry.GetZoom(), geometry.GetZoom());
  context.SetScale(geometry.GetZoom());
}

void ZR_DrawPolyline(CZR_DrawContext& context, const MatGeometry& geometry, std::span<const Point> points,
                     unsigned color) {
  CZR_VyrnPath line;
  for (const Point at : points) line.AddPoint(geometry.DocToView(at));
  ZR_AddPath(context, line);
  if (color == kBlack) {  // a rim, for black artwork
    context.SetColor(kWhite);
    context.SetLineWidth(3);
    context.Stroke(true);
  }
  context.SetColor(color);
  context.SetLineWidth(1);
  context.Stroke();
}

void ZR_DrawRubberBand(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_DoubleRect& inches) {
  context.SetColor(kActive);
  ZR_DrawDashedRect(context, geometry.DocRectToView(inches), ViewOf(geometry));
}

void ZR_DrawGuides(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnSnapGuides& guides) {
  const CZR_DoubleRect view = ViewOf(geometry);
  for (const auto direction : {CZR_VyrnGuideline::Horizontal, CZR_VyrnGuideline::Vertical}) {
    for (const auto& guide : guides.GetGuides(direction)) {
      if (!guide->visible) continue;
      const auto [x, y] = geometry.DocToView(guide->at);
      context.SetColor(guide->color);
      if (direction == CZR_VyrnGuideline::Horizontal)
        ZR_DrawDashedLine(context, {view.left, y}, {view.right, y}, view);
      else
        ZR_DrawDashedLine(context, {x, view.top}, {x, view.bottom}, view);
    }
  }
}

void ZR_DrawSnapLines(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnSnapResult& lines,
                      const CZR_DoubleRect& box) {
  using Line = std::optional<CZR_VyrnSnapResult::Line>;
  const auto draw = [&](const Line& line, double from, double to, bool isUpright) {
    if (!line) return;
    const double at = line->position / kUnitsPerInch;
    from = std::min(line->from / kUnitsPerInch, from);
    to = std::max(line->to / kUnitsPerInch, to);
    const Point start = geometry.DocToView(isUpright ? Point{at, from} : Point{from, at});
    const Point end = geometry.DocToView(isUpright ? Point{at, to} : Point{to, at});
    const CZR_DoubleRect view = ViewOf(geometry);
    const double x = std::floor(start.x), y = std::floor(start.y);  // sharp
    if (isUpright)
      context.FillRect({x, std::max(start.y, view.top), x + 1, std::min(end.y, view.bottom)}, kActive);
    else
      context.FillRect({std::max(start.x, view.left), y, std::min(end.x, view.right), y + 1}, kActive);
  };
  const auto [x, y] = box.Center();
  for (const Line& line : {lines.left, lines.right}) draw(line, box.top, box.bottom, true);
  for (const Line& line : {lines.top, lines.bottom}) draw(line, box.left, box.right, false);
  draw(lines.centerX, y, y, true);
  draw(lines.centerY, x, x, false);
}

void ZR_DrawObjectOutline(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object,
                          unsigned color) {
  constexpr DrawFlags kFlags =
      DrawFlags::Stroke | DrawFlags::OutlineAll | DrawFlags::Hairline | DrawFlags::CallerStroke | DrawFlags::Members;
  const CZR_Color stroke(color);
  context.Save();
  ZR_ApplyViewTransform(context, geometry);
  object.Draw(context, kFlags, {.stroke = &stroke, .isOnMat = true});
  context.Restore();
}

void ZR_DrawPointerLabel(CZR_DrawContext& context, const MatGeometry& geometry, Point pointer, std::string_view text) {
  constexpr double kAside = 18, kHeight = 20, kPadding = 7;
  const Theme theme = ZR_GetTheme();
  const CZR_DoubleRect view = ViewOf(geometry);
  const double width = double(ZR_MeasureLabel(text)) + 2 * kPadding;
  const auto place = [](double at, double length, double end) {
    return std::round(at + kAside + length > end ? at - kAside - length : at + kAside);
  };
  const double left = place(pointer.x, width, view.right), top = place(pointer.y, kHeight, view.bottom);
  const CZR_DoubleRect box{left, top, left + width, top + kHeight};
  ZR_AddRoundRect(context, box, 4);
  context.SetColorAlpha(theme.window, 0.92);
  context.Fill(true);
  context.SetColor(theme.line);
  context.SetLineWidth(1);
  context.Stroke();
  ZR_DrawLabel(context, text, {box.left + kPadding, box.top, box.right, box.bottom}, theme.text);
}

GripBoxes ZR_GetGripBoxes(const CZR_DoubleRect& frame, GripStyle style) {
  const double size = style == GripStyle::Squares ? kSquare : kIcon;
  const double out = style == GripStyle::Squares ? 0 : kIcon / 2;  // from the frame to the grip's middle
  const std::array<Point, 8> places =
      ZR_GetHandlePlaces({frame.left - out, frame.top - out, frame.right + out, frame.bottom + out});
  GripBoxes boxes;
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const double left = std::floor(places[i].x - size / 2), top = std::floor(places[i].y - size / 2);
    boxes[i] = {left, top, left + size, top + size};
  }
  return boxes;
}

CZR_DoubleRect ZR_GetSelectionFrame(const MatGeometry& geometry, const CZR_DoubleRect& inches) {
  constexpr double kLeast = 0.05;  // inches
  CZR_DoubleRect box = inches;
  if (box.Width() == 0) box.right += kLeast;
  if (box.Height() == 0) box.bottom += kLeast;
  return geometry.DocRectToView(box);
}

void ZR_DrawSelectionFrame(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_DoubleRect& frame) {
  constexpr double kCross = 7;
  const CZR_DoubleRect view = ViewOf(geometry);
  const auto [x, y] = frame.Center();
  context.SetColor(kFrame);
  ZR_DrawDashedRect(context, frame, view);
  ZR_DrawDashedLine(context, {x - kCross, y}, {x + kCross, y}, view);
  ZR_DrawDashedLine(context, {x, y - kCross}, {x, y + kCross}, view);
}

void ZR_DrawGrips(CZR_DrawContext& context, const CZR_DoubleRect& frame) {
  for (const CZR_DoubleRect& box : ZR_GetGripBoxes(frame, GripStyle::Squares))
    context.AddRectangle(box.left + 0.5, box.top + 0.5, box.Width(), box.Height());
  context.SetColor(0xFFFFFF);
  context.Fill(true);
  context.SetColor(0);
  context.SetLineWidth(1);
  context.Stroke();
}

void ZR_DrawGrips(CZR_DrawContext& context, const CZR_DoubleRect& frame, std::span<const CZR_Icon, 8> icons) {
  const GripBoxes boxes = ZR_GetGripBoxes(frame, GripStyle::Icons);
  for (std::size_t i = 0; i < boxes.size(); ++i) context.DrawIcon(icons[i], boxes[i]);
}

void ZR_DrawDistortFrame(CZR_DrawContext& context, const MatGeometry& geometry, std::span<const Point, 4> corners,
                         Handles handles) {
  std::array<Point, 4> places;
  std::ranges::transform(corners, places.begin(), [&](Point corner) { return geometry.DocToView(corner); });
  context.SetColor(kFrame);
  context.SetLineWidth(1);
  context.SetDashStyle(1);
  context.MoveTo(places[0].x, places[0].y);
  for (const Point& place : std::span(places).subspan(1)) context.LineTo(place.x, place.y);
  context.ClosePath();
  context.Stroke();
  context.SetDashStyle(0);
  DrawHandles(context, places, handles);
}

void ZR_DrawCropFrame(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_DoubleRect& inches,
                      Handles handles) {
  const CZR_DoubleRect view = ViewOf(geometry), frame = geometry.DocRectToView(inches);
  const CZR_DoubleRect kept{std::clamp(frame.left, view.left, view.right), std::clamp(frame.top, view.top, view.bottom),
                            std::clamp(frame.right, view.left, view.right),
                            std::clamp(frame.bottom, view.top, view.bottom)};
  context.AddRectangle(view);
  context.AddRectangle(kept);
  context.SetColorAlpha(kDimmed, 0.5);
  context.Fill();
  context.SetColor(kFrame);
  ZR_DrawDashedRect(context, frame, view);
  DrawHandles(context, ZR_GetHandlePlaces(frame), handles);
}

DragPicture::DragPicture(std::span<const CZR_VyrnObject* const> objects) : m_tiles(kDragged) {
  for (const CZR_VyrnObject* const object : objects) Add(*object);
}

void DragPicture::Add(const CZR_VyrnObject& object) {
  if (object.IsGroup() && object.IsVisible()) {
    for (const ObjectPtr& member : object.GetChildren()) Add(*member);
    return;
  }
  const CZR_DoubleRect& box = object.GetVisualBounds();  // made when asked for: now, not in many threads
  if (m_objects.empty()) m_box = box;
  m_box.Include(box);
  m_objects.push_back(&object);
}

// Shows the tiles that were drawn before at another place: `origin` is where the page's would lie, in view points.
void DragPicture::DrawMoved(CZR_DrawContext& context, const CZR_DoubleRect& view, Point origin, double zoom) {
  if (m_zoom != zoom) m_tiles.Clear();
  m_zoom = zoom;
  constexpr double kRim = 2;  // points: half a line is outside the box
  const CZR_DoubleRect seen =
      ZR_Intersect(view, {m_box.left * zoom + origin.x - kRim, m_box.top * zoom + origin.y - kRim,
                          m_box.right * zoom + origin.x + kRim, m_box.bottom * zoom + origin.y + kRim});
  if (m_objects.empty() || seen.Width() <= 0 || seen.Height() <= 0) return;
  m_tiles.Paint(context, seen, Point{} - origin, [&](CZR_DrawContext& tile, const CZR_DoubleRect& part) {
    tile.Scale(zoom, zoom);
    DrawOutlines(tile, zoom, {part.left / zoom, part.top / zoom, part.right / zoom, part.bottom / zoom});
  });
}

void DragPicture::Draw(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_Matrix& change) {
  const double zoom = geometry.GetZoom();
  const Point zero = geometry.DocToView({0, 0});
  const Point moved{change.m[2][0] * zoom, change.m[2][1] * zoom};
  CZR_Matrix withoutMove = change;
  withoutMove.m[2][0] = withoutMove.m[2][1] = 0;
  if (withoutMove.IsIdentity()) return DrawMoved(context, ViewOf(geometry), zero + moved, zoom);
  context.Save();
  context.Translate(zero.x, zero.y);
  context.Scale(zoom, zoom);
  context.Transform(change);
  // The mean of how much the change stretches both ways: lines are about a point wide, whatever it does.
  const double scaled = std::sqrt(std::abs(change.m[0][0] * change.m[1][1] - change.m[0][1] * change.m[1][0]));
  constexpr double kAll = 1e300;
  DrawOutlines(context, zoom * std::max(scaled, 1e-6), {-kAll, -kAll, kAll, kAll});
  context.Restore();
}

void DragPicture::DrawOutlines(CZR_DrawContext& context, double zoom, const CZR_DoubleRect& area) const {
  constexpr DrawFlags kFlags =
      DrawFlags::Stroke | DrawFlags::OutlineAll | DrawFlags::Hairline | DrawFlags::CallerStroke | DrawFlags::Members;
  static const CZR_Color kOutline(kDragged);
  const double pixel = 1 / zoom;
  const CZR_DoubleRect reach{area.left - pixel, area.top - pixel, area.right + pixel, area.bottom + pixel};
  context.SetScale(zoom);
  for (const CZR_VyrnObject* object : m_objects)
    if (object->GetVisualBounds().Overlaps(reach))
      object->Draw(context, kFlags, {.stroke = &kOutline, .isOnMat = true});
}

void HoverPicture::Draw(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object) {
  const std::uint64_t stamp = object.GetPage()->GetRoot().GetChangeStamp();
  if (!m_picture || object.GetId() != m_object || stamp != m_stamp) {
    const CZR_VyrnObject* const one = &object;
    m_picture.emplace(std::span(&one, 1));
    m_object = object.GetId();
    m_stamp = stamp;
  }
  m_picture->Draw(context, geometry, {});
}
