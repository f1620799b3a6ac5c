#include <gtest/gtest.h>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"

namespace {

class SnappingTest : public testing::Test {
 protected:
  ~SnappingTest() override { ZR_SnapSettings() = {}; }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnSnapGuides& guides = page.GetSnapGuides();
};

TEST_F(SnappingTest, TheGridComesBeforeGuideLinesAndTheseBeforeObjects) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddRect({150.5, 300, 250, 400});
  page.AddObject(std::move(shape));
  guides.BuildFromPage(page, false);
  guides.AddGuide({.direction = CZR_VyrnGuideline::Vertical, .at = {1.5, 0}});

  EXPECT_EQ(guides.SnapPoint({148, 0}).left->position, 150.5);
  EXPECT_EQ(guides.SnapPoint({148, 0}).left->to, 400);
  ZR_SnapSettings().guides = true;
  EXPECT_EQ(guides.SnapPoint({148, 0}).left->position, 144);
  ZR_SnapSettings().grid = true;
  EXPECT_EQ(guides.SnapPoint({100, 500}).left->position, 96);
  EXPECT_EQ(guides.SnapPoint({188, 500}).left->position, 192);  // also from below
  EXPECT_EQ(guides.SnapPoint({148, 500}).left->position, 144);
  EXPECT_EQ(guides.SnapPoint({97, 500}, SnapReach::Exact).GetCount(), 0);
}

TEST_F(SnappingTest, OneSideOfABoxSnapsToTheGrid) {
  ZR_SnapSettings().grid = true;
  const CZR_VyrnSnapResult found = guides.SnapRect({95, 30, 193, 190}, SnapSides::All);
  EXPECT_EQ(found.left->position, 96);
  EXPECT_FALSE(found.right);
  EXPECT_FALSE(found.top);
  EXPECT_EQ(found.bottom->position, 192);
}

TEST_F(SnappingTest, NothingSnapsToWhatIsDragged) {
  ZR_SnapSettings().insideGroups = true;
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  auto member = std::make_unique<CZR_VyrnObjectShape>();
  member->GetPathList().AddRect({150, 300, 250, 400});
  group->AddChild(std::move(member));
  page.GetSelection().Add(*page.AddObject(std::move(group)));
  guides.BuildFromPage(page, false);
  EXPECT_EQ(guides.GetVerticalEdges().size(), 2u);
  guides.BuildFromPage(page, true);
  EXPECT_TRUE(guides.GetVerticalEdges().empty());
}

TEST_F(SnappingTest, AMemberSnapsToOthersAndNotToItsOwnFolder) {
  CZR_VyrnObject& folder = *page.AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
  for (const double x : {100, 300, 500}) {
    auto member = std::make_unique<CZR_VyrnObjectShape>();
    member->GetPathList().AddRect({x, 100, x + 50, 150});
    folder.AddChild(std::move(member));
  }
  const auto edges = [this] {
    guides.BuildFromPage(page, true);
    std::vector<double> places;
    for (const auto& edge : guides.GetVerticalEdges()) places.push_back(edge.position);
    return places;
  };
  EXPECT_EQ(edges(), std::vector<double>({100, 550}));
  page.GetSelection().Add(*folder.GetChildren()[2]);
  EXPECT_EQ(edges(), std::vector<double>({100, 150, 300, 350}));
}

}  // namespace
