#include "document/verbs/Arrange.h"

#include <gmock/gmock.h>

#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/undo/EditScope.h"
#include "tests/document/objects/Objects.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/document/undo/History.h"

namespace {

class ArrangeTest : public testing::Test {
 protected:
  // One, two and one inches wide and high, listed out of order; the second lies in a group that is turned about.
  ArrangeTest() {
    ExactCodec::Install();
    CZR_VyrnObject& group = *page.AddObject(std::make_unique<CZR_VyrnObjectGroup>());
    boxes = {page.AddObject(Box(1, 1, 2, 2)), group.AddChild(Box(2, 2, 4, 4)), page.AddObject(Box(7, 7, 8, 8))};
    ZR_Rotate(group, 90);
    for (const int index : {2, 0, 1}) selection.Add(*boxes[index]);
  }
  bool Edit(const std::function<void()>& change) {
    bool changed = false;
    history.Do("arranging", [&] {
      EditScope edit(document, "Arrange");
      change();
      changed = edit.Commit();
    });
    return changed;
  }
  std::vector<double> Starts(Axis axis) const {
    std::vector<double> starts;
    for (const CZR_VyrnObject* box : boxes)
      starts.push_back(axis == Axis::X ? box->GetPosition().x : box->GetPosition().y);
    return starts;
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnSelection& selection = page.GetSelection();
  History history{document};
  std::vector<CZR_VyrnObject*> boxes;
};

TEST_F(ArrangeTest, EdgesAreLinedUpOrSpreadAndASecondTimeChangesNothing) {
  constexpr CZR_DoubleRect kRoom{0.1, 0.1, 10.1, 10.1};
  const struct {
    bool distributes;
    Edge edge;
    std::vector<double> starts;
  } cases[] = {
      {true, Edge::Start, {0.1, 4.6, 9.1}},  {true, Edge::End, {0.1, 3.6, 9.1}},
      {true, Edge::Center, {0.1, 4.1, 9.1}}, {false, Edge::Center, {4.6, 4.1, 4.6}},
      {false, Edge::End, {9.1, 8.1, 9.1}},   {false, Edge::Start, {0.1, 0.1, 0.1}},
  };
  for (const Axis axis : {Axis::X, Axis::Y}) {
    for (const auto& each : cases) {
      const auto arrange = [&] {
        each.distributes ? ZR_Distribute(selection, axis, each.edge, kRoom, false)
                         : ZR_Align(selection, axis, each.edge, kRoom);
      };
      EXPECT_TRUE(Edit(arrange));
      EXPECT_THAT(Starts(axis), testing::Pointwise(testing::DoubleNear(1e-9), each.starts));
      EXPECT_FALSE(Edit(arrange));
    }
  }
  history.UndoAndRedoAll();
}

TEST_F(ArrangeTest, GapsAreEvenAndNeedThreeObjects) {
  ZR_SetSize(*boxes[2], 3, 1);
  EXPECT_FALSE(Edit([&] { ZR_Distribute(selection, Axis::X, Edge::Gaps, {0, 0, 10, 10}, true); }));
  Edit([&] { ZR_Distribute(selection, Axis::X, Edge::Gaps, {0, 0, 10, 10}, false); });
  EXPECT_THAT(Starts(Axis::X), testing::Pointwise(testing::DoubleNear(1e-9), {0, 3, 7}));
}

TEST_F(ArrangeTest, TheBlockIsMirroredInPlaceAndFittedToTheMaterial) {
  Edit([&] { ZR_Flip(selection, Axis::X); });
  ExpectBox(*boxes[1], 5, 2, 7, 4);

  for (const auto& [orientation, material, top] : {std::tuple{DocumentMat::Horizontal, MatSize{12000, 6000}, 6.0625},
                                                   {DocumentMat::Vertical, MatSize{6000, 12000}, 0.0625}}) {
    DocumentMat mat;
    mat.SetOrientation(orientation);
    mat.SetMaterialSizeUnits(material);
    Edit([&] { ZR_FitToMat(selection, mat, true); });
    const auto [left, at, right, bottom] = selection.GetBoundsInches();
    EXPECT_THAT((std::array{left, at, right, bottom}),
                testing::Pointwise(testing::DoubleNear(1e-9), {0.0625, top, 11.9375, top + 5.875}));
  }
  history.UndoAndRedoAll();
}

}  // namespace
