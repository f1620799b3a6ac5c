/*
 * Checks how sub-paths are turned into points and how a position is matched to their lines, areas
 * and nodes. Shapes come from Polyline as lone paths or from a list's builder calls. Expected
 * points and distances are exact unless IsAt allows for rounding. Where a test moves a path by
 * itself, it has the list recompute its bounds before the next call.
 */
#include <gtest/gtest.h>

#include "tests/geometry/Paths.h"

using testing::ElementsAre;
using testing::SizeIs;

TEST(PathFlatten, SplitsAndLeavesOutWhatIsTooClose) {
  const auto line = Polyline({{0, 0}, {12, 0}, {12, 4}, {12.4, 4.4}, {20, 4}});
  // The step counts before the factor, so points are 5 * 2 = 10 apart in the result. Steps begin
  // anew at a kept corner: 24 is followed by 34 and then the end at 40. The node at (12.4, 4.4) is
  // about 0.57 from the one before it and is dropped.
  EXPECT_THAT(
      line->Flatten({.step = 5, .factor = 2, .splitLines = true}),
      ElementsAre(Point{0, 0}, Point{10, 0}, Point{20, 0}, Point{24, 0}, Point{24, 8}, Point{34, 8}, Point{40, 8}));
  EXPECT_THAT(line->Flatten({}), ElementsAre(Point{0, 0}, Point{12, 0}, Point{12, 4}, Point{20, 4}));
  EXPECT_THAT(Polyline({{0, 0}, {0.4, 0.4}})->Flatten({}), SizeIs(1));
  EXPECT_EQ(Polyline({{0, 0}, {10.3, 0}})->Flatten({.splitLines = true}).back(), (Point{10.3, 0})) << "a corner";
  // Length divided by step would be a count beyond any integer type, so the number of points needs
  // an upper limit.
  EXPECT_LT(Polyline({{0, 0}, {1e300, 0}})->Flatten({.splitLines = true}).size(), 2'000'000u);
}

TEST(PathFlatten, CurvesBecomeStepsOfTheirLength) {
  const auto curve = Polyline({{0, 0}});
  curve->CurveTo(10, 0, 20, 0, 30, 0);
  // The handles divide the 30 units evenly, so the steps fall at thirds. Inner points are computed
  // and compared loosely, while both ends must be the nodes' own values.
  EXPECT_THAT(curve->Flatten({.step = 10}),
              ElementsAre(Point{0, 0}, IsAt(Point{10, 0}), IsAt(Point{20, 0}), Point{30, 0}));
  // Handles that lie on the end nodes make the curve straight, and without splitLines a straight
  // one gets no points in between.
  curve->GetPoints()[1]->position = {0, 0};
  curve->GetPoints()[2]->position = {30, 0};
  EXPECT_THAT(curve->Flatten({.step = 10}), SizeIs(2)) << "a line";
  CZR_VyrnPathList list;
  const CZR_VyrnPath& circle = list.AddCircle({0, 0, 200, 200});
  for (const double step : {1.1, 3.0, 11.0, 40.0, 400.0}) {
    // A quarter of this circle is 157.08 long. Each of the four curves gets as many whole steps as
    // fit, but at least one: a step of 40 gives 3 and so 13 points, 400 still gives 5.
    EXPECT_THAT(circle.Flatten({.step = step}), SizeIs(1 + 4 * std::max(1, int(157.1 / step)))) << step;
  }
}

TEST(PathHit, TheNearestSegmentWins) {
  CZR_VyrnPathList list;
  list.AddRect({0, 0, 100, 100});
  list.MoveTo(PathEnd::Open, 200, 0);
  list.CurveTo(200, 100, 300, 100, 300, 0);
  list.EndPath(PathEnd::Open);
  // Two edges are near this corner, the right one at a distance of 2 and the top one at 3.
  const auto corner = list.FindNearestHit({98, 3});
  ASSERT_TRUE(corner);
  EXPECT_EQ(corner->segment.start->position, (Point{100, 0}));
  EXPECT_EQ(corner->distance, 2);
  const auto curve = list.FindNearestHit({250, 80});
  ASSERT_TRUE(curve && curve->segment.IsCurve());
  EXPECT_THAT(curve->point, IsAt(Point{250, 75}));
  // The curve's highest value is y = 75, which is 5 away from the position, just out of reach of
  // 4.9.
  EXPECT_FALSE(list.FindNearestHit({250, 80}, 4.9));
  EXPECT_FALSE(list.HitOutline({250, 80}, 4));
  // With 0.5 as third argument the reach of 4 covers a distance of 5, as 4 / 0.5 = 8 would.
  EXPECT_TRUE(list.HitOutline({250, 80}, 4, 0.5));
  // The open path is a single curve, which is therefore its last segment, and the rectangle is far
  // away.
  EXPECT_FALSE(list.HitOutline({250, 80}, 4, 0.5, PathHitFlags::SkipLastSegment));
}

TEST(PathHit, AFrameIsHitBetweenItsOutlines) {
  CZR_VyrnPathList list;
  list.AddRect({0, 0, 100, 100});
  list.AddRect({30, 30, 70, 70});
  // Inside one outline is a hit, inside both is the hole. SkipInner disregards the inner outline
  // and so fills the hole.
  EXPECT_TRUE(list.HitTest({10, 50}));
  EXPECT_FALSE(list.HitTest({50, 50}));
  EXPECT_TRUE(list.HitTest({50, 50}, 4, PathHitFlags::SkipInner));
  EXPECT_FALSE(list.HitTest({10, 50}, 4, PathHitFlags::OutlineOnly));
  EXPECT_TRUE(list.HitTest({67, 50}, 4, PathHitFlags::OutlineOnly));
  // The top edge belongs to the shape and the bottom edge does not, so two shapes stacked edge to
  // edge do not both claim the border.
  EXPECT_TRUE(list.GetPath(0)->ContainsPoint({50, 0}));
  EXPECT_FALSE(list.GetPath(0)->ContainsPoint({50, 100}));
}

TEST(PathHit, InnerSubPathsAreFoundMarkedAndLeftOut) {
  TestOwner owner;
  CZR_VyrnPathList list(&owner);
  list.AddRect({30, 30, 70, 70});
  EXPECT_TRUE(list.HitTest({50, 50}, 4, PathHitFlags::SkipInner));
  EXPECT_EQ(list.GetPath(0)->kind, PathKind::Only);
  // The first path was alone when its kind was set. Now it lies within this one, so an answer kept
  // from before would be wrong.
  list.AddRect({0, 0, 100, 100});
  list.AddRect({90, 90, 110, 110});
  list.AddCircle({40, 40, 60, 60});
  std::vector<CutPath> paths;
  list.AddPathsTo(paths, true);
  // The rectangle at 90 to 110 merely overlaps a corner and stays. The first rectangle and the
  // circle inside it are left out.
  ASSERT_THAT(paths, SizeIs(2));
  EXPECT_EQ(paths[0].path, list.GetPath(1));
  EXPECT_EQ(paths[0].color, CZR_Color(StandardColor::Red));
  CZR_VyrnPathList outer;
  outer.AddPathCopies(list);
  outer.RemoveInnerPaths();
  EXPECT_THAT(outer.GetPaths(), SizeIs(2));
  // At x = 240 to 260 the circle is inside nothing, so just the first rectangle is removed.
  list.GetPath(3)->Translate(200, 0);
  list.RecomputeBounds();
  list.RemoveInnerPaths();
  EXPECT_THAT(list.GetPaths(), SizeIs(3)) << "one was moved out";
}

TEST(PathHit, SeparateEdgesOnOneLineDoNotCross) {
  const auto edges = Polyline({{0, 0}, {10, 0}, {10, -10}, {40, -10}});
  // Both lie on y = 0, but 20 to 30 has nothing in common with 0 to 10. Being on the same line
  // must not count as crossing; sharing 5 to 10 does.
  EXPECT_FALSE(edges->IntersectsPath(*Polyline({{20, 0}, {30, 0}})));
  EXPECT_TRUE(edges->IntersectsPath(*Polyline({{5, 0}, {30, 0}})));
  EXPECT_TRUE(edges->IntersectsPath(*Polyline({{5, -5}, {5, 5}})));
}

TEST(PathHit, AThinBoxIsAsWideAsAFinger) {
  CZR_VyrnPathList list;
  list.AddPath(Polyline({{50, 0}, {50, 100}}));
  // The path's box has no width, so some is added: 0.9 beside it is a hit, 2 is not. The slack of
  // 3 then widens it in x alone, and y = 101 stays outside.
  EXPECT_TRUE(list.BoxHit({50.9, 50}, {}));
  EXPECT_FALSE(list.BoxHit({52, 50}, {}));
  EXPECT_TRUE(list.BoxHit({52, 50}, {3, 0}));
  EXPECT_FALSE(list.BoxHit({50, 101}, {3, 0}));
}

TEST(PathHit, SearchesFindTheNodesThatCount) {
  CZR_VyrnPathList list;
  const CZR_VyrnPath& circle = list.AddCircle({0, 0, 100, 100});
  const CZR_VyrnPathPoint* handle = circle.GetPoints()[1];
  // A closed path's first and last nodes share this place. The last one is reported, and SkipLast
  // does not give the first one instead.
  EXPECT_EQ(list.FindPointAt({0, 50}, PointSearch::All), circle.GetLastPoint());
  EXPECT_EQ(list.FindPointAt({0, 50}, PointSearch::SkipLast), nullptr);
  EXPECT_EQ(list.FindPointAt(handle->position, PointSearch::All), handle);
  EXPECT_EQ(list.FindPointAt(handle->position, PointSearch::SelectedHandles), nullptr);
  // Four and not five, as the place where the circle closes counts once.
  EXPECT_THAT(list.CollectPointsInRect({0, 0, 100, 100}, PointSearch::AnchorsOnly), SizeIs(4));
  EXPECT_EQ(list.FindNearestPoint({6, 50}, PointSearch::All), circle.GetLastPoint());
  // Every node is at least 50 from the centre, so the search has a limit somewhere between 6 and
  // 50.
  EXPECT_EQ(list.FindNearestPoint({50, 50}, PointSearch::All), nullptr);
}
