// Colours that nobody tells apart. Files have such by rounding: in one drawing, black is #000000, #000500 and #000101.
#pragma once

#include <map>
#include <vector>

// Gives for each packed colour the one that stands for all that look like it: the first of them. In a row of fine
// shades, of which the ends are told apart, each stands for itself.
std::map<unsigned, unsigned> ZR_FindAlike(const std::vector<unsigned>& colors);
