// Which points a line is bent through: those whose squares it passes.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "sweep/BoxTree.h"

namespace Sweep {

class PassedPoints {
 public:
  // Of points in their order, to be asked for lines like these.
  PassedPoints(std::span<const GridPoint> points, std::span<const GridLine> lines);

  void Find(const GridLine& line, std::vector<std::uint32_t>& passed) const;  // in their order on the line

 private:
  void FindInRow(const GridLine& line, std::int32_t row, std::vector<std::uint32_t>& passed) const;

  std::span<const GridPoint> m_points;
  std::vector<std::uint32_t> m_rows;  // the first point of each row, and the end. None: the tree finds them sooner
  std::optional<BoxTree> m_tree;
};

}  // namespace Sweep
