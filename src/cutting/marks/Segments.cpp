// Marks between the corners, by which a cutter finds its way along a long sheet.
#include <cmath>

#include "cutting/marks/MarkFigures.h"

namespace {

enum class Along { X, Y };

bool IsEven(MarkSegments kind) { return kind == MarkSegments::Even || kind == MarkSegments::EvenDiscs; }

// Adds one mark on each of the two edges that run along the axis, at that distance from its low end.
void AddPair(MarkSheet& sheet, Along axis, double distance, bool areDiscs) {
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

// Even marks lie in equal parts, none longer than the spacing; others leave a shorter part at the end.
void Divide(MarkSheet& sheet, MarkSegments kind, Along axis, double spacing) {
  constexpr double kMostMarks = 10000;
  const double extent = axis == Along::X ? sheet.frame.Width() : sheet.frame.Height();
  if (!(spacing >= 1 && extent / spacing <= kMostMarks)) return;
  const double parts = std::ceil(std::trunc(extent) / std::trunc(spacing));
  if (IsEven(kind) && parts < 2) return;
  if (IsEven(kind)) spacing = extent / parts;
  const bool fromFarEnd = kind == MarkSegments::FromOrigin && (sheet.isVertical || axis == Along::X);
  for (int i = 1; i < parts; ++i) {
    AddPair(sheet, axis, fromFarEnd ? extent - i * spacing : i * spacing, kind == MarkSegments::EvenDiscs);
  }
  (axis == Along::X ? sheet.built.segment.x : sheet.built.segment.y) = spacing / kUnitsPerInch;
}

}  // namespace

void ZR_AddSegmentMarks(MarkSheet& sheet, MarkSegments kind) {
  const MarkValues& values = sheet.values;
  if (kind == MarkSegments::None || !(values.useSegmentsY || (values.useSegmentsX && !IsEven(kind)))) return;
  const bool feedsAlongY = sheet.isVertical || kind == MarkSegments::FromTopLeft;
  Divide(sheet, kind, feedsAlongY ? Along::Y : Along::X, values.segmentY * kUnitsPerMm);
  if (!IsEven(kind)) Divide(sheet, kind, feedsAlongY ? Along::X : Along::Y, values.segmentX * kUnitsPerMm);
}
