#include "geometry/fitting/Biarc.h"

#include <gtest/gtest.h>

TEST(Biarc, CurvesBecomeAChainOfArcsAndLines) {
  const struct {
    CZR_CubicBezier curve;
    BiarcMode mode;
    const char* kinds;  // a line, or the sign of an arc's sweep
  } cases[] = {
      {{{0, 0}, {10, 10}, {20, 20}, {50, 50}}, BiarcMode::Coarse, "l"},
      {{{0, 0}, {1, 1}, {7, 1}, {8, 0}}, BiarcMode::Precise, "l"},
      {{{100, 0}, {100, 55.23}, {55.23, 100}, {0, 100}}, BiarcMode::Coarse, "++"},
      {{{0, 10}, {5.52, 10}, {10, 5.52}, {10, 0}}, BiarcMode::Coarse, "ll"},
      {{{0, 10}, {5.52, 10}, {10, 5.52}, {10, 0}}, BiarcMode::Precise, "--"},
      {{{0, 0}, {50, 0}, {-50, 0}, {0, 0}}, BiarcMode::Coarse, "l"},
  };
  for (const auto& one : cases) {
    std::string kinds;
    for (const auto segments = ZR_FitBiarcs(one.curve, one.mode); const ZR_BiarcSegment& each : segments.value()) {
      kinds += !each.IsArc() ? 'l' : each.sweep > 0 ? '+' : '-';
    }
    EXPECT_EQ(kinds, one.kinds);
  }
}

TEST(Biarc, ArcsStayCloseToLoopsAndBends) {
  for (const CZR_CubicBezier& curve : {CZR_CubicBezier{{0, 0}, {300, 100}, {-100, 300}, {0, 0}},
                                       {{0, 0}, {200, 300}, {300, -300}, {600, 50}},
                                       {{0, 0}, {0, 0}, {300, 400}, {600, 0}}}) {
    const std::vector<ZR_BiarcSegment> segments = ZR_FitBiarcs(curve, BiarcMode::Precise).value();
    EXPECT_LE(segments.size(), 32u);
    ZR_BiarcSegment last{.end = curve.start, .t1 = 0};
    for (const ZR_BiarcSegment& each : segments) {
      EXPECT_EQ(std::pair(each.start, each.t0), std::pair(last.end, last.t1));
      const Point radius = each.start - each.center, normal{-radius.y, radius.x};
      const Point middle = each.IsArc()
                               ? each.center + radius * std::cos(each.sweep / 2) + normal * std::sin(each.sweep / 2)
                               : ZR_MidPoint(each.start, each.end);
      EXPECT_LE(ZR_Distance(curve.NearestPoint(middle).point, middle), 1.1);
      last = each;
    }
    EXPECT_EQ(std::pair(last.end, last.t1), std::pair(curve.end, 1.));
  }
}
