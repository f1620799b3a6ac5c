// Outlines as polygons of whole numbers, and all that Clipper does with them. Where nothing comes back, it has failed.
#pragma once

#include <optional>
#include <polyclipping/clipper.hpp>

#include "pathops/Booleans.h"
#include "pathops/Offset.h"
#include "pathops/Smoothing.h"

inline constexpr double kClipperScale = 100;  // steps a unit, of what is read from objects and becomes one

using IntPolygon = ClipperLib::Path;
using IntPolygons = ClipperLib::Paths;

class DrawnCurves;

struct IntFigure {
  IntPolygons closed{}, open{};  // the closed ones fill by the even-odd rule

  bool IsEmpty() const { return closed.empty() && open.empty(); }
};

struct CZR_VyrnClipperOptions {  // of reading
  RenderFlags read = kOutlineOfRemains;
  bool dropInner = false;  // holes go; those of objects with the style Blackout always do, as nobody sees them
  bool asLines = false;    // its lines as they are; else what it fills, which is closed and fills by even and odd
};

struct IntGrowth {
  double distance = 0;  // steps
  OffsetJoin join = OffsetJoin::Miter;
  double miterLimit = 10;
  bool isStroke = false;  // a band along closed polygons, too; corners as strokes have them: Square is a bevel
  StrokeCap cap = StrokeCap::Butt;  // of lines
  friend bool operator==(const IntGrowth&, const IntGrowth&) = default;
};

namespace ClipperBridge {

std::optional<IntFigure> Read(const CZR_VyrnPathList& paths);
std::optional<IntFigure> Read(const CZR_VyrnObject& object, const CZR_VyrnClipperOptions& options = {});
bool ResolveWinding(IntFigure& figure);        // of lines that fill by winding; false: it has failed
double AreaOf(const IntPolygons& polygons);    // steps; as they come from here: holes count less
double LengthOf(const IntPolygons& lines);     // steps
CZR_DoubleRect BoxOf(const IntPolygon& line);  // steps
std::size_t CountPoints(const IntPolygons& lines);
IntPolygons AsLines(IntFigure outline);  // closed ones end where they start
// The polygons cross nothing, and holes run the other way round. Of several pieces, lines within polygons go.
std::optional<IntFigure> ReadUnited(const PieceList& pieces, const CZR_VyrnClipperOptions& options = {});
// With the data ids of the pieces; null when the figure is empty. Where curves are given, polygons that run along them
// become these, and only the others are smoothed.
ObjectPtr NewShape(IntFigure figure, Smoothing smoothing, const PieceList& madeOf, const DrawnCurves* curves = nullptr);

enum class Filled { EvenOdd, NonZero };
std::optional<IntPolygons> Clip(const IntPolygons& a, const IntPolygons& b, BoolOp op, Filled rule);
// Clips polygons that fill by the even-odd rule, or by winding. What all but touches is joined, unless it is of
// one area.
std::optional<IntPolygons> Unite(std::span<const IntPolygons> areas, const std::vector<bool>& byWinding = {});
std::optional<IntFigure> Combine(const IntFigure& a, const IntFigure& b, BoolOp op);
std::optional<IntFigure> Grow(const IntFigure& united, const IntGrowth& growth);  // lines become bands
// For areas alone; empty also when it has failed.
IntPolygons CombinedArea(const IntPolygons& a, const IntPolygons& b, BoolOp op);
IntPolygons GrownArea(const IntPolygons& area, double units);  // with round corners
IntPolygons FindGaps(const IntPolygons& area, double reach);   // those no wider than twice so many units
IntPolygon Largest(const IntPolygons& polygons);  // made to run the positive way round; empty: there is none

}  // namespace ClipperBridge
