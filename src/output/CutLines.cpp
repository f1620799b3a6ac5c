#include "output/CutLines.h"

#include <algorithm>

#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/objects/VyrnObjectWeedBox.h"

// Finds the ink for names such as "Crease", "Fold lines", "PERF 3/1"; "Folding box" names none.
static std::string_view FindFoldInk(std::string_view name) {
  constexpr std::pair<std::string_view, std::string_view> kInks[] = {
      {"crease", "Crease"}, {"creasing", "Crease"}, {"fold", "Fold"},        {"folding", "Fold"},
      {"score", "Score"},   {"scoring", "Score"},   {"perf", "Perforation"}, {"perforation", "Perforation"}};
  constexpr std::size_t kLongest = 40;  // bytes of a name that are read
  std::string letters;                  // in lower case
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
  for (const CZR_VyrnObject* object = &line; object && ink.empty(); object = object->GetParent())
    ink = FindFoldInk(object->GetOwn(Attributes::Name));
  return ink;
}

CutLines::CutLines(const CZR_VyrnPage& page, bool selectionOnly) {
  std::vector<const CZR_VyrnObject*> written;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (!object.IsGroup() && object.IsVisible() && (!selectionOnly || object.IsSelected())) written.push_back(&object);
    return object.IsVisible();
  });
  m_areMarked = std::ranges::any_of(written, [](const CZR_VyrnObject* object) {
    return object->GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut;
  });
  m_isEmpty = std::ranges::none_of(written, [this](const CZR_VyrnObject* object) { return GoesThrough(*object); });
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
  return type == CutDrawType::PrintCutCut || (type == CutDrawType::Cut && (!m_areMarked || ZR_IsWeeding(object)));
}
