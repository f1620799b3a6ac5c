// Removes specks: a small patch of one colour takes that of its most similar neighbour. A larger
// patch must be more similar.
#pragma once

#include "draw/Image.h"

CZR_Image ZR_Despeckle(CZR_Image image);  // for 8 or 24 bits a pixel; other pictures stay as they are
