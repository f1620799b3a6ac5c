// The outline that stands for an object when it is drawn, measured, cut or printed.
#include <cmath>

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/VyrnPrintCommands.h"
#include "geometry/PageUnits.h"

const CZR_VyrnPathList& CZR_VyrnObject::GetRenderPathList(RenderFlags flags) const {
  if (!m_extras) return m_paths;
  const CZR_VyrnObject* const effect = GetEffectObject();
  if (effect && m_extras->look.m_Effect->IsAmong(flags)) return effect->m_paths;
  const OutlineStyle style = GetOwn(Attributes::Style);
  const bool shadowed = style == OutlineStyle::Shadow || style == OutlineStyle::ShadowBlackout;
  if (HasAny(flags, RenderFlags::Style) && shadowed && GetStyleObject()) return GetStyleObject()->m_paths;
  return m_paths;
}

bool CZR_VyrnObject::FillsByWinding(RenderFlags flags) const {
  return GetOwn(Attributes::FillRule) == FillRule::Winding && &GetRenderPathList(flags) == &m_paths;
}

void CZR_VyrnObject::CopyFillingTo(CZR_VyrnObject& target, RenderFlags flags) const {
  const bool isOwn = &GetRenderPathList(flags) == &m_paths;
  target.SetOwn(Attributes::FillRule, isOwn ? GetOwn(Attributes::FillRule) : FillRule::EvenOdd);
  target.SetOwn(Attributes::FillsOpen, isOwn && GetOwn(Attributes::FillsOpen));
}

void CZR_VyrnObject::SetPathList(const CZR_VyrnPathList& paths, PathCopy flags) {
  m_paths.Clear();
  m_paths.AddPathCopies(paths, flags);
  SetModified();
}

void CZR_VyrnObject::ReversePaths() {
  for (const ObjectPtr& child : m_children) child->ReversePaths();
  if (m_paths.GetPaths().empty() || m_kind == ObjectKind::Image) return;  // its outline is only its frame
  m_paths.ReverseAllPaths();
  BuildResults();
  OnParentGroupPath();
  SetModified();
}

void CZR_VyrnObject::ClosePaths() {
  for (const ObjectPtr& child : m_children) child->ClosePaths();
  if (m_paths.CloseAllPaths() == 0) return;
  m_paths.UpdateBoundsAndNotify();
  BuildResults();
  SetModified();
}

void CZR_VyrnObject::RemoveInnerPaths() {
  for (const ObjectPtr& child : m_children) child->RemoveInnerPaths();
  if (IsGroup()) return;
  m_paths.RemoveInnerPaths();
  SetModified();
  OnBoundsChanged();
}

void CZR_VyrnObject::CollectCutPaths(std::vector<CutPath>& paths) const {
  if (!CanBeCut()) return;
  if (const CZR_VyrnObject* effect = GetEffectObject()) return effect->CollectCutPaths(paths);
  // Without a shadow of its own, a shadowed object is cut along its outline, holes and all.
  const CZR_VyrnPathList& outline = GetRenderPathList(RenderFlags::Style);
  const bool lacksShadow = GetOwn(Attributes::Style) == OutlineStyle::ShadowBlackout && &outline == &m_paths;
  outline.AddPathsTo(paths, IsBlackout() && !lacksShadow);
}

// In dots, cut to whole ones.
static Point OnPaper(const PrintFrame& frame, Point at) {
  const Point page{frame.width * kUnitsPerInch, frame.height * kUnitsPerInch};
  if (frame.rotation == 180) {
    at = page - at;
  } else if (frame.rotation < 0) {
    at = {page.x - at.y, at.x};
  } else if (frame.rotation > 0) {
    at = {at.y, page.y - at.x};
  }
  return {std::trunc(at.x / kUnitsPerInch * frame.resolution.x - frame.offset.x),
          std::trunc(at.y / kUnitsPerInch * frame.resolution.y - frame.offset.y)};
}

static void AddTo(CZR_VyrnPrintCommands& outline, const CZR_VyrnPath& path, const PrintFrame& frame) {
  const CZR_VyrnPathPoint* first = path.GetAnchor(0);
  if (!first) return;
  const auto place = [&frame](const CZR_VyrnPathPoint* node) { return OnPaper(frame, node->position); };
  outline.MoveTo(place(first));
  for (const PathSegment& segment : path.GetSegments()) {
    if (segment.IsCurve()) {
      outline.CurveTo(place(segment.control1), place(segment.control2), place(segment.end));
    } else {
      outline.LineTo(place(segment.end));
    }
  }
}

void CZR_VyrnObject::BuildPrintCommands(std::vector<CZR_VyrnPrintCommands>& outlines, const PrintFrame& frame) const {
  if (!CanBeCut()) return;
  const CZR_VyrnPathList& paths = GetRenderPathList(RenderFlags::All);
  const CZR_Color color = GetFillColor().value;
  CZR_VyrnPrintCommands closed(paths.GetPointCount(), color, true), open(0, color, false);
  for (const auto& path : paths.GetPaths()) {
    if (!IsBlackout() || path->kind != PathKind::Inner) AddTo(path->IsClosed() ? closed : open, *path, frame);
  }
  outlines.push_back(std::move(closed));
  if (!open.GetPoints().empty()) outlines.push_back(std::move(open));
}
