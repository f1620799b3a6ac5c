// The threads of the makers of embroidery machines, by their numbers in files. Any other is black.
#pragma once

#include "core/color/Color.h"

CZR_Color ZR_BrotherThread(std::size_t number);
CZR_Color ZR_JanomeThread(std::size_t number);
CZR_Color ZR_HusqvarnaThread(std::size_t number);
