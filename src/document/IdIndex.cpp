#include "document/IdIndex.h"

#include <algorithm>

#include "document/objects/VyrnObject.h"

void IdIndex::Add(CZR_VyrnObject& object) {
  const std::int64_t id = object.GetId();
  const bool isAllSorted = m_sorted == m_entries.size();
  const bool isHighest = m_entries.empty() || m_entries.back().id < id;
  if (Entry* const entry = isAllSorted && !isHighest ? FindEntry(id) : nullptr) {
    m_gone -= entry->object == nullptr;
    entry->object = &object;
    return;
  }
  m_entries.push_back({id, &object});
  m_sorted += isAllSorted && isHighest;
}

void IdIndex::Remove(const CZR_VyrnObject& object) {
  Entry* const entry = FindEntry(object.GetId());
  if (!entry || entry->object != &object) return;
  entry->object = nullptr;
  if (++m_gone * 2 > m_entries.size()) Sort();
}

CZR_VyrnObject* IdIndex::Find(std::int64_t id) {
  const Entry* const entry = FindEntry(id);
  return entry ? entry->object : nullptr;
}

IdIndex::Entry* IdIndex::FindEntry(std::int64_t id) {
  if (m_sorted < m_entries.size()) Sort();
  if (m_next >= m_entries.size() || m_entries[m_next].id != id) {
    m_next = std::ranges::lower_bound(m_entries, id, {}, &Entry::id) - m_entries.begin();
  }
  if (m_next == m_entries.size() || m_entries[m_next].id != id) return nullptr;
  return &m_entries[m_next++];
}

// Also drops objects that have gone, and of several with one id all but the last that was added.
void IdIndex::Sort() {
  const auto middle = m_entries.begin() + m_sorted;
  std::stable_sort(middle, m_entries.end(), [](const Entry& a, const Entry& b) { return a.id < b.id; });
  std::ranges::inplace_merge(m_entries, middle, {}, &Entry::id);
  std::size_t kept = 0;
  for (const Entry& entry : m_entries) {
    if (!entry.object) continue;
    if (kept > 0 && m_entries[kept - 1].id == entry.id) --kept;
    m_entries[kept++] = entry;
  }
  m_entries.resize(kept);
  m_sorted = kept;
  m_next = m_gone = 0;
}
