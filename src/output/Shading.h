// The shine on an apple, and the soft shadow below it: gradients that fade to nothing. Nobody sees where such a shape
// ends, or it ends within others.
#pragma once

#include <unordered_map>

#include "pathops/Inputs.h"

// Gives the objects of one film that are such shading, each with null: nothing is cut in its place. If the film has
// nothing else, the user wants them cut, and none is given.
std::unordered_map<const CZR_VyrnObject*, ObjectPtr> ZR_FindShading(ObjectSpan objects);
