#include "cutting/devices/Placement.h"

#include <cmath>

#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kOverlap = 30, kShortest = 2 * kOverlap;  // steps
constexpr double kOpen = MarkTile::kOpen;

Point InDeviceAxes(const CutFrame& frame, Point units) { return frame.FlipToDevice(frame.ToSteps(units)); }

CZR_DoubleRect OnDevice(const CZR_DoubleRect& units, const CutFrame& frame) {
  return ZR_BoxBetween(InDeviceAxes(frame, {units.left, units.top}), InDeviceAxes(frame, {units.right, units.bottom}));
}

// Gives the width and the height that something has on the device.
Point SizeOnDevice(Point units, const CutFrame& frame) {
  const CZR_DoubleRect box = OnDevice({0, 0, units.x, units.y}, frame);
  return {box.Width(), box.Height()};
}

// A row of copies runs across the carriage, so that the material is fed as little as can be.
Placement PlaceCopies(const CZR_DoubleRect& design, const CutFrame& frame, const ModelTraits& traits,
                      const CopyGrid& copies) {
  const Point gap = SizeOnDevice(copies.spacing * kUnitsPerInch, frame), right = SizeOnDevice({1, 0}, frame);
  const Steps step = ZR_RoundSteps(Point{design.Width(), design.Height()} + gap);
  const bool isTurned = right.y > right.x;
  const long alongX = isTurned ? copies.rows : copies.columns;
  const long alongY = isTurned ? copies.columns : copies.rows;
  if (traits.copiesRunAlongX) return {{}, alongX, alongY, {step.x, 0}, {0, step.y}};
  return {{}, alongY, alongX, {0, step.y}, {step.x, 0}};
}

// Moves copies so that they go on from their design to the right and down, even if the cutter counts the other way.
Steps FollowPage(const CZR_DoubleRect& first, const CZR_DoubleRect& all, const CutFrame& frame) {
  const Point way = InDeviceAxes(frame, {1, 1}) - InDeviceAxes(frame, {0, 0});
  return ZR_RoundSteps({way.x < 0 ? first.Width() - all.Width() : 0, way.y < 0 ? first.Height() - all.Height() : 0});
}

// Gives the shortest way that brings all copies onto their material, which lies at the cutter's corner of the mat.
Steps KeepOnMaterial(const CZR_DoubleRect& all, const CopyGrid& copies, const CutFrame& frame, Point corner) {
  const auto along = [](double start, double end, double room) { return std::max(std::min(room - end, 0.), -start); };
  const CZR_DoubleRect from = ZR_MovedBox(all, corner * -1);
  const Point media = SizeOnDevice(copies.media * kUnitsPerInch, frame);
  return ZR_RoundSteps({along(from.left, from.right, media.x), along(from.top, from.bottom, media.y)});
}

// Gives the places where the pieces begin, and where the last one ends.
std::vector<long> Divide(long length, double segment) {
  std::vector<long> at{0};
  while (segment >= kShortest && segment * double(at.size()) < double(length - 2))
    at.push_back(std::lround(segment * double(at.size())));
  at.push_back(length);
  return at;
}

}  // namespace

// Points that are no numbers, or far too large, become large numbers here, which do no harm. Such jobs are refused
// before they are sent.
Steps ZR_RoundSteps(Point steps) {
  const auto whole = [](double value) {
    return std::abs(value) < 0x1p40 ? long(value + std::copysign(0.5, value)) : 1L << 40;
  };
  return {whole(steps.x), whole(steps.y)};
}

Steps Placement::GetCopyOffset(long copy) const {
  const long row = copy / columns, column = row % 2 == 0 ? copy % columns : columns - 1 - copy % columns;
  return offset + rowStep * row + columnStep * column;
}

CZR_DoubleRect Placement::Cover(const CZR_DoubleRect& unplaced) const {
  const Steps last = offset + rowStep * (rows - 1) + columnStep * (columns - 1);
  return {unplaced.left + double(offset.x), unplaced.top + double(offset.y), unplaced.right + double(last.x),
          unplaced.bottom + double(last.y)};
}

Placement ZR_PlaceJob(const CZR_DoubleRect& bounds, const CutFrame& frame, const ModelTraits& traits, CutMode mode,
                      const DocumentMat& mat, const CopyGrid& copies) {
  const CZR_DoubleRect first = OnDevice(bounds, frame);
  Placement placement = copies.isOn ? PlaceCopies(first, frame, traits, copies) : Placement{};
  const CZR_DoubleRect all = placement.Cover(first);
  if (mode == CutMode::Wysiwyg && copies.isOn) {  // a single job lies as on the mat already
    const Point corner = mat.GetCutterOriginOnMat(traits.originCorner) * kUnitsPerInch;
    placement.offset = FollowPage(first, all, frame);
    placement.offset =
        placement.offset + KeepOnMaterial(placement.Cover(first), copies, frame, InDeviceAxes(frame, corner));
  } else if (mode == CutMode::Origin) {
    // Jobs that begin at the far corner of an upright mat have always begun there at a whole step.
    const bool dropsFractions = traits.originCorner == 3 && mat.GetOrientation() == DocumentMat::Vertical;
    const Point start =
        dropsFractions ? Point{std::trunc(first.left), std::trunc(first.top)} : Point{first.left, first.top};
    placement.offset = Steps{} - ZR_RoundSteps(start);
  } else if (mode == CutMode::Center) {  // rounded twice, as jobs around the origin have always been
    placement.offset =
        ZR_RoundSteps(Point{-std::round(first.left), -std::round(first.top)} - Point{all.Width(), all.Height()} * 0.5);
  }
  return placement;
}

Steps ZR_PlaceAtFirstMark(const BuiltMarks& marks, const CutFrame& frame) {
  const CZR_DoubleRect box = OnDevice(ZR_ScaledBox(marks.rectangle, kUnitsPerInch), frame);
  return ZR_RoundSteps({-std::trunc(box.left), -std::trunc(box.top)});
}

Steps ZR_GetMarkDistances(const BuiltMarks& marks, DocumentMat::Orientation orientation) {
  const Steps span = ZR_RoundSteps(marks.expected[BottomRight] - marks.expected[TopLeft]);
  return orientation == DocumentMat::Vertical ? Steps{span.y, span.x} : span;
}

std::array<Corner, 4> ZR_GetMarkOrder(const DocumentMat& mat) {
  return mat.GetOrientation() == DocumentMat::Vertical ? std::array{BottomRight, TopRight, TopLeft, BottomLeft}
                                                       : std::array{TopRight, TopLeft, BottomLeft, BottomRight};
}

std::vector<CZR_DoubleRect> ZR_MakeSections(double from, double to, double length) {
  if (!(length >= kShortest) || to - from <= length) return {MarkTile().window};
  std::vector<CZR_DoubleRect> sections;
  from = std::floor(from);
  for (length = std::round(length); from + kOverlap < to; from += length) {
    sections.push_back({from - kOverlap, -kOpen, from + length + kOverlap, kOpen});
  }
  sections.front().left = -kOpen;
  sections.back().right = kOpen;
  return sections;
}

// What lies beyond the marks of a tile belongs to the tile beside it. Where two tiles overlap, the first one cuts all,
// as the second one must not count below its own mark.
std::vector<MarkTile> ZR_MakeMarkTiles(Steps distances, Point segment) {
  // The places of the marks along both axes.
  const std::vector<long> xs = Divide(distances.x, segment.x), ys = Divide(distances.y, segment.y);
  const auto endOfWindow = [](const std::vector<long>& marks, std::size_t tile) {
    const bool isLast = tile + 2 == marks.size();
    return isLast ? kOpen : double(marks[tile + 1] - marks[tile]) + 2 * kOverlap;
  };
  std::vector<MarkTile> tiles;
  for (std::size_t row = 0; row + 1 < xs.size(); ++row) {
    for (std::size_t column = 0; column + 1 < ys.size(); ++column) {
      const Steps corner{xs[row], ys[column]}, size = Steps{xs[row + 1], ys[column + 1]} - corner;
      const bool endsRow = column + 2 == ys.size();
      tiles.push_back(
          {.window = {row == 0 ? -kOpen : 0, column == 0 ? -kOpen : 0, endOfWindow(xs, row), endOfWindow(ys, column)},
           .corner = corner,
           .size = size,
           .toNext = endsRow ? Steps{size.x, -corner.y} : Steps{0, size.y}});
    }
  }
  return tiles;
}

bool ZR_IsCutBefore(Point from, Point to, const CZR_DoubleRect& window) {
  const auto isShared = [](double one, double other, double edge) {
    return edge > -kOpen / 2 && std::min(one, other) >= edge && std::max(one, other) <= edge + 2 * kOverlap;
  };
  return ZR_Distance(from, to) > 2 * kOverlap &&
         (isShared(from.x, to.x, window.left) || isShared(from.y, to.y, window.top));
}

std::optional<std::pair<Point, Point>> ZR_ClipSegment(Point from, Point to, const CZR_DoubleRect& window) {
  double enters = 0, leaves = 1;  // where the line enters and leaves the window, as shares of its length
  const auto clip = [&](double start, double run, double least, double most) {
    if (run == 0) return start >= least && start <= most;
    const double one = (least - start) / run, other = (most - start) / run;
    enters = std::max(enters, std::min(one, other));
    leaves = std::min(leaves, std::max(one, other));
    return enters < leaves;
  };
  if (!clip(from.x, to.x - from.x, window.left, window.right)) return std::nullopt;
  if (!clip(from.y, to.y - from.y, window.top, window.bottom)) return std::nullopt;
  return std::pair(ZR_Lerp(from, to, enters), ZR_Lerp(from, to, leaves));
}
