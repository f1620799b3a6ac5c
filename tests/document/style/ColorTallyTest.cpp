#include "document/style/ColorTally.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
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

TEST(ColorTally, ListsFillsAndStrokesOfAllPages) {
  CZR_VyrnDocument document;
  for (const unsigned stroke : {0x0000FFu, 0xFF0000u}) {
    CZR_VyrnObject& box = *document.AddPage(std::make_unique<CZR_VyrnPage>(document)).AddObject(Box(0, 0, 1, 1));
    box.SetFillColor(CZR_Color(0x00FF00u));
    box.SetStrokeColor(CZR_Color(stroke));
    box.SetStrokeType(stroke == 0x0000FF ? StrokeType::None : StrokeType::Color);
  }
  EXPECT_EQ(ZR_ListColors(document), (std::vector{CZR_Color(0x00FF00u), CZR_Color(0xFF0000u)}));
}
