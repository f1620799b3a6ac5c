// Objects for tests, in inches.
#pragma once

#include <gtest/gtest.h>

#include "document/objects/VyrnObjectShape.h"

inline ObjectPtr Box(double left, double top, double right, double bottom) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddRect({left * 96, top * 96, right * 96, bottom * 96});
  return shape;
}

inline ObjectPtr Line(double left, double top, double right, double bottom) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().MoveTo(PathEnd::Open, left * 96, top * 96);
  shape->GetPathList().LineTo(right * 96, bottom * 96);
  shape->GetPathList().EndPath(PathEnd::Open);
  return shape;
}

inline void ExpectBox(const CZR_VyrnObject& object, double left, double top, double right, double bottom) {
  const CZR_DoubleRect& box = object.GetBounds();
  EXPECT_NEAR(box.left / 96, left, 1e-9);
  EXPECT_NEAR(box.top / 96, top, 1e-9);
  EXPECT_NEAR(box.right / 96, right, 1e-9);
  EXPECT_NEAR(box.bottom / 96, bottom, 1e-9);
}
