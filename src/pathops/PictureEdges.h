// Pictures that are printed, together with the line that they are cut along.
#pragma once

#include "pathops/Inputs.h"

// A group of both, so that whoever drags the picture takes its line along. The first stays as it was.
ObjectPtr ZR_PairWithCutLine(const CZR_VyrnObject& printed, ObjectPtr line);
// Gives the pairs of picture and line, which take the pictures' places.
ObjectList ZR_CutAlongEdges(std::span<CZR_VyrnObject* const> pictures);
