// Outlines cut up, and joined again.
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/VyrnNodeSelection.h"
#include "pathops/Crop.h"
#include "pathops/DoubleLines.h"
#include "pathops/Join.h"
#include "pathops/Knife.h"
#include "pathops/Split.h"
#include "tests/pathops/Figures.h"

namespace {

Corners AnchorsOf(const CZR_VyrnPath& path) {
  Corners anchors;
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    if (node->IsAnchor()) anchors.push_back(node->position);
  }
  return anchors;
}

TEST(Knife, ClosedOutlinesThatAreCutFallIntoAreas) {
  const ObjectPtr square = Rect(0, 0, 10, 10), ring = Circle(0, 0, 10, 5), framed = Rect(0, 0, 10, 10);
  const ObjectPtr comb = Polygon({{0, 0}, {10, 0}, {10, 2}, {2, 2}, {2, 4}, {10, 4}, {10, 6}, {0, 6}});
  framed->GetPathList().AddRect({1, 1, 3, 3});  // before the hole's own square, to be found on the left
  framed->GetPathList().AddRect({6, 6, 8, 8});
  const double halfRing = AreaOf(ring.get()) / 2;
  const struct {
    const ObjectPtr& object;
    Point from, to;
    std::size_t crossed, left = 0, right = 0;  // sub-paths
    double leftArea = 0, rightArea = 0;
  } cases[] = {{square, {3, -1}, {3, 11}, 1, 1, 1, 30, 70},
               {square, {-1, -1}, {11, 11}, 1, 1, 1, 50, 50},  // through two corners
               {square, {3, 3}, {3, 11}, 0},                   // crossing it once
               {ring, {0, 20}, {0, -20}, 2, 1, 1, halfRing, halfRing},
               {ring, {0, 0}, {0, -20}, 2, 1, 0, 2 * halfRing},  // still in one piece
               {framed, {5, -1}, {5, 11}, 1, 2, 2, 46, 46},
               {comb, {5, -1}, {5, 9}, 1, 1, 2, 24, 20}};
  for (const auto& [object, from, to, crossed, left, right, leftArea, rightArea] : cases) {
    SCOPED_TRACE(testing::Message() << from.x << ", " << from.y);
    const KnifeSides sides = ZR_KnifeSides(*object, from, to);
    EXPECT_EQ(sides.crossed, crossed);
    if (crossed == 0) continue;
    EXPECT_EQ(PathsOf(sides.left.get()).size(), left);
    EXPECT_EQ(PathsOf(sides.right.get()).size(), right);
    EXPECT_NEAR(AreaOf(sides.left.get()), leftArea, 0.1);
    EXPECT_NEAR(AreaOf(sides.right.get()), rightArea, 0.1);
  }
}

TEST(Knife, OtherOutlinesAreOnlyDivided) {
  const ObjectPtr square = Rect(0, 0, 10, 10), ring = Circle(0, 0, 10, 5);
  const ObjectPtr zigzag = OpenLine({{0, 0}, {8, 6}, {0, 12}}), step = OpenLine({{0, 0}, {5, 0}, {5, 5}, {9, 5}});
  for (const ObjectPtr* drawn : {&square, &ring}) (*drawn)->SetCutDrawType(CutDrawType::Draw);
  const double half = LengthOf(ring.get()) / 2;
  const struct {
    const ObjectPtr& object;
    Point from, to;
    std::size_t crossed;
    double left = 0, right = 0;
  } cases[] = {{square, {3, -1}, {3, 11}, 1, 16, 24},
               {square, {11, 3}, {-1, 3}, 1, 16, 24},
               {square, {-1, -1}, {11, 11}, 1, 20, 20},  // through two corners
               {square, {-5, 5}, {5, -5}, 0},            // touching one
               {square, {0, -5}, {0, 15}, 0},            // along a side
               {square, {3, 3}, {7, 7}, 0},
               {square, {3, 3}, {3, 11}, 0},              // crossing it once
               {ring, {0, 20}, {0, -20}, 2, half, half},  // through nodes
               {ring, {-10, -10}, {10, 10}, 2, half, half},
               {zigzag, {4, -9}, {4, 20}, 1, 10, 10},
               {step, {5, -9}, {5, 20}, 1, 10, 4}};
  for (const auto& [object, from, to, crossed, left, right] : cases) {
    SCOPED_TRACE(testing::Message() << from.x << ", " << from.y);
    const KnifeSides sides = ZR_KnifeSides(*object, from, to);
    EXPECT_EQ(sides.crossed, crossed);
    if (crossed == 0) continue;
    EXPECT_NEAR(LengthOf(sides.left.get()), left, 0.01);
    EXPECT_NEAR(LengthOf(sides.right.get()), right, 0.01);
    for (const CZR_VyrnPath* path : PathsOf(sides.left.get())) EXPECT_FALSE(path->IsClosed());
  }
}

TEST(Crop, AnOpenOneKeepsTheLengthThatLiesInside) {
  std::mt19937 random(3);
  for (int round = 0; round < Rounds(40, 2000); ++round) {
    const ObjectPtr shape = RandomShape(random);
    shape->GetPathList().AddCircle({16, 0, 48, 32});  // its nodes are on the coarse grid
    const double left = 16. * double(random() % 3), top = 16. * double(random() % 3);
    const CZR_DoubleRect rect{left, top, left + 32, top + 16};
    double inside = 0;
    for (const CZR_VyrnPath* path : PathsOf(shape.get())) {
      const Corners line = path->Flatten({.step = 0.05, .apart = 0, .splitLines = true});
      for (std::size_t i = 1; i < line.size(); ++i) {
        inside += rect.Contains(ZR_MidPoint(line[i - 1], line[i])) ? ZR_Distance(line[i - 1], line[i]) : 0;
      }
    }
    ASSERT_NEAR(LengthOf(ZR_Crop(*shape, rect, false).get()), inside, 0.3) << round;
  }
}

TEST(Crop, AClosedOneKeepsTheAreaAndWhatTheCutterDoes) {
  const ObjectPtr square = Rect(0, 0, 10, 10);
  square->SetTool(2);
  square->SetCutDrawType(CutDrawType::Score);
  const ObjectPtr part = ZR_Crop(*square, {5, -5, 20, 20}, true), whole = ZR_Crop(*square, {0, 0, 10, 10}, true);
  EXPECT_EQ(Tree(*part), "<Intersection>{}");
  EXPECT_NEAR(AreaOf(part.get()), 50, 0.1);
  EXPECT_TRUE(whole->GetKind() == ObjectKind::Shape && PathsOf(whole.get())[0]->IsClosed());
  EXPECT_EQ(part->GetTool().value, 2);
  EXPECT_EQ(part->GetCutDrawType().value, CutDrawType::Score);
  EXPECT_FALSE(ZR_Crop(*square, {11, 0, 20, 20}, true));
}

TEST(Join, WhoTakesWhomAndWhenLoopsClose) {
  const struct {
    std::vector<Corners> lines;  // the objects a, b, c
    const char* left;
    Corners first;
    bool isClosed = false;
  } cases[] = {
      {{{{0, 0}, {9, 0}}, {{9.79, 0.5}, {20, 0}}}, "{a}", {{0, 0}, {9, 0}, {9.79, 0.5}, {20, 0}}},
      {{{{-9, 0}, {0, 0}}, {{0.8, 0}, {20, 0}}}, "{a,b}", {{-9, 0}, {0, 0}}},
      {{{{0, 0}, {9, 0}}, {{0, 0.5}, {0, 9}}}, "{a}", {{0, 9}, {0, 0.5}, {0, 0}, {9, 0}}},
      {{{{0, 0}, {99, 50}}, {{0, 0.7}, {99, 50.7}}}, "{a,b}", {{0, 0}, {99, 50}}},                     // a slit
      {{{{0, 0}, {9, 0}}, {{9.5, 0}, {20, 0}}, {{9.5, 0.5}, {9.5, 9}}}, "{a,b,c}", {{0, 0}, {9, 0}}},  // who with whom?
      {{{{0, 0}, {0, 9}, {9, 9}}, {{9.3, 9}, {9.3, 0}, {0.3, 0}}},
       "{a}",
       {{9.3, 9}, {9.3, 0}, {0.3, 0}, {0, 0}, {0, 9}, {9, 9}, {9.3, 9}},
       true},
      {{{{0, 0}, {1, 5}}, {{2, 0}, {3, 5}}, {{1, 5}, {2, 0}}}, "{b}", {{0, 0}, {1, 5}, {2, 0}, {3, 5}}},
      {{{{0, 0}, {5, 5}, {9, 0}}, {{9, 0}, {0, 0}}}, "{a}", {{0, 0}, {5, 5}, {9, 0}, {0, 0}}, true},
      {{{{0, 0}, {9, 0}}, {{9, 0}, {0, 0.5}}}, "{a}", {{0, 0}, {9, 0}, {0, 0.5}}},  // there and back
      {{{{0, 0}, {5, 5}, {9, 0}}, {{0, 0}, {9, 0}}}, "{a}", {{0, 0}, {5, 5}, {9, 0}, {0, 0}}, true},
      {{{{0, 0}, {9, 0}}, {{4, 4}}}, "{a}", {{0, 0}, {9, 0}}},
  };
  for (const auto& [lines, left, first, isClosed] : cases) {
    Bench bench;
    for (const Corners& line : lines) bench.Add(OpenLine(line), std::array{"a", "b", "c"}[bench.All().size()]);
    ZR_JoinPaths(bench.All());
    EXPECT_EQ(Tree(*bench.folder), left);
    EXPECT_EQ(AnchorsOf(*PathsOf(bench.folder.get())[0]), first);
    EXPECT_EQ(PathsOf(bench.folder.get())[0]->IsClosed(), isClosed);
  }
}

TEST(Join, WhatWasSplitAndShuffledBecomesOneAgain) {
  Bench bench;
  CZR_VyrnObject* wave = bench.Add(OpenLine({{0, 0}, {5, 0}}), "wave");
  for (double x = 5; x < 1000; x += 5) wave->GetPathList().GetPath(0)->CurveTo(x, 9, x + 5, -9, x + 5, 0);
  const double length = LengthOf(wave);
  ObjectList pieces = ZR_PlanSplitting(bench.All()).changes.Apply();
  EXPECT_EQ(pieces.back()->GetName().value, "wave (Split 200)");
  std::mt19937 random(4);
  std::ranges::shuffle(pieces, random);
  for (std::size_t i = 0; i < pieces.size(); i += 3) ZR_ReversePaths(*pieces[i]);
  ZR_JoinPaths(pieces);
  EXPECT_EQ(PathsOf(bench.folder.get()).size(), 1);
  EXPECT_NEAR(LengthOf(bench.folder.get()), length, 1e-6);
}

// Each page of a pattern holds the whole piece, and shows a part of it.
TEST(Join, APieceOnTwoPagesBecomesOne) {
  Bench bench;
  for (const double left : {0., 50.}) {
    CZR_VyrnObject& page = *bench.Add(ZR_NewContainer(ObjectKind::Group), "page");
    page.AddChild(Rect(10, 10, 90, 40))->SetFillType(FillType::None);
    page.AddChild(Rect(left, 0, left + 50, 60));
    page.SetOwn(Attributes::ClipMode, ClipMode::Path);
  }
  ZR_JoinPaths(ZR_TakeSeenLines(bench.All()));
  const auto paths = PathsOf(bench.folder.get());
  ASSERT_EQ(paths.size(), 1u);
  EXPECT_TRUE(paths[0]->IsClosed());
  EXPECT_NEAR(LengthOf(bench.folder.get()), 2 * (80 + 30), 0.1);

  bench.Add(OpenLine({{0, 0}, {9, 0}}), "other");
  EXPECT_TRUE(ZR_TakeSeenLines(bench.All()).empty()) << "nothing is clipped any more";
}

TEST(Join, TwoSelectedEndsGetASegment) {
  Bench bench;
  CZR_VyrnObject &a = *bench.Add(OpenLine({{0, 0}, {9, 0}}), "a"), &b = *bench.Add(OpenLine({{0, 5}, {9, 5}}), "b");
  CZR_VyrnNodeSelection nodes;
  for (CZR_VyrnObject* object : {&b, &a})
    nodes.AddNode(*object, *object->GetPathList().GetPath(0)->GetFirstPoint(), NodePick::Toggle);
  ASSERT_TRUE(ZR_JoinSelectedNodes(nodes));
  EXPECT_EQ(Tree(*bench.folder), "{b}");
  EXPECT_EQ(AnchorsOf(*PathsOf(&b)[0]), (Corners{{9, 0}, {0, 0}, {0, 5}, {9, 5}}));
}

TEST(Split, AtSelectedNodes) {
  const struct {
    std::vector<int> selected;
    SplitError error;
    const char* tree;
    std::vector<double> lengths{};
  } cases[] = {{{1, 2}, SplitError::None, "{a (Split 1),a (Split 2),a (Split 0)}", {5, 2, 20}},
               {{1}, SplitError::None, "{a (Split 1),a (Split 2),a (Split 0)}", {1, 6, 20}},
               {{3}, SplitError::TooSmall, "{a}"},
               {{0, 1, 2}, SplitError::TooManyNodes, "{a}"},
               {{0, 3}, SplitError::TooSmall, "{a}"}};
  for (const auto& [selected, error, tree, lengths] : cases) {
    Bench bench;
    CZR_VyrnObject& line = *bench.Add(OpenLine({{0, 0}, {1, 0}, {3, 0}, {7, 0}}), "a");
    line.GetPathList().AddRect({0, 5, 5, 10});
    for (const int node : selected) line.GetPathList().GetPath(0)->GetAnchor(node)->selected = true;
    SplitPlan plan = ZR_PlanSplitting(bench.All());
    EXPECT_EQ(plan.error, error);
    const ObjectList pieces = plan.changes.Apply();
    EXPECT_EQ(Tree(*bench.folder), tree);
    ASSERT_EQ(pieces.size(), lengths.size());
    for (std::size_t i = 0; i < pieces.size(); ++i) EXPECT_EQ(LengthOf(pieces[i]), lengths[i]);
  }
}

TEST(Split, OpensAClosedPathAtItsNodeAndLeavesOthersAlone) {
  Bench bench;
  CZR_VyrnObject& square = *bench.Add(Rect(0, 0, 5, 5), "a");
  bench.Add(Rect(9, 0, 14, 5), "b");
  CZR_VyrnPathPoint& node = *square.GetPathList().GetPath(0)->GetAnchor(2);
  node.selected = true;
  const Point at = node.position;
  const ObjectList pieces = ZR_PlanSplitting(bench.All()).changes.Apply();
  EXPECT_EQ(Tree(*bench.folder), "{a (Split 1),b}");
  const Corners corners = AnchorsOf(*PathsOf(pieces.at(0)).at(0));
  ASSERT_EQ(corners.size(), 5u);
  EXPECT_EQ(corners.front(), at);
  EXPECT_EQ(corners.back(), at);
  EXPECT_FALSE(PathsOf(pieces[0])[0]->IsClosed());
}

TEST(DoubleLines, TheNarrowerOfTwoGoes) {
  CZR_VyrnPathList paths;
  for (const CZR_DoubleRect& rect :
       {CZR_DoubleRect{2, 2, 48, 48}, {0, 0, 50, 50}, {0, 0, 50, 54}, {60, 0, 70, 9}, {60, 0, 70, 9}}) {
    paths.AddRect(rect);
  }
  ZR_RemoveDoubleLines(paths, 3);
  ASSERT_EQ(paths.GetPaths().size(), 3);
  EXPECT_EQ(paths.GetPath(0)->GetCurveBounds(), (CZR_DoubleRect{0, 0, 50, 50}));
}

}  // namespace
