// The two rulers along the view, with the pointer's place, guide lines, and the extent of what is being dragged.
#pragma once

#include <optional>

#include "canvas/MatGeometry.h"
#include "core/Unit.h"

class CZR_DrawContext;
class CZR_VyrnSnapGuides;

struct RulerScene {
  const MatGeometry& geometry;
  Unit unit = Unit::Inch;
  const CZR_VyrnSnapGuides* guides = nullptr;  // null: none
  Point pointer{};                             // in the view
  std::optional<CZR_DoubleRect> dragged{};     // inches
};

void ZR_DrawRulers(CZR_DrawContext& context, const RulerScene& scene);  // in view points
