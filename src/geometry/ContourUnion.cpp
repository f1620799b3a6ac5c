// Each segment is divided where others cross it; the pieces with something filled on one side alone are the outline.
#include "geometry/ContourUnion.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "geometry/Boxes.h"
#include "geometry/Segments.h"
#include "geometry/VyrnPathList.h"

namespace {

constexpr double kSame = 1e-6;    // places that are so near are one
constexpr double kBeside = 1e-5;  // a piece's sides are looked at so far beside it

struct Segment {
  CZR_CubicBezier curve;
  bool isCurve;
  CZR_DoubleRect box;
  std::vector<double> cuts{};  // the curve's parameters where others cross it
};

struct Piece {
  std::size_t segment;
  double from, to;  // parameters on the segment
  CZR_CubicBezier curve;
  bool isReversed = false, isUsed = false;
};

CZR_DoubleRect BoxOf(const CZR_CubicBezier& curve) {
  CZR_DoubleRect box = ZR_BoxBetween(curve.start, curve.end);
  box.Include(ZR_BoxBetween(curve.control1, curve.control2));
  return box;
}

bool DoMeet(const CZR_DoubleRect& a, const CZR_DoubleRect& b) { return ZR_Inset(a, -kSame).Overlaps(b); }

std::vector<Segment> SegmentsOf(const CZR_VyrnPathList& paths) {
  std::vector<Segment> segments;
  for (const auto& path : paths.GetPaths()) {
    for (auto [curve, isCurve] : ZR_GetSegments(*path)) {
      if (isCurve && curve.IsFlat(kSame)) {
        curve = ZR_LineSegment(curve.start, curve.end).curve;
        isCurve = false;
      }
      if (isCurve || !ZR_IsNear(curve.start, curve.end, kSame)) segments.push_back({curve, isCurve, BoxOf(curve)});
    }
  }
  return segments;
}

void Cut(Segment& segment, double t) {
  const Point at = segment.curve.PointAt(t);
  const bool isAtEnd = ZR_IsNear(at, segment.curve.start, kSame) || ZR_IsNear(at, segment.curve.end, kSame);
  if (!isAtEnd) segment.cuts.push_back(t);
}

// Lines that lie on one another have no other crossings.
void CutAtEnds(Segment& segment, const Segment& other) {
  for (const Point end : {other.curve.start, other.curve.end}) {
    if (!DoMeet(segment.box, {end.x, end.y, end.x, end.y})) continue;
    const CurvePoint nearest = segment.curve.NearestPoint(end);
    if (ZR_IsNear(nearest.point, end, kSame)) Cut(segment, nearest.t);
  }
}

// Newton's method, from two places near a crossing.
void CutNear(Segment& a, double t, Segment& b, double u) {
  constexpr double kExact = 1e-10;
  for (int step = 0; step < 12; ++step) {
    const Point apart = b.curve.PointAt(u) - a.curve.PointAt(t);
    if (ZR_Length(apart) < kExact) {
      if (t < -kExact || t > 1 + kExact || u < -kExact || u > 1 + kExact) return;
      Cut(a, std::clamp(t, 0., 1.));
      Cut(b, std::clamp(u, 0., 1.));
      return;
    }
    const Point alongA = a.curve.DerivativeAt(t), alongB = b.curve.DerivativeAt(u);
    const double area = ZR_Cross(alongA, alongB);
    if (std::abs(area) < kExact) return;
    t += ZR_Cross(apart, alongB) / area;
    u += ZR_Cross(apart, alongA) / area;
    if (!(std::abs(t) < 3 && std::abs(u) < 3)) return;  // far beyond the ends: there is no crossing here
  }
}

struct Part {
  Segment& segment;
  CZR_CubicBezier curve = segment.curve;
  double from = 0, to = 1;

  double Middle() const { return (from + to) / 2; }
  std::array<Part, 2> GetHalves() const {
    const auto [first, second] = curve.Split(0.5);
    return {{{segment, first, from, Middle()}, {segment, second, Middle(), to}}};
  }
};

// Halves the parts while they meet, until both are nearly straight.
void CutWhereTheyCross(const Part& a, const Part& b) {
  constexpr double kStraight = 0.01;
  if (!DoMeet(BoxOf(a.curve), BoxOf(b.curve))) return;
  const bool isStraightA = a.curve.IsFlat(kStraight), isStraightB = b.curve.IsFlat(kStraight);
  if (isStraightA && isStraightB) return CutNear(a.segment, a.Middle(), b.segment, b.Middle());
  if (isStraightB || (!isStraightA && a.to - a.from >= b.to - b.from)) {
    for (const Part& half : a.GetHalves()) CutWhereTheyCross(half, b);
  } else {
    for (const Part& half : b.GetHalves()) CutWhereTheyCross(a, half);
  }
}

void FindCrossings(std::vector<Segment>& segments) {
  std::vector<Segment*> fromLeft;
  for (Segment& segment : segments) fromLeft.push_back(&segment);
  std::ranges::sort(fromLeft, {}, [](const Segment* each) { return each->box.left; });
  for (std::size_t i = 0; i < fromLeft.size(); ++i) {
    for (std::size_t k = i + 1; k < fromLeft.size() && fromLeft[k]->box.left <= fromLeft[i]->box.right + kSame; ++k) {
      Segment &a = *fromLeft[i], &b = *fromLeft[k];
      if (!DoMeet(a.box, b.box)) continue;
      CutAtEnds(a, b);
      CutAtEnds(b, a);
      CutWhereTheyCross({a}, {b});
    }
  }
}

std::vector<Piece> Divide(std::vector<Segment>& segments) {
  std::vector<Piece> pieces;
  for (std::size_t i = 0; i < segments.size(); ++i) {
    Segment& segment = segments[i];
    std::ranges::sort(segment.cuts);
    double from = 0;
    Point start = segment.curve.start;
    segment.cuts.push_back(1);
    for (const double to : segment.cuts) {
      const Point end = segment.curve.PointAt(to);
      if (to < 1 && ZR_IsNear(start, end, kSame)) continue;  // two lines that cross it at one place
      pieces.push_back({i, from, to, segment.curve.Piece(from, to)});
      from = to;
      start = end;
    }
  }
  return pieces;
}

// How often the curve runs downwards, less upwards, to the right of a point.
int CountToTheRight(const CZR_CubicBezier& curve, Point at, int depth = 0) {
  constexpr int kDeepest = 40;
  const CZR_DoubleRect box = BoxOf(curve);
  if (box.right < at.x || box.bottom < at.y || box.top > at.y) return 0;
  if (box.left > at.x || depth == kDeepest) return (curve.end.y > at.y) - (curve.start.y > at.y);
  const auto [first, second] = curve.Split(0.5);
  return CountToTheRight(first, at, depth + 1) + CountToTheRight(second, at, depth + 1);
}

int WindingAt(const std::vector<Segment>& segments, Point at) {
  int winding = 0;
  for (const Segment& segment : segments) winding += CountToTheRight(segment.curve, at);
  return winding;
}

// The pieces between what is filled and what is not. They are turned so that all have the filled side on the same hand.
std::vector<Piece> FindOutline(const std::vector<Segment>& segments, const std::vector<Piece>& pieces) {
  std::vector<Piece> outline;
  std::optional<bool> filledSide;  // that of the first piece, so that a drawing keeps its direction
  for (Piece piece : pieces) {
    const Point middle = piece.curve.PointAt(0.5);
    Point along = piece.curve.DerivativeAt(0.5);
    if (ZR_Length(along) < kSame) along = piece.curve.end - piece.curve.start;
    const Point aside = Point{-along.y, along.x} * (kBeside / std::max(ZR_Length(along), 1e-12));
    const bool isFilled = WindingAt(segments, middle + aside) != 0;
    if (isFilled == (WindingAt(segments, middle - aside) != 0)) continue;
    if (!filledSide) filledSide = isFilled;
    piece.isReversed = isFilled != *filledSide;
    if (piece.isReversed) piece.curve = piece.curve.Reversed();
    // Contours that share a line have it twice.
    const bool isThere = std::ranges::any_of(outline, [&](const Piece& each) {
      return ZR_IsNear(each.curve.start, piece.curve.start, 2 * kSame) &&
             ZR_IsNear(each.curve.end, piece.curve.end, 2 * kSame) &&
             ZR_IsNear(each.curve.PointAt(0.5), middle, 2 * kSame);
    });
    if (!isThere) outline.push_back(piece);
  }
  return outline;
}

// Adds a piece to a chain. If it goes on with the last one's segment, both become one piece.
void Append(std::vector<Piece>& chain, const Piece& next) {
  if (!chain.empty()) {
    Piece& last = chain.back();
    const bool meets = next.isReversed ? last.from == next.to : last.to == next.from;
    if (last.segment == next.segment && last.isReversed == next.isReversed && meets) {
      last.from = std::min(last.from, next.from);
      last.to = std::max(last.to, next.to);
      return;
    }
  }
  chain.push_back(next);
}

// The pieces from the first one on, around to its start. Empty: somewhere none goes on.
std::vector<Piece> FindChain(std::vector<Piece>& pieces, Piece& first) {
  constexpr double kMeeting = 10 * kSame;
  std::vector<Piece> chain;
  for (Piece* next = &first;;) {
    next->isUsed = true;
    Append(chain, *next);
    const Point end = next->curve.end;
    if (ZR_IsNear(end, first.curve.start, kMeeting)) return chain;
    const auto found = std::ranges::find_if(
        pieces, [&](const Piece& each) { return !each.isUsed && ZR_IsNear(each.curve.start, end, kMeeting); });
    if (found == pieces.end()) return {};
    next = &*found;
  }
}

// Puts the pieces together to closed paths. Gives false when somewhere none goes on.
bool Chain(const std::vector<Segment>& segments, std::vector<Piece>& pieces, CZR_VyrnPathList& made) {
  for (Piece& first : pieces) {
    if (first.isUsed) continue;
    const std::vector<Piece> chain = FindChain(pieces, first);
    if (chain.empty()) return false;
    OutlineSegments line;
    for (const Piece& piece : chain) {
      const Segment& segment = segments[piece.segment];
      const CZR_CubicBezier curve = segment.curve.Piece(piece.from, piece.to);
      line.push_back({piece.isReversed ? curve.Reversed() : curve, segment.isCurve});
    }
    made.AddPath(ZR_MakePath(line)).Close();
  }
  return true;
}

}  // namespace

void ZR_UniteContours(CZR_VyrnPathList& paths, Nested nested) {
  std::vector<Segment> segments = SegmentsOf(paths);
  FindCrossings(segments);
  const auto isCrossed = [](const Segment& segment) { return !segment.cuts.empty(); };
  if (nested == Nested::Stay && std::ranges::none_of(segments, isCrossed)) return;
  const std::vector<Piece> pieces = Divide(segments);
  std::vector<Piece> outline = FindOutline(segments, pieces);
  CZR_VyrnPathList made;
  if (outline.size() == pieces.size() || !Chain(segments, outline, made)) return;
  paths.Clear();
  made.MovePathsTo(paths);
}
