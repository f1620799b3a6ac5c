// Where on the device a job, its copies and its parts lie.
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

// A long job is cut piece by piece, so that the material runs back and forth only a little: in sections along the feed,
// or between registration marks. Neighbouring windows overlap by 60 steps.
struct MarkTile {
  static constexpr double kOpen = 0x1p40;  // the edge of a window that has none

  CZR_DoubleRect window{-kOpen, -kOpen, kOpen, kOpen};  // in steps from its own first mark
  Steps corner{}, size{};                               // from the first mark of all
  Steps toNext{};  // from its first mark to that of the next tile; of the last one: to the end of its row
};

// The sections of a job that lies between those x. The first and the last one are open to the outside.
std::vector<CZR_DoubleRect> ZR_MakeSections(double from, double to, double length);
// The tiles between registration marks, row by row along the feed. A segment of 0 leaves that side whole.
std::vector<MarkTile> ZR_MakeMarkTiles(Steps distances, Point segment);

// Whether the line lies wholly in the overlap, and was cut with the window before. Short ones are cut twice.
bool ZR_IsCutBefore(Point from, Point to, const CZR_DoubleRect& window);

std::optional<std::pair<Point, Point>> ZR_ClipSegment(Point from, Point to, const CZR_DoubleRect& window);
