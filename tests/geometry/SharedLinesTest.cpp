/*
 * Checks that a line shared by several paths is left in one of them. ZR_FindOwnParts gets paths
 * with fresh bounds and answers for each, in order, with the parts it keeps. In the cases here the
 * shorter path gives way, and of two equally long ones the later. Read builds the paths from a
 * short text, and ZR_MakePath turns kept parts back into paths that can be measured.
 */
#include "geometry/SharedLines.h"

#include <gmock/gmock.h>

#include "geometry/VyrnPathList.h"

namespace {

constexpr double kStep = 96. / 1016;

// Each path begins with M, and ends with Z where it is closed.
void Read(const std::string& text, CZR_VyrnPathList& paths) {
  std::istringstream words(text);
  for (std::string word; words >> word;) {
    if (word == "M") {
      // Also ends the path before, if there is one. The pair of numbers that follows starts the
      // new path through LineTo.
      paths.EndPath(PathEnd::Open);
    } else if (word == "Z") {
      paths.EndPath(PathEnd::Close);
    } else if (double x1 = 0, y1 = 0, x2 = 0, y2 = 0, x = 0, y = 0; word == "C") {
      // One C takes exactly six numbers. A pair after them is a line again, as the last two
      // numbers of the case with other nodes show.
      words >> x1 >> y1 >> x2 >> y2 >> x >> y;
      paths.CurveTo(x1, y1, x2, y2, x, y);
    } else {
      // The word already read is x, so just y is still to come.
      words >> y;
      paths.LineTo(std::stod(word), y);
    }
  }
  paths.EndPath(PathEnd::Open);
}

}  // namespace

TEST(SharedLines, EachLineIsLeftOnce) {
  const struct {
    const char *what, *paths;
    std::vector<std::vector<double>> lengths;  // of the parts of each path
  } cases[] = {
      {"neighbours", "M 0 0 100 0 100 100 0 100 Z M 100 0 200 0 200 100 100 100 Z", {{400}, {300}}},
      {"a line along a shape", "M -50 0 150 0 M 0 0 100 0 100 100 0 100 Z", {{50, 50}, {400}}},
      {"a line between two shapes that have all of it",
       "M 100 0 100 200 M 0 0 100 0 100 100 0 100 Z M 100 100 200 100 200 200 100 200 Z",
       {{}, {400}, {400}}},
      {"a gap stays closed",
       "M 0 0 300 0 M 0 0 100 0 100 100 0 100 Z M 101 0 300 0 300 100 101 100 Z",
       {{1}, {400}, {598}}},
      {"lines that cross", "M 0 0 100 10 M 0 10 100 0 M 50 -50 50 50", {{100.5}, {100.5}, {100}}},
      {"hatches", "M 0 0 100 0 M 0 0.3 100 0.3 M 0 0.6 100 0.6", {{100}, {100}, {100}}},
      {"a chain of near ones keeps each second one",
       "M 0 0 100 0 M 0 0.09 100 0.09 M 0 0.18 100 0.18",
       {{100}, {}, {100}}},
      {"they part a little, and meet again", "M 0 0 200 0 M 0 0 50 0 100 0.3 150 0 200 0 200 50", {{}, {250}}},
      {"a short common stretch", "M 0 0 100 0 M 93 0 200 0", {{100}, {107}}},
      {"round ones that touch",
       "M -400 400 C -400 180 -220 0 0 0 C 220 0 400 180 400 400 Z M -400 -400 C -400 -180 -220 0 0 0 C 220 0 400 -180 "
       "400 -400 Z",
       {{2056}, {2056}}},
      {"around the start of a round one",
       "M 0 0 100 0 100 100 0 100 Z M 50 0 200 0 200 -50 0 -50 0 0 Z",
       {{300}, {500}}},
      {"curves with other nodes",
       "M 0 0 C 0 80 100 80 100 0 M 100 0 C 100 40 75 60 50 60 C 25 60 0 40 0 0 0 -60",
       {{}, {234.7}}},
      {"half a unit of a damaged outline that is miles long",
       "M 0 0 1000000 0 M 0.5 0 2000000 0",
       {{}, {1999999.5}}},
  };
  for (const auto& [what, text, lengths] : cases) {
    CZR_VyrnPathList paths;
    Read(text, paths);
    std::vector<const CZR_VyrnPath*> all;
    for (const auto& path : paths.GetPaths()) path->RecomputeBounds(), all.push_back(path.get());
    const std::vector<std::optional<OwnParts>> found = ZR_FindOwnParts(all, kStep);
    ASSERT_EQ(found.size(), lengths.size()) << what;
    for (std::size_t i = 0; i < found.size(); ++i) {
      std::vector<double> left;
      // No value means that the path is untouched and counts in full. A value without parts means
      // that nothing of it is left, so the two must not be mixed up.
      if (!found[i]) left = {all[i]->GetLength()};
      for (const OutlineSegments& part : found[i].value_or(OwnParts{})) left.push_back(ZR_MakePath(part)->GetLength());
      // Pointwise also compares the number of parts, not just their lengths.
      EXPECT_THAT(left, testing::Pointwise(testing::DoubleNear(0.5), lengths[i])) << what << ", path " << i;
    }
  }
}

// Of a tangram's pieces, which part at 45 degrees: a beam leaves no splinter there.
TEST(SharedLines, WhatIsLeftBeginsAtTheCorner) {
  CZR_VyrnPathList paths;
  // The second triangle's side from (75, 25) to (100, 0) lies on the first one's slanted side.
  // Another side leaves (100, 0) at 45 degrees and is within 0.4 of the shared line for about
  // 0.57, so a cut by distance alone would begin too late.
  Read("M 0 0 100 0 50 50 Z M 100 0 100 50 75 25 Z", paths);
  for (const auto& path : paths.GetPaths()) path->RecomputeBounds();
  const std::vector all{paths.GetPaths()[0].get(), paths.GetPaths()[1].get()};
  const std::vector<std::optional<OwnParts>> found = ZR_FindOwnParts({all.begin(), all.end()}, 0.4);
  ASSERT_TRUE(found[1] && found[1]->size() == 1);
  const auto left = ZR_MakePath(found[1]->front());
  EXPECT_LT(ZR_Distance(left->GetFirstPoint()->position, {100, 0}), 0.05);
  EXPECT_LT(ZR_Distance(left->GetLastPoint()->position, {75, 25}), 0.05);
}
