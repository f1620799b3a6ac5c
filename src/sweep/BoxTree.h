// Finds the lines or points, among many, whose boxes are near a given line's.
#pragma once

#include <span>
#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

class BoxTree {
 public:
  struct Box {
    bool Touches(const Box& other) const {
      return (left <= other.right) & (right >= other.left) & (top <= other.bottom) & (bottom >= other.top);
    }
    void Include(const Box& other);

    std::int32_t left, top, right, bottom;
  };
  static Box BoxOf(const GridLine& line);

  explicit BoxTree(std::span<const GridLine> lines);  // a point is given as a line from itself to itself

  // Fills `found` with the numbers of the lines whose boxes touch that of `line`, or are a step away.
  // `apart`: so many steps more.
  void FindNear(const GridLine& line, std::vector<std::uint32_t>& found, std::int32_t apart = 0) const;
  // Finds the lines whose boxes touch that one. False: there are more than `most`, and not all were found.
  bool FindIn(const Box& box, std::vector<std::uint32_t>& found, std::size_t most) const;

  // Each line has a place in the tree, from 0 on. Lines that are near each other have places that follow each other.
  std::size_t GetCount() const { return m_items.size(); }
  std::uint32_t NumberAt(std::size_t place) const { return m_items[place].number; }
  Box BoxAround(std::size_t first, std::size_t last) const;  // of the lines from one place to before another

 private:
  struct Item {
    Box box;
    std::uint32_t number;
  };
  struct Node {  // it is followed by the nodes of its two halves; a leaf has none
    Box box;
    std::uint32_t first, last;  // its items: from one place to before another
    std::uint32_t after;        // the next node that is not a part of this one
  };
  void Build(std::uint32_t first, std::uint32_t last);
  template <class IsNear>
  void Find(IsNear isNear, std::vector<std::uint32_t>& found, std::size_t most) const;

  std::vector<Item> m_items;
  std::vector<Node> m_nodes;
};

// Finds what is near the lines of a tree, one place after the other. Eight neighbours share a search.
class Neighbours {
 public:
  // Gives what `in` has near `line`, which is at that place of `lines`, and a few that are only near its neighbours.
  std::span<const std::uint32_t> Find(const BoxTree& in, const BoxTree& lines, std::size_t place, const GridLine& line);

 private:
  std::size_t m_first = -1;  // the place of the first of the eight
  bool m_isShared = false;   // false: they have too much around them, and each is searched for by itself
  std::vector<std::uint32_t> m_found;
};

}  // namespace Sweep
