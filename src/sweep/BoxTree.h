// Finds, among many lines or points, those whose boxes a line comes near.
#pragma once

#include <span>
#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

class BoxTree {
 public:
  explicit BoxTree(std::span<const GridLine> lines);  // a point is a line to itself

  // The numbers of those whose boxes meet that of the line, within a step of it; in place of what is in `found`.
  // `apart`: they may be that many steps farther away.
  void FindNear(const GridLine& line, std::vector<std::uint32_t>& found, std::int32_t apart = 0) const;

 private:
  struct Box {
    std::int32_t left, top, right, bottom;
  };
  struct Item {
    Box box;
    std::uint32_t number;
  };
  struct Node {  // its first half follows it
    Box box;
    std::uint32_t first, last;  // of the items
    std::uint32_t after;        // the next node that is not below it
  };
  static Box BoxOf(const GridLine& line);
  void Build(std::uint32_t first, std::uint32_t last);

  std::vector<Item> m_items;
  std::vector<Node> m_nodes;
};

}  // namespace Sweep
