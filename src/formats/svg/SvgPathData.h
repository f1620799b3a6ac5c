// The outlines of path, polyline, polygon and the basic shapes.
#pragma once

#include "formats/svg/SvgParser.h"
#include "formats/svg/SvgValues.h"
#include "geometry/VyrnPathList.h"

namespace zrsvgparser {

// Where an element is drawn.
struct SvgSpace {
  CZR_Matrix matrix{};  // from user units to the page's
  Viewport viewport{};

  // An attribute in user units; none: it is absent, or no length.
  std::optional<double> Read(const SvgNode& node, std::string_view name, Axis axis) const;
  Point ReadPoint(const SvgNode& node, std::string_view x, std::string_view y) const;  // absent: 0
  void Enter(const CZR_Matrix& inner) { matrix = CZR_Matrix::Multiply(inner, matrix); }
  double GetScale() const;  // of lengths, on average
};

bool SvgIsWithinReach(const CZR_DoubleRect& units);  // what lies miles away is no drawing

// False: it lies on one line, and nothing is seen of it where it is only filled.
bool SvgHasArea(const CZR_VyrnPath& path);
bool SvgHasArea(const CZR_VyrnPathList& outline);

// In the page's units, up to the first fault, and not much beyond `mostPoints`. A sub-path whose ends meet is closed;
// one without a segment is dropped. False: it is not within reach.
bool SvgReadOutline(const SvgNode& node, const SvgSpace& space, std::size_t mostPoints, CZR_VyrnPathList& outline);

}  // namespace zrsvgparser
