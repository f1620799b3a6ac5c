#include "document/objects/ObjectOutput.h"

#include <cmath>

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/VyrnPrintCommands.h"
#include "geometry/PageUnits.h"

const CZR_VyrnPathList& CZR_VyrnObject::GetRenderPathList(RenderFlags flags) const {
  if (!m_extras) return m_paths;
  const CZR_VyrnObject* const effect = GetEffectObject();
  if (effect && m_extras->look.m_Effect->IsAmong(flags)) return effect->m_paths;
  const bool showsShadow = HasAny(flags, RenderFlags::Style) && ZR_HasShadow(GetOwn(Attributes::Style));
  if (showsShadow && GetStyleObject()) return GetStyleObject()->m_paths;
  return m_paths;
}

bool ZR_IsPlainKind(const CZR_VyrnObject& object) {
  const ObjectKind kind = object.GetKind();
  return kind != ObjectKind::Stones && kind != ObjectKind::Image && kind != ObjectKind::Pierce;
}

bool ZR_IsBlackout(const CZR_VyrnObject& object, RenderFlags flags) {
  const OutlineStyle style = object.GetOwn(Attributes::Style);
  const bool isBlackout = style == OutlineStyle::Blackout || style == OutlineStyle::ShadowBlackout;
  return isBlackout && &object.GetRenderPathList(flags) == &object.GetRenderPathList(flags & RenderFlags::Style);
}

void ZR_VisitDrawnPaths(const CZR_VyrnObject& object, const std::function<void(const CZR_VyrnPath& path)>& visit) {
  const bool skipsInner = ZR_IsBlackout(object);
  for (const auto& path : object.GetRenderPathList(RenderFlags::Style).GetPaths()) {
    if (!skipsInner || path->kind != PathKind::Inner) visit(*path);
  }
}

bool ZR_FillsByWinding(const CZR_VyrnObject& object, RenderFlags flags) {
  return object.GetOwn(Attributes::FillRule) == FillRule::Winding &&
         &object.GetRenderPathList(flags) == &object.GetPathList();
}

void ZR_CopyFillingTo(const CZR_VyrnObject& object, CZR_VyrnObject& target, RenderFlags flags) {
  const bool isOwn = &object.GetRenderPathList(flags) == &object.GetPathList();
  target.SetOwn(Attributes::FillRule, isOwn ? object.GetOwn(Attributes::FillRule) : FillRule::EvenOdd);
  target.SetOwn(Attributes::FillsOpen, isOwn && object.GetOwn(Attributes::FillsOpen));
}

void ZR_SetPathList(CZR_VyrnObject& object, const CZR_VyrnPathList& paths, PathCopy flags) {
  object.GetPathList().Clear();
  object.GetPathList().AddPathCopies(paths, flags);
  object.SetModified();
}

void ZR_ReversePaths(CZR_VyrnObject& object) {
  for (const ObjectPtr& child : object.GetChildren()) ZR_ReversePaths(*child);
  if (object.GetPathList().GetPaths().empty() || object.GetKind() == ObjectKind::Image)
    return;  // a picture's outline is only its frame
  object.GetPathList().ReverseAllPaths();
  object.BuildResults();
  object.OnParentGroupPath();
  object.SetModified();
}

void ZR_ClosePaths(CZR_VyrnObject& object) {
  for (const ObjectPtr& child : object.GetChildren()) ZR_ClosePaths(*child);
  if (object.GetPathList().CloseAllPaths() == 0) return;
  object.GetPathList().RecomputeBounds();
  object.GetPathList().UpdateBoundsAndNotify();
  object.BuildResults();
  object.SetModified();
}

void ZR_RemoveInnerPaths(CZR_VyrnObject& object) {
  for (const ObjectPtr& child : object.GetChildren()) ZR_RemoveInnerPaths(*child);
  if (object.IsGroup()) return;
  object.GetPathList().RemoveInnerPaths();
  object.SetModified();
  object.OnBoundsChanged();
}

void ZR_CollectCutPaths(const CZR_VyrnObject& object, std::vector<CutPath>& paths) {
  if (!object.CanBeCut()) return;
  if (const CZR_VyrnObject* effect = object.GetEffectObject()) return ZR_CollectCutPaths(*effect, paths);
  // A shadowed object that has no shadow object is cut along its outline, with all its holes.
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::Style);
  const bool hasOwnOutline = &outline == &object.GetPathList();
  const bool lacksShadow = object.GetOwn(Attributes::Style) == OutlineStyle::ShadowBlackout && hasOwnOutline;
  outline.AddPathsTo(paths, ZR_IsBlackout(object) && !lacksShadow);
}

// Gives a point in the printer's dots, rounded down to whole ones.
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

void ZR_BuildPrintCommands(const CZR_VyrnObject& object, std::vector<CZR_VyrnPrintCommands>& outlines,
                           const PrintFrame& frame) {
  if (!object.CanBeCut()) return;
  const CZR_VyrnPathList& paths = object.GetRenderPathList(RenderFlags::All);
  const CZR_Color color = object.GetFillColor().value;
  const bool isBlackout = ZR_IsBlackout(object, RenderFlags::All);
  CZR_VyrnPrintCommands closed(paths.GetPointCount(), color, true), open(0, color, false);
  for (const auto& path : paths.GetPaths()) {
    if (!isBlackout || path->kind != PathKind::Inner) AddTo(path->IsClosed() ? closed : open, *path, frame);
  }
  outlines.push_back(std::move(closed));
  if (!open.GetPoints().empty()) outlines.push_back(std::move(open));
}
