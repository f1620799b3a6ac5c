#include "cutting/devices/Placement.h"

#include <cmath>

#include "geometry/PageUnits.h"

namespace {

Point InDeviceAxes(const CutFrame& frame, Point units) { return frame.FlipToDevice(frame.ToSteps(units)); }

Point SizeOnDevice(const CZR_DoubleRect& bounds, const CutFrame& frame) {
  const Point diagonal =
      InDeviceAxes(frame, {bounds.right, bounds.bottom}) - InDeviceAxes(frame, {bounds.left, bounds.top});
  return {std::abs(diagonal.x), std::abs(diagonal.y)};
}

// The one that is nearest to the cutter's origin.
Point FirstCorner(const CZR_DoubleRect& bounds, int originCorner, bool isVertical) {
  const bool isOdd = originCorner % 2 != 0, isHigh = originCorner >= 2;
  return {(isVertical ? isOdd : isHigh) ? bounds.right : bounds.left,
          (isVertical ? isHigh : !isOdd) ? bounds.bottom : bounds.top};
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

Steps ZR_PlaceCommands(const CZR_DoubleRect& bounds, const CutFrame& frame, const CZR_VyrnCutterSettings& settings,
                       int orientation) {
  if (settings.cutMode == CutMode::Wysiwyg) return {};
  const ModelTraits& traits = settings.GetTraits();
  const bool isVertical = orientation == DocumentMat::Vertical;
  Point corner = InDeviceAxes(frame, FirstCorner(bounds, traits.originCorner, isVertical));
  if (settings.cutMode == CutMode::Center) {
    return ZR_RoundSteps(Point{-std::round(corner.x), -std::round(corner.y)} - SizeOnDevice(bounds, frame) * 0.5);
  }
  if (traits.originCorner == 3 && isVertical) corner = {std::trunc(corner.x), std::trunc(corner.y)};
  const long margin = traits.allowsNegative ? 0 : 2 * traits.originMargin;
  return Steps{margin, margin} - ZR_RoundSteps(corner);
}

Placement ZR_PlaceCopies(const CZR_DoubleRect& bounds, const CutFrame& frame, const ModelTraits& traits,
                         const CopyGrid& copies) {
  if (!copies.isOn) return {};
  const bool alongX = traits.copiesRunAlongX;
  const Point gap = alongX ? copies.GetSpacing() : Point{copies.GetSpacing().y, copies.GetSpacing().x};
  const Steps step = ZR_RoundSteps(SizeOnDevice(bounds, frame) + frame.ToSteps(gap * kUnitsPerInch));
  const Steps x{step.x, 0}, y{0, step.y};
  return {{}, copies.GetColumns(), copies.GetRows(), alongX ? x : y, alongX ? y : x};
}

Steps ZR_PlaceAtFirstMark(const BuiltMarks& marks, const CutFrame& frame) {
  const Point one = InDeviceAxes(frame, Point{marks.rectangle.left, marks.rectangle.top} * kUnitsPerInch);
  const Point other = InDeviceAxes(frame, Point{marks.rectangle.right, marks.rectangle.bottom} * kUnitsPerInch);
  return ZR_RoundSteps({-std::trunc(std::min(one.x, other.x)), -std::trunc(std::min(one.y, other.y))});
}

Steps ZR_GetMarkDistances(const BuiltMarks& marks, int orientation) {
  const Steps span = ZR_RoundSteps(marks.expected[BottomRight] - marks.expected[TopLeft]);
  return orientation == DocumentMat::Vertical ? Steps{span.y, span.x} : span;
}
