#include "output/CutLines.h"

#include <algorithm>

#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"

// Finds the ink for names such as "Crease", "Fold lines", "PERF 3/1"; "Folding box" names none.
static std::string_view FindFoldInk(std::string_view name) {
  constexpr std::pair<std::string_view, std::string_view> kInks[] = {
      {"crease", "Crease"}, {"creasing", "Crease"}, {"fold", "Fold"},        {"folding", "Fold"},
      {"score", "Score"},   {"scoring", "Score"},   {"perf", "Perforation"}, {"perforation", "Perforation"}};
  constexpr std::size_t kLongest = 40;
  std::string letters;
  for (const char c : name.substr(0, kLongest)) {
    if ((c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z')) letters += char(c | 0x20);
  }
  std::string_view word = letters;
  for (const std::string_view end : {"s", "line"}) {
    if (word.ends_with(end)) word.remove_suffix(end.size());
  }
  const auto* const ink = std::ranges::find(kInks, word, &std::pair<std::string_view, std::string_view>::first);
  return ink == std::end(kInks) ? std::string_view() : ink->second;
}

std::string_view ZR_GetFoldInk(const CZR_VyrnObject& line) {
  if (line.IsGroup() || line.GetOwn(Attributes::FillType) != FillType::None ||
      line.GetOwn(Attributes::StrokeType) == StrokeType::None)
    return {};
  std::string_view ink;
  for (const CZR_VyrnObject* each = &line; each && ink.empty(); each = each->GetParent())
    ink = FindFoldInk(each->GetOwn(Attributes::Name));
  return ink;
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
