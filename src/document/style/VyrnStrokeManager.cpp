#include "document/style/VyrnStrokeManager.h"

#include <fmt/format.h>

#include <cmath>

#include "core/files/FileLock.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/MergeLists.h"
#include "core/xml/OwnFile.h"
#include "core/xml/XmlWriter.h"
#include "draw/DrawContext.h"

static constexpr std::string_view kFile = "custom_strokes.xml";
static constexpr double kBuiltIn[][2] = {{0, 0}, {6, 6}, {6, 3}, {5, 2}, {4, 4}, {2, 2}};  // the first one is solid

void CZR_VyrnStrokeManager::ResetDefaults() {
  m_patterns.clear();
  for (const auto& [dash, gap] : kBuiltIn) Add(CZR_VyrnStrokePattern({dash, gap}));
}

DashPtr CZR_VyrnStrokeManager::GetAt(std::size_t index) const {
  return index < m_patterns.size() ? m_patterns[index] : nullptr;
}

std::optional<std::size_t> CZR_VyrnStrokeManager::IndexOf(const DashPtr& pattern) const {
  const auto found = std::ranges::find(m_patterns, pattern);
  if (found == m_patterns.end()) return std::nullopt;
  return found - m_patterns.begin();
}

DashPtr CZR_VyrnStrokeManager::FindEqual(const CZR_VyrnStrokePattern& pattern) const {
  const auto isAlike = [&pattern](const DashPtr& each) {
    return each->IsCustom() == pattern.IsCustom() &&
           std::ranges::equal(each->GetLengths(), pattern.GetLengths(), ZR_AreTypedAlike<double>);
  };
  const auto found = std::ranges::find_if(m_patterns, isAlike);
  return found == m_patterns.end() ? nullptr : *found;
}

DashPtr CZR_VyrnStrokeManager::Add(const CZR_VyrnStrokePattern& pattern) {
  return m_patterns.emplace_back(std::make_shared<CZR_VyrnStrokePattern>(pattern));
}

DashPtr CZR_VyrnStrokeManager::Share(const CZR_VyrnStrokePattern& pattern) {
  const DashPtr known = FindEqual(pattern);
  return known || !pattern.IsCustom() ? known : Add(pattern);
}

DashPtr CZR_VyrnStrokeManager::Replace(const CZR_VyrnStrokePattern& old, const CZR_VyrnStrokePattern& pattern) {
  const std::optional<std::size_t> index = IndexOf(FindEqual(old));
  if (!index || !old.IsCustom()) return Share(pattern);
  m_patterns[*index] = std::make_shared<CZR_VyrnStrokePattern>(pattern);
  return m_patterns[*index];
}

// Gives none when there is no such file, or it is empty or damaged.
static std::optional<std::vector<CZR_VyrnStrokePattern>> ReadPatterns(const CZR_Path& file) {
  CZR_XmlReader reader;
  if (!ZR_ReadOwnFile(file, reader) || reader.GetRootElement().GetChildren().empty()) return std::nullopt;
  std::vector<CZR_VyrnStrokePattern> patterns;
  for (const CZR_XmlElement& element : reader.GetRootElement().GetChildren()) {
    if (element.GetName() != "custom_stroke") continue;
    CZR_VyrnStrokePattern::Lengths lengths;
    for (std::size_t i = 0; i < lengths.size(); ++i) {
      lengths[i] = element.GetAttribute(fmt::format("p{}", i)).GetDouble();
    }
    patterns.emplace_back(lengths, true);
  }
  return patterns;
}

// Patterns that another running Zandrel has added meanwhile stay in the file.
WriteResult CZR_VyrnStrokeManager::SaveCustom() {
  m_folder.CreateFolder();  // if this fails, writing the file says why
  const CZR_Path file = CZR_Path().SetInFolder(kFile, m_folder);
  const FileLock lock(file);
  std::vector<CZR_VyrnStrokePattern> ours;
  for (const DashPtr& pattern : m_patterns) {
    if (pattern->IsCustom()) ours.push_back(*pattern);
  }
  CZR_XmlWriter writer;
  const auto theirs = ReadPatterns(file);
  if (const WriteResult opened = writer.Open(file); !opened) return opened;
  for (const CZR_VyrnStrokePattern& pattern : theirs ? ZR_MergeLists(m_saved, ours, *theirs) : ours) {
    writer.WriteText("<custom_stroke").WriteAttribute("sz", pattern.GetLengths().size());
    const CZR_VyrnStrokePattern::Lengths& lengths = pattern.GetAllLengths();
    for (std::size_t i = 0; i < lengths.size(); ++i) writer.WriteAttribute(fmt::format("p{}", i), lengths[i]);
    writer.WriteText(" />\n");
  }
  const WriteResult result = writer.Close();
  if (result) m_saved = std::move(ours);
  return result;
}

bool CZR_VyrnStrokeManager::LoadCustom() {
  const auto patterns = ReadPatterns(CZR_Path().SetInFolder(kFile, m_folder));
  if (!patterns) return false;
  m_saved = *patterns;
  for (const CZR_VyrnStrokePattern& pattern : *patterns) Add(pattern);
  return true;
}

void ZR_DrawStrokePattern(CZR_DrawContext& context, const CZR_VyrnStrokePattern& pattern, const CZR_DoubleRect& rect) {
  constexpr double kMargin = 4;
  if (rect.Width() <= 2 * kMargin) return;
  const double y = std::floor(rect.Center().y) + 0.5;
  context.Save();
  context.SetLineWidth(1);
  context.SetDash(pattern.GetLengths());
  context.MoveTo(rect.left + kMargin, y);
  context.LineTo(rect.right - kMargin, y);
  context.Stroke();
  context.Restore();
}

CZR_VyrnStrokeManager& ZR_GetStrokeManager() {
  static CZR_VyrnStrokeManager manager = [] {
    CZR_VyrnStrokeManager made(GetAppFolders()[AppFolder::LineStyles]);
    made.LoadCustom();
    return made;
  }();
  return manager;
}
