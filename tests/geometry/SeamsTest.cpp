/*
 * Checks that ZR_PartSeams takes a path drawn in one stroke apart where it runs out and back along
 * the same line. The seam disappears and the outlines it joined become closed paths of their own
 * in the same list. Order is left open, so the results are compared by widths, boxes and total
 * length.
 */
#include "geometry/Seams.h"

#include "tests/geometry/Paths.h"

// A frame around two windows, drawn in one stroke; its seam to the second one has a corner.
TEST(Seams, AreNotCut) {
  CZR_VyrnPathList list;
  // Close adds the way from (10, 10) back to (0, 0), the second pass over the first seam. The
  // other seam runs along the first window's top edge from 10 to 30, so that stretch is passed
  // three times and must remain once.
  list.AddPath(Polyline({{0, 0},
                         {90, 0},
                         {90, 50},
                         {0, 50},
                         {0, 0},
                         {10, 10},
                         {10, 40},
                         {30, 40},
                         {30, 10},
                         {10, 10},
                         {50, 10},
                         {50, 20},
                         {50, 40},
                         {80, 40},
                         {80, 20},
                         {50, 20},
                         {50, 10},
                         {10, 10}}))
      .Close();
  list.AddPath(Polyline({{100, 0}, {110, 0}, {110, 10}})).Close();
  list.AddPath(Polyline({{0, 60}, {90, 60}, {0, 60}}));  // open: a line that was meant
  ZR_PartSeams(list);
  std::vector<double> widths;
  for (const auto& path : list.GetPaths()) {
    // The line at y = 60 also runs back over itself, but as an open path it has to stay whole and
    // open.
    EXPECT_EQ(path->IsClosed(), path->GetNodeBounds().top < 60);
    widths.push_back(path->GetNodeBounds().Width());
  }
  EXPECT_THAT(widths, testing::UnorderedElementsAre(90, 20, 30, 10, 90));
  double length = 0;
  for (const auto& path : list.GetPaths()) length += path->GetLength();
  // The frame, the two windows, the triangle's two sides and its slanted one, and the open line
  // there and back. The seams add nothing.
  EXPECT_NEAR(length, 280 + 100 + 100 + 20 + std::sqrt(200) + 180, 1e-6);
}

// The way back may have other corners, and a line may lead out and back to nowhere.
TEST(Seams, AreFoundWhereLinesCoverEachOtherInPart) {
  CZR_VyrnPathList list;
  // The line to (60, -9) leads out and straight back. The seam from (0, 60) to (30, 60) has an
  // extra node at (10, 60) on its way back, so comparing node with node would miss it.
  list.AddPath(Polyline({{0, 0},
                         {60, 0},
                         {60, -9},
                         {60, 90},
                         {0, 90},
                         {0, 60},
                         {30, 60},
                         {30, 70},
                         {50, 70},
                         {50, 20},
                         {30, 20},
                         {30, 60},
                         {10, 60},
                         {0, 60}}))
      .Close();
  ZR_PartSeams(list);
  std::vector<CZR_DoubleRect> boxes;
  for (const auto& path : list.GetPaths()) {
    // Narrow leftovers do not matter here. That the frame's box begins at 0 and not at -9 shows
    // that the spur is no longer part of it.
    if (path->GetNodeBounds().Width() > 1) boxes.push_back(path->GetNodeBounds());
  }
  EXPECT_THAT(boxes, testing::UnorderedElementsAre(CZR_DoubleRect{0, 0, 60, 90}, CZR_DoubleRect{30, 20, 50, 70}));
}
