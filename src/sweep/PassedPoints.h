// Finds the points through which a line is bent: those whose squares on the grid it passes.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "sweep/BoxTree.h"

namespace Sweep {

class PassedPoints {
 public:
  // The points must be sorted. `lines` are those that will be asked for: they decide how points are searched.
  PassedPoints(std::span<const GridPoint> points, std::span<const GridLine> lines);

  // Fills `passed` with the numbers of the points that `line` passes, from its start to its end. The line is at that
  // place of `lines`; `near` is kept from place to place.
  void Find(const BoxTree& lines, std::size_t place, const GridLine& line, Neighbours& near,
            std::vector<std::uint32_t>& passed) const;

 private:
  void FindInRow(const GridLine& line, std::int32_t row, std::vector<std::uint32_t>& passed) const;

  std::span<const GridPoint> m_points;
  std::vector<std::uint32_t> m_rows;  // the first point of each row, and the end. Empty: here the tree is faster
  std::optional<BoxTree> m_tree;
};

}  // namespace Sweep
