#include "cutting/models/VyrnPenManager.h"

#include <atomic>

#include "core/files/FileLock.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/MergeLists.h"
#include "core/xml/OwnFile.h"
#include "cutting/models/PresetFile.h"

namespace {

PenPtr Nearest(std::span<const PenPtr> pens, const CZR_Color& color) {
  const auto distance = [wanted = ZR_RGBA(color.GetPacked())](const PenPtr& pen) {
    const ZR_RGBA has(pen->color.GetPacked());
    return std::abs(has.red - wanted.red) + std::abs(has.green - wanted.green) + std::abs(has.blue - wanted.blue);
  };
  return pens.empty() ? nullptr : *std::ranges::min_element(pens, {}, distance);
}

CZR_VyrnPen ReadPen(CZR_XmlElement element) {
  const auto channel = [&](const char* name) { return int(element.GetAttribute(name).GetULong() & 0xFF); };
  return {CZR_Color(channel("r"), channel("g"), channel("b")), element.GetAttribute("name").GetText()};
}

std::string ToElement(const CZR_VyrnPen& pen) {
  return ZR_MakeElement([&](CZR_XmlWriter& writer) {
    const ZR_RGBA color(pen.color.GetPacked());
    writer.WriteText("<pen").WriteAttribute("r", color.red).WriteAttribute("g", color.green);
    writer.WriteAttribute("b", color.blue).WriteAttribute("name", pen.name).WriteText(" />\n");
  });
}

PresetElements ToElements(const CZR_VyrnPenSet& set) {
  PresetElements elements;
  for (const PenPtr& pen : set.GetPens()) elements.push_back(ToElement(*pen));
  return elements;
}

}  // namespace

std::int64_t CZR_VyrnPenSet::NextId() {
  static std::atomic<std::int64_t> last = 0;
  return ++last;
}

PenPtr CZR_VyrnPenSet::AddPen(CZR_VyrnPen pen) {
  pen.setId = m_id;
  pen.setName = name;
  return m_pens.emplace_back(std::make_shared<const CZR_VyrnPen>(std::move(pen)));
}

void CZR_VyrnPenSet::Rename(std::string_view newName) {
  name = CZR_String(newName);
  for (PenPtr& pen : m_pens) {
    auto renamed = std::make_shared<CZR_VyrnPen>(*pen);
    renamed->setName = name;
    pen = std::move(renamed);
  }
}

bool CZR_VyrnPenSet::RenamePen(std::int64_t id, std::string_view newName) {
  const auto found = std::ranges::find(m_pens, id, &CZR_VyrnPen::id);
  if (found == m_pens.end()) return false;
  auto renamed = std::make_shared<CZR_VyrnPen>(**found);
  renamed->name = CZR_String(newName);
  *found = std::move(renamed);
  return true;
}

bool CZR_VyrnPenSet::DeletePen(std::int64_t id) {
  return std::erase_if(m_pens, [id](const PenPtr& pen) { return pen->id == id; }) > 0;
}

bool CZR_VyrnPenSet::IsPenNameUnique(std::string_view penName) const {
  return std::ranges::none_of(m_pens, [&](const PenPtr& pen) { return ZR_IsEqualNoCase(pen->name, penName); });
}

// Colors are compared as files have them, with 8 bits a channel: one that was just picked may have more.
PenPtr CZR_VyrnPenSet::FindPen(const CZR_Color& color, std::string_view penName) const {
  const auto found = std::ranges::find_if(
      m_pens, [&](const PenPtr& pen) { return pen->color.GetPacked() == color.GetPacked() && pen->name == penName; });
  return found == m_pens.end() ? nullptr : *found;
}

PenPtr CZR_VyrnPenSet::FindNearestPen(const CZR_Color& color) const { return Nearest(m_pens, color); }

bool CZR_VyrnPenSet::LoadFile(const CZR_Path& path) {
  CZR_XmlReader reader;
  if (!ZR_ReadOwnFile(path, reader)) return false;
  for (const CZR_XmlElement set : reader.GetRootElement().GetChildren()) {
    if (set.GetName() != "pen_set") continue;
    name = set.GetAttribute("name").GetText(name);
    locked = set.GetAttribute("lock").GetBool(locked);
    for (const CZR_XmlElement pen : set.GetChildren()) {
      if (pen.GetName() == "pen") AddPen(ReadPen(pen));
    }
  }
  m_path = path;
  m_saved = ToElements(*this);
  return true;
}

// What another running program has added to its own file meanwhile stays there.
WriteResult CZR_VyrnPenSet::SaveFile(const CZR_Path& path) {
  const bool isOwn = path.IsEmpty() || path == m_path;
  if (!isOwn) m_path = path;
  if (m_path.IsEmpty()) return {ENOENT};
  const FileLock lock(m_path);
  PresetElements ours = ToElements(*this);
  CZR_VyrnPenSet theirs;
  const bool isThere = isOwn && theirs.LoadFile(m_path);
  CZR_XmlWriter writer;
  if (const WriteResult opened = writer.Open(m_path); !opened) return opened;
  writer.WriteText("<pen_set").WriteAttribute("name", name).WriteAttribute("lock", locked).WriteText(" >\n");
  for (const std::string& pen : isThere ? ZR_MergeLists(m_saved, ours, theirs.m_saved) : ours) writer.WriteText(pen);
  const WriteResult result = writer.WriteText("</pen_set>\n").Close();
  if (result) m_saved = std::move(ours);
  return result;
}

void CZR_VyrnPenManager::LoadFolder(const CZR_Path& from) {
  CZR_PathList files = from.GetChildPaths();
  ZR_SortByFileName(files);
  for (const CZR_Path& file : files) {
    CZR_VyrnPenSet set;
    if (!ZR_IsEqualNoCase(file.GetExtension(), "pens") || !set.LoadFile(file)) continue;
    CZR_VyrnPenSet& added = AddSet(std::move(set));
    if (added.name == "Standard") m_default = &added;
  }
}

bool CZR_VyrnPenManager::DeleteSet(std::int64_t id) {
  if (m_sets.remove_if([id](const CZR_VyrnPenSet& set) { return set.GetId() == id; }) == 0) return false;
  m_default = m_sets.empty() ? nullptr : &m_sets.front();
  return true;
}

CZR_VyrnPenSet* CZR_VyrnPenManager::FindSetById(std::int64_t id) {
  const auto found = std::ranges::find(m_sets, id, &CZR_VyrnPenSet::GetId);
  return found == m_sets.end() ? nullptr : &*found;
}

bool CZR_VyrnPenManager::IsSetNameUnique(std::string_view name) const {
  return std::ranges::find(m_sets, name, &CZR_VyrnPenSet::name) == m_sets.end();
}

PenPtr CZR_VyrnPenManager::FindPen(const CZR_Color& color, std::string_view name, std::string_view setName) const {
  const auto set = std::ranges::find(m_sets, setName, &CZR_VyrnPenSet::name);
  return set == m_sets.end() ? nullptr : set->FindPen(color, name);
}

PenPtr CZR_VyrnPenManager::FindNearestPen(const CZR_Color& color) const {
  if (m_default && !m_default->GetPens().empty()) return m_default->FindNearestPen(color);
  std::vector<PenPtr> all;
  for (const CZR_VyrnPenSet& set : m_sets) all.insert(all.end(), set.GetPens().begin(), set.GetPens().end());
  return Nearest(all, color);
}

PenPtr CZR_VyrnPenManager::GetFirstPen() const {
  if (m_default && !m_default->GetPens().empty()) return m_default->GetPens().front();
  const auto set = std::ranges::find_if(m_sets, [](const CZR_VyrnPenSet& each) { return !each.GetPens().empty(); });
  return set == m_sets.end() ? nullptr : set->GetPens().front();
}

PenPtr CZR_VyrnPenManager::AddPenToDefaultSet(const CZR_VyrnPen& pen) {
  if (!m_default) {
    m_default = &AddSet({});
    m_default->name = "<Other>";
  }
  return m_default->AddPen({pen.color, pen.name});
}

CZR_VyrnPenManager& ZR_PenManager() {
  static CZR_VyrnPenManager manager;
  [[maybe_unused]] static const bool isLoaded = [] {
    if (CZR_Path own; own.SetToResource("Pens")) manager.LoadFolder(own);
    manager.folder = GetAppFolders()[AppFolder::Pens];
    manager.LoadFolder(manager.folder);
    return true;
  }();
  return manager;
}
