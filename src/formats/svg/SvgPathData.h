// Reads the outlines of paths, polylines, polygons and the basic shapes.
#pragma once

#include "formats/svg/SvgParser.h"
#include "formats/svg/SvgValues.h"
#include "geometry/VyrnPathList.h"

namespace zrsvgparser {

// The coordinates in which an element is drawn.
struct SvgSpace {
  CZR_Matrix matrix{};  // from user units to page units
  Viewport viewport{};

  // Gives an attribute in user units. None: it is missing, or no length.
  std::optional<double> Read(const SvgNode& node, std::string_view name, Axis axis) const;
  Point ReadPoint(const SvgNode& node, std::string_view x, std::string_view y) const;  // a missing one is 0
  void Enter(const CZR_Matrix& inner) { matrix = CZR_Matrix::Multiply(inner, matrix); }
  double GetScale() const;  // by how much lengths grow, on average
};

bool SvgIsWithinReach(const CZR_DoubleRect& units);  // false: so far away that it is no part of the drawing

// False: all of it lies on one line, so that a fill is not seen.
bool SvgHasArea(const CZR_VyrnPath& path);
bool SvgHasArea(const CZR_VyrnPathList& outline);

// Reads up to the first fault, or until there are somewhat more than `mostPoints`. A sub-path whose ends meet is
// closed; one without a segment is dropped. The outline is in page units. False: SvgIsWithinReach says no.
bool SvgReadOutline(const SvgNode& node, const SvgSpace& space, std::size_t mostPoints, CZR_VyrnPathList& outline);

}  // namespace zrsvgparser
