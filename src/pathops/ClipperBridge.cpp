#include "pathops/ClipperBridge.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "core/threads/Parallel.h"
#include "geometry/fitting/LeastSquares.h"
#include "pathops/Offset.h"
#include "pathops/Simplify.h"
#include "sweep/Shape.h"

namespace ClipperBridge {
namespace {

using namespace ClipperLib;

constexpr double kMostChords = 1024;  // of one curve
constexpr double kMostGrowth = 1e7;   // steps

template <class Work>
auto Guarded(Work work) -> decltype(work()) {
  try {
    return work();
  } catch (const clipperException&) {
    return std::nullopt;
  }
}

void MoveTo(IntPolygons& all, IntPolygons& more) { std::ranges::move(more, std::back_inserter(all)); }

// Chords stay within one step of their curve.
IntPolygon Flatten(const CZR_VyrnPath& path) {
  IntPolygon points;
  const auto add = [&](Point at) {
    const IntPoint point(std::llround(at.x * kClipperScale), std::llround(at.y * kClipperScale));
    if (points.empty() || points.back() != point) points.push_back(point);
  };
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    add(start->position);
    if (control1) {
      const CZR_CubicBezier curve{start->position, control1->position, control2->position, end->position};
      const double bend = std::max(ZR_Length(curve.start - curve.control1 * 2 + curve.control2),
                                   ZR_Length(curve.control1 - curve.control2 * 2 + curve.end));
      const double chords = std::min(std::ceil(std::sqrt(0.75 * bend * kClipperScale)), kMostChords);
      for (double k = 1; k < chords; ++k) add(ZR_CurveValueAt(curve, k / chords));
    }
    add(end->position);
  }
  while (path.IsClosed() && points.size() > 1 && points.back() == points.front()) points.pop_back();
  return points;
}

// The parts of lines inside or outside an area.
bool ClipLines(const IntPolygons& lines, const IntPolygons& area, ClipType type, IntPolygons& parts) {
  if (lines.empty()) return true;
  auto found = Guarded([&]() -> std::optional<IntPolygons> {
    Clipper clipper;
    PolyTree tree;
    IntPolygons open;
    if (!clipper.AddPaths(lines, ptSubject, false)) return open;
    clipper.AddPaths(area, ptClip, true);
    if (!clipper.Execute(type, tree, pftEvenOdd)) return std::nullopt;
    OpenPathsFromPolyTree(tree, open);
    return open;
  });
  if (found) MoveTo(parts, *found);
  return found.has_value();
}

// A hole shrinks as its polygon grows, and stays a hole.
IntPolygons GrowOne(IntPolygon points, EndType end, const IntGrowth& growth) {
  const JoinType join = growth.join == OffsetJoin::Square  ? jtSquare
                        : growth.join == OffsetJoin::Round ? jtRound
                                                           : jtMiter;
  const bool isHole = end == etClosedPolygon && !Orientation(points);
  if (end == etClosedPolygon) CleanPolygon(points);
  // Arcs have no more than some 400 chords a turn.
  ClipperOffset offset(std::min(growth.miterLimit, 1000.), std::max(0.25, std::abs(growth.distance) * 3e-5));
  offset.AddPath(points, join, end);
  IntPolygons grown;
  offset.Execute(grown, isHole ? -growth.distance : growth.distance);
  if (isHole) ReversePaths(grown);
  return grown;
}

void AddPath(CZR_VyrnPathList& paths, const IntPolygon& points, bool closed) {
  auto path = std::make_unique<CZR_VyrnPath>();
  for (const IntPoint& at : points) path->AddPoint({double(at.X) / kClipperScale, double(at.Y) / kClipperScale});
  if (closed) path->Close();
  paths.AddPath(std::move(path));
}

}  // namespace

std::optional<IntFigure> Read(const CZR_VyrnPathList& paths) {
  if (!ZR_IsInReach(paths)) return std::nullopt;
  IntFigure figure;
  for (const auto& path : paths.GetPaths()) {
    IntPolygon points = Flatten(*path);
    if (points.size() > 1) (path->IsClosed() ? figure.closed : figure.open).push_back(std::move(points));
  }
  return figure;
}

static std::optional<IntFigure> ReadLines(const CZR_VyrnObject& object, const CZR_VyrnClipperOptions& options) {
  const CZR_VyrnPathList& paths = object.GetRenderPathList(options.read);
  if (!options.dropInner && !ZR_HasNoHoles(object)) return Read(paths);
  if (!ZR_IsInReach(paths)) return std::nullopt;
  CZR_VyrnPathList outer;
  outer.AddPathCopies(paths);
  outer.RemoveInnerPaths();
  return Read(outer);
}

std::optional<IntFigure> Read(const CZR_VyrnObject& object, const CZR_VyrnClipperOptions& options) {
  std::optional<IntFigure> figure = ReadLines(object, options);
  if (!figure || options.asLines) return figure;
  if (object.GetOwn(Attributes::FillsOpen) && object.HasVisibleFill()) {
    MoveTo(figure->closed, figure->open);
    figure->open.clear();
  }
  const bool isResolved = !object.FillsByWinding(options.read) || ResolveWinding(*figure);
  return isResolved ? std::move(figure) : std::nullopt;
}

bool ResolveWinding(IntFigure& figure) {
  if (figure.closed.empty()) return true;
  std::optional<IntPolygons> filled = Clip(figure.closed, {}, BoolOp::Union, Filled::NonZero);
  if (filled) figure.closed = std::move(*filled);
  return filled.has_value();
}

double AreaOf(const IntPolygons& polygons) {
  double area = 0;
  for (const IntPolygon& each : polygons) area += Area(each);
  return area;
}

std::optional<IntFigure> ReadUnited(const PieceList& pieces, const CZR_VyrnClipperOptions& options) {
  std::vector<IntPolygons> areas;
  IntPolygons lines;
  for (const CZR_VyrnObject* piece : pieces) {
    auto figure = Read(*piece, options);
    if (!figure) return std::nullopt;
    areas.push_back(std::move(figure->closed));
    MoveTo(lines, figure->open);
  }
  if (pieces.size() < 2) areas.resize(2);  // its own crossings are resolved
  auto area = Unite(areas);
  if (!area) return std::nullopt;
  IntFigure united{std::move(*area)};
  if (pieces.size() < 2) {
    united.open = std::move(lines);
  } else if (!ClipLines(lines, united.closed, ctDifference, united.open)) {
    return std::nullopt;
  }
  return united;
}

// The sweep is exact where Clipper is not; a step of ours is one of its grid.
std::optional<IntFigure> ReadOriented(const PieceList& pieces, const CZR_VyrnClipperOptions& options) {
  constexpr double kGrid = Sweep::Shape::kGrid;
  auto figure = pieces.size() == 1 ? Read(*pieces[0], options) : ReadUnited(pieces, options);
  if (!figure) return std::nullopt;
  std::vector<Sweep::Path::Polyline> rings;
  for (const IntPolygon& polygon : std::exchange(figure->closed, {})) {
    rings.emplace_back();
    for (const IntPoint at : polygon) rings.back().push_back({double(at.X) / kGrid, double(at.Y) / kGrid});
  }
  Sweep::Shape shape;
  if (!shape.SweepFrom(Sweep::Shape(rings), Sweep::FillRule::EvenOdd)) return std::nullopt;
  Sweep::Path path;
  shape.TraceToPath(path);
  for (const Sweep::PathCommand& command : path.GetCommands()) {
    if (command.kind == Sweep::PathCommand::Close) continue;
    if (command.kind == Sweep::PathCommand::Move) figure->closed.emplace_back();
    figure->closed.back().emplace_back(cInt(command.end.x * kGrid), cInt(command.end.y * kGrid));
  }
  ReversePaths(figure->closed);
  return figure;
}

ObjectPtr NewShape(const IntFigure& figure, bool simplify, const PieceList& madeOf) {
  if (figure.IsEmpty()) return nullptr;
  ObjectPtr shape = ZR_NewShape();
  for (const IntPolygon& polygon : figure.closed) AddPath(shape->GetPathList(), polygon, true);
  for (const IntPolygon& line : figure.open) AddPath(shape->GetPathList(), line, false);
  if (simplify) ZR_SimplifyPaths(shape->GetPathList(), kResultTolerance);
  shape->RecomputeBoundsFromPaths();
  for (const CZR_VyrnObject* piece : madeOf) shape->MergeDataIds(*piece);
  return shape;
}

std::optional<IntPolygons> Clip(const IntPolygons& a, const IntPolygons& b, BoolOp op, Filled rule) {
  static constexpr PolyFillType kRules[] = {pftEvenOdd, pftNonZero, pftPositive};
  static constexpr ClipType kTypes[] = {ctUnion, ctIntersection, ctDifference, ctDifference, ctXor};
  return Guarded([&]() -> std::optional<IntPolygons> {
    Clipper clipper;
    IntPolygons result;
    const bool hasA = clipper.AddPaths(a, ptSubject, true), hasB = clipper.AddPaths(b, ptClip, true);
    if (!hasA && !hasB) return result;
    if (!clipper.Execute(kTypes[int(op)], result, kRules[int(rule)])) return {};
    return result;
  });
}

// Half with half, and not all at once by their windings: of outlines that cross themselves, Clipper gives one in a
// thousand back with a part that runs the wrong way round.
std::optional<IntPolygons> Unite(std::span<IntPolygons> areas) {
  if (areas.size() == 1) return std::move(areas[0]);
  const auto first = Unite(areas.first(areas.size() / 2)), second = Unite(areas.subspan(areas.size() / 2));
  return first && second ? Clip(*first, *second, BoolOp::Union, Filled::EvenOdd) : std::nullopt;
}

std::optional<IntFigure> Combine(const IntFigure& a, const IntFigure& b, BoolOp op) {
  IntFigure result;
  IntPolygons lines = a.open;
  if (op == BoolOp::LinesDifference) {
    for (const IntPolygon& polygon : a.closed) lines.emplace_back(polygon).push_back(polygon.front());
  } else if (auto area = Clip(a.closed, b.closed, op, Filled::EvenOdd)) {
    result.closed = std::move(*area);
  } else {
    return std::nullopt;
  }
  const ClipType type = op == BoolOp::Intersection ? ctIntersection : ctDifference;
  const bool onlyCuts = op == BoolOp::Difference || op == BoolOp::LinesDifference;
  if (!ClipLines(lines, b.closed, type, result.open)) return std::nullopt;
  if (!onlyCuts && !ClipLines(b.open, a.closed, type, result.open)) return std::nullopt;
  return result;
}

// Each by itself, and then all together: with the loops of many at once, Clipper takes ten times as long.
std::optional<IntFigure> Grow(const IntFigure& oriented, const IntGrowth& growth) {
  if (!(std::abs(growth.distance) <= kMostGrowth) || std::isnan(growth.miterLimit)) return std::nullopt;
  const std::size_t closed = oriented.closed.size();
  std::vector<IntPolygons> grown(closed + oriented.open.size());
  return Guarded([&]() -> std::optional<IntFigure> {
    ZR_RunInParallel(grown.size(), [&](std::size_t i) {
      grown[i] = i < closed ? GrowOne(oriented.closed[i], growth.isStroke ? etClosedLine : etClosedPolygon, growth)
                            : GrowOne(oriented.open[i - closed], etOpenButt, growth);
    });
    IntPolygons all;
    for (IntPolygons& each : grown) MoveTo(all, each);
    auto united = Clip(all, {}, BoolOp::Union, Filled::Positive);
    return united ? std::optional(IntFigure{std::move(*united)}) : std::nullopt;
  });
}

IntPolygon Largest(const IntPolygons& polygons) {
  if (polygons.empty()) return {};
  IntPolygon largest = *std::ranges::max_element(polygons, {}, [](const auto& each) { return std::abs(Area(each)); });
  if (!Orientation(largest)) ReversePath(largest);
  return largest;
}

}  // namespace ClipperBridge
