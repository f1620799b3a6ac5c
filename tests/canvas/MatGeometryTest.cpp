// Sizes and conversions of the mat view.
#include "canvas/MatGeometry.h"

#include <gtest/gtest.h>

#include <cmath>

static MatGeometry Make(Point mat, double zoom, const CZR_Rect& visible) {
  MatGeometry geometry;
  geometry.SetMatSize(mat);
  geometry.SetZoom(zoom);
  geometry.SetVisible(visible);
  return geometry;
}

TEST(MatGeometry, FittedMatNeedsNoScrolling) {
  for (const Point mat : {Point{12, 12}, Point{12.6, 24}, Point{72, 1}, Point{1, 40}}) {
    MatGeometry geometry = Make(mat, 1, {0, 0, 1000, 800});
    for (const bool widthOnly : {false, true}) {
      geometry.SetZoom(geometry.GetFitZoom(widthOnly));
      EXPECT_EQ(geometry.GetScrollRange().x, 0);
      EXPECT_TRUE(widthOnly || geometry.GetScrollRange().y == 0);
      EXPECT_GE(std::max(geometry.GetCanvasSize().x - 1000, geometry.GetCanvasSize().y - 800), -4) << mat.x;
    }
  }
}

TEST(MatGeometry, AMatLiesBesideWhatCoversTheLeftOfTheView) {
  for (const Point mat : {Point{12, 12}, Point{24, 12}, Point{6, 24}}) {
    MatGeometry geometry = Make(mat, 1, {0, 0, 1000, 600});
    geometry.SetCovered(400);
    geometry.SetZoom(geometry.GetFitZoom());
    geometry.Center();
    const CZR_Rect seen = geometry.GetMatRect();
    EXPECT_GE(seen.left, 400);
    EXPECT_LE(seen.right, 1000);
    EXPECT_NEAR(seen.left - 400 - MatGeometry::kMarginBefore, 1000 - seen.right - MatGeometry::kMarginAfter, 2);
  }
}

TEST(MatGeometry, PointsComeBackAndScrollingBringsThemToTheMiddle) {
  MatGeometry geometry = Make({12, 12}, 1.7, {300, 200, 1300, 900});
  const Point doc = geometry.ViewToDoc({123, 456});
  EXPECT_NEAR(geometry.DocToView(doc).x, 123, 1e-9);
  EXPECT_NEAR(geometry.DocToView(doc).y, 456, 1e-9);
  EXPECT_NEAR(geometry.DocToView({1, 0}).x - geometry.DocToView({0, 0}).x, 96 * 1.7, 1e-9);

  const auto [x, y] = geometry.GetScrollPositionFor({6, 5});
  geometry.SetVisible({x, y, x + 1000, y + 700});
  EXPECT_NEAR(geometry.GetViewCenter().x, 6, 0.01);
  EXPECT_NEAR(geometry.GetViewCenter().y, 5, 0.01);
  EXPECT_EQ(geometry.GetScrollPositionFor({-1e300, NAN}), (CZR_Point<long>{0, 0}));
  EXPECT_EQ(geometry.GetScrollPositionFor({1e300, 0}), (CZR_Point<long>{geometry.GetScrollRange().x, 0}));
}

TEST(MatGeometry, APointIsHeldWhereItIsSeenWhateverTheZoom) {
  constexpr CZR_DoubleRect kMat{0, 0, 12, 12};
  for (const double zoom : {0.1, 0.3, 0.55, 0.7, 1.0, 4.0, 0.2}) {
    for (const Point view : {Point{900, 500}, Point{200, 90}, Point{700, 400}}) {
      MatGeometry geometry = Make({12, 12}, 0.5, {0, 0, 1000, 800});
      const Point held = geometry.GetNearestIn(kMat, view), doc = geometry.ViewToDoc(held);
      geometry.SetZoom(zoom);
      const auto [x, y] = geometry.HoldPoint(doc, held, kMat);
      EXPECT_LE(x, geometry.GetScrollRange().x);
      EXPECT_LE(y, geometry.GetScrollRange().y);
      geometry.SetVisible({x, y, x + 1000, y + 800});
      EXPECT_NEAR(geometry.DocToView(doc).x, held.x, 1) << zoom;
      EXPECT_NEAR(geometry.DocToView(doc).y, held.y, 1) << zoom;
      EXPECT_TRUE(geometry.GetVisibleInches().Overlaps({0, 0, 12, 12})) << "the mat is never lost";
      EXPECT_TRUE((CZR_DoubleRect{0, 0, 12, 12}.Contains(geometry.GetDefaultPlacePoint()))) << zoom;
      geometry.SetZoom(zoom);
      EXPECT_EQ(geometry.GetMatRect(), Make({12, 12}, zoom, {}).GetMatRect());
    }
  }
}

TEST(MatGeometry, WhatIsAsLargeAsTheMatLiesOnIt) {
  const MatGeometry geometry = Make({12, 12}, 1, {0, 0, 1000, 800});
  for (const auto& [length, place] : {std::pair(11., 0.5), {12 + 1e-9, 0}, {20, 0}})
    EXPECT_NEAR(geometry.GetPlaceFor({length, 4}).x, place, 1e-6) << length;
}

TEST(MatGeometry, SizesAndZoomsOutsideTheLimitsDoNoHarm) {
  MatGeometry geometry = Make({11.04, 11.05}, 1, {0, 0, 1000, 800});
  EXPECT_EQ(geometry.GetWholeSize(), (CZR_Point<long>{11, 12}));
  for (const double zoom : {0.0, -1.0, double(NAN)}) {
    geometry.SetZoom(zoom);
    EXPECT_EQ(geometry.GetZoom(), 1);
  }
  EXPECT_EQ(geometry.GetZoomForRect({5, 5, 5, 5}), MatGeometry::kLargestZoom);
  EXPECT_EQ(geometry.GetZoomForRect({0, 0, NAN, 1}), 1);
}
