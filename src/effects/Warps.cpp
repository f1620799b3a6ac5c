#include "effects/Warps.h"

#include <cmath>
#include <random>

using std::numbers::pi;

namespace {

void AddLine(CZR_VyrnPathList& paths, Point from, Point to) {
  paths.MoveTo(PathEnd::Open, from.x, from.y);
  paths.LineTo(to.x, to.y);
  paths.EndPath(PathEnd::Open);
}

// The sides move by up to half the height, less a unit or so: the formula was made for whole pixels.
Warp Pinch(double percent, const CZR_DoubleRect& box, bool inWholeUnits) {
  const double width = box.Width(), height = box.Height();
  if (!(width > 0 && height > 0)) return {.fault = Fx::Fault::Flat};
  const double depth = height < 1 ? -2 : std::min(std::ceil(height / 2) - 1, std::trunc(height) - 3);
  const double pull = depth * std::clamp(percent / 100, -1., 1.), atCorners = percent < 0 ? 1 : 0;
  return {.map = [=, corner = Point{box.left, box.top}](Point at) {
    const auto [x, y] = at - corner;
    const Point moved{x + pull * (1 - 2 * x / width) * (std::sin(pi * y / height) - atCorners),
                      y + pull * (1 - 2 * y / height) * (std::sin(pi * x / width) - atCorners)};
    return corner + (inWholeUnits ? Point{std::trunc(moved.x), std::trunc(moved.y)} : moved);
  }};
}

}  // namespace

Warp ZR_MakeWarp(const CZR_VyrnFxWaveSettings& wave, const CZR_DoubleRect&) {
  return {.map = [wave](Point at) {
    return Point{at.x, at.y + std::sin(at.x * 2 * pi / kUnitsPerInch * wave.cycles) * wave.amplitude * kUnitsPerInch};
  }};
}

Warp ZR_MakeWarp(const CZR_VyrnFxTunaCanSettings& can, const CZR_DoubleRect& box) {
  // It has always been this number. With 2, both ends of a label that goes all the way around would fall on one place.
  constexpr double kNearlyTwo = 1.999990243152822;
  const double radius = can.diameter * kUnitsPerInch / 2, rise = radius * std::sin(-can.angle * kDegree),
               x = box.Center().x;
  if (!(radius > 0)) return {.fault = Fx::Fault::Flat};
  Warp warp{.map = [=](Point at) {
    const double around = (at.x - x) * kNearlyTwo / (2 * radius);
    return Point{x + radius * std::sin(around), at.y + rise * std::cos(around)};
  }};

  constexpr double kRim = 20;  // beyond the label
  const double half = pi * radius, top = box.top - kRim, bottom = box.bottom + kRim;
  CZR_VyrnPathList flat;
  for (const double y : {top, bottom}) AddLine(flat, {x - half, y}, {x + half, y});
  for (const double side : {x - half / 2, x + half / 2}) AddLine(flat, {side, top}, {side, bottom});
  warp.guide = std::make_shared<CZR_VyrnPathList>();
  if (!ZR_TranslatePaths(flat, warp.map, *warp.guide)) warp.guide.reset();
  return warp;
}

Warp ZR_MakeWarp(const CZR_VyrnFxBarrelDistortionSettings& barrel, const CZR_DoubleRect& box) {
  Warp warp = Pinch(barrel.threshold, box, false);
  warp.placing = Warp::Placing::Gathered;
  warp.groupName = "<barreldistort>";
  return warp;
}

Warp ZR_MakeWarp(const CZR_VyrnFxSphericalMapSettings& sphere, const CZR_DoubleRect& box) {
  return Pinch(sphere.strength, box, true);
}

Warp ZR_MakeWarp(const CZR_VyrnFx3dRotateSettings& turn, const CZR_DoubleRect& box) {
  const auto unit = [](double degrees) { return Point{std::cos(degrees * kDegree), std::sin(degrees * kDegree)}; };
  const Point a = unit(turn.angleX), b = unit(turn.angleY), c = unit(turn.angleZ), center = box.Center();
  // How far the eye is in front of the objects: the nearer it is, the more they are distorted.
  const double eye = std::max(box.Width(), box.Height()) * (1.5 - turn.perspective / 100);
  return {.map = [=, projects = turn.perspective > 0](Point at) {
    const auto [dx, dy] = at - center;
    const double x = dx * b.x + dy * a.y * b.y, y = dy * a.x, z = dy * a.y * b.x - dx * b.y;
    const Point turned{x * c.x - y * c.y, x * c.y + y * c.x};
    if (!projects) return center + turned;
    return z + eye > 0 ? center + turned * (eye / (z + eye)) : kNoImage;
  }};
}

Warp ZR_MakeWarp(const CZR_VyrnFxTitleCrawlSettings& crawl, const CZR_DoubleRect& box) {
  const double toPole = std::tan(crawl.angle * kDegree) * crawl.height * kUnitsPerInch;
  return {.map = [toPole, center = box.Center()](Point at) {
    const double factor = toPole / (toPole + at.y - center.y);
    return factor > 0 ? center + (at - center) * factor : kNoImage;
  }};
}

Warp ZR_MakeWarp(const CZR_VyrnFxRandomEdgeSettings& edge, const CZR_DoubleRect&) {
  constexpr double kLeast = -3;
  const auto count = static_cast<unsigned>(std::clamp(edge.amount, 0., 1e9));
  return {.map =
              [count, random = std::minstd_rand(std::random_device()())](Point at) mutable {
                const auto offset = [&] { return count == 0 ? 0 : kLeast + double(random() % count); };
                return at + Point{offset(), offset()};
              },
          .untangles = true};
}
