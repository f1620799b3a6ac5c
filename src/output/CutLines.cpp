#include "output/CutLines.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"

std::string_view ZR_GetFoldInk(const CZR_VyrnObject& line) {
  constexpr std::pair<std::string_view, std::string_view> kInks[] = {
      {"crease", "Crease"}, {"fold", "Fold"}, {"score", "Score"}, {"perf", "Perforation"}};
  if (line.IsGroup() || line.GetOwn(Attributes::FillType) != FillType::None) return {};
  const std::string_view name = line.GetOwn(Attributes::Name);
  for (const auto& [start, ink] : kInks) {
    if (ZR_IsEqualNoCase(name.substr(0, start.size()), start)) return ink;
  }
  return {};
}

CutLines::CutLines(const CZR_VyrnPage& page, bool selectionOnly) {
  page.GetRoot().Walk([this](const CZR_VyrnObject& each) {
    if (!each.IsGroup() && each.IsVisible() && each.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut)
      m_outlines.push_back(each.GetBounds());
  });
  page.GetRoot().Walk([&](const CZR_VyrnObject& each) {
    if (each.IsVisible() && (!selectionOnly || each.IsSelected())) m_isEmpty &= !GoesThrough(each);
  });
}

std::string_view CutLines::GetInk(const CZR_VyrnObject& object) const {
  if (GoesThrough(object)) return "CutContour";
  const CutDrawType type = object.GetOwn(Attributes::CutDrawType);
  if (type != CutDrawType::Cut && type != CutDrawType::PrintCutCut) return {};
  const std::string_view fold = ZR_GetFoldInk(object);
  return fold.empty() && type == CutDrawType::PrintCutCut && ZR_GetDashes(object) ? "Perforation" : fold;
}

bool CutLines::GoesThrough(const CZR_VyrnObject& object) const {
  if (object.IsGroup() || object.GetKind() == ObjectKind::Image || ZR_GetDashes(object)) return false;
  if (!ZR_GetFoldInk(object).empty()) return false;
  const CutDrawType type = object.GetOwn(Attributes::CutDrawType);
  if (type == CutDrawType::PrintCutCut) return true;
  const auto holds = [&object](const CZR_DoubleRect& outline) { return outline.Contains(object.GetBounds()); };
  return type == CutDrawType::Cut && std::ranges::none_of(m_outlines, holds);
}
