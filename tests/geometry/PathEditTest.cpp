#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "tests/geometry/Paths.h"

using testing::ElementsAre;

TEST(PathEdit, ClosingAddsOrMovesTheLastNode) {
  const auto near = Polyline({{0, 0}, {10, 0}, {0, 0.005}});
  near->Close();
  EXPECT_THAT(Positions(*near), ElementsAre(Point{0, 0}, Point{10, 0}, Point{0, 0}));
  const auto far = Polyline({{0, 0}, {10, 0}, {0, 0.02}});
  far->Close();
  EXPECT_EQ(far->GetPointCount(), 4u);
  const auto single = Polyline({{5, 5}});
  single->Close();
  EXPECT_FALSE(single->IsClosed());
}

TEST(PathEdit, MeetingEndsCloseAndLoseDoubledNodesOnly) {
  EXPECT_FALSE(Polyline({{0, 0}, {10, 0}, {0.5, 0}})->CloseIfEndsMeet());
  const auto doubled = Polyline({{0, 0}, {10, 0}, {10, 10}, {0, 0.05}, {0.05, 0}, {0, 0}});
  EXPECT_TRUE(doubled->CloseIfEndsMeet());
  EXPECT_THAT(Positions(*doubled), ElementsAre(Point{0, 0}, Point{10, 0}, Point{10, 10}, Point{0, 0.05}));
  // The closing curve has its second handle on its start: it is no doubled node.
  const auto drop = Polyline({{0, 0}, {10, 0}});
  drop->CurveTo(20, 10, 10, 0, 0, 0);
  EXPECT_TRUE(drop->CloseIfEndsMeet());
  EXPECT_EQ(drop->GetPointCount(), 5u);
}

TEST(PathEdit, AClosedSubPathMayStartAnywhere) {
  CZR_VyrnPathList list;
  CZR_VyrnPath& square = list.AddRect({0, 0, 10, 10});
  square.SetStartPoint(*square.GetPoints()[1]);
  EXPECT_THAT(Positions(square), ElementsAre(Point{10, 0}, Point{10, 10}, Point{0, 10}, Point{0, 0}, Point{10, 0}));
  const auto open = Polyline({{0, 0}, {1, 0}, {2, 0}});
  open->SetStartPoint(*open->GetPoints()[1]);
  EXPECT_EQ(open->GetFirstPoint()->position, Point{});
  open->SetStartPoint(*open->GetLastPoint());
  EXPECT_THAT(Positions(*open), ElementsAre(Point{2, 0}, Point{1, 0}, Point{0, 0}));
}

TEST(PathEdit, DeletingANodeJoinsItsNeighbours) {
  const auto make = [] {
    auto path = Polyline({{0, 0}});
    path->CurveTo(1, 0, 2, 0, 3, 0);
    path->CurveTo(4, 0, 5, 0, 6, 0);
    path->LineTo(7, 0);
    return path;
  };
  const auto xAfterDeleting = [&](std::size_t anchor) {
    const auto path = make();
    EXPECT_TRUE(path->DeletePoint(*path->GetAnchor(anchor)));
    std::vector<double> x;
    for (const Point& at : Positions(*path)) x.push_back(at.x);
    return x;
  };
  EXPECT_THAT(xAfterDeleting(0), ElementsAre(3, 4, 5, 6, 7));
  EXPECT_THAT(xAfterDeleting(1), ElementsAre(0, 1, 5, 6, 7));
  EXPECT_THAT(xAfterDeleting(2), ElementsAre(0, 1, 2, 3, 7));
  EXPECT_THAT(xAfterDeleting(3), ElementsAre(0, 1, 2, 3, 4, 5, 6));
  const auto path = make();
  EXPECT_FALSE(path->DeletePoint(*path->GetPoints()[1]));

  CZR_VyrnPathList list;
  CZR_VyrnPath& square = list.AddRect({0, 0, 10, 10});
  EXPECT_TRUE(square.DeletePoint(*square.GetFirstPoint()));
  EXPECT_THAT(Positions(square), ElementsAre(Point{10, 0}, Point{10, 10}, Point{0, 10}, Point{10, 0}));
}

TEST(PathEdit, ManyNodesAtOnceGoAsTheyDoOneByOne) {
  std::mt19937 random(7);
  const auto chance = [&random](unsigned of) { return random() % of == 0; };
  for (int round = 0; round < 500; ++round) {
    SCOPED_TRACE(round);
    const auto path = Polyline({{0, 0}});
    for (double x = 1; x < 12; ++x)
      chance(2) ? path->LineTo(x, x * x) : path->CurveTo(x - 0.7, round, x - 0.3, x, x, x * x);
    if (chance(2)) path->Close();
    const auto other = path->Clone();
    std::vector<CZR_VyrnPathPoint*> nodes;
    std::size_t count = 0;
    for (std::size_t i = 0, all = path->GetPointCount(); i < all; ++i)
      if (path->GetPoints()[i]->IsAnchor() && chance(2)) nodes.push_back(path->GetPoints()[i]);
    std::ranges::shuffle(nodes, random);
    std::vector<CZR_VyrnPathPoint*> others;
    for (const CZR_VyrnPathPoint* node : nodes)
      others.push_back(
          other->GetPoints()[std::size_t(std::ranges::find(path->GetPoints(), node) - path->GetPoints().begin())]);
    for (CZR_VyrnPathPoint* const node : others) count += other->DeletePoint(*node);
    EXPECT_EQ(path->DeleteNodes(nodes), count);
    EXPECT_EQ(Positions(*path), Positions(*other));
  }
}

TEST(PathEdit, SmoothingFitsFewCurvesToManyLines) {
  CZR_VyrnPathList list;
  CZR_VyrnPath& circle = list.AddCircle({0, 0, 200, 200});
  circle.FlattenInPlace({.step = 2});
  EXPECT_GT(circle.GetPointCount(), 200u);
  EXPECT_TRUE(circle.Smooth());
  EXPECT_LT(circle.GetPointCount(), 60u);
  EXPECT_NEAR(circle.GetLength(), 628.3, 1);
  EXPECT_EQ(circle.GetFirstPoint()->position, circle.GetLastPoint()->position);
}

TEST(PathNodeTypes, TheHandlesFollowTheType) {
  const auto convert = [](NodeType type) {
    const auto path = Polyline({{0, 0}, {10, 0}, {10, 10}});
    EXPECT_TRUE(path->ConvertNode(*path->GetPoints()[1], type));
    EXPECT_FALSE(path->ConvertNode(*path->GetPoints()[1], type)) << "a handle now";
    return Positions(*path);
  };
  EXPECT_THAT(convert(NodeType::Cusp), ElementsAre(Point{0, 0}, Point{2.5, 0}, Point{7.5, 0}, Point{10, 0},
                                                   Point{10, 2.5}, Point{10, 7.5}, Point{10, 10}));
  EXPECT_THAT(convert(NodeType::Smooth),
              ElementsAre(Point{0, 0}, Point{0, 0}, IsAt(Point{7.6429774, -2.3570226}), Point{10, 0},
                          IsAt(Point{12.3570226, 2.3570226}), Point{10, 10}, Point{10, 10}));

  const auto path = Polyline({{0, 0}});
  path->CurveTo(1, 0, 7, 0, 10, 0);
  path->CurveTo(10, 5, 10, 9, 10, 10);
  CZR_VyrnPathPoint &in = *path->GetPoints()[2], &node = *path->GetPoints()[3], &out = *path->GetPoints()[4];
  path->ConvertNode(node, NodeType::Smooth);
  EXPECT_EQ(out.position, (Point{15, 0}));
  path->ConvertNode(node, NodeType::Symmetric);
  EXPECT_EQ(out.position, (Point{13, 0}));
  path->ConvertNode(node, NodeType::Corner);
  EXPECT_EQ(in.position, node.position);
  EXPECT_EQ(out.original, node.position);
  EXPECT_FALSE(in.shown || out.shown);
}

TEST(PathNodeTypes, ACornerThatIsDrawnGetsHandlesOfTheTypeThatItHas) {
  for (const NodeType type : {NodeType::Cusp, NodeType::Smooth, NodeType::Symmetric}) {
    CZR_VyrnPathList list;
    CZR_VyrnPath& square = list.AddRect({0, 0, 10, 10});
    for (const std::size_t corner : {0, 1}) {
      CZR_VyrnPathPoint* const node = square.GetAnchor(corner);
      node->SetNodeType(type);
      EXPECT_EQ(square.ConvertNodes({&node, 1}, type), 1u);
      EXPECT_TRUE(node->GetNext()->IsControlPoint());
      EXPECT_EQ(square.ConvertNodes({&node, 1}, type), 0u);
    }
  }
}

TEST(PathNodeTypes, ManyNodesAtOnceBecomeWhatTheyDoOneByOne) {
  const auto star = Polyline({});
  for (int i = 0; i < 1'500; ++i)
    star->AddPoint({(50 + i % 2 * (50 + i % 10)) * std::cos(i * 0.4189), 100 * std::sin(i * 0.4189)});
  star->CurveTo(0, 0, 7, 70, 10, 9);
  star->SetClosed(true);
  for (const NodeType type : {NodeType::Smooth, NodeType::Symmetric, NodeType::Cusp, NodeType::Corner}) {
    const auto other = star->Clone();
    std::size_t count = 0;
    const std::vector<CZR_VyrnPathPoint*> all(star->GetPoints().begin(), star->GetPoints().end());
    const std::vector<CZR_VyrnPathPoint*> others(other->GetPoints().begin(), other->GetPoints().end());
    for (CZR_VyrnPathPoint* const node : others)
      count += node->GetNodeType() != type && other->ConvertNode(*node, type);
    EXPECT_EQ(star->ConvertNodes(all, type), count);
    EXPECT_EQ(Positions(*star), Positions(*other));
    EXPECT_TRUE(star->GetCurveBounds() == other->GetCurveBounds());
    EXPECT_EQ(star->ConvertNodes(all, type), 0u);
  }
}

TEST(PathNodeTypes, WhereASubPathClosesTwoNodesAreOneAndOpenEndsAreNot) {
  CZR_VyrnPathList list;
  CZR_VyrnPath& circle = list.AddCircle({0, 0, 20, 20});
  circle.ConvertNode(*circle.GetFirstPoint(), NodeType::Corner);
  EXPECT_EQ(circle.GetPoints()[1]->position, (Point{0, 10}));
  EXPECT_EQ(circle.GetLastPoint()->GetPrevious()->position, (Point{0, 10}));
  EXPECT_EQ(circle.GetLastPoint()->GetNodeType(), NodeType::Corner);

  const auto open = Polyline({{0, 0}, {10, 0}, {10, 10}});
  EXPECT_TRUE(open->ConvertNode(*open->GetFirstPoint(), NodeType::Smooth));
  EXPECT_EQ(open->GetPointCount(), 3u);
  EXPECT_EQ(open->GetLastPoint()->GetNodeType(), NodeType::Cusp);
}
