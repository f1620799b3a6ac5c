// Outlines for tests, in units, and their measures.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <random>

#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "geometry/Lines.h"
#include "pathops/Inputs.h"

using Corners = std::vector<Point>;

inline void AddPolygon(CZR_VyrnObject& shape, const Corners& corners, PathEnd end = PathEnd::Close) {
  for (const Point at : corners) shape.GetPathList().LineTo(at.x, at.y);
  shape.GetPathList().EndPath(end);
}

inline ObjectPtr Polygon(const Corners& corners, PathEnd end = PathEnd::Close) {
  ObjectPtr shape = ZR_NewShape();
  AddPolygon(*shape, corners, end);
  return shape;
}
inline ObjectPtr OpenLine(const Corners& corners) { return Polygon(corners, PathEnd::Open); }

inline ObjectPtr Rect(double left, double top, double right, double bottom) {
  return Polygon({{left, top}, {right, top}, {right, bottom}, {left, bottom}});
}

inline ObjectPtr Circle(double x, double y, double radius, double hole = 0) {
  ObjectPtr shape = ZR_NewShape();
  for (const double r : {radius, hole}) {
    if (r > 0) shape->GetPathList().AddCircle({x - r, y - r, x + r, y + r});
  }
  return shape;
}

// Within 64 units. On a coarse grid, edges and corners are often shared.
inline ObjectPtr RandomShape(std::mt19937& random) {
  const unsigned grid = random() % 2 ? 4 : 640;
  const auto any = [&] { return double(random() % (grid + 1)) * 64 / grid; };
  ObjectPtr shape = ZR_NewShape();
  for (unsigned paths = 1 + random() % 3; paths > 0; --paths) {
    Corners corners(3 + random() % 6);
    for (Point& at : corners) at = {any(), any()};
    AddPolygon(*shape, corners);
  }
  return shape;
}

// ZR_THOROUGH=1 asks for the long runs.
inline int Rounds(int usual, int full) { return std::getenv("ZR_THOROUGH") ? full : usual; }

inline std::vector<const CZR_VyrnPath*> PathsOf(const CZR_VyrnObject* object) {
  std::vector<const CZR_VyrnPath*> paths;
  for (const CZR_VyrnObject* piece : object ? ZR_GetPieces(*object) : PieceList{}) {
    for (const auto& path : piece->GetRenderPathList(RenderFlags::All).GetPaths()) paths.push_back(path.get());
  }
  return paths;
}

// By the even-odd rule, of outlines that do not cross: each edge adds or takes the strip to the left of it.
inline double AreaOf(const CZR_VyrnObject* object) {
  std::vector<std::pair<Point, Point>> edges;  // downwards
  std::vector<double> heights;
  for (const CZR_VyrnPath* path : PathsOf(object)) {
    const Corners ring = path->IsClosed() ? path->Flatten({.step = 1, .apart = 0}) : Corners{};
    for (std::size_t i = 1; i < ring.size(); ++i) {
      edges.push_back(ring[i].y < ring[i - 1].y ? std::pair(ring[i], ring[i - 1]) : std::pair(ring[i - 1], ring[i]));
      heights.push_back(ring[i].y);
    }
  }
  std::ranges::sort(heights);
  double area = 0;
  for (std::size_t row = 1; row < heights.size(); ++row) {
    const double y = (heights[row - 1] + heights[row]) / 2;
    std::vector<double> xs;
    for (const auto& [a, b] : edges) {
      if (a.y < y && b.y > y) xs.push_back(a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y));
    }
    std::ranges::sort(xs);
    for (std::size_t i = 1; i < xs.size(); i += 2) area += (xs[i] - xs[i - 1]) * (heights[row] - heights[row - 1]);
  }
  return area;
}

inline double LengthOf(const CZR_VyrnObject* object) {
  double length = 0;
  for (const CZR_VyrnPath* path : PathsOf(object)) length += path->GetLength();
  return length;
}

inline void ExpectBounds(const CZR_VyrnObject* object, const CZR_DoubleRect& expected, double within = 0.1) {
  ASSERT_TRUE(object);
  const CZR_DoubleRect& box = object->GetBounds();
  EXPECT_NEAR(box.left, expected.left, within);
  EXPECT_NEAR(box.top, expected.top, within);
  EXPECT_NEAR(box.right, expected.right, within);
  EXPECT_NEAR(box.bottom, expected.bottom, within);
}

// How much of each pixel of a square cairo covers: by filling, or with a width by a round stroke.
inline std::vector<int> Coverage(const CZR_VyrnObject* object, int side, double strokeWidth = 0) {
  CZR_DrawContext context;
  context.CreateSurface(side, side, SurfaceKind::Mask);
  for (const CZR_VyrnPath* path : PathsOf(object)) ZR_AddPath(context, *path);
  context.Fill(true);
  context.SetLineWidth(strokeWidth);
  context.SetLineJoin(1);
  context.Stroke();
  context.Flush();
  std::vector<int> pixels;
  for (int y = 0; y < side; ++y) {
    const std::uint8_t* row = context.GetPixelData() + y * context.GetStride();
    pixels.insert(pixels.end(), row, row + side);
  }
  return pixels;
}

// The tree in short: names, and members in brackets.
inline std::string Tree(const CZR_VyrnObject& object) {
  std::string text = object.GetName().value;
  if (!object.IsGroup()) return text;
  text += object.GetKind() == ObjectKind::Folder ? "{" : "[";
  for (const ObjectPtr& child : object.GetChildren())
    text += Tree(*child) + (child == object.GetChildren().back() ? "" : ",");
  return text + (object.GetKind() == ObjectKind::Folder ? "}" : "]");
}

// A folder on no page to work in.
struct Bench {
  CZR_VyrnObject* Add(ObjectPtr object, const char* name = "") {
    object->SetName(name);
    return folder->AddChild(std::move(object));
  }
  ObjectList All() const { return ZR_GetMembers(*folder); }

  ObjectPtr folder = ZR_NewContainer(ObjectKind::Folder);
};
