// Where on the device a job, its copies and its parts lie.
#pragma once

#include "cutting/jobs/CopyGrid.h"
#include "cutting/models/VyrnCutter.h"

struct Placement {
  Steps offset{};  // added to every point
  long columns = 1, rows = 1;
  Steps columnStep{}, rowStep{};

  long GetCopyCount() const { return columns * rows; }
  // The job's offset is in it; the copies of every other row run backwards.
  Steps GetCopyOffset(long copy) const;
  CZR_DoubleRect Cover(const CZR_DoubleRect& unplaced) const;  // the box around all copies of that one
};

// The place of a job with those bounds, in units. No copy lies off material that it fits: the copies are moved onto it,
// as on the mat, or lie around the origin together.
Placement ZR_PlaceJob(const CZR_DoubleRect& bounds, const CutFrame& frame, const ModelTraits& traits, CutMode mode,
                      const DocumentMat& mat, const CopyGrid& copies);

// For cutters that find the marks themselves, and count from the one nearest to their origin.
Steps ZR_PlaceAtFirstMark(const BuiltMarks& marks, const CutFrame& frame);
Steps ZR_GetMarkDistances(const BuiltMarks& marks, DocumentMat::Orientation orientation);  // along the feed, and across
// The corners as cutters look for their marks, beginning with the one nearest to the origin.
std::array<Corner, 4> ZR_GetMarkOrder(const DocumentMat& mat);

Steps ZR_RoundSteps(Point steps);

// A long job is cut piece by piece, so that the material runs back and forth only a little: in sections along the feed,
// or between registration marks. Neighbouring windows overlap by 60 steps.
struct MarkTile {
  static constexpr double kOpen = 0x1p40;  // the edge of a window that has none

  CZR_DoubleRect window{-kOpen, -kOpen, kOpen, kOpen};  // in steps from the tile's own first mark
  Steps corner{}, size{};                               // from the first mark of all
  Steps toNext{};  // from its first mark to that of the next tile; of the last tile: to where a next row would begin
};

// The sections of a job that lies between those x. The first and the last one are open to the outside.
std::vector<CZR_DoubleRect> ZR_MakeSections(double from, double to, double length);
// The tiles between registration marks, row by row along the feed. A segment of 0 leaves that side whole.
std::vector<MarkTile> ZR_MakeMarkTiles(Steps distances, Point segment);

// Whether the line lies wholly in the overlap, and was cut with the window before. Lines of up to 60 steps are cut with
// both, as the ends of longer ones are: so no gap is left where the windows meet.
bool ZR_IsCutBefore(Point from, Point to, const CZR_DoubleRect& window);

// The ends of the part that lies in the window; none: the line does not pass it.
std::optional<std::pair<Point, Point>> ZR_ClipSegment(Point from, Point to, const CZR_DoubleRect& window);
