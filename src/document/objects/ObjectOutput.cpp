// The outline that stands for an object when it is drawn, measured or cut.
#include "document/objects/ObjectExtras.h"

const CZR_VyrnPathList& CZR_VyrnObject::GetRenderPathList(RenderFlags flags) const {
  if (const CZR_VyrnObject* effect = GetEffectObject(EffectSet(unsigned(flags)))) return effect->m_paths;
  const int style = GetOwn(Attributes::Style);
  const bool shadowed = style == OutlineStyle::Shadow || style == OutlineStyle::ShadowBlackout;
  if (HasAny(flags, RenderFlags::Style) && shadowed && GetStyleObject()) return GetStyleObject()->m_paths;
  return m_paths;
}

void CZR_VyrnObject::SetPathList(const CZR_VyrnPathList& paths, PathCopy flags) {
  m_paths.Clear();
  m_paths.AddPathCopies(paths, flags);
  SetModified();
}

void CZR_VyrnObject::ClosePaths() {
  for (const ObjectPtr& child : m_children) child->ClosePaths();
  if (m_paths.CloseAllPaths() == 0) return;
  SetModified();
  OnBoundsChanged();
}
