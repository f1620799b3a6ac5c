#include "canvas/TransformTracking.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "ui/View.h"

namespace {

constexpr CZR_DoubleRect kBox{1, 1, 3, 2};

Point Toward(double degrees, double length = 1) {
  const double radians = degrees * std::numbers::pi / 180;
  return {std::cos(radians) * length, std::sin(radians) * length};
}

void ExpectBox(const CZR_DoubleRect& box, const CZR_DoubleRect& expected) {
  EXPECT_NEAR(box.left, expected.left, 1e-9);
  EXPECT_NEAR(box.top, expected.top, 1e-9);
  EXPECT_NEAR(box.right, expected.right, 1e-9);
  EXPECT_NEAR(box.bottom, expected.bottom, 1e-9);
}

CZR_VyrnSnapGuides none;

}  // namespace

TEST(TransformTracking, ShiftMovesInEightDirections) {
  const TransformTracking tracking(kBox, none, {});
  for (const auto& [pointer, direction] : {std::pair{20, 0}, {30, 45}, {-30, -45}, {100, 90}, {170, 180}}) {
    const Point to = Toward(direction, 5);
    ExpectBox(tracking.TrackMove(MoveAxes::Both, Toward(pointer, 5), kShift).box,
              {1 + to.x, 1 + to.y, 3 + to.x, 2 + to.y});
  }
}

TEST(TransformTracking, SomeOfTheSelectionStaysOnTheMat) {
  const TransformTracking tracking(kBox, none, {.keepOn = CZR_DoubleRect{0, 0, 12, 12}});
  ExpectBox(tracking.TrackMove(MoveAxes::Both, {-50, 0}, 0).box, {-2, 1, 0, 2});
}

TEST(TransformTracking, SidesStopBeforeTheyMeetAndLinesStayLines) {
  const TransformTracking tracking(kBox, none, {});
  ExpectBox(tracking.TrackResize(SnapSides::Right | SnapSides::Bottom, {-9, -9}, 0).box, {1, 1, 1.005, 1.005});
  ExpectBox(tracking.TrackResize(SnapSides::Top, {0, -1}, kShift).box, {1, 0, 5, 2});
  ExpectBox(tracking.TrackResize(SnapSides::Top, {0, -0.5}, kShift | kOption).box, {0, 0.5, 4, 2.5});
  const TransformTracking line({1, 1, 1, 2}, none, {});
  ExpectBox(line.TrackResize(SnapSides::Left | SnapSides::Top, {-1, -1}, 0).box, {1, 0, 1, 2});
}

TEST(TransformTracking, ShiftTurnsByWholeStepsTowardsZero) {
  const auto turn = [&](double from, double to, double step = 15) {
    const TransformTracking tracking(kBox, none, {.angleStep = step});
    return *tracking.TrackRotate(Turning::Rotate, Toward(from), Toward(to), kShift, {}).angle;
  };
  EXPECT_EQ(turn(29.7, 0), 15);
  EXPECT_EQ(turn(0, 44.5), -30);
  EXPECT_EQ(turn(0, 46, 22.5), -45);
  EXPECT_EQ(turn(175, -170), -15);  // wherever it was gripped
}
