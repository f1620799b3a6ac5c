#include "output/CutLines.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectDash.h"

CutLines::CutLines(const CZR_VyrnPage& page, bool selectionOnly) {
  page.GetRoot().Walk([this](const CZR_VyrnObject& each) {
    if (!each.IsGroup() && each.IsVisible() && each.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut)
      m_outlines.push_back(each.GetBounds());
  });
  page.GetRoot().Walk([&](const CZR_VyrnObject& each) {
    if (each.IsVisible() && (!selectionOnly || each.IsSelected())) m_isEmpty &= !Has(each);
  });
}

bool CutLines::Has(const CZR_VyrnObject& object) const {
  if (object.IsGroup() || object.GetKind() == ObjectKind::Image || ZR_GetDashes(object)) return false;
  const CutDrawType type = object.GetOwn(Attributes::CutDrawType);
  if (type == CutDrawType::PrintCutCut) return true;
  const auto holds = [&object](const CZR_DoubleRect& outline) { return outline.Contains(object.GetBounds()); };
  return type == CutDrawType::Cut && std::ranges::none_of(m_outlines, holds);
}
