// Parts laid onto a sheet, the largest first, each where all together take the least room.
#pragma once

#include <functional>
#include <optional>
#include <random>

#include "pathops/ClipperBridge.h"

inline constexpr double kNestScale = 10;  // steps a unit

struct CZR_VyrnNestPosition {
  int rotation = 0;  // degrees, clockwise on the screen, about the origin
  Point shift{};     // units, after that

  CZR_Matrix GetMatrix() const;
};
using NestLayout = std::vector<std::optional<CZR_VyrnNestPosition>>;  // for each part; none: it has found no room

// The parts' polygons are in steps of 1 / kNestScale. `rotations` is the number of angles at which they may lie, in
// equal parts of a turn.

// One attempt, with a random one of the angles for each part. `goOn` is told how many parts are done, and how many of
// those have found no room; when it answers false, all others have none either.
NestLayout ZR_PlaceParts(const IntPolygons& parts, Point sheetUnits, int rotations, std::mt19937& random,
                         const std::function<bool(std::size_t done, std::size_t leftOver)>& goOn);

// In rows and columns of equal cells, as they are or turned by 90 degrees if that is one of the angles: whichever takes
// the least room. None: they don't fit like that.
std::optional<NestLayout> ZR_PlaceInRows(const IntPolygons& parts, Point sheetUnits, int rotations);

double ZR_GetRoomTaken(const IntPolygons& parts, const NestLayout& layout);  // by the box around all that is placed
