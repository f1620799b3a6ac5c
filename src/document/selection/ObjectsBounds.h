// The box around several objects.
#pragma once

#include <optional>
#include <span>

#include "geometry/Point.h"

class CZR_VyrnObject;

// Of their outlines, 96 units an inch. Empty ones do not count; none: all are.
std::optional<CZR_DoubleRect> GetObjectsBounds(std::span<const CZR_VyrnObject* const> objects);
