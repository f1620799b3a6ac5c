// The box around several objects.
#pragma once

#include <optional>
#include <span>

#include "geometry/Point.h"

class CZR_VyrnObject;

// The box around their outlines, in units. Empty objects do not count; none: all are empty.
std::optional<CZR_DoubleRect> GetObjectsBounds(std::span<const CZR_VyrnObject* const> objects);
