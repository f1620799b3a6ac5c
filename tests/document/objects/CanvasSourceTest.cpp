#include <gtest/gtest.h>

#include "document/objects/VyrnObjectCanvas.h"

TEST(CanvasSource, KeepsItsRatioAndOneTurn) {
  CZR_VyrnCanvasSource source{.width = 2, .keepRatio = true};
  EXPECT_FALSE(source.SetHeight(0.05));
  EXPECT_TRUE(source.SetWidth(4));
  source.SetAngle(-750);
  EXPECT_EQ(source, (CZR_VyrnCanvasSource{.width = 4, .height = 2, .angle = 330, .keepRatio = true}));
}
