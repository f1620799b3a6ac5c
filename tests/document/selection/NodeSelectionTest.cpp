#include "document/selection/VyrnNodeSelection.h"

#include <gtest/gtest.h>

#include "document/objects/VyrnObjectShape.h"

namespace {

// A circle of 96 units; its first and its last node are one, on the left.
class NodeSelectionTest : public testing::Test {
 protected:
  CZR_VyrnObjectShape shape;
  CZR_VyrnPath* path = &shape.GetPathList().AddCircle({0, 0, 96, 96});
  CZR_VyrnNodeSelection nodes;
};

TEST_F(NodeSelectionTest, OppositeHandlesTurnWithTheOneThatIsMoved) {
  CZR_VyrnPathPoint *first = path->GetFirstPoint(), *last = path->GetLastPoint();
  for (CZR_VyrnPathPoint* anchor : {first, last}) anchor->SetNodeType(NodeType::Symmetric);
  CZR_VyrnPathPoint &out = *first->GetOutgoingHandle(), &in = *last->GetIncomingHandle();
  const Point center = first->position, before = out.position;
  nodes.AddNode(shape, out, NodePick::None);
  nodes.MoveNodes(0.25, 0);
  EXPECT_EQ(out.position, before + (Point{24, 0}));
  EXPECT_NEAR(in.position.x, center.x - 24, 1e-9);
  EXPECT_NEAR(in.position.y, center.y * 2 - out.position.y, 1e-9);

  const Point kept = in.position, onto = center - out.position;
  nodes.MoveNodes(onto.x / 96, onto.y / 96);  // onto its anchor, where it has no direction
  EXPECT_EQ(in.position, kept);
}

TEST_F(NodeSelectionTest, BothNodesAtTheSeamMoveOnce) {
  const Point before = path->GetFirstPoint()->position;
  for (CZR_VyrnPathPoint* anchor : {path->GetFirstPoint(), path->GetLastPoint()})
    nodes.AddNode(shape, *anchor, NodePick::None);
  nodes.MoveNodes(0.5, 0);
  EXPECT_EQ(path->GetFirstPoint()->position, before + (Point{48, 0}));
  EXPECT_EQ(path->GetLastPoint()->position, path->GetFirstPoint()->position);
  EXPECT_DOUBLE_EQ(shape.GetBounds().right, 96);
}

TEST_F(NodeSelectionTest, AnOpenPathBreaksInTwo) {
  nodes.AddNode(shape, *path->GetAnchor(1), NodePick::None);
  EXPECT_TRUE(nodes.BreakAtNode());
  EXPECT_FALSE(path->IsClosed());
  EXPECT_EQ(path->GetFirstPoint()->position, (Point{48, 0}));
  EXPECT_EQ(path->GetLastPoint()->position, (Point{48, 0}));
  nodes.AddNode(shape, *path->GetAnchor(2), NodePick::None);
  EXPECT_TRUE(nodes.BreakAtNode());
  ASSERT_EQ(shape.GetPathList().GetPaths().size(), 2u);
  EXPECT_EQ(shape.GetPathList().GetPath(0)->GetNodeCount(), 3u);
  EXPECT_EQ(shape.GetPathList().GetPath(1)->GetNodeCount(), 3u);
}

TEST_F(NodeSelectionTest, ObjectsWithoutNodesAreHandedBack) {
  shape.GetPathList().AddRect({200, 0, 300, 100});
  for (const auto& each : shape.GetPathList().GetPaths())
    for (int i : {0, 1, 2}) nodes.AddNode(shape, *each->GetAnchor(i), NodePick::None);
  nodes.AddNode(shape, *path->GetAnchor(3), NodePick::None);
  nodes.AddNode(shape, *path->GetAnchor(1)->GetOutgoingHandle(), NodePick::Toggle);  // its anchor is listed already
  EXPECT_EQ(nodes.GetCount(), 7u);
  CZR_VyrnNodeSelection::Deleted deleted = nodes.DeleteNodes();
  EXPECT_EQ(deleted.emptied, std::vector<CZR_VyrnObject*>{&shape});
  EXPECT_TRUE(deleted.left.empty());
  EXPECT_EQ(nodes.GetCount(), 0u);
}

}  // namespace
