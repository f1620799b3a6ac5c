#include "formats/postscript/FlatScene.h"

#include <algorithm>
#include <cmath>

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/VyrnGradient.h"
#include "formats/base/ExportWalk.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"

namespace {

using namespace ClipperLib;

// Nodes. Beyond it, areas are mixed only with what lies below their middle.
constexpr std::size_t kMostEffort = 20'000'000;

Rgb Mix(const Rgb& above, double opacity, const Rgb& below) {
  opacity = std::clamp(opacity, 0.0, 1.0);
  const auto share = [opacity](double a, double b) { return a * opacity + b * (1 - opacity); };
  return {share(above.red, below.red), share(above.green, below.green), share(above.blue, below.blue)};
}

CZR_Color ToColor(const Rgb& color) { return {color.red, color.green, color.blue}; }

// The opaque gradient that looks like a translucent one over a colour. Where colour and opacity change together, the
// result does not change evenly, so it gets more stops.
GradientPtr MixRamp(const FlatLayer& ramp, const Rgb& below) {
  constexpr int kParts = 4;
  const auto mixed = std::make_shared<CZR_VyrnGradient>(*ramp.gradient);
  std::vector<CZR_VyrnGradientStop>& stops = mixed->GetStops();
  std::ranges::stable_sort(stops, {}, &CZR_VyrnGradientStop::m_fOffset);
  std::vector<CZR_VyrnGradientStop> finer;
  for (const CZR_VyrnGradientStop& stop : stops) {
    const CZR_VyrnGradientStop from = finer.empty() ? stop : finer.back();
    const bool isBent = from.m_fOpacity != stop.m_fOpacity && from.m_color.GetRGB() != stop.m_color.GetRGB();
    for (int part = 1; part < kParts && isBent; ++part) {
      const float share = float(part) / kParts;
      finer.push_back({std::lerp(from.m_fOffset, stop.m_fOffset, share),
                       ToColor(Mix(stop.m_color.GetRGB(), share, from.m_color.GetRGB())),
                       std::lerp(from.m_fOpacity, stop.m_fOpacity, share)});
    }
    finer.push_back(stop);
  }
  for (CZR_VyrnGradientStop& stop : finer) {
    stop = {stop.m_fOffset, ToColor(Mix(stop.m_color.GetRGB(), ramp.opacity * stop.m_fOpacity, below))};
  }
  stops = std::move(finer);
  return mixed;
}

// Lays a layer over a paint. They become one layer if one can show the same.
FlatPaint Over(FlatPaint below, const FlatLayer& above) {
  FlatLayer& under = below.back();
  if (below.size() > 1 || under.picture || above.picture || (under.gradient && above.gradient)) {
    below.push_back(above);
  } else if (above.gradient) {
    under.gradient = MixRamp(above, under.color);
  } else if (under.gradient) {
    const auto mixed = std::make_shared<CZR_VyrnGradient>(*under.gradient);
    for (CZR_VyrnGradientStop& stop : mixed->GetStops())
      stop.m_color = ToColor(Mix(above.color, above.opacity, stop.m_color.GetRGB()));
    under.gradient = mixed;
  } else {
    under.color = Mix(above.color, above.opacity, under.color);
  }
  return below;
}

bool AreAlike(const FlatPaint& a, const FlatPaint& b) {
  return a.size() == 1 && b.size() == 1 && a[0].IsPlain() && b[0].IsPlain() && a[0].color == b[0].color;
}

// Whether an area is more than a hair along some edge. A thin strip is as large as half its width times its perimeter.
bool IsSeen(const IntPolygons& area) {
  constexpr double kHair = 5;  // steps: half the width of a hair
  double length = 0;
  for (const IntPolygon& ring : area) {
    for (std::size_t i = 0; i < ring.size(); ++i) {
      const IntPoint from = ring[i], to = ring[(i + 1) % ring.size()];
      length += std::hypot(double(to.X - from.X), double(to.Y - from.Y));
    }
  }
  return ClipperBridge::AreaOf(area) > kHair * length;
}

std::size_t CountNodes(const IntPolygons& polygons) {
  std::size_t count = 0;
  for (const IntPolygon& each : polygons) count += each.size();
  return count;
}

void AddPolygons(const IntPolygons& polygons, CZR_DrawContext& context) {
  for (const IntPolygon& polygon : polygons) {
    for (const IntPoint& at : polygon) {
      const Point units = Point{double(at.X), double(at.Y)} * (1 / kClipperScale);
      if (&at == &polygon.front())
        context.MoveTo(units.x, units.y);
      else
        context.LineTo(units.x, units.y);
    }
    context.ClosePath();
  }
}

bool IsInside(const IntPolygons& area, Point units) {
  const IntPoint at(std::llround(units.x * kClipperScale), std::llround(units.y * kClipperScale));
  return std::ranges::count_if(area, [&at](const IntPolygon& ring) { return PointInPolygon(at, ring) != 0; }) % 2 == 1;
}

}  // namespace

IntPolygons ZR_GetStrokeArea(const CZR_VyrnPathList& lines, const CZR_VyrnObject& look) {
  static constexpr JoinType kJoins[] = {jtMiter, jtRound, jtSquare};
  static constexpr EndType kEnds[] = {etOpenButt, etOpenRound, etOpenSquare};
  constexpr std::size_t kMostWithEnds = 1000;  // nodes; Clipper is slow where many edges cross each other
  const std::optional<IntFigure> figure = ClipperBridge::Read(lines);
  const double reach = look.GetOwn(Attributes::StrokeWidth) / 2 * kClipperScale;
  if (!figure || !(reach > 0 && reach < 1e8)) return {};
  if (CountNodes(figure->closed) + CountNodes(figure->open) > kMostWithEnds) {
    const auto band = ClipperBridge::Grow(*figure, {.distance = reach, .join = OffsetJoin::Round, .isStroke = true});
    return band ? band->closed : IntPolygons();
  }
  const JoinType join = kJoins[std::clamp(int(look.GetOwn(Attributes::StrokeJoin)), 0, 2)];
  const double arcError = std::max(1.0, reach * 0.002);  // how far the sides of a round join may lie off it
  ClipperOffset band(std::max(1.0, look.GetOwn(Attributes::StrokeMiter)), arcError);
  band.AddPaths(figure->closed, join, etClosedLine);
  band.AddPaths(figure->open, join, kEnds[std::clamp(int(look.GetOwn(Attributes::StrokeCap)), 0, 2)]);
  IntPolygons area;
  band.Execute(area, reach);
  return area;
}

FlatScene::Outline::Outline(std::span<const CutPath> filled, bool winding)
    : paths(filled.begin(), filled.end()), byWinding(winding) {}

FlatScene::Outline::Outline(const ExportShape& stroked)
    : paths(stroked.paths.begin(), stroked.paths.end()), line(&stroked.object), isDashed(!stroked.dashes.empty()) {}

IntPolygons FlatScene::GetArea(const Outline& outline) {
  const ObjectPtr dashes = outline.isDashed ? ZR_BuildDashes(*outline.line) : nullptr;
  CZR_VyrnPathList paths;
  for (const CutPath& each : outline.paths) paths.AddPathCopy(*each.path, PathCopy::ResetOriginals);
  if (!outline.line) paths.CloseAllPaths();
  if (outline.line) return ZR_GetStrokeArea(dashes ? dashes->GetPathList() : paths, *outline.line);
  std::optional<IntFigure> figure = ClipperBridge::Read(paths);
  if (!figure || (outline.byWinding && !ClipperBridge::ResolveWinding(*figure))) return {};
  return std::move(figure->closed);
}

void FlatScene::EnterClip(std::span<const ObjectPtr> outlines) {
  IntPolygons inside;
  for (const ObjectPtr& outline : outlines) {
    if (const auto figure = ClipperBridge::Read(outline->GetPathList())) {
      inside.insert(inside.end(), figure->closed.begin(), figure->closed.end());
    }
  }
  if (!m_clips.empty()) inside = Clip(inside, *m_clips.back(), BoolOp::Intersection);
  m_clips.push_back(std::make_shared<const IntPolygons>(std::move(inside)));
}

IntPolygons FlatScene::LeaveClip() {
  IntPolygons inside = *m_clips.back();
  m_clips.pop_back();
  return inside;
}

// The box of an outline, in units.
static CZR_DoubleRect MeasureBox(const FlatScene::Outline& outline) {
  const double reach = outline.line ? outline.line->GetOwn(Attributes::StrokeWidth) / 2 *
                                          std::max(1.5, outline.line->GetOwn(Attributes::StrokeMiter))
                                    : 0;
  CZR_DoubleRect box{HUGE_VAL, HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
  for (const CutPath& each : outline.paths) box.Include(each.path->GetCurveBounds());
  return {box.left - reach, box.top - reach, box.right + reach, box.bottom + reach};
}

FlatScene::Area FlatScene::MakeArea(Outline outline) const {
  Area area(std::move(outline));
  if (!m_clips.empty()) area.clip = m_clips.back();
  return area;
}

void FlatScene::Put(Area area, const CZR_DoubleRect& box) {
  m_areas.push_back(std::move(area));
  m_boxes.push_back(box);
}

void FlatScene::ReturnTo(std::size_t count) {
  m_areas.erase(m_areas.begin() + std::ptrdiff_t(count), m_areas.end());
  m_boxes.resize(count);
}

const IntPolygons& FlatScene::GetPolygons(Area& area) {
  if (area.polygons) return *area.polygons;
  area.polygons = GetArea(area.outline);
  m_effort += CountNodes(*area.polygons);
  if (area.clip) area.polygons = Clip(*area.polygons, *area.clip, BoolOp::Intersection);
  return *area.polygons;
}

IntPolygons FlatScene::Clip(const IntPolygons& a, const IntPolygons& b, BoolOp op) {
  m_effort += CountNodes(a) + CountNodes(b);
  return ClipperBridge::Clip(a, b, op, ClipperBridge::Filled::EvenOdd).value_or(IntPolygons());
}

void FlatScene::Add(Outline outline, FlatLayer opaque) {
  const CZR_DoubleRect box = MeasureBox(outline);
  Area area = MakeArea(std::move(outline));
  area.paint = {std::move(opaque)};
  Put(std::move(area), box);
}

// Lists the areas that show through a translucent one, front to back. Null at the end: the paper shows through, too.
auto FlatScene::ListBelow(Area& area, const CZR_DoubleRect& box) -> std::vector<Area*> {
  std::vector<Area*> near, below;
  for (std::size_t i = m_boxes.size(); i-- > 0;) {
    if (m_boxes[i].Overlaps(box)) near.push_back(&m_areas[i]);
  }
  if (near.empty()) return {nullptr};
  const Point middle{std::midpoint(box.left, box.right), std::midpoint(box.top, box.bottom)};
  IntPolygons rest = GetPolygons(area);
  for (Area* const each : near) {
    const IntPolygons& covered = GetPolygons(*each);
    if (m_effort > kMostEffort) {
      if (IsInside(covered, middle)) return {each};
      continue;
    }
    if (!IsSeen(Clip(rest, covered, BoolOp::Intersection))) continue;
    below.push_back(each);
    rest = Clip(rest, covered, BoolOp::Difference);
    if (!IsSeen(rest)) return below;
  }
  below.push_back(nullptr);
  return below;
}

// Divides a translucent area by what shows through it (`below`, from back to front; null for the paper). The first
// piece is the whole area, in the colour that it has over what lies farthest back. The others lie on it, one for each
// other colour below.
auto FlatScene::Divide(Area& area, const FlatLayer& layer, std::span<Area* const> below) -> std::vector<Piece> {
  std::vector<Piece> pieces;
  for (Area* const each : below) {
    FlatPaint paint = Over(each ? each->paint : FlatPaint{{.color = kPaper}}, layer);
    if (pieces.empty()) {
      pieces.push_back({area.polygons.value_or(IntPolygons()), std::move(paint)});
    } else if (!AreAlike(pieces.back().paint, paint)) {
      pieces.push_back({Clip(GetPolygons(area), GetPolygons(*each), BoolOp::Intersection), std::move(paint)});
    } else if (pieces.size() > 1) {
      const IntPolygons more = Clip(GetPolygons(area), GetPolygons(*each), BoolOp::Intersection);
      pieces.back().area = Clip(pieces.back().area, more, BoolOp::Union);
    }
  }
  return pieces;
}

auto FlatScene::AddTranslucent(Outline outline, const FlatLayer& layer) -> std::vector<Piece> {
  const CZR_DoubleRect box = MeasureBox(outline);
  Area area = MakeArea(std::move(outline));
  // A picture is drawn without the clip: its pixels at the edge need the colours outside of it, too.
  const auto clip = layer.picture ? std::exchange(area.clip, nullptr) : nullptr;
  std::vector<Area*> below = ListBelow(area, box);
  std::ranges::reverse(below);
  // ListBelow makes the area's polygons if anything but the paper is near. Else there is one piece, all of the outline,
  // and nobody asks for its polygons: they are made only if something comes to lie on it later.
  const bool isAlone = !area.polygons && !layer.picture;
  if (!isAlone) GetPolygons(area);
  std::vector<Piece> pieces = Divide(area, layer, below);
  for (const Piece& piece : pieces) {
    Area shown = area;
    if (!isAlone) shown.polygons = clip ? Clip(piece.area, *clip, BoolOp::Intersection) : piece.area;
    shown.paint = piece.paint;
    Put(std::move(shown), isAlone ? box : GetBox(piece.area));
  }
  return pieces;
}

CZR_DoubleRect FlatScene::GetBox(const IntPolygons& area) {
  CZR_DoubleRect box{HUGE_VAL, HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
  for (const IntPolygon& each : area) {
    for (const IntPoint& at : each) box.Include(Point{double(at.X), double(at.Y)} * (1 / kClipperScale));
  }
  return box;
}

void FlatScene::Draw(std::span<const Piece> pieces, CZR_DrawContext& context, const CZR_Matrix& toUnits) {
  context.FillAll(kPaper);
  context.Scale(double(context.GetPixelWidth()), double(context.GetPixelHeight()));
  context.Transform(toUnits.GetInverse());
  for (const Piece& piece : pieces) {
    const CZR_DoubleRect box = GetBox(piece.area);
    // The first piece lies below all others. It is painted without a clip: clipped at the same edges as they are, it
    // would leave a pale line along them.
    const bool isAll = &piece == &pieces.front();
    if (!isAll) AddPolygons(piece.area, context);
    if (!isAll) context.BeginClip();
    for (const FlatLayer& layer : piece.paint) {
      if (layer.picture) {
        ZR_DrawTree(*layer.picture, context, kAsExported, {.previewFill = 1});
        continue;
      }
      context.AddRectangle(box);
      if (layer.gradient) {
        context.FillGradient(*layer.gradient, layer.opacity);
      } else {
        context.SetColorAlpha(layer.color, layer.opacity);
        context.Fill();
      }
    }
    if (!isAll) context.EndClip();
  }
}
