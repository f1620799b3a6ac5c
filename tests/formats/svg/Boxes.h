// Where drawings lie, as texts that read well when they differ.
#pragma once

#include <fmt/format.h>

#include <cmath>

#include "document/objects/VyrnObject.h"

inline std::string ToText(Point at) {
  const auto round = [](double value) { return std::round(value * 100) / 100 + 0.0; };
  return fmt::format("{},{}", round(at.x), round(at.y));
}

inline std::string BoxOf(const CZR_VyrnObject& object) {
  const CZR_DoubleRect& box = object.GetBounds();
  return ToText({box.left, box.top}) + " " + ToText({box.right, box.bottom});
}
