#include "sweep/BoxTree.h"

#include <algorithm>
#include <cstdlib>

namespace Sweep {

BoxTree::Box BoxTree::BoxOf(const GridLine& line) {
  const auto [left, right] = std::minmax(line.from.x, line.to.x);
  const auto [top, bottom] = std::minmax(line.from.y, line.to.y);
  return {left, top, right, bottom};
}

void BoxTree::Box::Include(const Box& other) {
  left = std::min(left, other.left);
  top = std::min(top, other.top);
  right = std::max(right, other.right);
  bottom = std::max(bottom, other.bottom);
}

BoxTree::Box BoxTree::BoxAround(std::size_t first, std::size_t last) const {
  Box all = m_items[first].box;
  for (std::size_t i = first + 1; i < last; ++i) all.Include(m_items[i].box);
  return all;
}

BoxTree::BoxTree(std::span<const GridLine> lines) {
  m_items.reserve(lines.size());
  for (const GridLine& line : lines) m_items.push_back({BoxOf(line), std::uint32_t(m_items.size())});
  m_nodes.reserve(lines.size() / 4 + 1);
  if (!lines.empty()) Build(0, std::uint32_t(lines.size()));
}

void BoxTree::Build(std::uint32_t first, std::uint32_t last) {
  constexpr std::uint32_t kLeaf = 16;  // so few items are not divided further
  const auto items = std::span(m_items).subspan(first, last - first);
  Box all = m_items[first].box;
  double widths = 1, heights = 1;  // of all boxes together
  for (const auto& [box, number] : items) {
    all.Include(box);
    widths += box.right - box.left;
    heights += box.bottom - box.top;
  }
  const std::size_t node = m_nodes.size();
  m_nodes.push_back({all, first, last, 0});
  if (last - first > kLeaf) {
    const std::uint32_t middle = (first + last) / 2;
    // The halves lie side by side if more boxes of average size fit beside each other than below each other: long,
    // steep lines are told apart only so, however high they all are.
    const bool isSideBySide = double(all.right - all.left) * heights > double(all.bottom - all.top) * widths;
    std::ranges::nth_element(m_items.begin() + first, m_items.begin() + middle, m_items.begin() + last, {},
                             [isSideBySide](const Item& item) {
                               return isSideBySide ? item.box.left + item.box.right : item.box.top + item.box.bottom;
                             });
    Build(first, middle);
    Build(middle, last);
  }
  m_nodes[node].after = std::uint32_t(m_nodes.size());
}

template <class IsNear>
void BoxTree::Find(IsNear isNear, std::vector<std::uint32_t>& found, std::size_t most) const {
  found.clear();
  for (std::uint32_t at = 0; at < m_nodes.size() && found.size() <= most;) {
    const Node& node = m_nodes[at];
    if (!isNear(node.box)) {
      at = node.after;
    } else if (++at == node.after) {  // a leaf
      for (std::uint32_t i = node.first; i < node.last; ++i) {
        if (isNear(m_items[i].box)) found.push_back(m_items[i].number);
      }
    }
  }
}

void BoxTree::FindNear(const GridLine& line, std::vector<std::uint32_t>& found, std::int32_t apart) const {
  Box own = BoxOf(line);
  own = {own.left - apart, own.top - apart, own.right + apart, own.bottom + apart};
  const std::int64_t dy = line.to.y - line.from.y, dx = line.to.x - line.from.x;
  const auto isNear = [&](const Box& box) {
    if (!box.Touches(own)) return false;
    // How far the box's middle is from the line, and how far the box reaches across it; all twice.
    const std::int64_t away =
        dx * (box.top + box.bottom - 2 * line.from.y) - dy * (box.left + box.right - 2 * line.from.x);
    const std::int64_t around = 2 + 2 * apart;
    return std::abs(away) <=
           std::abs(dx) * (box.bottom - box.top + around) + std::abs(dy) * (box.right - box.left + around);
  };
  Find(isNear, found, m_items.size());
}

bool BoxTree::FindIn(const Box& box, std::vector<std::uint32_t>& found, std::size_t most) const {
  Find([&box](const Box& other) { return other.Touches(box); }, found, most);
  return found.size() <= most;
}

std::span<const std::uint32_t> Neighbours::Find(const BoxTree& in, const BoxTree& lines, std::size_t place,
                                                const GridLine& line) {
  constexpr std::size_t kGroup = 8, kMost = 96;  // the box around long lines has more in it, of which few are near
  if (const std::size_t first = place / kGroup * kGroup; m_first != first) {
    m_first = first;
    m_isShared = in.FindIn(lines.BoxAround(first, std::min(first + kGroup, lines.GetCount())), m_found, kMost);
  }
  if (!m_isShared) in.FindNear(line, m_found);
  return m_found;
}

}  // namespace Sweep
