/*
 * Checks how a path list builds, closes, copies, transforms and hands over its paths, and that its
 * bounds keep up. Nodes have a position and an original: TransformFromOriginals computes positions
 * from the originals and leaves those alone, while Translate moves both. Builder calls add to a
 * current path until MoveTo or EndPath ends it. The last tests replace a many-sided polygon by a
 * few curves, and make nodes on threads that end before the nodes are used.
 */
#include "tests/geometry/Paths.h"

#include <gtest/gtest.h>

#include <thread>

using testing::ElementsAre;

TEST(PathList, TheBuilderStartsClosesAndHandsOver) {
  TestOwner owner;
  CZR_VyrnPathList list(&owner);
  // A curve needs a path to continue. With none begun it adds nothing, as the bounds below show:
  // they end at 0.4 and not at 3. The LineTo after it starts the path.
  list.CurveTo(1, 1, 2, 2, 3, 3);
  list.LineTo(0, 0);
  list.LineTo(10, 0);
  list.LineTo(0.3, 0.4);
  // The last node is hypot(0.3, 0.4) = 0.5 from the first, near enough to count as meeting.
  list.MoveTo(PathEnd::CloseIfMeeting, 50, 60);
  EXPECT_TRUE(list.GetPath(0)->IsClosed());
  EXPECT_EQ(owner.told, 1);
  // Detaching takes the path just begun out of the list, so EndPath has nothing to end and (50,
  // 60) never enters the bounds.
  EXPECT_EQ(list.DetachCurrentPath()->GetFirstPoint()->position, (Point{50, 60}));
  EXPECT_EQ(list.EndPath(PathEnd::Close), nullptr);
  EXPECT_EQ(list.GetNodeBounds(), (CZR_DoubleRect{0, 0, 10, 0.4}));

  CZR_VyrnPath& rect = list.AddRect({1, 2, 30, 40});
  EXPECT_THAT(Positions(rect), ElementsAre(Point{1, 2}, Point{30, 2}, Point{30, 40}, Point{1, 40}, Point{1, 2}));
  // The point that repeats the start to close the path is in GetPoints but is not counted as a
  // node.
  EXPECT_EQ(rect.GetNodeCount(), 4u);
  EXPECT_EQ(list.GetCurveBounds(), (CZR_DoubleRect{0, 0, 30, 40}));
  EXPECT_TRUE(list.RemovePath(rect));
  // Removing a path must shrink the bounds again, and an empty list has the zero rectangle.
  EXPECT_EQ(list.GetCurveBounds(), (CZR_DoubleRect{0, 0, 10, 0.4}));
  EXPECT_TRUE(list.RemovePath(*list.GetPath(0)));
  EXPECT_EQ(list.GetCurveBounds(), CZR_DoubleRect{});
}

TEST(PathList, RoundShapesStayInTheirBox) {
  CZR_VyrnPathList list;
  // A circle takes its diameter from the width, here 2, and is centred on the box, so it reaches
  // 0.5 above and below it.
  EXPECT_EQ(list.AddCircle({0, 0, 2, 1}).GetCurveBounds(), (CZR_DoubleRect{0, -0.5, 2, 1.5}));
  EXPECT_EQ(list.AddEllipse({10, 0, 30, 8}).GetCurveBounds(), (CZR_DoubleRect{10, 0, 30, 8}));
  // Radii beyond half the side are cut down: 99 becomes 5 in height, hence the first point at (0,
  // 5).
  const CZR_VyrnPath& pill = list.AddRoundedRect({0, 0, 40, 10}, 99, 99);
  EXPECT_EQ(pill.GetCurveBounds(), (CZR_DoubleRect{0, 0, 40, 10}));
  EXPECT_EQ(pill.GetFirstPoint()->position, (Point{0, 5}));
}

TEST(PathList, BoxesFollowCurvesAndTransforms) {
  CZR_VyrnPathList list;
  list.MoveTo(PathEnd::Open, 0, 0);
  list.CurveTo(0, 10, 10, 10, 10, 0);
  CZR_VyrnPath& path = *list.EndPath(PathEnd::Open);
  list.RecomputeBounds();
  EXPECT_EQ(list.GetNodeBounds(), (CZR_DoubleRect{0, 0, 10, 10}));
  // Handles at y = 10 pull the curve to 0.75 * 10 = 7.5. Node bounds include the handles, curve
  // bounds follow the line.
  EXPECT_EQ(list.GetCurveBounds(), (CZR_DoubleRect{0, 0, 10, 7.5}));

  // The shift of 3e-6 in x is rounded away, so the first point is at exactly 0.
  list.TransformFromOriginals(CZR_Matrix::Affine(2, 0, 0, 2, 3e-6, 5));
  EXPECT_EQ(path.GetFirstPoint()->position, (Point{0, 5}));
  EXPECT_EQ(path.GetFirstPoint()->original, Point{});
  EXPECT_EQ(list.GetOriginalBounds(), (CZR_DoubleRect{0, 0, 10, 7.5}));
  list.Translate(1, 1);
  EXPECT_EQ(path.GetFirstPoint()->original, (Point{1, 1}));
  // 7.5 * 2 + 5 from the matrix, and 1 from Translate.
  EXPECT_DOUBLE_EQ(list.GetCurveBounds().bottom, 21);
}

TEST(PathList, CopiesAreMadeOfTheWantedPositionsAlsoFromItself) {
  CZR_VyrnPathList list;
  list.AddRect({0, 0, 10, 10});
  list.TransformFromOriginals(CZR_Matrix::Scaling(2, 3));
  // The list is its own source, so copying must stop at the paths it had before, or it would go on
  // with its own copies.
  list.AddPathCopies(list, PathCopy::ResetOriginals);
  ASSERT_EQ(list.GetPaths().size(), 2u);
  // The copy's original is the scaled corner, 10 * 2 and 10 * 3, and no longer (10, 10).
  EXPECT_EQ(list.GetPath(1)->GetPoints()[2]->original, (Point{20, 30}));
  EXPECT_TRUE(list.GetPath(1)->IsClosed());
  CZR_VyrnPathList target;
  list.MovePathsTo(target);
  EXPECT_TRUE(list.GetPaths().empty());
  EXPECT_EQ(target.GetPath(1)->GetList(), &target);
  EXPECT_EQ(target.GetCurveBounds(), (CZR_DoubleRect{0, 0, 20, 30}));
  const auto before = target.GetPath(0)->Clone(PathPositions::Original);
  EXPECT_EQ(before->GetPoints()[2]->position, (Point{10, 10}));
  EXPECT_EQ(before->GetCurveBounds(), (CZR_DoubleRect{0, 0, 10, 10}));
}

TEST(PathList, APolygonClosesAndIsFittedWithAFewCurves) {
  const std::function<void(CZR_VyrnPathList&)> fittings[] = {&CZR_VyrnPathList::SmoothPaths,
                                                             [](CZR_VyrnPathList& list) { list.FitCurves(0.2); }};
  for (const auto& fit : fittings) {
    CZR_VyrnPathList list;
    list.MoveTo(PathEnd::Open, 100, 0);
    for (int i = 1; i <= 180; ++i)
      list.LineTo(100 * std::cos(i * std::numbers::pi / 90), 100 * std::sin(i * std::numbers::pi / 90));
    list.MoveTo(PathEnd::Open, 0, 0);
    list.LineTo(10, 0);
    list.EndPath(PathEnd::Open);
    EXPECT_EQ(list.CloseTouchingPaths(), 1u);

    fit(list);
    const CZR_VyrnPath& circle = *list.GetPath(0);
    EXPECT_TRUE(circle.IsClosed());
    EXPECT_FALSE(list.GetPath(1)->IsClosed());
    EXPECT_LT(circle.GetPointCount(), 60u);
    const auto samples = circle.Resample({.step = 2});
    EXPECT_TRUE(samples->IsClosed());
    // The circumference of about 628 gives some 314 samples at a step of 2.
    EXPECT_GT(samples->GetPointCount(), 250u);
    for (const Point at : Positions(*samples)) EXPECT_NEAR(std::hypot(at.x, at.y), 100, 1);
  }
}

TEST(PathPoint, NodesOutliveTheThreadThatMadeThemAndAreUsedAgain) {
  CZR_VyrnPathList list;
  for (int round = 0; round < 5; ++round) {
    // Joining at once means that the list is used by one thread at a time, while its nodes come
    // from a thread that has ended.
    std::jthread([&] {
      for (int i = 0; i < 3000; ++i) list.AddRect({0, 0, 1.0 + i, 1});
    }).join();
    // 3000 rectangles have five points each, the closing one included. The last is 1 + 2999 = 3000
    // wide.
    EXPECT_EQ(list.GetPointCount(), 15000u);
    EXPECT_EQ(list.GetPath(2999)->GetPoints()[2]->position, (Point{3000, 1}));
    list.Clear();
  }
}
