// Where on the device a job and its copies land.
#pragma once

#include "cutting/jobs/CopyGrid.h"
#include "cutting/models/VyrnCutter.h"

struct Placement {
  Steps offset{};  // added to every point
  long columns = 1, rows = 1;
  Steps columnStep{}, rowStep{};

  long GetCopyCount() const { return columns * rows; }
  Steps GetCopyOffset(long copy) const;                        // with the offset; every other row runs backwards
  CZR_DoubleRect Cover(const CZR_DoubleRect& unplaced) const;  // all copies of it
};

// Of a job with those bounds, in units. No copy lies off the material that fits it: as on the mat, they are moved there
// if they must; around the origin, they lie around it together.
Placement ZR_PlaceJob(const CZR_DoubleRect& bounds, const CutFrame& frame, const ModelTraits& traits, CutMode mode,
                      const DocumentMat& mat, const CopyGrid& copies);

// For cutters that find the marks themselves, and count from the one nearest to their origin.
Steps ZR_PlaceAtFirstMark(const BuiltMarks& marks, const CutFrame& frame);
Steps ZR_GetMarkDistances(const BuiltMarks& marks, DocumentMat::Orientation orientation);  // along the feed, and across
std::array<Corner, 4> ZR_GetMarkOrder(const DocumentMat& mat);  // as cutters find them, beginning with that one

Steps ZR_RoundSteps(Point steps);
