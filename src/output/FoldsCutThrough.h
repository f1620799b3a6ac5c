// Folds that a blade would cut through like the edge. In drawings of mere lines, those are taken for folds that lie
// inside a piece in another color or layer than its edge; a closed one that stands alone is a window. What has a fill
// is a picture.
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
