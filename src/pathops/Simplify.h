// Outlines with fewer nodes. Tolerances are in units; one that is not above 0 is 0.01.
#pragma once

#include <functional>

#include "pathops/Inputs.h"

// A list in no object, or of a new shape: nodes get their positions as originals. False, and unchanged: out of reach.
bool ZR_SimplifyPaths(CZR_VyrnPathList& paths, double tolerance);
void ZR_AddSimplified(const CZR_VyrnPath& path, double tolerance, CZR_VyrnPathList& paths);
// Calls add(i, paths) for each i below the count; on all cores if that is worth it for so many nodes.
void ZR_AddInParallel(std::size_t count, std::size_t nodes, CZR_VyrnPathList& paths,
                      const std::function<void(std::size_t i, CZR_VyrnPathList& paths)>& add);
// All in the objects but the path that a text follows. Blackouts lose their holes.
void ZR_Simplify(ObjectSpan objects, double tolerance);
// The first step of ZR_Simplify, which only reads.
Replacements ZR_PlanSimplifying(ObjectSpan objects, double tolerance);
