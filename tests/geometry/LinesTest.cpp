#include "geometry/Lines.h"

#include <gtest/gtest.h>

TEST(Lines, CrossWithinBoth) {
  EXPECT_EQ(ZR_SegmentIntersection({0, 0}, {4, 4}, {0, 4}, {4, 0}), (Point{2, 2}));
  EXPECT_EQ(ZR_SegmentIntersection({0, 0}, {2, 0}, {2, 0}, {2, 5}), (Point{2, 0}));  // ends count
  EXPECT_FALSE(ZR_SegmentIntersection({0, 0}, {1, 1}, {0, 4}, {4, 0}));
  EXPECT_FALSE(ZR_SegmentIntersection({0, 0}, {4, 0}, {1, 0}, {2, 0}));
}

TEST(Lines, OnOneLineTouchOnlyWhereTheyOverlap) {
  EXPECT_TRUE(ZR_SegmentsTouch({0, 0}, {4, 4}, {3, 3}, {9, 9}));
  EXPECT_FALSE(ZR_SegmentsTouch({0, 0}, {4, 4}, {5, 5}, {9, 9}));
  EXPECT_FALSE(ZR_SegmentsTouch({0, 0}, {4, 0}, {0, 1}, {4, 1}));
  EXPECT_TRUE(ZR_SegmentsTouch({0, 0}, {4, 0}, {1, -1}, {1, 1}));
}

TEST(Lines, DirectionsAreThoseOnTheScreen) {
  EXPECT_NEAR(ZR_AngleBetweenLines({0, 0}, {1, 0}, {0, 0}, {0, -1}), -90, 1e-9);
  EXPECT_NEAR(ZR_AngleBetweenLines({0, 0}, {-1, 0}, {0, 0}, {0, -1}), -270, 1e-9);
  EXPECT_EQ(ZR_OffsetPerpendicular({0, 0}, {5, 0}, 2), (Point{0, -2}));  // y grows downward: left is up
  EXPECT_EQ(ZR_PointAlong({0, 0}, {0, 3}, {1, 1}, 2), (Point{1, 3}));
  EXPECT_EQ(ZR_PointAlong({2, 2}, {2, 2}, {1, 1}, 2), (Point{1, 1}));
}

TEST(Lines, DistanceIsToTheNearestPointOfTheSegment) {
  EXPECT_EQ(ZR_DistanceToSegment({0, 1}, {0, 0}, {2, 0}), 1);
  EXPECT_EQ(ZR_DistanceToSegment({5, 4}, {0, 0}, {2, 0}), 5);
  EXPECT_EQ(ZR_DistanceToSegment({3, 4}, {0, 0}, {0, 0}), 5);
}
