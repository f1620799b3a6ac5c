// Outlines with fewer nodes. Tolerances are in units.
#pragma once

#include <functional>

#include "pathops/Inputs.h"

// For an outline that was computed, of many short lines: adds new curves along it.
void ZR_AddSimplified(const CZR_VyrnPath& path, double tolerance, CZR_VyrnPathList& paths);
// Calls add(i, paths) for each i below the count; on all cores if that is worth it for so many nodes.
void ZR_AddInParallel(std::size_t count, std::size_t nodes, CZR_VyrnPathList& paths,
                      const std::function<void(std::size_t i, CZR_VyrnPathList& paths)>& add);
void ZR_ReplacePaths(CZR_VyrnPathList& paths,
                     const std::function<void(const CZR_VyrnPath& path, CZR_VyrnPathList& paths)>& add);
// Leaves out the nodes that a line or curve can do without; a tolerance that is not above 0 is 0.01. This is done with
// all in the objects but the path that a text follows. Objects with the style Blackout lose their holes, which nobody
// sees.
void ZR_Simplify(ObjectSpan objects, double tolerance);
// The first step of ZR_Simplify, which only reads.
Replacements ZR_PlanSimplifying(ObjectSpan objects, double tolerance);
