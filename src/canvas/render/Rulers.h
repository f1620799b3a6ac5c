// The two rulers along a view, with the pointer's place, guide lines, and the extent of what is being dragged.
#pragma once

#include <optional>

#include "core/Unit.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnSnapGuides;

struct RulerScene {
  Point view{};    // the size of the view
  Point origin{};  // the mat's corner, in the view
  Point mat{};     // the mat's size in inches
  double zoom = 1;
  Unit unit = Unit::Inch;
  const CZR_VyrnSnapGuides* guides = nullptr;  // null: none
  std::optional<Point> pointer{};              // in the view
  std::optional<CZR_DoubleRect> dragged{};     // inches
};

void ZR_DrawRulers(CZR_DrawContext& context, const RulerScene& scene);  // in view points
