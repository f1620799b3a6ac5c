// Folds of drawings that do not name them, which a blade would cut through like the edge. An open line is taken for one
// that has neither a fill nor dashes, lies inside a piece, and has another color or layer than the edge of that.
#pragma once

#include <functional>
#include <span>
#include <unordered_map>

#include "core/text/String.h"
#include "document/objects/ObjectPtr.h"

// With dashes in their place, as the Style panel makes them. What is cut with another blade than the edge needs none;
// without a name: it is drawn.
std::unordered_map<const CZR_VyrnObject*, ObjectPtr> ZR_PerforateFolds(
    std::span<CZR_VyrnObject* const> objects, const std::function<CZR_String(const CZR_VyrnObject&)>& nameBlade);
