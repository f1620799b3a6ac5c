// What commands do to a page's selection, each undone and redone.
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/verbs/Grouping.h"

#include <gmock/gmock.h>

#include <functional>

#include "document/Report.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/verbs/VyrnObjectClipboard.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/document/undo/RandomEdits.h"

namespace {

using testing::ElementsAre;

class GroupingTest : public testing::Test {
 protected:
  GroupingTest() { ExactCodec::Install(); }

  // An inch each; they stay where they are, whatever is grouped.
  CZR_VyrnObject& Add(CZR_VyrnObject& parent, const char* name, double x) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    shape->GetPathList().AddRect({x * 96, 96, x * 96 + 96, 192});
    shape->SetName(name);
    return *parent.AddChild(std::move(shape));
  }
  void Edit(const std::function<bool()>& change) {
    const std::string before = ZR_ReportDocument(document);
    EditScope edit(document, "Edit");
    EXPECT_TRUE(change());
    EXPECT_TRUE(edit.Commit());
    const std::string after = ZR_ReportDocument(document);
    EXPECT_TRUE(document.GetUndoManager().Undo());
    EXPECT_EQ(ZR_ReportDocument(document), before);
    EXPECT_TRUE(document.GetUndoManager().Redo());
    EXPECT_EQ(ZR_ReportDocument(document), after);
  }
  static std::vector<std::string> Names(const CZR_VyrnObject& parent) {
    std::vector<std::string> names;
    for (const ObjectPtr& child : parent.GetChildren()) names.push_back(child->GetName().value);
    return names;
  }
  CZR_VyrnObject* Find(std::string_view name) {
    CZR_VyrnObject* found = nullptr;
    page.GetRoot().Walk([&](CZR_VyrnObject& object) {
      if (object.GetName().value == name) found = &object;
    });
    return found;
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnObject& root = page.GetRoot();
  CZR_VyrnSelection& selection = page.GetSelection();
};

}  // namespace

TEST_F(GroupingTest, ObjectsOfSeveralGroupsAreGroupedAndClippedWhereTheBackmostWas) {
  Add(root, "back", 0);
  CZR_VyrnObject& moved = *root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  moved.SetName("moved");
  Add(moved, "a", 1);
  Add(moved, "b", 2);
  ZR_Move(moved, 1, 0);
  CZR_VyrnObject& single = *root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  Add(single, "c", 4);
  Add(root, "front", 5);

  for (const char* name : {"front", "c", "b"}) selection.Add(*Find(name));
  Edit([&] { return ZR_GroupSelection(page); });
  EXPECT_THAT(Names(root), ElementsAre("back", "moved"));  // the group that lost its only member has gone
  EXPECT_THAT(Names(*Find("<group>")), ElementsAre("b", "c", "front"));
  EXPECT_DOUBLE_EQ(Find("b")->GetPosition().x, 3);
  EXPECT_EQ(selection.GetSingle(), Find("<group>"));

  Edit([&] { return ZR_ClipSelection(page, ClipMode::Mask); });
  EXPECT_EQ(Find("<ClipMask>")->GetClipMode().value, ClipMode::Mask);
  Edit([&] { return ZR_ReleaseClips(page); });
  EXPECT_FALSE(ZR_ReleaseClips(page));
  Edit([&] { return ZR_UngroupSelection(page); });
  EXPECT_THAT(Names(*Find("moved")), ElementsAre("a", "b", "c", "front"));
  EXPECT_DOUBLE_EQ(Find("front")->GetPosition().x, 5);
  EXPECT_DOUBLE_EQ(Find("b")->GetPosition().x, 3);
}

// Deeper ones could be saved, but no longer opened.
TEST_F(GroupingTest, GroupsAreNestedOnlySoDeep) {
  selection.Add(Add(root, "inner", 0));
  int levels = 0;
  for (bool grouped = true; grouped && levels < 1000; levels += grouped) {
    selection.Add(Add(root, "next", 1));
    grouped = ZR_GroupSelection(page);
  }
  EXPECT_EQ(levels, 900);
  EXPECT_EQ(selection.GetObjects().size(), 2u) << "they stay selected";
  EXPECT_EQ(ZR_GetDepth(*Find("inner")), levels);
}

TEST_F(GroupingTest, AFolderIsUngroupedByItsGroupsOneLevelAtATime) {
  CZR_VyrnObject& folder = *root.AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  folder.SetName("folder");
  CZR_VyrnObject& outer = *folder.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  Add(outer, "a", 1);
  Add(*outer.AddChild(std::make_unique<CZR_VyrnObjectGroup>()), "b", 2);
  CZR_VyrnObject& clipped = *folder.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  clipped.SetName("clipped");  // stays: nobody has asked for what its clip hides
  clipped.SetClipMode(ClipMode::Path);
  Add(clipped, "hidden", 1);
  Add(clipped, "clip", 3);
  Add(folder, "in front", 1);
  for (const bool hasGroups : {true, true, false}) {
    selection.Add(*Find("folder"));
    ASSERT_EQ(ZR_CanUngroupSelection(page), hasGroups);
    if (hasGroups) Edit([&] { return ZR_UngroupSelection(page); });
  }
  EXPECT_THAT(Names(*Find("folder")), ElementsAre("a", "b", "clipped", "in front"));
  Find("folder")->SetLibrary("plates.svg");  // an import without groups becomes a layer, whose members are selected
  ASSERT_TRUE(ZR_CanUngroupSelection(page));
  Edit([&] { return ZR_UngroupSelection(page); });
  EXPECT_FALSE(ZR_IsFromFile(*Find("folder")));
  EXPECT_EQ(selection.GetObjects().size(), 4u);
}

TEST_F(GroupingTest, AFolderStandsForItsMembersOnlyWhileItIsAlone) {
  CZR_VyrnObject& import = *root.AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  import.SetName("import");
  CZR_VyrnObject& layer = *import.AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  layer.SetName("layer");
  Add(layer, "a", 1);
  Add(layer, "hidden", 2).SetVisible(false);
  Add(layer, "b", 3);
  CZR_VyrnObject& other = *root.AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  other.SetName("other");
  Add(other, "c", 5);

  selection.Add(import);
  Edit([&] { return ZR_GroupSelection(page); });
  EXPECT_THAT(Names(*Find("layer")), ElementsAre("<group>", "hidden"));
  EXPECT_EQ(selection.GetSingle(), Find("<group>"));
  selection.Clear();
  selection.Add(*Find("import"));
  EXPECT_FALSE(ZR_GroupSelection(page));  // one member is left to group
  EXPECT_EQ(selection.GetSingle(), Find("import"));

  selection.Add(*Find("other"));
  Edit([&] { return ZR_GroupSelection(page); });
  EXPECT_THAT(Names(*selection.GetSingle()), ElementsAre("import", "other"));
}

TEST_F(GroupingTest, AReleasedCopyIsNoMaskAnyMore) {
  for (const char* name : {"a", "b"}) selection.Add(Add(root, name, 1));
  Edit([&] { return ZR_ClipSelection(page, ClipMode::Mask); });
  CZR_VyrnObjectClipboard clipboard;
  clipboard.CopyFrom(page);
  selection.Clear();
  Edit([&] { return clipboard.PasteInto(page, CZR_VyrnObjectClipboard::Place::Beside), true; });
  Edit([&] { return ZR_ReleaseClips(page); });
  EXPECT_THAT(Names(root), ElementsAre("<ClipMask>", "<Group>"));
}

TEST_F(GroupingTest, CopiesAreNumberedAndMoveOnWithEachPaste) {
  CZR_VyrnObjectClipboard clipboard;
  selection.Add(Add(root, "Star", 2));
  clipboard.CopyFrom(page);
  using Place = CZR_VyrnObjectClipboard::Place;
  for (const Place place : {Place::Beside, Place::Beside, Place::Same, Place::Beside}) {
    Edit([&] {
      clipboard.PasteInto(page, place);
      return true;
    });
  }
  EXPECT_THAT(Names(root), ElementsAre("Star", "Star (1)", "Star (2)", "Star (3)", "Star (4)"));
  EXPECT_DOUBLE_EQ(Find("Star (2)")->GetPosition().x, 2.5);
  EXPECT_DOUBLE_EQ(Find("Star (3)")->GetPosition().x, 2);
  EXPECT_DOUBLE_EQ(Find("Star (4)")->GetPosition().y, 1.75);

  Edit([&] { return clipboard.FillArea(page, {0, 0, 12, 12}); });
  EXPECT_EQ(Find("<Fill>")->GetChildren().size(), 100u);
  EXPECT_DOUBLE_EQ(Find("<Fill>")->GetChildren().back()->GetPosition().x, 0.1 + 9 * 1.1);
  EXPECT_FALSE(clipboard.FillArea(page, {0, 0, 1, 1}));
  EXPECT_THAT(Names(root), testing::Not(testing::Contains("Star"))) << "it would lie across its copies";
  EXPECT_THAT(Names(root), testing::Contains("Star (1)"));
}

TEST_F(GroupingTest, CopiesThatJustFitFillTheMat) {
  for (const int tenths : {6, 16, 33}) {
    auto square = std::make_unique<CZR_VyrnObjectShape>();
    square->GetPathList().AddRect({192, 192, 192 + tenths * 9.6, 192 + tenths * 9.6});
    selection.Clear();
    selection.Add(*root.AddChild(std::move(square)));
    CZR_VyrnObjectClipboard clipboard;
    clipboard.CopyFrom(page);
    Edit([&] { return clipboard.FillArea(page, {0, 0, 12, 12}); });
    const std::size_t columns = 119 / std::size_t(tenths + 1);
    EXPECT_EQ(root.GetChildren().back()->GetChildren().size(), columns * columns) << tenths;
  }
}

TEST_F(GroupingTest, NewObjectsAreSeenAfterAllWereHidden) {
  CZR_VyrnObject& group = *root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  Add(group, "a", 0);
  ZR_SetAllVisible(page, false);
  ZR_SetAllLocked(page, true);
  EXPECT_FALSE(Find("a")->IsVisible());
  EXPECT_TRUE(Add(root, "new", 1).IsVisible());
  page.SelectAll();
  EXPECT_EQ(selection.GetSingle(), Find("new"));
  ZR_SetAllVisible(page, true);
  ZR_SetAllLocked(page, false);
  page.SelectAll();
  EXPECT_EQ(selection.GetCount(), 2u);
  EXPECT_TRUE(Find("a")->IsVisible());
}
