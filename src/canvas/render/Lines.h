// Evenly spaced marks and dashed lines, however long: only what is visible of them is drawn.
#pragma once

#include <cmath>

#include "core/Unit.h"
#include "geometry/Point.h"

class CZR_DrawContext;

// Calls use(i, from + i * step) for all such places up to `to` that lie between `first` and `last`.
template <class Use>
void ZR_ForEachStep(double from, double step, double to, double first, double last, Use use) {
  if (!(step > 0)) return;
  const double begin = std::max(0.0, std::floor((first - from) / step) - 1);
  const double end = std::min((to - from) / step, (last - from) / step + 1);
  for (double i = begin; i <= end; ++i) use(static_cast<long>(i), from + i * step);
}

// Ticks of the rulers: quarters of an inch; fifths or, from zoom 2, tenths of a centimetre.
constexpr double ZR_TicksPerInch(Unit unit, double zoom) { return unit == Unit::Inch ? 4 : 2.54 * (zoom < 2 ? 5 : 10); }

// Every how many marks a number has room: 1, 2, 5, 10 and so on. `step` is from mark to mark, `room` a number's.
constexpr long ZR_LabelStep(double step, double room) {
  long every = 1;
  for (const long next : {2L, 5L, 10L, 20L, 50L, 100L, 200L, 500L, 1000L})
    if (static_cast<double>(every) * step < room) every = next;
  return every;
}

// In the context's colour, a point wide and sharp. Upright or level lines only; `visible` is the part that is painted.
void ZR_DrawDashedLine(CZR_DrawContext& context, Point from, Point to, const CZR_DoubleRect& visible);
void ZR_DrawDashedRect(CZR_DrawContext& context, const CZR_DoubleRect& rect, const CZR_DoubleRect& visible);
