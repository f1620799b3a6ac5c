#include <gtest/gtest.h>

#include <filesystem>

#include "core/files/WriteResult.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "draw/VyrnGradient.h"

TEST(Gradient, KeepsItsStopsInOrder) {
  CZR_VyrnGradient gradient;
  EXPECT_EQ(gradient.InsertStopAt(0.5f), 1u);
  EXPECT_EQ(gradient.GetStops()[1].m_color.GetPacked(), 0xFF7F7F7Fu);
  EXPECT_EQ(gradient.AddStop(CZR_Color(0x0000FFu), 0.5f, 0.25f), 1u);
  EXPECT_EQ(gradient.InsertStopAt(-1), 0u);
  EXPECT_EQ(gradient.GetStops()[0].m_color.GetPacked(), 0xFF000000u);
  EXPECT_EQ(gradient.RemoveStop(0), 0u);
  EXPECT_EQ(gradient.RemoveStop(1), 0u);
  EXPECT_EQ(gradient.RemoveStop(1), 0u);
  EXPECT_EQ(gradient.GetStops().size(), 2u);
  gradient.ClearStops();
  EXPECT_EQ(gradient.InsertStopAt(0.5f), 0u);
}

TEST(Gradient, FollowsDragsAndPutsThemBack) {
  CZR_VyrnGradient gradient;
  gradient.m_nType = CZR_VyrnGradient::kRadial;
  gradient.FitToRect(CZR_Rect{10, 20, 31, 41});
  EXPECT_EQ(gradient.m_displayed, (GradientPoints{{20, 30}, {20, 30}, {20, 30}, {31, 30}}));
  const auto before = gradient.SaveTransformState();
  gradient.Transform(CZR_Matrix::Scaling(2, 2), true);
  gradient.Transform(CZR_Matrix::Translation(5, 0), false);
  EXPECT_EQ(gradient.m_displayed.GetEndRadius(), 22);
  EXPECT_EQ(gradient.m_displayed.start, (Point{45, 60}));
  EXPECT_EQ(gradient.m_applied.start, (Point{40, 60}));
  gradient.RestoreTransformState(before);
  EXPECT_EQ(gradient.m_displayed.end, (Point{20, 30}));
}

TEST(Gradient, PaintsItsRamp) {
  CZR_DrawContext context;
  ASSERT_TRUE(context.CreateSurface(100, 1, SurfaceKind::Argb));
  CZR_VyrnGradient gradient;
  gradient.SetStartEndStops(CZR_Color(0x0000FFu), CZR_Color(0x00FF00u), 1, 0);
  gradient.Draw(context, {0, 0, 100, 1}, true);
  const CZR_Image image = context.CreateImage();
  EXPECT_NEAR(image.GetAlphaAt(25, 0), 191, 2);
  EXPECT_NEAR(image.GetPixelAddress(0, 0)[0], 254, 2);
  EXPECT_EQ(gradient.m_displayed, GradientPoints{});
}

TEST(Gradient, ComesBackFromItsFile) {
  const CZR_Path path(std::string(testing::TempDir() + "ramp.grad"));
  CZR_VyrnGradient gradient, read;
  gradient.m_strName = "a \"b\" & c";
  gradient.m_nType = CZR_VyrnGradient::kRadial;
  gradient.AddStop(CZR_Color(0xFF0000u), 1 / 3.0f, 0.1f);
  ASSERT_TRUE(gradient.SaveToFile(path));
  ASSERT_TRUE(read.LoadFromFile(path));
  EXPECT_EQ(read, gradient);
  EXPECT_EQ(read.m_strName, gradient.m_strName);
  std::filesystem::resize_file(path.GetPath().c_str(), 60);
  EXPECT_FALSE(read.LoadFromFile(path));
  EXPECT_EQ(read, gradient);
  std::filesystem::remove(path.GetPath().c_str());
}
