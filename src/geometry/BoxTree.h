// Many boxes that stay where they are, by their numbers: those at a place, and the nearest one.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "geometry/Point.h"

class BoxTree {
 public:
  explicit BoxTree(const std::vector<CZR_DoubleRect>& boxes);  // of finite numbers

  std::vector<std::size_t> FindOverlapping(const CZR_DoubleRect& area) const;  // edges count; in no order
  // Gives the box nearest to a point, of equally near ones the first, and leaves it out then. None: all are taken.
  std::optional<std::size_t> TakeNearest(Point to);

 private:
  // A run of nodes is a tree: its middle one is the root, and the halves are below it.
  struct Node {
    CZR_DoubleRect own, all;  // its own box, and one around all boxes of its tree
    std::uint32_t number;
    std::uint32_t left = 0;  // how many items of the node's tree are not yet taken
    bool isTaken = false;
  };
  struct Nearest;

  void Build(std::size_t begin, std::size_t end);
  void Find(std::size_t begin, std::size_t end, const CZR_DoubleRect& area, std::vector<std::size_t>& found) const;
  void Find(std::size_t begin, std::size_t end, Nearest& nearest) const;

  std::vector<Node> m_nodes;
};
