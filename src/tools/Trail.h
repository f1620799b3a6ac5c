// Where the pointer has been during a drag, and the outlines that tools make of that. All is in units.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnObject;
class CZR_VyrnPath;

inline constexpr double kWidestTip = 100;  // inches; of a stencil bridge, too

// Of brush and eraser.
struct Tip {
  double size = 24;
  bool isSquare = false;

  std::vector<Point> GetOutline(Point center) const;  // a ring
  // Adds what it covers on its way to the context's path, which is to be filled by winding.
  void AddSweep(CZR_DrawContext& context, std::span<const Point> way) const;
};

// Smooth and open; `tolerance` is the largest squared distance from the trail. Null: it never left its start.
ObjectPtr ZR_TrailToCurve(std::span<const Point> trail, double tolerance);
std::unique_ptr<CZR_VyrnPath> ZR_TrailToLoop(std::span<const Point> trail);
// All that the tip has covered. Null: the trail is too large to be traced with so fine a tip, or there is no memory.
ObjectPtr ZR_TrailToArea(std::span<const Point> trail, const Tip& tip);
