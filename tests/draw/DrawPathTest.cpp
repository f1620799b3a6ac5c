#include "draw/DrawPath.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "geometry/VyrnPath.h"

namespace {
// The alpha of the pixels that a path covers in a view of 100 x 100 pixels.
CZR_Image Fill(const CZR_VyrnPath& path, double zoom, Point origin) {
  CZR_DrawContext context;
  context.CreateSurface(100, 100, SurfaceKind::Argb);
  context.Translate(origin.x, origin.y);
  context.Scale(zoom, zoom);
  ZR_AddPath(context, path);
  context.Fill();
  return context.CreateImage();
}
}  // namespace

TEST(DrawPath, ShowsTheSameAtEveryZoom) {
  CZR_VyrnPath circle;
  circle.AddCircle({-1, -1, 1, 1});
  circle.Close();
  for (const double radius : {1e3, 1e5, 3e6, 1e7, 1e9, 1e12}) {
    const CZR_Image rim = Fill(circle, radius, {50 - radius, 50});  // its rightmost point lies in the middle
    EXPECT_EQ(rim.GetAlphaAt(40, 50), 255) << radius;
    EXPECT_EQ(rim.GetAlphaAt(60, 50), 0) << radius;
    EXPECT_EQ(rim.GetAlphaAt(0, 0), 255) << radius;
    EXPECT_EQ(Fill(circle, radius, {0, 0}).GetAlphaAt(99, 99), 255) << radius;
    EXPECT_EQ(Fill(circle, radius, {-3 * radius, 0}).GetAlphaAt(50, 50), 0) << radius;
  }
}

TEST(DrawPath, CutsSlantedLinesWhereTheyLeave) {
  CZR_VyrnPath triangle;
  triangle.MoveTo(-1e9, -1e9);
  triangle.LineTo(1e9, 1e9);
  triangle.LineTo(-1e9, 1e9);
  triangle.Close();
  const CZR_Image image = Fill(triangle, 1, {0, 0});
  EXPECT_EQ(image.GetAlphaAt(20, 60), 255);
  EXPECT_EQ(image.GetAlphaAt(60, 20), 0);
}

TEST(DrawPath, LeavesOutWhatIsNoNumber) {
  CZR_VyrnPath path;
  path.MoveTo(0, 0);
  path.LineTo(std::numeric_limits<double>::quiet_NaN(), 10);
  path.LineTo(std::numeric_limits<double>::infinity(), 50);
  path.RecomputeBounds();
  Fill(path, 1, {0, 0});
}
