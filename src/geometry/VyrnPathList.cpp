// Membership, the builder, ready-made shapes and boxes of a path list.
#include "geometry/VyrnPathList.h"

#include <algorithm>
#include <numeric>
#include <unordered_set>
#include <utility>

#include "geometry/Boxes.h"
#include "geometry/fitting/BezierChain.h"

// Finished, copied and moved sub-paths enter the list here through AddPath, which takes ownership,
// sets the back pointer and grows the boxes. The builder keeps its unfinished sub-path in
// m_current, outside m_paths, until EndPath hands it over; the ready-made shapes are sequences of
// builder calls. Methods that move nodes in bulk pass the work to each sub-path and then join the
// sub-paths' boxes again with UniteBounds. Where the owner is told, that comes last, after the
// list's own boxes are renewed.
CZR_VyrnPath& CZR_VyrnPathList::AddPath(std::unique_ptr<CZR_VyrnPath> path) {
  path->DropLeadingControlPoints();
  path->m_list = this;
  m_paths.push_back(std::move(path));
  m_innerMarksStale = true;
  GrowBounds(*m_paths.back());
  return *m_paths.back();
}

static std::unique_ptr<CZR_VyrnPath> Copy(const CZR_VyrnPath& source, PathCopy how) {
  return source.Clone(how == PathCopy::ResetOriginals ? PathPositions::Current : PathPositions::Both);
}

void CZR_VyrnPathList::AddPathCopies(const CZR_VyrnPathList& source, PathCopy how) {
  const std::size_t count = source.m_paths.size();  // it may be this list
  // AddPath appends to m_paths, so with this list as its own source a loop up to the live size
  // would never end. The index also survives a reallocation of the vector, which an iterator would
  // not.
  for (std::size_t i = 0; i < count; ++i) AddPath(Copy(*source.m_paths[i], how));
  TellOwner();
}

void CZR_VyrnPathList::AddPathCopy(const CZR_VyrnPath& source, PathCopy how) {
  AddPath(Copy(source, how));
  TellOwner();
}

std::unique_ptr<CZR_VyrnPath> CZR_VyrnPathList::DetachPath(CZR_VyrnPath& path) {
  const auto found = std::ranges::find(m_paths, &path, &std::unique_ptr<CZR_VyrnPath>::get);
  if (found == m_paths.end()) return nullptr;
  // Ownership is taken out before the erase, which would otherwise delete the sub-path.
  std::unique_ptr<CZR_VyrnPath> detached = std::move(*found);
  detached->m_list = nullptr;
  if (m_penPath == &path) m_penPath = nullptr;
  m_innerMarksStale = true;
  m_paths.erase(found);
  UniteBounds();
  TellOwner();
  return detached;
}

void CZR_VyrnPathList::RemovePaths(std::span<CZR_VyrnPath* const> paths) {
  // Addresses are only compared, so entries from other lists and duplicates do no harm.
  const std::unordered_set<const CZR_VyrnPath*> leaving(paths.begin(), paths.end());
  if (std::erase_if(m_paths, [&leaving](const auto& path) { return leaving.contains(path.get()); }) == 0) return;
  if (leaving.contains(m_penPath)) m_penPath = nullptr;
  m_innerMarksStale = true;
  UniteBounds();
  TellOwner();
}

void CZR_VyrnPathList::MovePathsTo(CZR_VyrnPathList& target) {
  if (&target == this) return;
  for (auto& path : std::exchange(m_paths, {})) target.AddPath(std::move(path));
  // m_paths is empty by now. This drops what does not move along: the sub-path under construction,
  // the pen's pointer and the old boxes.
  Clear();
  target.TellOwner();
  TellOwner();
}

// Does not tell the owner: the destructor runs this as well, and MovePathsTo tells both owners
// itself.
void CZR_VyrnPathList::Clear() {
  m_current.reset();
  m_penPath = nullptr;
  m_innerMarksStale = true;
  while (!m_paths.empty()) m_paths.pop_back();  // the last first: see CZR_VyrnPath::DeletePoints
  m_nodeBounds = m_curveBounds = {};
}

void CZR_VyrnPathList::MoveTo(PathEnd previous, double x, double y) {
  EndPath(previous);
  m_current = std::make_unique<CZR_VyrnPath>();
  m_current->MoveTo(x, y);
}

void CZR_VyrnPathList::LineTo(double x, double y) {
  if (!m_current) return MoveTo(PathEnd::Open, x, y);
  m_current->LineTo(x, y);
}

void CZR_VyrnPathList::CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) {
  if (m_current) m_current->CurveTo(x1, y1, x2, y2, x3, y3);
}

void CZR_VyrnPathList::QuadCurveTo(double cx, double cy, double x, double y) {
  if (m_current) m_current->QuadCurveTo(cx, cy, x, y);
}

CZR_VyrnPath* CZR_VyrnPathList::EndPath(PathEnd end) {
  if (!m_current) return nullptr;
  // Closing comes before AddPath, so that the list's boxes grow by the final nodes.
  if (end == PathEnd::Close) m_current->Close();
  if (end == PathEnd::CloseIfMeeting) m_current->CloseIfEndsMeet();
  // The move leaves m_current null: a second EndPath gives null, and a later LineTo starts a new
  // sub-path.
  CZR_VyrnPath& path = AddPath(std::move(m_current));
  TellOwner();
  return &path;
}

// The sub-path leaves without passing through AddPath, so neither the boxes nor the owner learn of
// it.
std::unique_ptr<CZR_VyrnPath> CZR_VyrnPathList::DetachCurrentPath() { return std::move(m_current); }

CZR_VyrnPath& CZR_VyrnPathList::AddRect(const CZR_DoubleRect& rect) {
  // CloseIfMeeting concerns a sub-path still pending from before; the rectangle itself is closed
  // by EndPath below.
  MoveTo(PathEnd::CloseIfMeeting, rect.left, rect.top);
  LineTo(rect.right, rect.top);
  LineTo(rect.right, rect.bottom);
  LineTo(rect.left, rect.bottom);
  return *EndPath(PathEnd::Close);
}

CZR_VyrnPath& CZR_VyrnPathList::AddRoundedRect(const CZR_DoubleRect& rect, double rx, double ry) {
  const auto [l, t, r, b] = rect;
  // In a box 100 wide, an rx of 80 becomes 50. The two rounded corners then meet, and the line
  // between them has no length.
  rx = std::min(rx, rect.Width() / 2);
  ry = std::min(ry, rect.Height() / 2);
  // For an rx of 50 this is 50 * 0.4477, about 22.4.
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
  // Ends a pending sub-path first, because the MoveTo in AddEllipse would close it even with its
  // ends apart.
  EndPath(PathEnd::CloseIfMeeting);
  // The height of the box only gives the centre: a box from 0,0 to 40,20 yields a radius of 20 and
  // a circle from y = -10 to 30.
  const double radius = rect.Width() / 2, y = rect.Center().y;
  return AddEllipse({rect.left, y - radius, rect.right, y + radius});
}

CZR_VyrnPath& CZR_VyrnPathList::AddEllipse(const CZR_DoubleRect& rect) {
  const auto [l, t, r, b] = rect;
  const auto [x, y] = rect.Center();
  const double kx = kQuarterCircleHandle * rect.Width() / 2, ky = kQuarterCircleHandle * rect.Height() / 2;
  // Four quarters run from the left over t, r and b, and the last one ends exactly on the start.
  MoveTo(PathEnd::Close, l, y);
  CurveTo(l, y - ky, x - kx, t, x, t);
  CurveTo(x + kx, t, r, y - ky, r, y);
  CurveTo(r, y + ky, x + kx, b, x, b);
  CurveTo(x - kx, b, l, y + ky, l, y);
  return *EndPath(PathEnd::Close);
}

// The entries hold plain pointers into this list, so they must not outlive its sub-paths.
void CZR_VyrnPathList::AddPathsTo(std::vector<CutPath>& target, bool skipInner) const {
  const CZR_Color color = m_owner ? m_owner->PathColor() : CZR_Color(StandardColor::White);
  for (const auto& path : m_paths) {
    if (!skipInner || !IsInner(*path)) target.push_back({path.get(), color});
  }
}

void CZR_VyrnPathList::Flatten(const FlattenOptions& options) {
  for (const auto& path : m_paths) path->FlattenInPlace(options);
  UniteBounds();
}

void CZR_VyrnPathList::SmoothPaths() {
  for (const auto& path : m_paths) path->Smooth();
  // Smooth leaves the boxes of a sub-path as they were, so UniteBounds alone would join outdated
  // ones.
  RecomputeBounds();
}

void CZR_VyrnPathList::FitCurves(double tolerance) {
  for (const auto& path : m_paths) {
    std::vector<Point> points;
    // Control points count like anchors: the fit follows the polygon of all nodes.
    for (const CZR_VyrnPathPoint* node : path->GetPoints()) points.push_back(node->position);
    // Without a result the sub-path keeps its nodes. Otherwise only its nodes are replaced, and
    // pointers to the sub-path itself stay valid.
    if (const auto fitted = ZR_FitBezierChain(points, tolerance)) fitted->MovePointsTo(*path);
  }
  RecomputeBounds();
}

void CZR_VyrnPathList::ReverseAllPaths() {
  for (const auto& path : m_paths) path->Reverse();
}

std::size_t CZR_VyrnPathList::CloseTouchingPaths() {
  // The predicate does the closing, once for each sub-path.
  return std::ranges::count_if(m_paths, [](const auto& path) { return path->CloseIfEndsMeet(); });
}

std::size_t CZR_VyrnPathList::CloseAllPaths() {
  // Counted before the loop, since Close changes the answer.
  const std::size_t open = std::ranges::count_if(m_paths, [](const auto& path) { return !path->IsClosed(); });
  for (const auto& path : m_paths) path->Close();
  return open;
}

void CZR_VyrnPathList::DeselectAllPoints() {
  for (const auto& path : m_paths) path->DeselectAllPoints();
}

std::size_t CZR_VyrnPathList::GetPointCount() const {
  return std::transform_reduce(m_paths.begin(), m_paths.end(), std::size_t{}, std::plus{},
                               [](const auto& path) { return path->GetPointCount(); });
}

// A closed rectangle gives 4 here but 5 in GetPointCount, as its start is repeated at its end.
std::size_t CZR_VyrnPathList::GetNodeCount() const {
  return std::transform_reduce(m_paths.begin(), m_paths.end(), std::size_t{}, std::plus{},
                               [](const auto& path) { return path->GetNodeCount(); });
}

bool CZR_VyrnPathList::HasDrawablePath() const {
  return std::ranges::any_of(m_paths, [](const auto& path) { return path->GetPointCount() > 1; });
}

// One shift for all keeps which sub-path lies inside which, so the inner marks stay valid.
void CZR_VyrnPathList::Translate(double dx, double dy) {
  for (const auto& path : m_paths) path->Translate(dx, dy);
  UniteBounds();
  TellOwner();
}

void CZR_VyrnPathList::CommitPositions() {
  for (const auto& path : m_paths) path->CommitPositions();
}

void CZR_VyrnPathList::TransformOriginals(const CZR_Matrix& matrix) {
  for (const auto& path : m_paths) path->TransformOriginals(matrix);
  UniteBounds();
}

// Repeated calls do not add up: an original x of 10 scaled by 2 twice gives 20, unless
// CommitPositions came between, which makes it 40.
void CZR_VyrnPathList::TransformFromOriginals(const CZR_Matrix& matrix) {
  for (const auto& path : m_paths) path->TransformFromOriginals(matrix);
  UniteBounds();
}

CZR_DoubleRect CZR_VyrnPathList::GetOriginalBounds() const {
  return ZR_UniteBoxes(m_paths, [](const auto& path) { return path->GetOriginalBounds(); });
}

void CZR_VyrnPathList::RecomputeBounds() {
  for (const auto& path : m_paths) path->RecomputeBounds();
  m_innerMarksStale = true;
  UniteBounds();
}

// Only joins the boxes that the sub-paths already have; after moving nodes, theirs must be
// recomputed first.
void CZR_VyrnPathList::UpdateBoundsAndNotify() {
  m_innerMarksStale = true;
  UniteBounds();
  TellOwner();
  if (m_owner) m_owner->OnParentGroupPath();
}

// A box of zeros belongs to a sub-path without nodes.
void CZR_VyrnPathList::GrowBounds(const CZR_VyrnPath& path) {
  // Including it would stretch the boxes to the origin.
  if (path.m_nodeBounds == CZR_DoubleRect{}) return;
  // The first box is copied for the same reason: joined with zeros, a box from 10,10 to 20,20
  // would start at 0,0.
  if (m_nodeBounds == CZR_DoubleRect{}) {
    m_nodeBounds = path.m_nodeBounds;
    m_curveBounds = path.m_curveBounds;
  } else {
    m_nodeBounds.Include(path.m_nodeBounds);
    m_curveBounds.Include(path.m_curveBounds);
  }
}

void CZR_VyrnPathList::UniteBounds() {
  // GrowBounds can only enlarge, so a removal or a shrinking needs this fresh start.
  m_nodeBounds = m_curveBounds = {};
  for (const auto& path : m_paths) GrowBounds(*path);
}

void CZR_VyrnPathList::TellOwner() {
  if (m_owner) m_owner->RecomputeBoundsFromPaths();
}
