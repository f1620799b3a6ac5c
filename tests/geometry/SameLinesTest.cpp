/*
 * Checks which paths ZR_FindRepeated marks as repeating an earlier one. Its answer has one flag
 * for each path in the given order, and the first of several equal paths stays unmarked. The
 * helpers put polygons with varied starts, directions and nodes into a list, and Find refreshes
 * the bounds before it asks.
 */
#include "geometry/SharedLines.h"

#include <gmock/gmock.h>

#include "geometry/VyrnPathList.h"

namespace {

using testing::ElementsAre;

constexpr double kStep = 96. / 1016;

// From that node on, backwards or not, with as many nodes between the corners.
void AddPolygon(CZR_VyrnPathList& paths, std::vector<Point> corners, int from = 0, bool backwards = false,
                int between = 0, Point by = {}) {
  // Reversing comes first, so from counts in the reversed order.
  if (backwards) std::ranges::reverse(corners);
  std::ranges::rotate(corners, corners.begin() + from);
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Point start = corners[i] + by, way = corners[(i + 1) % corners.size()] + by - start;
    // k = 0 is the corner itself and the next corner is left to the next turn, so no node is
    // doubled. With 4 between, nodes stand at fifths of the side.
    for (int k = 0; k <= between; ++k) {
      const Point at = start + way * (k / (between + 1.));
      paths.LineTo(at.x, at.y);
    }
  }
  paths.EndPath(PathEnd::Close);
}

std::vector<bool> Find(const CZR_VyrnPathList& paths) {
  std::vector<const CZR_VyrnPath*> all;
  for (const auto& path : paths.GetPaths()) path->RecomputeBounds(), all.push_back(path.get());
  return ZR_FindRepeated(all, kStep);
}

}  // namespace

TEST(SameLines, AreFoundWhereverTheyBeginAndWhateverNodesTheyHave) {
  const std::vector<Point> corners{{0, 0}, {300, 20}, {250, 200}, {120, 90}, {10, 170}};
  CZR_VyrnPathList paths;
  AddPolygon(paths, corners);
  AddPolygon(paths, corners);
  AddPolygon(paths, corners, 2);
  AddPolygon(paths, corners, 3, true);
  // Shifted by about 0.07, which is within kStep of about 0.094; the 0.2 of the next one is not.
  AddPolygon(paths, corners, 1, true, 4, {0.05, 0.05});
  AddPolygon(paths, corners, 0, false, 0, {0.2, 0});  // beside it
  std::vector<Point> other = corners;
  // This corner lies inside the polygon's box, so equal bounds alone must not make a repeat.
  other[3].x += 1;  // in the same box
  AddPolygon(paths, other);
  EXPECT_THAT(Find(paths), ElementsAre(false, true, true, true, true, false, false));
}

TEST(SameLines, CurvesOpenLinesAndHoles) {
  CZR_VyrnPathList paths;
  const CZR_DoubleRect box{100, 100, 400, 400};
  paths.AddCircle(box);
  CZR_VyrnPath& turned = paths.AddCircle(box);  // begins elsewhere, between the other one's nodes
  CZR_Matrix turn;
  turn.RotateAbout(25, {250, 250});
  turned.TransformOriginals(turn);
  // Turning the originals does not set the positions, so they are computed from them with a matrix
  // that changes nothing.
  turned.TransformFromOriginals(CZR_Matrix());
  paths.AddRect(box);
  // The second line is the first one backwards and counts as a repeat; the third ends 1 short and
  // does not.
  for (const auto& [from, to] : {std::pair(10., 50.), {50., 10.}, {10., 49.}}) {
    paths.MoveTo(PathEnd::Open, from, 5);
    paths.LineTo(to, 5);
  }
  paths.EndPath(PathEnd::Open);
  for (const double last : {9., 9., 8.}) {
    // All three cover the same line from 1 to 10. With pierce set the nodes matter too, so the one
    // with 8 in place of 9 is no repeat.
    for (const double x : {1., 5., last, 10.}) paths.LineTo(x, 0);
    paths.EndPath(PathEnd::Open)->pierce = true;
  }
  EXPECT_THAT(Find(paths), ElementsAre(false, true, false, false, true, false, false, true, false));
}
