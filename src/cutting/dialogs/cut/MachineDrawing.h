// The picture of a cutter around its material.
#pragma once

#include <optional>

#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnCutter;

// Inches from the material's top left corner. The rail lies along the edge at which the cutter's origin is.
class MachineDrawing {
 public:
  struct Look;

  MachineDrawing(const CZR_VyrnCutter& cutter, Point media, bool isVertical);

  void Draw(CZR_DrawContext& context, double inch) const;  // an inch is so many points

 private:
  CZR_DoubleRect Place(const CZR_DoubleRect& rect) const;  // x along the rail, y from its outer edge inwards
  double GetRailLength() const;
  double GetRailStart() const;
  double GetDepth() const;
  void DrawArrows(CZR_DrawContext& context, double inch) const;

  const Look* m_look;          // null: the family has no picture
  std::optional<Point> m_bed;  // of an engraver, whose housing goes around it
  Point m_media;
  bool m_isVertical, m_isAtFarEdge;
};
