#include "document/style/ColorTally.h"

#include "document/objects/VyrnObjectGroup.h"
#include "tests/document/objects/Objects.h"

TEST(ColorTally, CountsPlainFillsOfWhatContainersHold) {
  CZR_VyrnObjectGroup group;
  for (const double red : {1.0, 0.9999, 1.0, 0.5}) group.AddChild(Box(0, 0, 1, 1))->SetFillColor({red, 0.0, 0.0});
  group.GetChild(2)->SetFillType(FillType::None);
  group.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  ColorTally tally{{0xFF000080, 4}};
  ZR_CountObjectColors(group, tally);
  EXPECT_EQ(tally, (ColorTally{{0xFF0000FF, 2}, {0xFF000080, 5}}));
}
