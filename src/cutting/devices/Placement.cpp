#include "cutting/devices/Placement.h"

#include <cmath>

#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace {

Point InDeviceAxes(const CutFrame& frame, Point units) { return frame.FlipToDevice(frame.ToSteps(units)); }

CZR_DoubleRect OnDevice(const CZR_DoubleRect& units, const CutFrame& frame) {
  return ZR_BoxBetween(InDeviceAxes(frame, {units.left, units.top}), InDeviceAxes(frame, {units.right, units.bottom}));
}

// Both counted without a sign.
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

// Copies go on from their design to the right and down, also where the cutter counts from there.
Steps FollowPage(const CZR_DoubleRect& first, const CZR_DoubleRect& all, const CutFrame& frame) {
  const Point way = InDeviceAxes(frame, {1, 1}) - InDeviceAxes(frame, {0, 0});
  return ZR_RoundSteps({way.x < 0 ? first.Width() - all.Width() : 0, way.y < 0 ? first.Height() - all.Height() : 0});
}

// The least that brings all copies onto their material, which lies at the cutter's corner of the mat.
Steps KeepOnMaterial(const CZR_DoubleRect& all, const CopyGrid& copies, const CutFrame& frame, Point corner) {
  const auto along = [](double start, double end, double room) { return std::max(std::min(room - end, 0.), -start); };
  const CZR_DoubleRect from = ZR_MovedBox(all, corner * -1);
  const Point media = SizeOnDevice(copies.media * kUnitsPerInch, frame);
  return ZR_RoundSteps({along(from.left, from.right, media.x), along(from.top, from.bottom, media.y)});
}

}  // namespace

// Points that are no numbers are refused before a job is sent; until then they must do no harm.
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
  if (mode == CutMode::Wysiwyg && copies.isOn) {
    const Point corner = mat.GetCutterOriginOnMat(traits.originCorner) * kUnitsPerInch;
    placement.offset = FollowPage(first, all, frame);
    placement.offset =
        placement.offset + KeepOnMaterial(placement.Cover(first), copies, frame, InDeviceAxes(frame, corner));
  } else if (mode == CutMode::Origin) {
    const bool cutsOff = traits.originCorner == 3 && mat.GetOrientation() == DocumentMat::Vertical;
    const Point start = cutsOff ? Point{std::trunc(first.left), std::trunc(first.top)} : Point{first.left, first.top};
    placement.offset = Steps{} - ZR_RoundSteps(start);
  } else if (mode == CutMode::Center) {
    placement.offset =
        ZR_RoundSteps(Point{-std::round(first.left), -std::round(first.top)} - Point{all.Width(), all.Height()} * 0.5);
  }
  return placement;
}

Steps ZR_PlaceAtFirstMark(const BuiltMarks& marks, const CutFrame& frame) {
  const Point one = InDeviceAxes(frame, Point{marks.rectangle.left, marks.rectangle.top} * kUnitsPerInch);
  const Point other = InDeviceAxes(frame, Point{marks.rectangle.right, marks.rectangle.bottom} * kUnitsPerInch);
  return ZR_RoundSteps({-std::trunc(std::min(one.x, other.x)), -std::trunc(std::min(one.y, other.y))});
}

Steps ZR_GetMarkDistances(const BuiltMarks& marks, DocumentMat::Orientation orientation) {
  const Steps span = ZR_RoundSteps(marks.expected[BottomRight] - marks.expected[TopLeft]);
  return orientation == DocumentMat::Vertical ? Steps{span.y, span.x} : span;
}

std::array<Corner, 4> ZR_GetMarkOrder(const DocumentMat& mat) {
  return mat.GetOrientation() == DocumentMat::Vertical ? std::array{BottomRight, TopRight, TopLeft, BottomLeft}
                                                       : std::array{TopRight, TopLeft, BottomLeft, BottomRight};
}
