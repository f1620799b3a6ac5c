#include "draw/DrawPath.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "draw/CrowdedFill.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "geometry/VyrnPathList.h"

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

// How many pixels are clearly different.
int CountOthers(const CZR_Image& a, const CZR_Image& b) {
  int count = 0;
  for (long y = 0; y < 100; ++y) {
    for (long x = 0; x < 100; ++x) count += std::abs(a.GetAlphaAt(x, y) - b.GetAlphaAt(x, y)) > 40;
  }
  return count;
}
}  // namespace

TEST(DrawPath, ShowsTheSameAtEveryZoom) {
  CZR_VyrnPathList shapes;
  const CZR_VyrnPath& circle = shapes.AddCircle({-1, -1, 1, 1});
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

// Flowers of many petals, lines or curves, in views that show all of them, an edge, and a petal from very near.
TEST(DrawPath, LongOutlinesLookTheSameWithFewSegments) {
  for (const bool isCurved : {false, true}) {
    CZR_VyrnPath flower;
    const auto at = [](int i) {
      const double angle = i * 2 * M_PI / 60'000, radius = 40 + 8 * std::sin(12 * angle) + 0.01 * std::sin(997 * angle);
      return Point{50 + radius * std::cos(angle), 50 + radius * std::sin(angle)};
    };
    flower.MoveTo(at(0).x, at(0).y);
    for (int i = 3; i <= 60'000; i += 3) {
      const Point a = at(i - 2), b = at(i - 1), c = at(i);
      isCurved ? flower.CurveTo(a.x, a.y, b.x, b.y, c.x, c.y) : flower.LineTo(c.x, c.y);
    }
    flower.Close();
    flower.RecomputeBounds();
    for (const auto& [zoom, origin] : std::initializer_list<std::pair<double, Point>>{
             {1, {0, 0}}, {0.1, {40, 40}}, {8, {-600, -300}}, {20, {0, 0}}, {3'000, {-273'000, -150'000}}}) {
      for (const bool isStroked : {false, true}) {
        std::size_t segments = 0;
        const auto draw = [&](auto add) {
          CZR_DrawContext context;
          context.CreateSurface(100, 100, SurfaceKind::Argb);
          context.Translate(origin.x, origin.y);
          context.Scale(zoom, zoom);
          context.SetLineWidth(3 / zoom);
          context.SetLineJoin(1);  // pointed ones make spikes of turns that nobody sees
          add(context);
          isStroked ? context.Stroke() : context.Fill();
          return context.CreateImage();
        };
        const CZR_Image whole = draw([&](CZR_DrawContext& context) { ZR_AddPath(context, flower); });
        const CZR_Image seen =
            draw([&](CZR_DrawContext& context) { segments = ZR_AddSeenPath(context, flower, 3 / zoom); });
        EXPECT_LE(CountOthers(whole, seen), 8) << zoom << " " << isStroked << isCurved;
        EXPECT_LT(segments, 4'000u) << zoom;
      }
    }
  }
}

TEST(DrawPath, CrowdedOutlinesAreFilledAsOthers) {
  for (const int rule : {0, 1}) {
    for (const int scale : {1, 2}) {
      const auto draw = [&](bool isCrowded) {
        CZR_DrawContext context;
        context.CreateSurface(100, 100, SurfaceKind::Argb, scale);
        context.Translate(50, 50);
        context.Scale(2, 1.5);
        context.SetFillRule(rule);
        for (int star = 0; star < 3; ++star) {  // they overlap; one goes the other way, another lies half outside
          for (int i = 0; i < 7; ++i) {
            const double angle = i * 3 * 2 * M_PI / 7 * (star == 1 ? -1 : 1);
            const Point at{20 * std::cos(angle) + star * 12 - 5, 20 * std::sin(angle)};
            i == 0 ? context.MoveTo(at.x, at.y) : context.LineTo(at.x, at.y);
          }
          if (star == 0) context.ClosePath();
        }
        context.SetColorAlpha(0x102030, 0.9);
        if (isCrowded) {
          EXPECT_TRUE(ZR_FillCrowded(context));
        }
        context.Fill();  // no path is left
        return context.CreateImage();
      };
      const CZR_Image usual = draw(false), crowded = draw(true);
      EXPECT_GT(CountOthers(usual, Fill({}, 1, {})), 1'000);
      EXPECT_LE(CountOthers(usual, crowded), 3) << rule << scale;
    }
  }
}

// Of a row in which each pixel differs from the next, cairo keeps more than it may have made room for.
TEST(DrawPath, CrowdedStripesOfAPixelLeaveTheMemoryWhole) {
  for (long width = 65; width < 195; ++width) {
    for (double pitch = 1; pitch < 4; pitch += 0.25) {
      CZR_DrawContext context;
      context.CreateSurface(width, 60, SurfaceKind::Argb);
      for (double x = -5; x < double(width) + 5; x += pitch) {
        context.MoveTo(x, -5);
        context.LineTo(x + pitch / 2, -5);
        context.LineTo(x + pitch / 2 + 3, 70);
        context.LineTo(x + 3, 70);
        context.ClosePath();
      }
      ZR_CoarsenEdges(context, kCrowded);
      context.Fill();
      const CZR_Image stripes = context.CreateImage();
      ASSERT_GT(stripes.GetAlphaAt(30, 30) + stripes.GetAlphaAt(31, 30) + stripes.GetAlphaAt(32, 30), 0);
    }
  }
}

TEST(DrawPath, StrokesInPartsAreOneStroke) {
  CZR_VyrnPath path;
  path.MoveTo(10, 10);
  for (int i = 0; i < 100; ++i) path.LineTo(i % 2 ? 10 : 90, 10 + i * 0.8);
  path.CurveTo(90, 95, 50, 95, 10, 95);
  path.RecomputeBounds();
  for (const bool isClosed : {false, true}) {
    if (isClosed) path.Close();
    for (const int cap : {0, 1, 2}) {
      const auto draw = [&](auto stroke) {
        CZR_DrawContext context;
        context.CreateSurface(100, 100, SurfaceKind::Argb);
        context.SetLineWidth(2);
        context.SetLineCap(cap);
        ZR_AddPath(context, path);
        stroke(context);
        context.Stroke();  // no path is left
        return context.CreateImage();
      };
      const CZR_Image whole = draw([](CZR_DrawContext& context) { context.Stroke(); });
      const CZR_Image parts = draw([](CZR_DrawContext& context) { ZR_StrokeInParts(context); });
      EXPECT_EQ(CountOthers(whole, parts), 0) << isClosed << cap;
    }
  }
}
