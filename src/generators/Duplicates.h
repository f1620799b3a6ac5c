// Copies of objects in rows and columns, or in a ring. The first copy lies on the objects themselves.
#pragma once

#include "pathops/Inputs.h"

struct CZR_VyrnDuplicateSettings {
  std::int64_t rows = 1, columns = 1;
  Point spacing{0.2, 0.2};  // inches between the boxes
};

struct CZR_VyrnRotatedDuplicateSettings {
  enum class Mode : int { Evenly, ByAngle };
  enum class Direction : int { Clockwise, Counterclockwise };
  using enum Mode;
  using enum Direction;

  std::int64_t copies = 1;
  Mode mode = Evenly;
  Direction direction = Clockwise;
  double angle = 360;  // degrees
  Point offset{};      // inches; from the middle of the objects' box to the ring's centre

  double GetStep() const { return mode == Evenly ? 360 / double(copies) : angle; }
};

// Give a matrix for each copy of the objects in `box` (units).
std::vector<CZR_Matrix> ZR_GetPlaces(const CZR_DoubleRect& box, const CZR_VyrnDuplicateSettings& grid);
std::vector<CZR_Matrix> ZR_GetPlaces(const CZR_DoubleRect& box, const CZR_VyrnRotatedDuplicateSettings& ring);

// Gives the copies, or one group with all of them. Empty: there would be too many.
std::vector<ObjectPtr> ZR_BuildDuplicates(ObjectSpan objects, std::span<const CZR_Matrix> places, bool inGroup);
