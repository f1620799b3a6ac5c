#include "trace/core/Polygon.h"

#include <array>
#include <cmath>

#include "geometry/Lines.h"

namespace {

using Corners = std::span<const PixelCorner>;

int Wrap(long index, int count) { return int((index % count + count) % count); }
int Next(int index, int count) { return index + 1 == count ? 0 : index + 1; }
long FloorDivide(long a, long by) { return a >= 0 ? a / by : -1 - (-1 - a) / by; }
// Going around from `from`, which counts, `index` is met before `to`.
bool IsBetween(int from, int index, int to) {
  return from <= to ? from <= index && index < to : from <= index || index < to;
}
long Cross(PixelCorner a, PixelCorner b) { return long{a.x} * b.y - long{a.y} * b.x; }
Point ToPoint(PixelCorner corner) { return {double(corner.x), double(corner.y)}; }

// Straight runs

// The directions in which a line from a run's first point passes all of its points closely enough.
class Wedge {
 public:
  bool Admits(PixelCorner v) const { return Cross(m_low, v) >= 0 && Cross(m_high, v) <= 0; }

  void NarrowTo(PixelCorner v) {
    const auto [x, y] = v;
    if (std::abs(x) <= 1 && std::abs(y) <= 1) return;
    const auto unit = [](bool positive) { return positive ? 1 : -1; };
    const PixelCorner low{x + unit(y >= 0 && (y > 0 || x < 0)), y + unit(x <= 0 && (x < 0 || y < 0))};
    const PixelCorner high{x + unit(y <= 0 && (y < 0 || x < 0)), y + unit(x >= 0 && (x > 0 || y < 0))};
    if (Cross(m_low, low) >= 0) m_low = low;
    if (Cross(m_high, high) <= 0) m_high = high;
  }

  long StepsInside(PixelCorner from, PixelCorner step) const {
    long steps = 10'000'000;
    if (const long rate = Cross(m_low, step); rate < 0) steps = FloorDivide(Cross(m_low, from), -rate);
    if (const long rate = Cross(m_high, step); rate > 0)
      steps = std::min(steps, FloorDivide(-Cross(m_high, from), rate));
    return steps;
  }

 private:
  PixelCorner m_low, m_high;
};

// A point at which the boundary turns.
struct Turn {
  int index;
  PixelCorner at, stepThere;
  int direction = 1 << (3 + 3 * stepThere.x + stepThere.y) / 2;  // that of the step, as one of four bits
};

std::vector<Turn> FindTurns(Corners points) {
  std::vector<Turn> turns;
  PixelCorner before = points[0] - points.back();
  for (int i = 0, count = int(points.size()); i < count; ++i) {
    const PixelCorner after = points[Next(i, count)] - points[i];
    if (after != before) turns.push_back({i, points[i], before});
    before = after;
  }
  return turns;
}

// The last point that a straight line from `start` reaches. A run that has gone in all four directions is not straight.
int FindReach(Corners points, std::span<const Turn> turns, int start, int nextTurn) {
  const PixelCorner from = points[start];
  Wedge wedge;
  for (int directions = 0, passed = start;; nextTurn = Next(nextTurn, int(turns.size()))) {
    const Turn& turn = turns[nextTurn];
    directions |= turn.direction;
    if (directions == 0b1111) return passed;
    const PixelCorner way = turn.at - from;
    if (!wedge.Admits(way))
      return Wrap(passed + wedge.StepsInside(points[passed] - from, turn.stepThere), int(points.size()));
    wedge.NarrowTo(way);
    passed = turn.index;
  }
}

// Gives for each point the last one that this point, and all points between them, reach.
std::vector<int> FindStraightRuns(Corners points) {
  const int count = int(points.size());
  const std::vector<Turn> turns = FindTurns(points);
  int nextTurn = 0;  // the first, after the last point
  std::vector<int> ends(count);
  int end = ends[count - 1] = FindReach(points, turns, count - 1, nextTurn);
  for (int i = count - 2; i >= 0; --i) {
    const int turnBefore = (nextTurn ? nextTurn : int(turns.size())) - 1;
    if (turns[turnBefore].index == i + 1) nextTurn = turnBefore;
    if (const int reach = FindReach(points, turns, i, nextTurn); IsBetween(i + 1, reach, end)) end = reach;
    ends[i] = end;
  }
  for (int i = count - 1; i >= 0 && IsBetween(Next(i, count), end, ends[i]); --i) ends[i] = end;
  return ends;
}

// The polygon

// Sums over runs of points, which are taken relative to the boundary's first.
class Moments {
 public:
  struct Sums {
    double count, x, y, xx, xy, yy;
  };

  explicit Moments(Corners points) : m_before(points.size() + 1) {
    for (std::size_t i = 0; i < points.size(); ++i) {
      const long x = points[i].x - points[0].x, y = points[i].y - points[0].y;
      const Totals& so = m_before[i];
      m_before[i + 1] = {so[0] + x, so[1] + y, so[2] + x * x, so[3] + x * y, so[4] + y * y};
    }
  }

  // The sums from `first` to `last`, with both. `last` may lie in the second round.
  Sums Of(int first, int last) const {
    const int count = int(m_before.size()) - 1, laps = last >= count;
    const Totals &from = m_before[first], &to = m_before[last - laps * count + 1], &lap = m_before[count];
    const auto sum = [&](int term) { return double(to[term] - from[term] + laps * lap[term]); };
    return {double(last - first + 1), sum(0), sum(1), sum(2), sum(3), sum(4)};
  }

 private:
  using Totals = std::array<long, 5>;
  std::vector<Totals> m_before;
};

// The length of an edge times how far, on average, the points that it replaces lie from it.
double SegmentPenalty(Corners points, const Moments& moments, int first, int last) {
  const Point from = ToPoint(points[first] - points[0]);
  const Point to = ToPoint(points[last == int(points.size()) ? 0 : last] - points[0]);
  const Point middle = (from + to) * 0.5, normal{from.y - to.y, to.x - from.x};
  const Moments::Sums s = moments.Of(first, last);
  const double xx = (s.xx - 2 * s.x * middle.x) / s.count + middle.x * middle.x;
  const double xy = (s.xy - s.x * middle.y - s.y * middle.x) / s.count + middle.x * middle.y;
  const double yy = (s.yy - 2 * s.y * middle.y) / s.count + middle.y * middle.y;
  return std::sqrt(std::max(normal.x * normal.x * xx + 2 * normal.x * normal.y * xy + normal.y * normal.y * yy, 0.0));
}

// Where an edge from each point may end at most: a point short of a straight run on both sides. The count of the points
// stands for the first one, reached again.
std::vector<int> FindLongestEdges(std::span<const int> runEnds) {
  const int count = int(runEnds.size());
  const auto previous = [count](int index) { return (index ? index : count) - 1; };
  std::vector<int> ends(count);
  for (int i = 0; i < count; ++i) {
    int end = previous(runEnds[previous(i)]);
    if (end == i) end = Next(i, count);
    ends[i] = end < i ? count : end;
  }
  return ends;
}

// The indices of the points that become vertices; the first point is one.
std::vector<int> FindOptimalPolygon(Corners points, const Moments& moments) {
  const int count = int(points.size());
  // For each point: where the longest edge ends that starts there, and where the longest one starts that ends there.
  const std::vector<int> edgeEnd = FindLongestEdges(FindStraightRuns(points));
  std::vector<int> edgeStart(count + 1);
  for (int start = 0, end = 1; start < count; ++start)
    while (end <= edgeEnd[start]) edgeStart[end++] = start;

  // Longest edges give the fewest. Laid from the start and from the end, they also give, for each vertex, the last and
  // the first point at which it can lie.
  std::vector<int> lastPlace{0};
  while (lastPlace.back() < count) lastPlace.push_back(edgeEnd[lastPlace.back()]);
  const int edges = int(lastPlace.size()) - 1;
  std::vector<int> firstPlace(edges + 1);
  for (int vertex = edges, at = count; vertex > 0; --vertex, at = edgeStart[at]) firstPlace[vertex] = at;

  // Of the polygons with so few edges, the one with the least penalty is taken.
  struct Way {
    double penalty = 0;
    int from = 0;
  };
  std::vector<Way> best(count + 1);
  for (int vertex = 1; vertex <= edges; ++vertex)
    for (int end = firstPlace[vertex]; end <= lastPlace[vertex]; ++end) {
      Way way{-1};
      for (int start = lastPlace[vertex - 1]; start >= edgeStart[end]; --start) {
        const double penalty = SegmentPenalty(points, moments, start, end) + best[start].penalty;
        if (way.penalty < 0 || penalty < way.penalty) way = {penalty, start};
      }
      best[end] = way;
    }

  std::vector<int> polygon(edges);
  for (int vertex = edges - 1, at = count; vertex >= 0; --vertex) polygon[vertex] = at = best[at].from;
  return polygon;
}

// The polygon's vertices

// The sum of the squared distances of a point from some lines.
class LineDistances {
 public:
  void AddLine(Point normal, Point through) {  // one without a direction adds nothing
    const double square = ZR_Dot(normal, normal);
    if (square == 0) return;
    const double line[3] = {normal.x, normal.y, -normal.y * through.y - normal.x * through.x};
    for (int i = 0; i < 3; ++i)
      for (int k = 0; k < 3; ++k) q[i][k] += line[i] * line[k] / square;
  }

  friend LineDistances operator+(LineDistances a, const LineDistances& b) {
    for (int i = 0; i < 3; ++i)
      for (int k = 0; k < 3; ++k) a.q[i][k] += b.q[i][k];
    return a;
  }

  // The place where the sum is least, within half a unit of a point in x and in y.
  Point LeastNear(Point center) const {
    LineDistances crossing = *this;
    while (crossing.Determinant() == 0) crossing.AddLine(crossing.AlongLines(), center);
    const Point least = crossing.Least();
    return IsInSquare(least, center) ? least : crossing.LeastOnSquare(center);
  }

 private:
  static bool IsInSquare(Point p, Point center) {
    return std::abs(p.x - center.x) <= 0.5 && std::abs(p.y - center.y) <= 0.5;
  }
  double Determinant() const { return q[0][0] * q[1][1] - q[0][1] * q[1][0]; }  // 0: all lines are parallel
  Point AlongLines() const {
    if (q[0][0] > q[1][1]) return {-q[0][1], q[0][0]};
    return q[1][1] != 0 ? Point{-q[1][1], q[1][0]} : Point{1, 0};
  }
  Point Least() const {
    return {(-q[0][2] * q[1][1] + q[1][2] * q[0][1]) / Determinant(),
            (q[0][2] * q[1][0] - q[1][2] * q[0][0]) / Determinant()};
  }
  double At(Point p) const {
    const double v[3] = {p.x, p.y, 1};
    double sum = 0;
    for (int i = 0; i < 3; ++i)
      for (int k = 0; k < 3; ++k) sum += v[i] * q[i][k] * v[k];
    return sum;
  }
  // For a least place outside the square: within it, the sum is then least somewhere on its edge.
  Point LeastOnSquare(Point center) const {
    Point best = center;
    double least = At(center);
    const auto consider = [&](Point p) {
      if (!IsInSquare(p, center)) return;
      if (const double value = At(p); value < least) {
        least = value;
        best = p;
      }
    };
    const double columns[] = {center.x - 0.5, center.x + 0.5}, rows[] = {center.y - 0.5, center.y + 0.5};
    if (q[0][0] != 0)
      for (const double y : rows) consider({-(q[0][1] * y + q[0][2]) / q[0][0], y});
    if (q[1][1] != 0)
      for (const double x : columns) consider({x, -(q[1][0] * x + q[1][2]) / q[1][1]});
    for (const double x : columns)
      for (const double y : rows) consider({x, y});
    return best;
  }

  double q[3][3] = {};
};

// The line through the middle of some points, along their widest spread.
LineDistances FitLine(const Moments::Sums& s) {
  double xx = (s.xx - s.x * s.x / s.count) / s.count;
  double yy = (s.yy - s.y * s.y / s.count) / s.count;
  const double xy = (s.xy - s.x * s.y / s.count) / s.count;
  const double widest = (xx + yy + std::sqrt((xx - yy) * (xx - yy) + 4 * xy * xy)) / 2;
  xx -= widest;
  yy -= widest;
  const Point normal = std::abs(xx) >= std::abs(yy) ? Point{xx, xy} : Point{xy, yy};
  LineDistances line;
  if (const double length = ZR_Length(normal); length != 0)
    line.AddLine({normal.x / length, normal.y / length}, {s.x / s.count, s.y / s.count});
  return line;
}

std::vector<Point> PlaceVertices(Corners points, const Moments& moments, std::span<const int> polygon) {
  const int edges = int(polygon.size());
  const auto lineOf = [&](int edge) {
    const int first = polygon[edge];
    return FitLine(moments.Of(first, first + Wrap(polygon[Next(edge, edges)] - first, int(points.size()))));
  };
  std::vector<Point> vertices(edges);
  LineDistances before = lineOf(edges - 1);
  for (int i = 0; i < edges; ++i) {
    const LineDistances after = lineOf(i);
    vertices[i] = (before + after).LeastNear(ToPoint(points[polygon[i]] - points[0])) + ToPoint(points[0]);
    before = after;
  }
  return vertices;
}

}  // namespace

std::vector<Point> ZR_FitPolygon(std::span<const PixelCorner> boundary) {
  const Moments moments(boundary);
  return PlaceVertices(boundary, moments, FindOptimalPolygon(boundary, moments));
}
