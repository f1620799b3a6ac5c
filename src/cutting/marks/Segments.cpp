// Marks between the corners, by which a cutter finds its way along a long sheet.
#include <cmath>

#include "cutting/marks/MarkFigures.h"

namespace {

constexpr double kMostMarks = 10000;  // along one edge

enum class Along { X, Y };

double Extent(const MarkSheet& sheet, Along axis) {
  return axis == Along::X ? sheet.frame.Width() : sheet.frame.Height();
}

bool CanDivide(double extent, double spacing) { return spacing >= 1 && extent / spacing <= kMostMarks; }

// One on each of the two edges that run along the axis, that far from its low end.
void AddPair(MarkSheet& sheet, Along axis, double distance, bool areDiscs = false) {
  const auto [left, top, right, bottom] = sheet.frame;
  const Point along = axis == Along::X ? Point{1, 0} : Point{0, 1}, across{along.y, along.x};
  const Point near = Point{left, top} + along * distance;
  const Point far = axis == Along::X ? Point{near.x, bottom} : Point{right, near.y};
  if (areDiscs) {
    for (const Point at : {near, far, far - along * (20 * kUnitsPerMm)}) sheet.AddDisc(at);
    return;
  }
  const double leg = sheet.GetSize();
  sheet.AddLines({{near - along * leg, near + along * leg}, {near, near + across * leg}});
  sheet.AddLines({{far - along * leg, far + along * leg}, {far, far - across * leg}});
}

void Tell(MarkSheet& sheet, Along axis, double spacing) {
  (axis == Along::X ? sheet.built.segment.x : sheet.built.segment.y) = spacing / kUnitsPerInch;
}

// Equal parts, none longer than the spacing; both are counted in whole units.
void AddEvenly(MarkSheet& sheet, Along axis, double spacing, bool areDiscs) {
  const double extent = Extent(sheet, axis);
  if (!CanDivide(extent, spacing)) return;
  const double parts = std::ceil(std::trunc(extent) / std::trunc(spacing));
  if (parts < 2) return;
  for (int i = 1; i < parts; ++i) AddPair(sheet, axis, i * extent / parts, areDiscs);
  Tell(sheet, axis, extent / parts);
}

void AddSpaced(MarkSheet& sheet, Along axis, double spacing, bool fromHighEnd) {
  const double extent = Extent(sheet, axis);
  if (!CanDivide(extent, spacing)) return;
  for (int i = 1; spacing < extent && i * std::trunc(spacing) < std::trunc(extent); ++i) {
    AddPair(sheet, axis, fromHighEnd ? extent - i * spacing : i * spacing);
  }
  Tell(sheet, axis, spacing);
}

}  // namespace

void ZR_AddSegmentMarks(MarkSheet& sheet, MarkSegments kind) {
  const MarkValues& values = sheet.values;
  const double x = values.segmentX * kUnitsPerMm, y = values.segmentY * kUnitsPerMm;
  const Along feed = sheet.isVertical ? Along::Y : Along::X, carriage = sheet.isVertical ? Along::X : Along::Y;
  const bool usesAny = values.useSegmentsX || values.useSegmentsY;
  if (kind == MarkSegments::FromOrigin && usesAny) {
    AddSpaced(sheet, feed, y, true);
    AddSpaced(sheet, carriage, x, sheet.isVertical);
  } else if (kind == MarkSegments::FromTopLeft && usesAny) {
    AddSpaced(sheet, Along::Y, y, false);
    AddSpaced(sheet, Along::X, x, false);
  } else if (kind != MarkSegments::None && values.useSegmentsY) {
    AddEvenly(sheet, feed, y, kind == MarkSegments::EvenDiscs);
  }
}
