#include "effects/BridgeWarp.h"

#include <cmath>

namespace {

// An edge through two corners, `half` to each side of its middle, which is raised. Units.
struct Span {
  Point middle;  // between the corners
  double half, rise;
  bool straight;

  double GetRadius() const { return (half * half + rise * rise) / (2 * std::abs(rise)); }
  double GetCenterY() const { return middle.y - rise + std::copysign(GetRadius(), rise); }

  // The curve's height at x. Beyond the ends of an arc, the curve is flat.
  double At(double x) const {
    const double aside = std::abs(x - middle.x);
    if (straight || rise == 0) return middle.y - rise * (1 - aside / half);
    const double radius = GetRadius();
    if (aside > radius) return middle.y;
    return middle.y - rise + std::copysign(aside * aside / (radius + std::sqrt(radius * radius - aside * aside)), rise);
  }

  void AddTo(CZR_VyrnPathList& guide, double reach) const {
    constexpr double kLargestCircle = 10'000;  // of a larger circle, the part near the pattern will do
    if (!straight && rise != 0 && GetRadius() < kLargestCircle) {
      const double radius = GetRadius(), y = GetCenterY();
      guide.AddCircle({middle.x - radius, y - radius, middle.x + radius, y + radius});
      return;
    }
    const int pieces = straight || rise == 0 ? 1 : 32;                         // on each side
    if (!straight && rise != 0) reach = std::min(reach, GetRadius() * 0.999);  // where the arc is not yet upright
    for (int i = -pieces; i <= pieces; ++i) {
      const double x = middle.x + reach * i / pieces;
      guide.LineTo(x, At(x));
    }
    guide.EndPath(PathEnd::Open);
  }
};

enum class Edge { Top, Bottom };

Span MakeSpan(const CZR_VyrnFxBridgeWarpSettings& bridge, const CZR_DoubleRect& box, Edge edge) {
  const bool isTop = edge == Edge::Top;
  const Point middle = box.Center() + Point{0, bridge.targetHeight * kUnitsPerInch * (isTop ? -0.5 : 0.5)};
  return {middle, box.Width() / 2, (isTop ? bridge.topOffset : bridge.bottomOffset) * kUnitsPerInch, bridge.straight};
}

// Inches.
double FollowingOffset(const Span& leading, const Span& following) {
  if (leading.straight || leading.rise == 0) return leading.rise / kUnitsPerInch;
  const double centerY = leading.GetCenterY(), radius = std::hypot(following.half, centerY - following.middle.y);
  return (following.middle.y - centerY + std::copysign(radius, leading.rise)) / kUnitsPerInch;
}

}  // namespace

void CZR_VyrnFxBridgeWarpSettings::SyncBottomOffset(const CZR_DoubleRect& box) {
  bottomOffset = FollowingOffset(MakeSpan(*this, box, Edge::Top), MakeSpan(*this, box, Edge::Bottom));
}

void CZR_VyrnFxBridgeWarpSettings::SyncTopOffset(const CZR_DoubleRect& box) {
  topOffset = FollowingOffset(MakeSpan(*this, box, Edge::Bottom), MakeSpan(*this, box, Edge::Top));
}

Warp ZR_MakeWarp(const CZR_VyrnFxBridgeWarpSettings& bridge, const CZR_DoubleRect& box) {
  if (!(box.Width() > 0 && box.Height() > 0)) return {.fault = Fx::Fault::Flat};
  const Span top = MakeSpan(bridge, box, Edge::Top), bottom = MakeSpan(bridge, box, Edge::Bottom);
  const double width = bridge.targetWidth * kUnitsPerInch;

  Warp warp{.guide = std::make_shared<CZR_VyrnPathList>(), .guideKind = Warp::Guide::Dashed};
  warp.map = [=](Point at) {
    const double x = top.middle.x + (at.x - top.middle.x) * width / box.Width();
    return Point{x, std::lerp(top.At(x), bottom.At(x), (at.y - box.top) / box.Height())};
  };
  for (const Span& span : {top, bottom}) span.AddTo(*warp.guide, std::max({width, box.Width(), 1000.}));
  return warp;
}
