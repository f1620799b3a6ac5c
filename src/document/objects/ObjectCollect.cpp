// Which objects take part in a job, and how much there is of them.
#include "document/objects/VyrnObject.h"

bool CZR_VyrnObject::CanBeCut() const {
  if (HasPathObject() || !IsVisible() || GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutPrint) return false;
  const CZR_VyrnPathList& outline = GetRenderPathList(RenderFlags::All);
  return outline.HasDrawablePath() ||  // a single hole needs no line
         std::ranges::any_of(outline.GetPaths(), [](const auto& path) { return path->pierce; });
}

bool CZR_VyrnObject::IsPrintable() const {
  const CutDrawType type = GetOwn(Attributes::CutDrawType);
  const bool onlyCut = type == CutDrawType::PrintCutCut || type == CutDrawType::ColorLayerKeyCut;
  return !HasPathObject() && IsVisible() && !onlyCut;
}

bool CZR_VyrnObject::HasVisibleStroke() const {
  if (m_kind == ObjectKind::Image) return false;
  return !HasPathObject() && IsVisible() && GetOwn(Attributes::StrokeType) != StrokeType::None;
}

bool CZR_VyrnObject::HasVisibleFill() const {
  if (m_kind == ObjectKind::Image) return IsVisible();
  return !HasPathObject() && IsVisible() && GetOwn(Attributes::FillType) != FillType::None;
}

void CZR_VyrnObject::Collect(std::vector<CZR_VyrnObject*>& list, Test test) {
  const bool clips = IsGroup() && !PassesTransforms() && GetOwn(Attributes::ClipMode) != ClipMode::None;
  if (clips && test == &CZR_VyrnObject::IsPrintable) return list.push_back(this);
  for (const ObjectPtr& child : m_children) child->Collect(list, test);
  if (!IsGroup() && (this->*test)()) list.push_back(this);
}

OutlineSize CZR_VyrnObject::CountOutline(bool recursive) const {
  const CZR_VyrnPathList& outline = GetRenderPathList(RenderFlags::All);
  OutlineSize size{.paths = outline.GetPaths().size(), .points = outline.GetPointCount()};
  for (const auto& path : outline.GetPaths()) size.segments += std::ranges::distance(path->GetSegments());
  if (!recursive) return size;
  for (const ObjectPtr& child : m_children) {
    const OutlineSize more = child->CountOutline(true);
    size = {size.paths + more.paths, size.points + more.points, size.segments + more.segments};
  }
  return size;
}

std::size_t CZR_VyrnObject::CountRenderAnchors() const {
  std::size_t count = IsGroup() ? 0 : GetRenderPathList(RenderFlags::Style).GetNodeCount();
  for (const ObjectPtr& child : m_children) count += child->CountRenderAnchors();
  return count;
}
