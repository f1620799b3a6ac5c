#include "effects/Bulge.h"

namespace {

using Side = CZR_VyrnFxBulgeSettings::Side;
using Pair = CZR_VyrnFxBulgeSettings::Pair;

// How far the side stands out, in units, at that part of its length. It never turns back, so halving finds the place.
double OffsetAt(const Side& side, double part) {
  if (side.offset == 0 || part <= 0 || part >= 1) return 0;
  // The side is a Bezier curve whose handles stand at the part c of its length, from either end. These are the factors
  // of the polynomial in t that says how far along it has come.
  const double c = side.curve / 100, linear = 3 * c, square = 3 - 9 * c, cubic = 6 * c - 2;
  double t = 0.5;
  for (double step = 0.25; step > 1e-6; step /= 2) t += ((cubic * t + square) * t + linear) * t < part ? step : -step;
  return 4 * t * (1 - t) * side.offset * kUnitsPerInch;
}

// A point keeps its part of the way from the middle line to the side; where the side has crossed that line, its place.
double Stretch(const Pair& sides, double fromMiddle, double half, double part) {
  if (!(half > 0)) return fromMiddle;
  const double reach = half + OffsetAt(fromMiddle < 0 ? sides.first : sides.second, part);
  return reach < 0 ? fromMiddle : fromMiddle * reach / half;
}

void AddSide(CZR_VyrnPathList& guide, const Side& side, Point from, Point to, Point outwards) {
  // The middle of a Bezier curve comes three quarters of the way out to its handles.
  const Point along = (to - from) * (side.curve / 100), out = outwards * (side.offset * kUnitsPerInch * 4 / 3);
  const Point first = from + along + out, second = to - along + out;
  guide.MoveTo(PathEnd::Open, from.x, from.y);
  guide.CurveTo(first.x, first.y, second.x, second.y, to.x, to.y);
  guide.EndPath(PathEnd::Open);
}

}  // namespace

void CZR_VyrnFxBulgeSettings::Pair::Follow() {
  if (link != Independent) second = {link == Parallel ? 0 - first.offset : first.offset, first.curve};
}

Warp ZR_MakeWarp(const CZR_VyrnFxBulgeSettings& bulge, const CZR_DoubleRect& box) {
  Warp warp{.guide = std::make_shared<CZR_VyrnPathList>()};
  warp.map = [bulge, box](Point at) {
    const Point center = box.Center();
    const double across = box.Width() > 0 ? (at.x - box.left) / box.Width() : 0;
    const double down = box.Height() > 0 ? (at.y - box.top) / box.Height() : 0;
    return center + Point{Stretch(bulge.leftRight, at.x - center.x, box.Width() / 2, down),
                          Stretch(bulge.topBottom, at.y - center.y, box.Height() / 2, across)};
  };
  const auto [left, top, right, bottom] = box;
  AddSide(*warp.guide, bulge.topBottom.first, {left, top}, {right, top}, {0, -1});
  AddSide(*warp.guide, bulge.leftRight.second, {right, top}, {right, bottom}, {1, 0});
  AddSide(*warp.guide, bulge.topBottom.second, {left, bottom}, {right, bottom}, {0, 1});
  AddSide(*warp.guide, bulge.leftRight.first, {left, top}, {left, bottom}, {-1, 0});
  return warp;
}
