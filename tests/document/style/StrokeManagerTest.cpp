#include "document/style/VyrnStrokeManager.h"

#include <gtest/gtest.h>

#include <cmath>

#include "draw/DrawContext.h"
#include "draw/Image.h"

TEST(StrokeManager, KeepsTheUsersPatterns) {
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("strokes-of-a-test");
  folder.DeleteFile();
  CZR_VyrnStrokeManager manager(folder);
  EXPECT_FALSE(manager.LoadCustom());
  const CZR_VyrnStrokePattern read({6, 3}), custom({6, 3, 0.123456789}, true);
  EXPECT_EQ(manager.Share(read), manager.GetAt(2));
  EXPECT_EQ(manager.Share(CZR_VyrnStrokePattern({7, 7})), nullptr);
  const DashPtr added = manager.Share(custom);
  EXPECT_EQ(manager.Share(custom), added);
  EXPECT_EQ(manager.Share(CZR_VyrnStrokePattern({6, 3, 0.123457}, true)), added) << "as projects have it";
  EXPECT_EQ(manager.IndexOf(added), 6u);
  EXPECT_TRUE(manager.SaveCustom());

  CZR_VyrnStrokeManager next(folder);
  EXPECT_TRUE(next.LoadCustom());
  EXPECT_EQ(next.GetPatterns().size(), 7u);
  EXPECT_EQ(*next.GetAt(6), custom);
  folder.DeleteFile();
}

TEST(StrokeManager, ShowsAPatternInLists) {
  CZR_DrawContext context;
  context.CreateSurface(40, 9, SurfaceKind::Argb);
  context.SetGray(0);
  ZR_DrawStrokePattern(context, CZR_VyrnStrokePattern({6, 3}), context.GetRect());
  const CZR_Image image = context.CreateImage();
  std::string row;
  for (long x = 0; x < 22; ++x) row += image.GetAlphaAt(x, 4) ? '#' : ' ';
  EXPECT_EQ(row, "    ######   ######   ");
  for (const double none : {0.0, -2.0, HUGE_VAL, std::nan("")}) {
    EXPECT_EQ(CZR_VyrnStrokePattern({3, 1, 2, none, 7}), CZR_VyrnStrokePattern({3, 1, 2, 2}));
    EXPECT_TRUE(CZR_VyrnStrokePattern({none, 5}).IsSolid());
  }
}
