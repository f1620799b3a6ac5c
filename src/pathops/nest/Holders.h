// Holes, slots and fold lines go where their plate goes, also when a design is taken apart.
#pragma once

#include <optional>

#include "pathops/Inputs.h"

// For each object the outermost one of its design that it lies in, by their places in the list. None: it lies in none,
// or is no part of a design.
std::vector<std::optional<std::size_t>> ZR_FindHolders(const ObjectList& objects);

// Adds those of the texts that were typed on a part of a design: numbers go where their part goes.
void ZR_HoldTexts(const ObjectList& objects, std::vector<std::optional<std::size_t>>& holders);

// Adds the open lines that lie in an outline: no line is a part by itself. Where outlines lie on each other, as the
// sheets of a terrain, it is the smallest one.
void ZR_HoldLines(const ObjectList& objects, std::vector<std::optional<std::size_t>>& holders);

// Adds the outlines at which such lines end: bricks leave out the windows of their wall.
void ZR_HoldWindows(const ObjectList& objects, std::vector<std::optional<std::size_t>>& holders);

// For each object the one that it moves with, because one of them is printed, or lies, in the other's Print+Cut line.
std::vector<std::optional<std::size_t>> ZR_FindStickers(const ObjectList& objects);
