// Finds the lines or points, among many, whose boxes are near a given line's.
#pragma once

#include <span>
#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

class BoxTree {
 public:
  explicit BoxTree(std::span<const GridLine> lines);  // a point is given as a line from itself to itself

  // Fills `found` with the numbers of the lines whose boxes touch that of `line`, or are a step away.
  // `apart`: so many steps more.
  void FindNear(const GridLine& line, std::vector<std::uint32_t>& found, std::int32_t apart = 0) const;

 private:
  struct Box {
    std::int32_t left, top, right, bottom;
  };
  struct Item {
    Box box;
    std::uint32_t number;
  };
  struct Node {  // a node is followed by its first half
    Box box;
    std::uint32_t first, last;  // the numbers of its first and last item
    std::uint32_t after;        // the next node that is not a part of this one
  };
  static Box BoxOf(const GridLine& line);
  void Build(std::uint32_t first, std::uint32_t last);

  std::vector<Item> m_items;
  std::vector<Node> m_nodes;
};

}  // namespace Sweep
