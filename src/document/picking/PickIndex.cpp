#include "document/picking/PickIndex.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"

static constexpr std::size_t kFanOut = 16;

void PickIndex::AddObjects(const CZR_VyrnObject& container) {
  if (!container.IsVisible() || container.IsLocked()) return;
  for (const ObjectPtr& child : std::views::reverse(container.GetChildren())) {
    if (child->GetKind() == ObjectKind::Folder) {
      AddObjects(*child);
    } else if (child->IsVisible() && !child->IsLocked()) {
      CZR_DoubleRect box = child->GetBounds();
      box.Include(ZR_GetPaintedBox(*child));
      m_entries.push_back({box, child.get(), static_cast<std::uint32_t>(m_entries.size())});
    }
  }
}

// Gives a box around each kFanOut of the boxes that boxOf(index) gives.
template <class BoxOf>
static std::vector<CZR_DoubleRect> GroupBoxes(std::size_t count, BoxOf boxOf) {
  std::vector<CZR_DoubleRect> groups((count + kFanOut - 1) / kFanOut);
  for (std::size_t i = 0; i < count; ++i) {
    CZR_DoubleRect& group = groups[i / kFanOut];
    if (i % kFanOut == 0) {
      group = boxOf(i);
    } else {
      group.Include(boxOf(i));
    }
  }
  return groups;
}

// Sorts the objects so that neighbours follow each other: in columns of equal size, each from top to bottom. Then every
// 16 entries get a box around them, and every 16 boxes one around these, until no more than 16 are left.
void PickIndex::Build(const CZR_VyrnObject& root) {
  m_entries.clear();
  m_levels.clear();
  AddObjects(root);
  const auto byX = [](const Entry& entry) { return entry.box.left + entry.box.right; };
  const auto byY = [](const Entry& entry) { return entry.box.top + entry.box.bottom; };
  // A box that is no number must not break the sorting.
  std::erase_if(m_entries, [&](const Entry& entry) { return std::isnan(byX(entry)) || std::isnan(byY(entry)); });
  std::ranges::sort(m_entries, {}, byX);
  // There are as many columns as boxes in each, so that the boxes are about as wide as they are high.
  const double blocks = std::ceil(static_cast<double>(m_entries.size()) / kFanOut);
  const std::size_t column = kFanOut * std::max<std::size_t>(1, std::llround(std::ceil(std::sqrt(blocks))));
  for (std::size_t from = 0; from < m_entries.size(); from += column) {
    const std::size_t to = std::min(from + column, m_entries.size());
    std::ranges::sort(m_entries.begin() + from, m_entries.begin() + to, {}, byY);
  }

  m_levels.push_back(GroupBoxes(m_entries.size(), [this](std::size_t i) { return m_entries[i].box; }));
  while (m_levels.back().size() > kFanOut) {
    const std::vector<CZR_DoubleRect>& below = m_levels.back();
    m_levels.push_back(GroupBoxes(below.size(), [&below](std::size_t i) { return below[i]; }));
  }
}

// Adds the entries that touch the area, of up to kFanOut boxes of a level, from the first one on.
void PickIndex::Search(const CZR_DoubleRect& area, std::size_t level, std::size_t first,
                       std::vector<const Entry*>& found) const {
  const std::vector<CZR_DoubleRect>& boxes = m_levels[level];
  for (std::size_t i = first; i < std::min(first + kFanOut, boxes.size()); ++i) {
    if (!boxes[i].Overlaps(area)) continue;
    if (level > 0) {
      Search(area, level - 1, i * kFanOut, found);
      continue;
    }
    for (std::size_t e = i * kFanOut; e < std::min((i + 1) * kFanOut, m_entries.size()); ++e) {
      if (m_entries[e].box.Overlaps(area)) found.push_back(&m_entries[e]);
    }
  }
}

std::vector<CZR_VyrnObject*> PickIndex::FindInArea(const CZR_VyrnObject& root, const CZR_DoubleRect& area) {
  if (m_levels.empty() || m_stamp != root.GetChangeStamp()) {
    Build(root);
    m_stamp = root.GetChangeStamp();
  }
  std::vector<const Entry*> found;
  Search(area, m_levels.size() - 1, 0, found);
  std::ranges::sort(found, {}, &Entry::order);
  std::vector<CZR_VyrnObject*> objects(found.size());
  std::ranges::transform(found, objects.begin(), &Entry::object);
  return objects;
}
