/*
 * Checks that the starting look of new shapes follows the laser flag only until a fill or stroke
 * is set directly.
 */
#include "workspace/NewLooks.h"

#include "document/VyrnDocument.h"
#include "document/objects/VyrnObject.h"

TEST(NewLooks, ShapesBeginAsTheCutterNeedsThemUntilTheUserChangesThem) {
  CZR_VyrnDocument document;
  CZR_VyrnObject& shapes = document.newLooks.shapes.Get();
  // Each call updates the document before reading the fill, so the stroke checks below depend on
  // the call just before them.
  const auto isLineAfter = [&](bool isLaser) {
    ZR_BeginShapesFor(document, isLaser);
    return shapes.GetFillType().value == FillType::None;
  };
  EXPECT_TRUE(isLineAfter(true));
  EXPECT_EQ(shapes.GetStrokeColor().value, CZR_Color(StandardColor::Red));
  EXPECT_FALSE(isLineAfter(false));
  EXPECT_EQ(shapes.GetStrokeColor().value, CZR_Color(StandardColor::Black));

  shapes.SetFillColor(CZR_Color(StandardColor::Green));
  EXPECT_FALSE(isLineAfter(true));
  // Passing false gave a filled shape earlier; now the chosen empty fill must survive it.
  shapes.SetFillType(FillType::None);
  shapes.SetStrokeColor(CZR_Color(StandardColor::Blue));
  EXPECT_TRUE(isLineAfter(false));
}
