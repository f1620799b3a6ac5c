#include "geometry/Matrix.h"

#include <gtest/gtest.h>

namespace {

void ExpectNear(Point actual, Point expected) {
  EXPECT_NEAR(actual.x, expected.x, 1e-9);
  EXPECT_NEAR(actual.y, expected.y, 1e-9);
}

}  // namespace

TEST(Matrix, LaterStepsActLaterAndAStackTheOtherWayRound) {
  CZR_Matrix matrix;
  matrix.Translate(10, 0);
  matrix.Rotate(90);
  ExpectNear(matrix.TransformPoint({1, 0}), {0, -11});
  ExpectNear(matrix.TransformVector({1, 0}), {0, -1});

  CZR_MatrixStack stack;
  stack.PushTranslate(10, 0);
  stack.PushRotate(90);
  ExpectNear(stack.Compose().TransformPoint({1, 0}), {10, -1});

  CZR_Matrix about;
  about.RotateAbout(180, {5, 7});
  ExpectNear(about.TransformPoint({6, 7}), {4, 7});
  CZR_Matrix skew;
  skew.SkewX(45);
  ExpectNear(skew.TransformPoint({0, 1}), {1, 1});
}

TEST(Matrix, TheVerySmallComesBackAndOnlyTheFlatDoesNot) {
  CZR_Matrix matrix = CZR_Matrix::Affine(3e-5, 1e-5, -2e-5, 4e-5, 100, -7);
  ExpectNear(matrix.GetInverse().TransformPoint(matrix.TransformPoint({12, 34})), {12, 34});

  const CZR_Matrix flat = CZR_Matrix::Affine(0.1, 0.3, 0.2, 0.6, 5, 5);
  matrix = flat;
  EXPECT_FALSE(matrix.Invert());
  EXPECT_EQ(matrix, flat);
  EXPECT_TRUE(flat.GetInverse().IsIdentity());
}
