// The outline of a drawable object: sub-paths, two boxes around them, and the sub-path being built.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/Flags.h"
#include "geometry/PathListOwner.h"
#include "geometry/VyrnPath.h"

enum class PathEnd { Open, Close, CloseIfMeeting };  // CloseIfMeeting: when the ends lie within half a unit
enum class PenEnd { Keep, Trim, Close };             // Trim drops the segment to the pointer, Close too
enum class PathCopy { All, ResetOriginals };         // transforms of the second start from its current positions

enum class PointSearch : unsigned {
  All = 0,
  WhileDrawing = 2,  // the pen is at work: its own node does not count
  AnchorsOnly = 4,
  SelectedHandles = 8,  // handles count only when they are selected
  SkipInner = 0x10,
  SkipLast = 0x20  // the last node of each sub-path
};

struct ReopenedCurve {
  Point control1, control2, end;
};

class CZR_VyrnPathList {
 public:
  explicit CZR_VyrnPathList(PathListOwner* owner = nullptr) : m_owner(owner) {}
  CZR_VyrnPathList(const CZR_VyrnPathList&) = delete;
  CZR_VyrnPathList& operator=(const CZR_VyrnPathList&) = delete;
  ~CZR_VyrnPathList() { Clear(); }

  std::span<const std::unique_ptr<CZR_VyrnPath>> GetPaths() const { return m_paths; }
  CZR_VyrnPath* GetPath(std::size_t index) const { return index < m_paths.size() ? m_paths[index].get() : nullptr; }

  // Adding a path does not tell the owner; removing one and copying do.
  CZR_VyrnPath& AddPath(std::unique_ptr<CZR_VyrnPath> path);
  void AddPathCopies(const CZR_VyrnPathList& source, PathCopy how = PathCopy::All);
  void AddPathCopy(const CZR_VyrnPath& source, PathCopy how = PathCopy::All);
  std::unique_ptr<CZR_VyrnPath> DetachPath(CZR_VyrnPath& path);  // null: it is in another list
  bool RemovePath(CZR_VyrnPath& path) { return DetachPath(path) != nullptr; }
  void RemovePaths(std::span<CZR_VyrnPath* const> paths);  // in one pass
  void MovePathsTo(CZR_VyrnPathList& target);              // behind its own
  void Clear();

  // The builder. MoveTo ends the sub-path before it; a line without a start starts there, a curve is ignored.
  void MoveTo(PathEnd previous, double x, double y);
  void LineTo(double x, double y);
  void CurveTo(double x1, double y1, double x2, double y2, double x3, double y3);
  void QuadCurveTo(double cx, double cy, double x, double y);
  CZR_VyrnPath* EndPath(PathEnd end);                 // null: there was none
  std::unique_ptr<CZR_VyrnPath> DetachCurrentPath();  // instead of EndPath
  const CZR_VyrnPathPoint* GetCurrentPoint() const { return m_current ? m_current->GetLastPoint() : nullptr; }

  CZR_VyrnPath& AddRect(const CZR_DoubleRect& rect);
  CZR_VyrnPath& AddRoundedRect(const CZR_DoubleRect& rect, double rx, double ry);  // radii up to half a side
  CZR_VyrnPath& AddCircle(const CZR_DoubleRect& rect);                             // as wide as the box
  CZR_VyrnPath& AddEllipse(const CZR_DoubleRect& rect);

  void AddPathsTo(std::vector<CutPath>& target, bool skipInner) const;  // in the owner's colour

  // Inner sub-paths lie inside another one. Their marks are renewed when they are asked for after a change: what takes
  // a SkipInner is for the thread that owns the list.
  void MarkInnerPaths() const;
  void RemoveInnerPaths();

  // Hits, in units. The nearest one wins, and of equal ones the first.
  bool BoxHit(Point at, Point margin) const;
  bool HitTest(Point at, double tolerance = 4, PathHitFlags flags = PathHitFlags::None) const;
  bool HitOutline(Point at, double tolerance, double zoom = 1, PathHitFlags flags = PathHitFlags::None) const;
  std::optional<CZR_VyrnPathHit> FindNearestHit(Point at, double within = std::numeric_limits<double>::infinity(),
                                                PathHitFlags flags = PathHitFlags::None) const;
  // Only shown nodes are found, and of the two where a sub-path closes only the last.
  std::vector<CZR_VyrnPathPoint*> CollectPointsInRect(const CZR_DoubleRect& rect, PointSearch flags) const;
  CZR_VyrnPathPoint* FindPointAt(Point at, PointSearch flags) const;  // the first within 3 units
  CZR_VyrnPathPoint* FindNearestPoint(Point at, PointSearch flags, double within = 7) const;  // in x and in y

  // The pen draws on a sub-path that is in the list from its start, and has most of what the pen does.
  CZR_VyrnPath* GetPenPath() const { return m_penPath; }  // null: none is being drawn
  CZR_VyrnPathPoint* GetPenNode() const { return m_penPath ? m_penPath->GetPenNode() : nullptr; }
  void BeginPenPath(double x, double y);
  void BeginPenPathAt(bool byLine, double x, double y);
  void PenAddNode(bool byLine, double x, double y);  // without a sub-path it begins one
  bool PenCommitNode(bool keep, bool close);         // true: that closed the sub-path and ended the drawing
  void FinishPenPath(PenEnd end);
  // These take up a sub-path again. Null or false: there is none, or it does not end so.
  std::optional<ReopenedCurve> ReopenLastCurve();  // takes the first sub-path's last curve away
  bool PenAppendCurve(Point control1, Point control2, Point end);
  // The node, a first or last one, becomes the last. add: the next segment is begun, too.
  bool ContinueFromNode(CZR_VyrnPathPoint& node, bool add);

  void Flatten(const FlattenOptions& options);  // each sub-path becomes its polyline
  void SmoothPaths();
  void FitCurves(double tolerance);
  void ReverseAllPaths();
  std::size_t CloseAllPaths();       // how many were open
  std::size_t CloseTouchingPaths();  // how many are closed then
  void DeselectAllPoints();
  std::size_t GetPointCount() const;
  std::size_t GetNodeCount() const;
  bool HasDrawablePath() const;

  // Positions, and the boxes after them; only Translate tells the owner.
  void Translate(double dx, double dy);
  void CommitPositions();
  void TransformOriginals(const CZR_Matrix& matrix);
  void TransformFromOriginals(const CZR_Matrix& matrix);
  template <class Map>
  void MapPoints(Map map) {  // from the original positions to the current ones
    for (const auto& path : m_paths) path->MapPoints(map);
    UniteBounds();
  }

  const CZR_DoubleRect& GetNodeBounds() const { return m_nodeBounds; }
  const CZR_DoubleRect& GetCurveBounds() const { return m_curveBounds; }
  CZR_DoubleRect GetOriginalBounds() const;  // of the outline
  void RecomputeBounds();                    // from the nodes
  void UpdateBoundsAndNotify();              // from the boxes of the paths

 private:
  bool IsInner(const CZR_VyrnPath& path) const;
  CZR_VyrnPath& AddPenPath();
  void GrowBounds(const CZR_VyrnPath& path);
  void UniteBounds();
  void TellOwner();

  std::vector<std::unique_ptr<CZR_VyrnPath>> m_paths;
  std::unique_ptr<CZR_VyrnPath> m_current;  // under construction
  CZR_VyrnPath* m_penPath = nullptr;        // one of m_paths
  PathListOwner* m_owner;
  mutable bool m_innerMarksStale = true;
  CZR_DoubleRect m_nodeBounds;
  CZR_DoubleRect m_curveBounds;
};
