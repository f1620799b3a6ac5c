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

inline constexpr double kWidestTip = 100;  // inches; also for a stencil bridge

// The tip of brush and eraser.
struct Tip {
  double size = 24;
  bool isSquare = false;

  std::vector<Point> GetOutline(Point center) const;  // a closed ring
  // Adds the area that the tip covers on its way to the context's path. Fill it by winding.
  void AddSweep(CZR_DrawContext& context, std::span<const Point> way) const;
};

// Gives the trail as a smooth, open line; `tolerance` is its largest squared distance from the trail, 1 at least. Null:
// the pointer never left its start.
ObjectPtr ZR_TrailToCurve(std::span<const Point> trail, double tolerance);
std::unique_ptr<CZR_VyrnPath> ZR_TrailToLoop(std::span<const Point> trail);  // closes the trail; never null
// Gives the area that the tip has covered. Null: the trail is too large to be traced with so fine
// a tip, or for the memory.
ObjectPtr ZR_TrailToArea(std::span<const Point> trail, const Tip& tip);
