#include "effects/Arch.h"

#include <array>

#include "geometry/bezier/CubicBezier.h"

namespace {

// About the origin. One quarter, from the top to the right, is measured once; the others mirror it.
class Ellipse {
 public:
  Ellipse(double a, double b)
      : m_quarter{{0, -b}, {kQuarterCircleHandle * a, -b}, {a, -kQuarterCircleHandle * b}, {a, 0}} {
    for (int i = 1; i <= kChords; ++i)
      m_sums[i] =
          m_sums[i - 1] + ZR_Distance(m_quarter.PointAt((i - 1.) / kChords), m_quarter.PointAt(1. * i / kChords));
  }

  double GetQuarterLength() const { return m_sums.back(); }

  // The point so far clockwise from the top, and so high above the arch.
  Point At(double way, double height) const {
    const double quarters = way / GetQuarterLength(), turned = quarters - 4 * std::floor(quarters / 4);
    if (!std::isfinite(turned)) return kNoImage;
    const int quarter = std::min(int(turned), 3);
    const bool isMirrored = quarter % 2 == 1;  // then it is measured from its end
    const double t = ParamAt((isMirrored ? quarter + 1 - turned : turned - quarter) * GetQuarterLength());
    const Point tangent = m_quarter.DerivativeAt(t);
    const Point at = m_quarter.PointAt(t) + Point{tangent.y, -tangent.x} * (height / ZR_Length(tangent));
    return {quarter >= 2 ? -at.x : at.x, quarter == 1 || quarter == 2 ? -at.y : at.y};
  }

 private:
  static constexpr int kChords = 50;

  double ParamAt(double length) const {
    const auto next = std::upper_bound(m_sums.begin() + 1, m_sums.end() - 1, length);
    return (double(next - m_sums.begin()) - (*next - length) / (*next - next[-1])) / kChords;
  }

  CZR_CubicBezier m_quarter;
  std::array<double, kChords + 1> m_sums{};
};

}  // namespace

Warp ZR_MakeWarp(const CZR_VyrnFxArchSettings& arch, const CZR_DoubleRect& box) {
  using Settings = CZR_VyrnFxArchSettings;
  const double a = arch.width * kUnitsPerInch / 2, b = arch.height * kUnitsPerInch / 2;
  const Ellipse ellipse(a, b);
  const Point center{box.Center().x, box.bottom};
  const double start = int(arch.position) * ellipse.GetQuarterLength();  // a quarter from each position to the next
  const double outwards = arch.offset * kUnitsPerInch - (arch.alignment == Settings::Inside ? box.Height() : 0);

  Warp warp{
      .placing = Warp::Placing::Gathered, .guide = std::make_shared<CZR_VyrnPathList>(), .previewsOutlines = true};
  // Below the ellipse, the text would stand on its head: there it runs the other way, with its top towards the line.
  warp.map = [=, isBelow = arch.position == Settings::Bottom](Point at) {
    if (isBelow) return center + ellipse.At(start + center.x - at.x, outwards + at.y - box.top);
    return center + ellipse.At(start + at.x - center.x, outwards + box.bottom - at.y);
  };
  warp.guide->AddEllipse({center.x - a, center.y - b, center.x + a, center.y + b});
  return warp;
}
