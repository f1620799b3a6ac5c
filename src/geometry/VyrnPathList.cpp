// Membership, the builder, ready-made shapes and boxes of a path list.
#include "geometry/VyrnPathList.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "geometry/fitting/BezierChain.h"

CZR_VyrnPath& CZR_VyrnPathList::AddPath(std::unique_ptr<CZR_VyrnPath> path) {
  path->DropLeadingControlPoints();
  path->list_ = this;
  paths_.push_back(std::move(path));
  innerMarksStale_ = true;
  GrowBounds(*paths_.back());
  return *paths_.back();
}

void CZR_VyrnPathList::AddPathCopies(const CZR_VyrnPathList& source, PathCopy flags) {
  if (HasAny(flags, PathCopy::SkipInner)) source.RenewInnerMarks();
  const std::size_t count = source.paths_.size();  // it may be this list
  for (std::size_t i = 0; i < count; ++i) CopyPath(*source.paths_[i], flags);
  if (HasAny(flags, PathCopy::SkipInner)) RemoveInnerPaths();
  TellOwner();
}

void CZR_VyrnPathList::AddPathCopy(const CZR_VyrnPath& source, PathCopy flags) {
  if (HasAny(flags, PathCopy::SkipInner) && source.GetList()) source.GetList()->RenewInnerMarks();
  CopyPath(source, flags);
  if (HasAny(flags, PathCopy::SkipInner)) RemoveInnerPaths();
  TellOwner();
}

void CZR_VyrnPathList::CopyPath(const CZR_VyrnPath& source, PathCopy flags) {
  if (HasAny(flags, PathCopy::SkipInner) && source.kind == PathKind::Inner) return;
  AddPath(source.Clone(HasAny(flags, PathCopy::ResetOriginals) ? PathPositions::Current : PathPositions::Both));
}

std::unique_ptr<CZR_VyrnPath> CZR_VyrnPathList::DetachPath(CZR_VyrnPath& path) {
  const auto found = std::ranges::find(paths_, &path, &std::unique_ptr<CZR_VyrnPath>::get);
  if (found == paths_.end()) return nullptr;
  std::unique_ptr<CZR_VyrnPath> detached = std::move(*found);
  detached->list_ = nullptr;
  if (penPath_ == &path) penPath_ = nullptr;
  innerMarksStale_ = true;
  paths_.erase(found);
  UniteBounds();
  TellOwner();
  return detached;
}

void CZR_VyrnPathList::MovePathsTo(CZR_VyrnPathList& target) {
  if (&target == this) return;
  for (auto& path : std::exchange(paths_, {})) target.AddPath(std::move(path));
  Clear();
  target.TellOwner();
  TellOwner();
}

void CZR_VyrnPathList::Clear() {
  current_.reset();
  penPath_ = nullptr;
  innerMarksStale_ = true;
  while (!paths_.empty()) paths_.pop_back();  // the last first: see CZR_VyrnPath::DeletePoints
  nodeBounds_ = curveBounds_ = {};
}

void CZR_VyrnPathList::MoveTo(PathEnd previous, double x, double y) {
  EndPath(previous);
  current_ = std::make_unique<CZR_VyrnPath>();
  current_->MoveTo(x, y);
}

void CZR_VyrnPathList::LineTo(double x, double y) {
  if (!current_) return MoveTo(PathEnd::Open, x, y);
  current_->LineTo(x, y);
}

void CZR_VyrnPathList::CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) {
  if (current_) current_->CurveTo(x1, y1, x2, y2, x3, y3);
}

void CZR_VyrnPathList::QuadCurveTo(double cx, double cy, double x, double y) {
  if (current_) current_->QuadCurveTo(cx, cy, x, y);
}

CZR_VyrnPath* CZR_VyrnPathList::EndPath(PathEnd end) {
  if (!current_) return nullptr;
  if (end == PathEnd::Close) current_->Close();
  if (end == PathEnd::CloseIfMeeting) current_->CloseIfEndsMeet();
  CZR_VyrnPath& path = AddPath(std::move(current_));
  TellOwner();
  return &path;
}

std::unique_ptr<CZR_VyrnPath> CZR_VyrnPathList::DetachCurrentPath() { return std::move(current_); }

CZR_VyrnPath& CZR_VyrnPathList::AddRect(const CZR_DoubleRect& rect) {
  MoveTo(PathEnd::CloseIfMeeting, rect.left, rect.top);
  LineTo(rect.right, rect.top);
  LineTo(rect.right, rect.bottom);
  LineTo(rect.left, rect.bottom);
  return *EndPath(PathEnd::Close);
}

CZR_VyrnPath& CZR_VyrnPathList::AddRoundedRect(const CZR_DoubleRect& rect, double rx, double ry) {
  const auto [l, t, r, b] = rect;
  rx = std::min(rx, rect.Width() / 2);
  ry = std::min(ry, rect.Height() / 2);
  const double x = rx * (1 - kQuarterCircleHandle);  // from the corner to a handle
  const double y = ry * (1 - kQuarterCircleHandle);
  MoveTo(PathEnd::CloseIfMeeting, l, t + ry);
  CurveTo(l, t + y, l + x, t, l + rx, t);
  LineTo(r - rx, t);
  CurveTo(r - x, t, r, t + y, r, t + ry);
  LineTo(r, b - ry);
  CurveTo(r, b - y, r - x, b, r - rx, b);
  LineTo(l + rx, b);
  CurveTo(l + x, b, l, b - y, l, b - ry);
  return *EndPath(PathEnd::Close);
}

CZR_VyrnPath& CZR_VyrnPathList::AddCircle(const CZR_DoubleRect& rect) {
  EndPath(PathEnd::CloseIfMeeting);
  current_ = std::make_unique<CZR_VyrnPath>();
  current_->AddCircle(rect);
  return *EndPath(PathEnd::Close);
}

CZR_VyrnPath& CZR_VyrnPathList::AddEllipse(const CZR_DoubleRect& rect) {
  EndPath(PathEnd::Close);
  current_ = std::make_unique<CZR_VyrnPath>();
  current_->AddEllipse(rect);
  return *EndPath(PathEnd::Close);
}

void CZR_VyrnPathList::AddPathsTo(std::vector<CutPath>& target, bool skipInner) const {
  const CZR_Color color = owner_ ? owner_->PathColor() : CZR_Color(StandardColor::White);
  for (const auto& path : paths_) {
    if (!skipInner || !IsInner(*path)) target.push_back({path.get(), color});
  }
}

void CZR_VyrnPathList::Flatten(const FlattenOptions& options) {
  for (const auto& path : paths_) path->FlattenInPlace(options);
  UniteBounds();
}

void CZR_VyrnPathList::SmoothPaths() {
  for (const auto& path : paths_) path->Smooth();
  RecomputeBounds();
}

void CZR_VyrnPathList::FitCurves(double tolerance) {
  for (const auto& path : paths_) {
    std::vector<Point> points;
    for (const CZR_VyrnPathPoint* node : path->GetPoints()) points.push_back(node->position);
    if (const auto fitted = ZR_FitBezierChain(points, tolerance)) fitted->MovePointsTo(*path);
  }
  RecomputeBounds();
}

void CZR_VyrnPathList::ReverseAllPaths() {
  for (const auto& path : paths_) path->Reverse();
}

std::size_t CZR_VyrnPathList::CloseTouchingPaths() {
  return std::ranges::count_if(paths_, [](const auto& path) { return path->CloseIfEndsMeet(); });
}

std::size_t CZR_VyrnPathList::CloseAllPaths() {
  const std::size_t open = std::ranges::count_if(paths_, [](const auto& path) { return !path->IsClosed(); });
  for (const auto& path : paths_) path->Close();
  return open;
}

void CZR_VyrnPathList::DeselectAllPoints() {
  for (const auto& path : paths_) path->DeselectAllPoints();
}

std::size_t CZR_VyrnPathList::GetPointCount() const {
  return std::transform_reduce(paths_.begin(), paths_.end(), std::size_t{}, std::plus{},
                               [](const auto& path) { return path->GetPointCount(); });
}

std::size_t CZR_VyrnPathList::GetNodeCount() const {
  return std::transform_reduce(paths_.begin(), paths_.end(), std::size_t{}, std::plus{},
                               [](const auto& path) { return path->GetNodeCount(); });
}

bool CZR_VyrnPathList::HasDrawablePath() const {
  return std::ranges::any_of(paths_, [](const auto& path) { return path->GetPointCount() > 1; });
}

void CZR_VyrnPathList::Translate(double dx, double dy) {
  for (const auto& path : paths_) path->Translate(dx, dy);
  UniteBounds();
  TellOwner();
}

void CZR_VyrnPathList::CommitPositions() {
  for (const auto& path : paths_) path->CommitPositions();
}

void CZR_VyrnPathList::TransformOriginals(const CZR_Matrix& matrix) {
  for (const auto& path : paths_) path->TransformOriginals(matrix);
  UniteBounds();
}

void CZR_VyrnPathList::TransformFromOriginals(const CZR_Matrix& matrix) {
  for (const auto& path : paths_) path->TransformFromOriginals(matrix);
  UniteBounds();
}

CZR_DoubleRect CZR_VyrnPathList::GetOriginalBounds() const {
  if (paths_.empty()) return {};
  CZR_DoubleRect bounds = paths_.front()->GetOriginalBounds();
  for (const auto& path : paths_) bounds.Include(path->GetOriginalBounds());
  return bounds;
}

void CZR_VyrnPathList::RecomputeBounds() {
  for (const auto& path : paths_) path->RecomputeBounds();
  innerMarksStale_ = true;
  UniteBounds();
}

void CZR_VyrnPathList::UpdateBoundsAndNotify() {
  innerMarksStale_ = true;
  UniteBounds();
  TellOwner();
  if (owner_) owner_->OnParentGroupPath();
}

// A box of zeros belongs to a sub-path without nodes.
void CZR_VyrnPathList::GrowBounds(const CZR_VyrnPath& path) {
  if (path.nodeBounds_ == CZR_DoubleRect{}) return;
  if (nodeBounds_ == CZR_DoubleRect{}) {
    nodeBounds_ = path.nodeBounds_;
    curveBounds_ = path.curveBounds_;
  } else {
    nodeBounds_.Include(path.nodeBounds_);
    curveBounds_.Include(path.curveBounds_);
  }
}

void CZR_VyrnPathList::UniteBounds() {
  nodeBounds_ = curveBounds_ = {};
  for (const auto& path : paths_) GrowBounds(*path);
}

void CZR_VyrnPathList::TellOwner() {
  if (owner_) owner_->RecomputeBoundsFromPaths();
}
