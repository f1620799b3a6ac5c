// One sub-path: a chain of nodes. A cubic segment is two control points and its end anchor; a closed sub-path repeats
// its start at its end.
#pragma once

#include <iterator>
#include <limits>
#include <memory>
#include <optional>
#include <ranges>
#include <span>
#include <utility>
#include <vector>

#include "core/Flags.h"
#include "core/color/Color.h"
#include "geometry/Matrix.h"
#include "geometry/VyrnPathPoint.h"

class CZR_VyrnPathList;
struct CZR_CubicBezier;

enum class PathKind : std::uint8_t {
  Outer = 0,
  Only = 1,   // there is no other in its list
  Inner = 2,  // lies inside another one of its list
};
enum class PathPositions { Both, Current, Original };  // which of a node's positions a copy is made of

inline constexpr double kQuarterCircleHandle = 0.5522847498;  // for a radius of 1

struct PathSegment {
  CZR_VyrnPathPoint* start;
  CZR_VyrnPathPoint* control1;  // null: a line
  CZR_VyrnPathPoint* control2;
  CZR_VyrnPathPoint* end;

  bool IsCurve() const { return control1; }
  CZR_CubicBezier GetCurve() const;  // where it is seen; not of a line
};

// The segments from a node on. An incomplete curve ends them.
class SegmentIterator {
 public:
  using value_type = PathSegment;
  using difference_type = std::ptrdiff_t;

  explicit SegmentIterator(CZR_VyrnPathPoint* start) { BeginAt(start); }
  const PathSegment& operator*() const { return m_segment; }
  SegmentIterator& operator++() {
    BeginAt(m_segment.end);
    return *this;
  }
  SegmentIterator operator++(int) { return std::exchange(*this, SegmentIterator(m_segment.end)); }
  friend bool operator==(const SegmentIterator& it, std::default_sentinel_t) { return !it.m_segment.end; }

 private:
  void BeginAt(CZR_VyrnPathPoint* start) {
    m_segment = {start, nullptr, nullptr, start ? start->GetNext() : nullptr};
    if (!m_segment.end || m_segment.end->IsAnchor()) return;
    m_segment.control1 = m_segment.end;
    m_segment.control2 = m_segment.control1->GetNext();
    m_segment.end = m_segment.control2 ? m_segment.control2->GetNext() : nullptr;
  }

  PathSegment m_segment{};  // without an end, there are no more segments
};

struct FlattenOptions {
  double step = 5;          // length of the pieces of a curve, in units
  double factor = 1;        // the made points are multiplied by this
  double apart = 0.5;       // a point no farther than that from the last one, in x and in y, is left out
  bool splitLines = false;  // lines into steps, too
  bool originals = false;   // from the original positions, not the current ones
};

struct CZR_VyrnPathHit {
  PathSegment segment;
  Point point;  // the nearest one on it
  double distance;
};
enum class PathHitFlags : unsigned {
  None = 0,
  SkipInner = 1,        // sub-paths inside others do not count
  SkipLastSegment = 4,  // the segment that the pen is drawing does not count
  OutlineOnly = 8,      // the object is not filled: the inside of closed sub-paths does not count
  Winding = 16,         // the object is filled wherever its paths run around a point, else by even and odd
  OpenFilled = 32       // open sub-paths have an inside, too
};

class CZR_VyrnPath {
 public:
  bool pierce = false;  // its nodes are single holes to be made
  PathKind kind = PathKind::Outer;

  CZR_VyrnPath() = default;
  CZR_VyrnPath(const CZR_VyrnPath&) = delete;
  CZR_VyrnPath& operator=(const CZR_VyrnPath&) = delete;
  ~CZR_VyrnPath() { DeletePoints(); }

  // Building. The boxes follow; without a node, curves are ignored.
  CZR_VyrnPathPoint& AddPoint(Point at, PointKind pointKind = PointKind::Anchor, NodeType type = NodeType::Cusp) {
    return Append(at.x, at.y, pointKind, type);
  }
  void MoveTo(double x, double y) { Append(x, y); }
  void LineTo(double x, double y) { Append(x, y); }
  void CurveTo(double x1, double y1, double x2, double y2, double x3, double y3);
  void QuadCurveTo(double cx, double cy, double x, double y);

  bool IsClosed() const { return m_closed; }
  void SetClosed(bool closed) { m_closed = closed; }
  void Close();            // a sub-path with a single anchor stays open
  bool CloseIfEndsMeet();  // within half a unit; drops doubled nodes there

  // Nodes. They never move in memory.
  std::span<CZR_VyrnPathPoint* const> GetPoints() const { return m_points; }
  auto GetSegments() const { return std::ranges::subrange(SegmentIterator(GetAnchor(0)), std::default_sentinel); }
  CZR_VyrnPathPoint* GetFirstPoint() const { return m_points.empty() ? nullptr : m_points.front(); }
  CZR_VyrnPathPoint* GetLastPoint() const { return m_points.empty() ? nullptr : m_points.back(); }
  CZR_VyrnPathPoint* GetAnchor(std::size_t n) const;  // counted from 0, without control points
  CZR_VyrnPathPoint* GetAnchorFromEnd(std::size_t n) const;
  std::size_t GetPointCount() const { return m_points.size(); }
  std::size_t GetNodeCount() const;  // anchors, without the one that closes the path
  bool HasOneAnchorAtMost() const;
  CZR_VyrnPathList* GetList() const { return m_list; }

  std::unique_ptr<CZR_VyrnPath> Clone(PathPositions positions = PathPositions::Both) const;
  void MovePointsTo(CZR_VyrnPath& target);  // the points replace the target's own
  void DeletePoints();
  void DropLeadingControlPoints();
  void DeselectAllPoints();

  // Editing. The boxes wait for RecomputeBounds or UpdateBoundsAndNotify.
  using Nodes = std::span<CZR_VyrnPathPoint* const>;
  void Reverse();
  void SetStartPoint(CZR_VyrnPathPoint& node);  // of an open sub-path: only its last node can
  CZR_VyrnPathPoint& InsertPoint(std::size_t before, Point at, PointKind pointKind = PointKind::Anchor,
                                 NodeType type = NodeType::Cusp);
  bool DeletePoint(CZR_VyrnPathPoint& node);  // an anchor, with the handles that lose their curve
  std::size_t DeleteNodes(Nodes nodes);       // one after the other, as DeletePoint; gives their number
  bool RemoveLastSegment();
  bool Smooth();  // fits new curves to the outline

  // Node types. Not for control points, nor for sub-paths of fewer than three nodes.
  bool ConvertNode(CZR_VyrnPathPoint& node, NodeType type);  // moves or adds handles
  std::size_t ConvertNodes(Nodes nodes, NodeType type);      // those of other types; gives their number, tells no list
  std::size_t ResetNodeTypes(Nodes nodes);                   // to cusps, and moves nothing; gives their number

  // Polylines. That of a closed sub-path ends on its start.
  std::vector<Point> Flatten(const FlattenOptions& options) const;
  void FlattenInPlace(const FlattenOptions& options);
  std::unique_ptr<CZR_VyrnPath> Resample(const FlattenOptions& options) const;  // straight curves, too. Null: empty
  double GetLength() const;

  // Hits, and how two sub-paths lie to each other.
  int GetWinding(Point at) const;  // how often the polygon of all nodes runs around it
  bool ContainsPoint(Point at) const { return GetWinding(at) % 2 != 0; }
  bool MayContain(const CZR_VyrnPath& other) const;  // by the boxes alone
  bool ContainsPath(const CZR_VyrnPath& other) const;
  bool IntersectsPath(const CZR_VyrnPath& other) const;
  std::optional<CZR_VyrnPathHit> FindNearestHit(Point at, double within = std::numeric_limits<double>::infinity(),
                                                PathHitFlags flags = PathHitFlags::None) const;

  // The pen. It draws a segment to the pointer, whose nodes follow its pen node.
  CZR_VyrnPathPoint* GetPenNode() const { return m_penNode; }
  // Both begin with a segment of no length. The pen stands on its end, or with BeginPenPathAt on its start.
  void BeginPenPath(double x, double y);
  void BeginPenPathAt(bool byLine, double x, double y);
  void PenAppendCurve(Point control1, Point control2, Point end);
  void PenStartSegment(bool trim, double x, double y);      // trim: what follows the pen node goes
  void PenAddNode(bool byLine, double x, double y);         // byLine: the new segment is a line, not a curve
  void PenDragSegmentEnd(bool adjust, double x, double y);  // adjust: the segment's first handle moves, too
  void PenMoveNode(double dx, double dy);
  bool PenSetNodeType(NodeType type) { return m_penNode && ConvertNode(*m_penNode, type); }
  // keep: a curve whose handles lie on its nodes stays a curve. close: the path closes if the pen is near its start;
  // then this gives null.
  CZR_VyrnPathPoint* PenCommitNode(bool keep, bool close);
  void PenDropStart();
  void FinishPenPath(bool trim);

  // Positions, and the boxes after them.
  void Translate(double dx, double dy);
  void CommitPositions();  // from now on, transforms start from here
  void TransformOriginals(const CZR_Matrix& matrix);
  void TransformFromOriginals(const CZR_Matrix& matrix);
  template <class Map>
  void MapPoints(Map map) {  // from the original positions to the current ones
    for (CZR_VyrnPathPoint* node : m_points) node->position = map(node->original);
    RecomputeBounds();
  }

  // The boxes of all nodes, and of the outline. While a path is built, both are the first, until RecomputeBounds.
  const CZR_DoubleRect& GetNodeBounds() const { return m_nodeBounds; }
  const CZR_DoubleRect& GetCurveBounds() const { return m_curveBounds; }
  CZR_DoubleRect GetOriginalBounds() const;  // of the outline
  void RecomputeBounds();
  void UpdateBoundsAndNotify();  // after nodes were moved by hand

 private:
  friend class CZR_VyrnPathList;
  // Two numbers, not a Point: GCC would pass that through memory, at half the speed.
  CZR_VyrnPathPoint& Append(double x, double y, PointKind pointKind = PointKind::Anchor,
                            NodeType type = NodeType::Cusp);
  std::size_t IndexOf(const CZR_VyrnPathPoint& node) const;
  void DropPoints(std::size_t first, std::size_t count);
  void Destroy(CZR_VyrnPathPoint* node);
  bool Convert(CZR_VyrnPathPoint& node, NodeType type);
  void BendLine(CZR_VyrnPathPoint& end, double part);
  void ListLinkedPoints(CZR_VyrnPathPoint* first);
  void AlignHandles(CZR_VyrnPathPoint& incoming, CZR_VyrnPathPoint& outgoing, bool symmetric);
  void SetPenNode(CZR_VyrnPathPoint* node);
  void DropPointsAfterPenNode();
  void Relink();

  std::vector<CZR_VyrnPathPoint*> m_points;  // owned
  CZR_VyrnPathList* m_list = nullptr;
  CZR_VyrnPathPoint* m_penNode = nullptr;  // where the pen stands while it draws
  CZR_DoubleRect m_nodeBounds;
  CZR_DoubleRect m_curveBounds;
  bool m_closed = false;
};

bool ZR_PolygonContains(std::span<const Point> polygon, Point at);                      // even-odd
bool ZR_PolygonContains(std::span<const Point> polygon, std::span<const Point> other);  // all corners of the other

struct CutPath {  // a path in somebody else's list
  const CZR_VyrnPath* path = nullptr;
  CZR_Color color{};
};
