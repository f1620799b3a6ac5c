#include "project/codec/VyrnVyrpState.h"

#include <algorithm>

#include "core/files/RelativePath.h"
#include "core/files/WaitForFile.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokeManager.h"
#include "project/OwnProjects.h"
#include "raster/Picture.h"

static constexpr std::int64_t kLargestId = std::int64_t{1} << 53;

void CZR_VyrnVyrpState::TakeId(CZR_VyrnObject& object, std::int64_t id) {
  const bool isId = id > 0 && id < kLargestId;
  if (isId && (format == Format::Exact || m_ids.insert(id).second)) {
    object.SetId(id);
  } else {
    while (!m_ids.insert(object.GetId()).second) object.SetId(ZR_NextObjectId());
  }
  if (HasAny(format, kOld) && isId) {
    m_takenIds[id] = object.GetId();
    m_idsInFile[object.GetId()] = id;
  }
  const auto selected = m_pendingIds.find(id);
  if (selected != m_pendingIds.end() && selected->second == 0) selected->second = object.GetId();
}

std::int64_t CZR_VyrnVyrpState::GetIdInFile(const CZR_VyrnObject& object) const {
  const auto found = m_idsInFile.find(object.GetId());
  return found == m_idsInFile.end() ? -1 : found->second;
}

std::int64_t CZR_VyrnVyrpState::GetTakenId(std::int64_t inFile) const {
  const auto found = m_takenIds.find(inFile);
  return found == m_takenIds.end() ? 0 : found->second;
}

void CZR_VyrnVyrpState::AddPendingSelection(std::int64_t id) {
  if (m_pendingIds.try_emplace(id, 0).second) m_pending.push_back(id);
}

void CZR_VyrnVyrpState::ReserveIds(const CZR_VyrnObject& root) {
  root.Walk([this](const CZR_VyrnObject& object) { m_ids.insert(object.GetId()); });
}

void CZR_VyrnVyrpState::ReadCopies(const std::function<void()>& read) {
  std::unordered_set<std::int64_t> ids = std::exchange(m_ids, {});
  read();
  m_ids = std::move(ids);
}

void CZR_VyrnVyrpState::ApplySelection(CZR_VyrnPage& page) {
  std::vector<CZR_VyrnObject*> selected;
  for (const std::int64_t id : m_pending) {
    CZR_VyrnObject* const object = m_pendingIds[id] ? page.FindObjectBySerial(m_pendingIds[id]) : nullptr;
    if (object) selected.push_back(object);
  }
  page.GetSelection().Clear();
  page.GetSelection().Add(selected);
  m_pending.clear();
  m_pendingIds.clear();
}

template <class Record, class Same>
std::shared_ptr<const Record> CZR_VyrnVyrpState::Share(std::vector<std::shared_ptr<const Record>>& list,
                                                       const Record& record, Same same) {
  const auto known = std::ranges::find_if(list, [&](const auto& each) { return same(*each, record); });
  if (known != list.end()) return *known;
  if (list.size() == 500) list.clear();  // a hostile file may have so many that comparing would take forever
  return list.emplace_back(std::make_shared<Record>(record));
}

DashPtr CZR_VyrnVyrpState::Share(const CZR_VyrnStrokePattern& pattern) {
  constexpr std::size_t kMostNew = 100;  // of a file's patterns, for the user's list
  CZR_VyrnStrokeManager& users = ZR_GetStrokeManager();
  const std::size_t before = users.GetPatterns().size();
  const bool mayAdd = format != Format::Exact && m_newPatterns < kMostNew;
  const DashPtr known = mayAdd ? users.Share(pattern) : users.FindEqual(pattern);
  m_newPatterns += users.GetPatterns().size() - before;
  if (known) return known;
  return Share(m_patterns, pattern, std::equal_to<>());
}

PenPtr CZR_VyrnVyrpState::Share(const CZR_VyrnPen& pen) {
  return Share(m_pens, pen, [](const CZR_VyrnPen& a, const CZR_VyrnPen& b) {
    return a.color == b.color && a.name == b.name && a.setName == b.setName && a.setId == b.setId;
  });
}

std::shared_ptr<const Picture> CZR_VyrnVyrpState::SharePicture(
    const std::string& key, const std::function<std::shared_ptr<const Picture>()>& read) {
  const auto [place, isNew] = m_pictures.try_emplace(key);
  if (isNew) place->second = read();
  return place->second;
}

// A picture outside of the project's folder is read only if the project was saved on this computer.
bool CZR_VyrnVyrpState::MayRead(const CZR_Path& picture) {
  if (!ZR_AnswersAtOnce(picture)) {
    silent.push_back(picture);
    return false;
  }
  if (ZR_IsFileBelow(picture, file.GetFolder())) return true;
  if (!m_isOwn && ZR_IsPlainFile(picture)) m_isOwn = ZR_IsOwnProject(file);
  return m_isOwn.value_or(false);
}

std::shared_ptr<const Picture> CZR_VyrnVyrpState::ReadPicture(const CZR_Path& picture, const CZR_Rect* crop) {
  if (picture.IsEmpty() || !MayRead(picture)) return nullptr;
  const CZR_Rect part = crop ? *crop : CZR_Rect{};
  return SharePicture(ZR_FormatText("%d %d %d %d %s", part.left, part.top, part.right, part.bottom, picture.GetPath()),
                      [&] { return Picture::FromFile(picture, crop); });
}
