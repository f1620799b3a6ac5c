#include "pathops/ClipperBridge.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>

#include "core/threads/Parallel.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/fitting/LeastSquares.h"
#include "pathops/DrawnCurves.h"
#include "pathops/Simplify.h"
#include "pathops/SweepPolygons.h"

namespace ClipperBridge {
namespace {

using namespace ClipperLib;

constexpr double kMostChords = 1024;  // of one curve

template <class Work>
auto Guarded(Work work) -> decltype(work()) {
  try {
    return work();
  } catch (const clipperException&) {
    return std::nullopt;
  }
}

void MoveTo(IntPolygons& all, IntPolygons& more) { std::ranges::move(more, std::back_inserter(all)); }

// Chords stay within one step of their curve: of n chords, each lies at most 0.75 * bend / n² beside it.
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

// If a circle is clipped as a line, its start divides one part into two. They are joined again.
void JoinRounds(const IntPolygons& lines, IntPolygons& parts) {
  const auto placeOf = [](const IntPoint& at) { return std::pair(at.X, at.Y); };
  std::map<std::pair<cInt, cInt>, IntPolygon*> ends;  // the part that ends at a round line's start, once it is found
  for (const IntPolygon& line : lines) {
    if (line.front() == line.back()) ends[placeOf(line.front())] = nullptr;
  }
  for (IntPolygon& part : parts) {
    if (ends.empty() || part.front() == part.back()) continue;
    auto its = ends.find(placeOf(part.back()));
    if (its == ends.end()) {
      its = ends.find(placeOf(part.front()));
      if (its == ends.end()) continue;
      ReversePath(part);
    }
    IntPolygon* const first = std::exchange(its->second, its->second ? nullptr : &part);
    if (!first) continue;
    first->insert(first->end(), part.rbegin() + 1, part.rend());
    part.clear();
  }
  std::erase_if(parts, [](const IntPolygon& part) { return part.empty(); });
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
    JoinRounds(lines, open);
    return open;
  });
  if (found) MoveTo(parts, *found);
  return found.has_value();
}

std::unique_ptr<CZR_VyrnPath> NewPath(const IntPolygon& points, bool closed) {
  auto path = std::make_unique<CZR_VyrnPath>();
  for (const IntPoint& at : points) path->AddPoint({double(at.X) / kClipperScale, double(at.Y) / kClipperScale});
  if (closed) path->Close();
  return path;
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
  if (!options.dropInner && !ZR_IsBlackout(object, options.read)) return Read(paths);
  if (!ZR_IsInReach(paths)) return std::nullopt;
  CZR_VyrnPathList outer;
  outer.AddPathCopies(paths);
  outer.RemoveInnerPaths();
  return Read(outer);
}

// Gives the outline as it is filled. Polygons that fill by winding are not resolved yet.
static std::optional<IntFigure> ReadFilled(const CZR_VyrnObject& object, const CZR_VyrnClipperOptions& options) {
  std::optional<IntFigure> figure = ReadLines(object, options);
  if (figure && object.GetOwn(Attributes::FillsOpen) && ZR_HasVisibleFill(object)) {
    MoveTo(figure->closed, figure->open);
    figure->open.clear();
  }
  return figure;
}

std::optional<IntFigure> Read(const CZR_VyrnObject& object, const CZR_VyrnClipperOptions& options) {
  if (options.asLines) return ReadLines(object, options);
  std::optional<IntFigure> figure = ReadFilled(object, options);
  const bool isResolved = figure && (!ZR_FillsByWinding(object, options.read) || ResolveWinding(*figure));
  return isResolved ? std::move(figure) : std::nullopt;
}

bool ResolveWinding(IntFigure& figure) {
  if (figure.closed.empty()) return true;
  std::optional<IntPolygons> filled = Unite({&figure.closed, 1}, {true});
  if (filled) figure.closed = std::move(*filled);
  return filled.has_value();
}

double AreaOf(const IntPolygons& polygons) {
  double area = 0;
  for (const IntPolygon& each : polygons) area += Area(each);
  return area;
}

double LengthOf(const IntPolygons& lines) {
  double length = 0;
  for (const IntPolygon& line : lines) {
    for (std::size_t i = 1; i < line.size(); ++i)
      length += std::hypot(double(line[i].X - line[i - 1].X), double(line[i].Y - line[i - 1].Y));
  }
  return length;
}

CZR_DoubleRect BoxOf(const IntPolygon& line) {
  return ZR_UniteBoxes(line, [](const IntPoint& at) { return ZR_BoxAround({double(at.X), double(at.Y)}, 0); });
}

std::size_t CountPoints(const IntPolygons& lines) {
  std::size_t points = 0;
  for (const IntPolygon& line : lines) points += line.size();
  return points;
}

IntPolygons AsLines(IntFigure outline) {
  for (IntPolygon& ring : outline.closed) ring.push_back(IntPoint(ring.front()));
  MoveTo(outline.closed, outline.open);
  return std::move(outline.closed);
}

std::optional<IntFigure> ReadUnited(const PieceList& pieces, const CZR_VyrnClipperOptions& options) {
  std::vector<std::optional<IntFigure>> figures(pieces.size());
  ZR_RunInParallel(pieces.size(), [&](std::size_t i) { figures[i] = ReadFilled(*pieces[i], options); });
  std::vector<IntPolygons> areas;
  std::vector<bool> byWinding;
  for (const CZR_VyrnObject* piece : pieces) byWinding.push_back(ZR_FillsByWinding(*piece, options.read));
  IntPolygons lines;
  for (std::optional<IntFigure>& figure : figures) {
    if (!figure) return std::nullopt;
    areas.push_back(std::move(figure->closed));
    MoveTo(lines, figure->open);
  }
  auto area = Unite(areas, byWinding);
  if (!area) return std::nullopt;
  IntFigure united{std::move(*area)};
  // A lone piece keeps the lines that were drawn on it. A union of several is one plain area.
  if (pieces.size() < 2) {
    united.open = std::move(lines);
  } else if (!ClipLines(lines, united.closed, ctDifference, united.open)) {
    return std::nullopt;
  }
  return united;
}

// Outlines may have millions of points, and few once they are simplified. So each is simplified, and its points
// dropped, before the next one begins.
ObjectPtr NewShape(IntFigure figure, Smoothing smoothing, const PieceList& madeOf, const DrawnCurves* curves) {
  if (figure.IsEmpty()) return nullptr;
  ObjectPtr shape = ZR_NewShape();
  const std::size_t closed = figure.closed.size();
  MoveTo(figure.closed, figure.open);
  const auto add = [&](std::size_t i, CZR_VyrnPathList& paths) {
    if (auto drawn = curves && i < closed ? curves->Redraw(figure.closed[i]) : nullptr) {
      paths.AddPath(std::move(drawn));
      return;
    }
    auto path = NewPath(std::exchange(figure.closed[i], {}), i < closed);
    if (smoothing)
      ZR_AddSimplified(*path, smoothing.tolerance, paths);
    else
      paths.AddPath(std::move(path));
  };
  ZR_AddInParallel(figure.closed.size(), CountPoints(figure.closed), shape->GetPathList(), add);
  shape->RecomputeBoundsFromPaths();
  for (const CZR_VyrnObject* piece : madeOf) ZR_MergeDataIds(*shape, *piece);
  return shape;
}

std::optional<IntPolygons> Clip(const IntPolygons& a, const IntPolygons& b, BoolOp op, Filled rule) {
  static constexpr ClipType kTypes[] = {ctUnion, ctIntersection, ctDifference, ctDifference, ctXor};
  return Guarded([&]() -> std::optional<IntPolygons> {
    Clipper clipper;
    IntPolygons result;
    const bool hasA = clipper.AddPaths(a, ptSubject, true), hasB = clipper.AddPaths(b, ptClip, true);
    if (!hasA && !hasB) return result;
    if (!clipper.Execute(kTypes[int(op)], result, rule == Filled::EvenOdd ? pftEvenOdd : pftNonZero)) return {};
    return result;
  });
}

static std::optional<IntPolygons> CombineAreas(const IntPolygons& a, const IntPolygons& b, BoolOp op) {
  constexpr std::size_t kMany = 10'000;
  return CountPoints(a) + CountPoints(b) < kMany ? Clip(a, b, op, Filled::EvenOdd) : ZR_CombineBySweep(a, b, op);
}

std::optional<IntFigure> Combine(const IntFigure& a, const IntFigure& b, BoolOp op) {
  if (op == BoolOp::LinesDifference) return Combine({{}, AsLines(a)}, b, BoolOp::Difference);
  IntFigure result;
  auto area = CombineAreas(a.closed, b.closed, op);
  if (!area) return std::nullopt;
  result.closed = std::move(*area);
  ZR_DropSpecks(result.closed, {&a.closed, &b.closed});
  const ClipType type = op == BoolOp::Intersection ? ctIntersection : ctDifference;
  if (!ClipLines(a.open, b.closed, type, result.open)) return std::nullopt;
  if (op != BoolOp::Difference && !ClipLines(b.open, a.closed, type, result.open)) return std::nullopt;
  return result;
}

IntPolygons CombinedArea(const IntPolygons& a, const IntPolygons& b, BoolOp op) {
  auto result = Combine({a, {}}, {b, {}}, op);
  return result ? std::move(result->closed) : IntPolygons();
}

IntPolygons GrownArea(const IntPolygons& area, double units) {
  auto grown = Grow({area, {}}, {.distance = units * kClipperScale, .join = OffsetJoin::Round});
  return grown ? std::move(grown->closed) : IntPolygons();
}

IntPolygons FindGaps(const IntPolygons& area, double reach) {
  const double steps = reach * kClipperScale;
  const auto grown = Grow({area, {}}, {.distance = steps});
  const auto closed = grown ? Grow(*grown, {.distance = -steps}) : std::nullopt;
  IntPolygons gaps = closed ? CombinedArea(closed->closed, area, BoolOp::Difference) : IntPolygons();
  std::erase_if(gaps, [steps](const IntPolygon& gap) {  // corners are left a little rounder
    const CZR_DoubleRect box = BoxOf(gap);
    return std::max(box.Width(), box.Height()) < steps;
  });
  return gaps;
}

IntPolygon Largest(const IntPolygons& polygons) {
  if (polygons.empty()) return {};
  IntPolygon largest = *std::ranges::max_element(polygons, {}, [](const auto& each) { return std::abs(Area(each)); });
  if (!Orientation(largest)) ReversePath(largest);
  return largest;
}

}  // namespace ClipperBridge
