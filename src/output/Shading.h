// The shine on an apple, and the soft shadow below it: gradients that fade to nothing. Nobody sees where such a shape
// ends, or it ends within others.
#pragma once

#include <unordered_map>

#include "pathops/Inputs.h"

// Of what is cut from one film, the objects in whose place nothing is cut. There are none where the film has nothing
// else: then the user wants them.
std::unordered_map<const CZR_VyrnObject*, ObjectPtr> ZR_FindShading(ObjectSpan objects);
