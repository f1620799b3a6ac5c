// The outline of a drawable object: sub-paths, two boxes around them, and the sub-path being built.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/Flags.h"
#include "geometry/PathListOwner.h"
#include "geometry/VyrnPath.h"

enum class PathEnd { Open, Close, CloseIfMeeting };  // CloseIfMeeting: when the ends lie within half a unit
enum class PathCopy : unsigned { All = 0, ResetOriginals = 2 };

class CZR_VyrnPathList {
 public:
  explicit CZR_VyrnPathList(PathListOwner* owner = nullptr) : owner_(owner) {}
  CZR_VyrnPathList(const CZR_VyrnPathList&) = delete;
  CZR_VyrnPathList& operator=(const CZR_VyrnPathList&) = delete;
  ~CZR_VyrnPathList() { Clear(); }

  std::span<const std::unique_ptr<CZR_VyrnPath>> GetPaths() const { return paths_; }
  CZR_VyrnPath* GetPath(std::size_t index) const { return index < paths_.size() ? paths_[index].get() : nullptr; }
  PathListOwner* GetOwner() const { return owner_; }

  // Adding a path does not tell the owner; removing one and copying do.
  CZR_VyrnPath& AddPath(std::unique_ptr<CZR_VyrnPath> path);
  void AddPathCopies(const CZR_VyrnPathList& source, PathCopy flags = PathCopy::All);
  void AddPathCopy(const CZR_VyrnPath& source, PathCopy flags = PathCopy::All);
  std::unique_ptr<CZR_VyrnPath> DetachPath(CZR_VyrnPath& path);  // null: it is in another list
  bool RemovePath(CZR_VyrnPath& path) { return DetachPath(path) != nullptr; }
  void Clear();

  // The builder. MoveTo ends the sub-path before it; a line without a start starts there, a curve is ignored.
  void MoveTo(PathEnd previous, double x, double y);
  void LineTo(double x, double y);
  void CurveTo(double x1, double y1, double x2, double y2, double x3, double y3);
  void QuadCurveTo(double cx, double cy, double x, double y);
  CZR_VyrnPath* EndPath(PathEnd end);                 // null: there was none
  std::unique_ptr<CZR_VyrnPath> DetachCurrentPath();  // instead of EndPath
  const CZR_VyrnPathPoint* GetStartPoint() const { return current_ ? current_->GetFirstPoint() : nullptr; }
  const CZR_VyrnPathPoint* GetCurrentPoint() const { return current_ ? current_->GetLastPoint() : nullptr; }

  CZR_VyrnPath& AddRect(const CZR_DoubleRect& rect);
  CZR_VyrnPath& AddRoundedRect(const CZR_DoubleRect& rect, double rx, double ry);  // radii up to half a side
  CZR_VyrnPath& AddCircle(const CZR_DoubleRect& rect);                             // as wide as the box
  CZR_VyrnPath& AddEllipse(const CZR_DoubleRect& rect);

  std::size_t CloseAllPaths();  // how many were open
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
    for (const auto& path : paths_) path->MapPoints(map);
    UniteBounds();
  }

  const CZR_DoubleRect& GetNodeBounds() const { return nodeBounds_; }
  const CZR_DoubleRect& GetCurveBounds() const { return curveBounds_; }
  CZR_DoubleRect GetOriginalBounds() const;  // of the outline
  void RecomputeBounds();                    // from the nodes
  void UpdateBoundsAndNotify();              // from the boxes of the paths

 private:
  void GrowBounds(const CZR_VyrnPath& path);
  void UniteBounds();
  void TellOwner();

  std::vector<std::unique_ptr<CZR_VyrnPath>> paths_;
  std::unique_ptr<CZR_VyrnPath> current_;  // under construction
  PathListOwner* owner_;
  CZR_DoubleRect nodeBounds_;
  CZR_DoubleRect curveBounds_;
};
