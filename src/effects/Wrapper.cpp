#include "effects/Wrapper.h"

#include <cmath>

using std::numbers::pi;

namespace {

// The side of a cone, laid flat: a part of a ring, with the middle of its middle arc at the origin. Units.
struct Development {
  double middleRadius;  // from the cone's apex: above 0 the apex lies below the pattern, below 0 above
  double halfAngle;     // radians
  double slant;

  Point At(double angle, double down) const {
    const double radius = middleRadius - down;
    const double sag = 2 * std::pow(std::sin(angle / 2), 2);  // 1 - cos, which would vanish in a slim cone
    return {std::abs(radius) * std::sin(angle), down + radius * sag};
  }

  void AddArc(CZR_VyrnPathList& paths, double down, double direction) const {
    const int pieces = 2 * int(std::ceil(halfAngle / (pi / 4)));
    const double step = direction * 2 * halfAngle / pieces, radius = middleRadius - down;
    const auto handle = [&](double angle) {  // of a Bezier curve that follows the arc for one step
      return Point{std::abs(radius) * std::cos(angle), radius * std::sin(angle)} * (4. / 3 * std::tan(step / 4));
    };
    const Point start = At(-direction * halfAngle, down);
    paths.LineTo(start.x, start.y);
    for (int i = 0; i < pieces; ++i) {
      const double from = -direction * halfAngle + i * step, to = from + step;
      const Point end = At(to, down), first = At(from, down) + handle(from), second = end - handle(to);
      paths.CurveTo(first.x, first.y, second.x, second.y, end.x, end.y);
    }
  }

  void BuildTemplate(CZR_VyrnPathList& paths) const {
    AddArc(paths, -slant / 2, 1);
    AddArc(paths, slant / 2, -1);
    const Point start = At(-halfAngle, -slant / 2);
    paths.LineTo(start.x, start.y);
    paths.EndPath(PathEnd::Open);
  }
};

}  // namespace

double CZR_VyrnFxWrapperSettings::GetHeight() const {
  return std::sqrt(std::max(0., slantHeight * slantHeight - std::pow((bottomDiameter - topDiameter) / 2, 2)));
}

void CZR_VyrnFxWrapperSettings::SetHeight(double height) {
  slantHeight = std::hypot((bottomDiameter - topDiameter) / 2, height);
}

void CZR_VyrnFxWrapperSettings::SetXFactor(double factor) {
  xFactor = factor;
  if (keepProportions) yFactor = factor;
}

void CZR_VyrnFxWrapperSettings::SetYFactor(double factor) {
  yFactor = factor;
  if (keepProportions) xFactor = factor;
}

Warp ZR_MakeWarp(const CZR_VyrnFxWrapperSettings& cup, const CZR_DoubleRect& box) {
  const double sine = (cup.topDiameter - cup.bottomDiameter) / 2 / cup.slantHeight;  // of half the cone's angle
  if (!(std::abs(sine) <= 1)) return {.fault = Fx::Fault::NoCone};
  const double slant = cup.slantHeight * kUnitsPerInch,
               meanRadius = (cup.topDiameter + cup.bottomDiameter) / 4 * kUnitsPerInch;

  Warp warp{.placing = Warp::Placing::Gathered,
            .groupName = "<wrapper>",
            .guide = std::make_shared<CZR_VyrnPathList>(),
            .guideKind = cup.addTemplate ? Warp::Guide::Kept : Warp::Guide::Plain};
  const auto place = [cup, center = box.Center()](Point at) {
    return Point{(at.x - center.x) * cup.xFactor + cup.xOffset * kUnitsPerInch,
                 (at.y - center.y) * cup.yFactor + cup.yOffset * kUnitsPerInch};
  };
  if (std::abs(sine) < 1e-9) {  // the side of a straight cup is a rectangle
    warp.map = place;
    warp.guide->AddRect({-pi * meanRadius, -slant / 2, pi * meanRadius, slant / 2});
    return warp;
  }
  const Development side{meanRadius / sine, pi * std::abs(sine), slant};
  warp.map = [=](Point at) {
    const auto [along, down] = place(at);
    const bool isBeyondApex = !(down / side.middleRadius <= 1);
    return isBeyondApex ? kNoImage : side.At(along / std::abs(side.middleRadius), down);
  };
  side.BuildTemplate(*warp.guide);
  return warp;
}
