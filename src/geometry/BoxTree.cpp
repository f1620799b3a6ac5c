/*
 * Keeps boxes in a balanced tree that lies in one array without links: the root of each run is at
 * (begin + end) / 2, and Build, both Find methods and TakeNearest must agree on that. Build sorts
 * the nodes into place once, and they do not move afterwards. Searches skip a run when its common
 * box is too far away; TakeNearest also lowers the counts by which used-up runs are skipped.
 * FindOverlapping still gives boxes that were taken.
 */
#include "geometry/BoxTree.h"

#include <limits>

#include "geometry/Boxes.h"
#include "geometry/Lines.h"

struct BoxTree::Nearest {
  Point to;
  double distance = std::numeric_limits<double>::infinity();
  const Node* node = nullptr;

  // Distances are rounded, so that equal ones stay equal when a page is saved and read again.
  double DistanceOf(const CZR_DoubleRect& box) const {
    // Results are whole hundredths: 1.234 becomes 123. Rounding keeps the order, so a tree's box
    // never seems farther away than a box within it, and skipping by it loses nothing.
    constexpr double kRounding = 0.01;
    return std::round(ZR_Distance(to, ZR_NearestInBox(to, box)) / kRounding);
  }
};

BoxTree::BoxTree(const std::vector<CZR_DoubleRect>& boxes) {
  m_nodes.reserve(boxes.size());
  for (const CZR_DoubleRect& box : boxes) m_nodes.push_back({box, box, std::uint32_t(m_nodes.size())});
  Build(0, m_nodes.size());
}

// Makes a tree of a run of nodes: divides them at the middle one in the direction in which they are spread more widely.
void BoxTree::Build(std::size_t begin, std::size_t end) {
  if (begin == end) return;
  CZR_DoubleRect all = m_nodes[begin].own;
  const Point first = all.Center();
  CZR_DoubleRect centers{first.x, first.y, first.x, first.y};
  for (std::size_t i = begin; i < end; ++i) {
    all.Include(m_nodes[i].own);
    centers.Include(m_nodes[i].own.Center());
  }
  const std::size_t middle = (begin + end) / 2;
  const auto placeOf = [isWide = centers.Width() > centers.Height()](const Node& node) {
    return isWide ? node.own.left + node.own.right : node.own.top + node.own.bottom;
  };
  // Moves nodes about, so the root's values can be set only after it. Sums of two sides order the
  // boxes just as their centers would.
  std::ranges::nth_element(m_nodes.data() + begin, m_nodes.data() + middle, m_nodes.data() + end, {}, placeOf);
  m_nodes[middle].all = all;
  m_nodes[middle].left = std::uint32_t(end - begin);
  Build(begin, middle);
  Build(middle + 1, end);
}

std::vector<std::size_t> BoxTree::FindOverlapping(const CZR_DoubleRect& area) const {
  std::vector<std::size_t> found;
  Find(0, m_nodes.size(), area, found);
  return found;
}

void BoxTree::Find(std::size_t begin, std::size_t end, const CZR_DoubleRect& area,
                   std::vector<std::size_t>& found) const {
  const std::size_t middle = (begin + end) / 2;
  if (begin == end || !m_nodes[middle].all.Overlaps(area)) return;
  if (m_nodes[middle].own.Overlaps(area)) found.push_back(m_nodes[middle].number);
  Find(begin, middle, area, found);
  Find(middle + 1, end, area, found);
}

void BoxTree::Find(std::size_t begin, std::size_t end, Nearest& nearest) const {
  if (begin == end) return;
  const std::size_t middle = (begin + end) / 2;
  const Node& node = m_nodes[middle];
  // A tree that is equally far must still be searched, as it may hold a lower number.
  if (node.left == 0 || nearest.DistanceOf(node.all) > nearest.distance) return;
  if (const double distance = nearest.DistanceOf(node.own); !node.isTaken && distance <= nearest.distance) {
    if (!nearest.node || distance < nearest.distance || node.number < nearest.node->number) {
      nearest.distance = distance;
      nearest.node = &node;
    }
  }
  // The nearer half comes first: the other one can then often be skipped.
  const bool lowerFirst = middle + 1 == end || nearest.DistanceOf(m_nodes[(begin + middle) / 2].all) <
                                                   nearest.DistanceOf(m_nodes[(middle + 1 + end) / 2].all);
  if (lowerFirst) Find(begin, middle, nearest);
  Find(middle + 1, end, nearest);
  if (!lowerFirst) Find(begin, middle, nearest);
}

std::optional<std::size_t> BoxTree::TakeNearest(Point to) {
  Nearest nearest{to};
  Find(0, m_nodes.size(), nearest);
  if (!nearest.node) return std::nullopt;
  const auto taken = std::size_t(nearest.node - m_nodes.data());
  m_nodes[taken].isTaken = true;
  // Walks from the root down to the taken node and lowers the count of each tree that contains it.
  // With 7 nodes and number 4 in the array taken, the way is 3, 5, 4, and their counts fall from
  // 7, 3 and 1 to 6, 2 and 0.
  for (std::size_t begin = 0, end = m_nodes.size();;) {
    const std::size_t middle = (begin + end) / 2;
    --m_nodes[middle].left;
    if (middle == taken) return m_nodes[taken].number;
    if (taken < middle) end = middle;
    if (taken > middle) begin = middle + 1;
  }
}
