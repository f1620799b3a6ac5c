// The pen on a path list: which sub-path it draws, and what the list tells its owner.
#include <utility>

#include "geometry/VyrnPathList.h"

// Runs the pen on a list of sub-paths, with m_penPath naming the one being drawn, or null.
// Starting a path first finishes the one in progress, so at most one is open to the pen. The
// drawing itself is left to the sub-path; the list unites the bounds and, when a node is committed
// or a path finished, tells its owner.
CZR_VyrnPath& CZR_VyrnPathList::AddPenPath() {
  FinishPenPath(PenEnd::Trim);
  m_penPath = &AddPath(std::make_unique<CZR_VyrnPath>());
  return *m_penPath;
}

void CZR_VyrnPathList::BeginPenPath(double x, double y) {
  AddPenPath().BeginPenPath(x, y);
  UniteBounds();
}

void CZR_VyrnPathList::BeginPenPathAt(bool noHandles, double x, double y) {
  AddPenPath().BeginPenPathAt(noHandles, x, y);
  UniteBounds();
}

void CZR_VyrnPathList::PenAddNode(bool smooth, double x, double y) {
  if (!m_penPath) return BeginPenPathAt(smooth, x, y);
  m_penPath->PenAddNode(smooth, x, y);
}

bool CZR_VyrnPathList::PenCommitNode(bool keep, bool close) {
  if (!m_penPath) return false;
  const bool closed = !m_penPath->PenCommitNode(keep, close);
  if (closed) m_penPath = nullptr;
  UniteBounds();
  TellOwner();
  return closed;
}

void CZR_VyrnPathList::FinishPenPath(PenEnd end) {
  if (!m_penPath) return;
  CZR_VyrnPath& path = *std::exchange(m_penPath, nullptr);
  path.FinishPenPath(end != PenEnd::Keep);
  // Closes last, so that it joins the ends that FinishPenPath leaves.
  if (end == PenEnd::Close) path.Close();
  UniteBounds();
  TellOwner();
}

// Gives nothing when the last segment is a line.
std::optional<ReopenedCurve> CZR_VyrnPathList::ReopenLastCurve() {
  CZR_VyrnPath* path = GetPath(0);
  const CZR_VyrnPathPoint* end = path ? path->GetLastPoint() : nullptr;
  const CZR_VyrnPathPoint* control2 = end ? end->GetIncomingHandle() : nullptr;
  const CZR_VyrnPathPoint* control1 = control2 ? control2->GetIncomingHandle() : nullptr;
  if (!control1 || control1->IsFirst()) return std::nullopt;
  // Copied now, because RemoveLastSegment destroys these three points; the pen moves to the anchor
  // before them, which stays.
  const ReopenedCurve curve{control1->position, control2->position, end->position};
  m_penPath = path;
  path->SetPenNode(control1->GetPrevious());
  path->RemoveLastSegment();
  return curve;
}

bool CZR_VyrnPathList::PenAppendCurve(Point control1, Point control2, Point end) {
  CZR_VyrnPath* path = GetPath(0);
  if (!path || path->GetPoints().empty()) return false;
  m_penPath = path;
  path->PenAppendCurve(control1, control2, end);
  return true;
}

bool CZR_VyrnPathList::ContinueFromNode(CZR_VyrnPathPoint& node, bool add) {
  if (node.GetPath()->GetList() != this) return false;
  m_penPath = node.GetPath();
  // The pen draws on from the end, so a first node is made the last. Reversing reorders the
  // pointers only, and the node stays valid.
  if (node.IsFirst() && !node.IsLast()) m_penPath->Reverse();
  m_penPath->SetPenNode(&node);
  if (add) m_penPath->PenStartSegment(false, node.position.x, node.position.y);
  return true;
}
