// Short ways to write sub-paths down and to read them back.
#pragma once

#include <gmock/gmock.h>

#include "geometry/VyrnPathList.h"

// Counts how often a list reports to its owner, and gives a colour that tests can recognise.
struct TestOwner : PathListOwner {
  void RecomputeBoundsFromPaths() override { ++told; }
  CZR_Color PathColor() const override { return CZR_Color(StandardColor::Red); }
  int told = 0;
};

// Checks on the way that neighbours point back at each other. The last node has no next one and is
// compared with itself.
inline std::vector<Point> Positions(const CZR_VyrnPath& path) {
  std::vector<Point> positions;
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    EXPECT_EQ(node->GetNext() ? node->GetNext()->GetPrevious() : node, node);
    positions.push_back(node->position);
  }
  EXPECT_TRUE(positions.empty() || (path.GetFirstPoint()->IsFirst() && path.GetLastPoint()->IsLast()));
  return positions;
}

// The path belongs to no list and stays open until Close is called.
inline std::unique_ptr<CZR_VyrnPath> Polyline(std::initializer_list<Point> points) {
  auto path = std::make_unique<CZR_VyrnPath>();
  for (const Point& at : points) path->AddPoint(at);
  return path;
}

// The tolerance holds for x and y separately.
MATCHER_P(IsAt, expected, "") {
  const Point at = expected;
  return std::abs(arg.x - at.x) < 1e-6 && std::abs(arg.y - at.y) < 1e-6;
}
