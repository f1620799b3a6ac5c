#include <gtest/gtest.h>

#include "document/Report.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "draw/VyrnGradient.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/document/undo/History.h"
#include "tests/document/undo/RandomEdits.h"

namespace {

class UndoTest : public testing::Test {
 protected:
  UndoTest() { ExactCodec::Install(); }
  std::string Report() const { return ZR_ReportDocument(document); }
  std::vector<std::int64_t> Selected() const {  // without locked ones, which are not selected again
    std::vector<std::int64_t> ids;
    for (const CZR_VyrnObject* object : document.GetCurrentPage()->GetSelection().GetObjects()) {
      if (!object->IsLocked()) ids.push_back(object->GetId());
    }
    return ids;
  }

  CZR_VyrnDocument document;
  CZR_UndoManager_Vyrn& history = document.GetUndoManager();
};

TEST_F(UndoTest, RandomEditsAreUndoneAndRedone) {
  RandomEdits edits(document, 1);
  edits.BuildPages(3);
  std::vector<std::string> before, after;
  while (after.size() < 500) {
    const std::string report = Report();
    const std::vector<std::int64_t> selectedBefore = Selected();
    if (!edits.EditOnce()) continue;
    before.push_back(report);
    after.push_back(Report());
    const std::vector<std::int64_t> selectedAfter = Selected();
    // The newest deletion is not read from its file; later it is.
    ASSERT_TRUE(history.Undo());
    ASSERT_EQ(FirstDifference(before.back(), Report()), "") << "undoing edit " << after.size() << " at once";
    ASSERT_EQ(Selected(), selectedBefore);
    ASSERT_TRUE(history.Redo());
    ASSERT_EQ(FirstDifference(after.back(), Report()), "") << "redoing edit " << after.size() << " at once";
    ASSERT_EQ(Selected(), selectedAfter);
  }
  for (std::size_t step = 500; step-- > 0;) {
    ASSERT_TRUE(history.Undo());
    ASSERT_EQ(FirstDifference(before[step], Report()), "") << "undoing edit " << step;
  }
  for (std::size_t step = 0; step < 500; ++step) {
    ASSERT_TRUE(history.Redo());
    ASSERT_EQ(FirstDifference(after[step], Report()), "") << "redoing edit " << step;
  }
}

TEST_F(UndoTest, AnEditThatIsGivenUpLeavesNothing) {
  RandomEdits edits(document, 7);
  edits.BuildPages(2);
  for (int i = 0; i < 200; ++i) {
    const std::string before = Report();
    try {
      EditScope edit(document, "Edit");
      edits.Change(edit.GetAction());
      EditScope inner(document, "Part of it");
      edits.Change(edit.GetAction());
      inner.Commit();
      if (i % 2) throw std::runtime_error("half-way");
    } catch (const std::runtime_error&) {
    }
    ASSERT_EQ(FirstDifference(before, Report()), "") << i;
    EXPECT_FALSE(history.CanUndo());
  }
}

TEST_F(UndoTest, AChangeWithoutItsRecordIsFoundWhenTheEditEnds) {
  RandomEdits edits(document, 5);
  edits.BuildPages(1);
  EditScope edit(document, "Edit");
  document.GetCurrentPage()->GetRoot().GetChild(0)->SetModified();
  EXPECT_DEATH(edit.Commit(), "");
}

// Several threads draw and cut at once: what is filled in when it is asked for must be there before.
TEST_F(UndoTest, AfterAnEditReadersFillNothingIn) {
  struct Shape : CZR_VyrnObjectShape {
    const CZR_DoubleRect& GetBounds() const override { return ++asked, CZR_VyrnObjectShape::GetBounds(); }
    mutable int asked = 0;
  };
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  const auto& shape = static_cast<const Shape&>(*group->AddChild(std::make_unique<Shape>()));
  group->GetChild(0)->GetPathList().AddRect({0, 0, 96, 96});
  EditScope edit(document, "Add");
  page.AddObject(std::move(group));
  ASSERT_TRUE(edit.Commit());
  shape.asked = 0;
  EXPECT_EQ(page.GetRoot().GetBounds().right, 96);
  EXPECT_EQ(shape.asked, 0);
}

TEST_F(UndoTest, KnowsWhetherTheDocumentIsAsItWasSaved) {
  RandomEdits edits(document, 3);
  edits.BuildPages(1);
  const auto edit = [&] {
    while (!edits.EditOnce()) {
    }
  };
  EXPECT_FALSE(history.HasUnsavedChanges());
  edit();
  edit();
  EXPECT_TRUE(history.HasUnsavedChanges());
  history.MarkSaved();
  history.Undo();
  EXPECT_TRUE(history.HasUnsavedChanges());
  history.Redo();
  EXPECT_FALSE(history.HasUnsavedChanges());
  history.Undo();
  edit();  // what was saved cannot be reached again
  EXPECT_FALSE(history.CanRedo());
  EXPECT_TRUE(history.HasUnsavedChanges());
}

TEST_F(UndoTest, WhatWasOnlyAddedComesBackAsItIsAlsoAfterLaterEdits) {
  RandomEdits edits(document, 5);
  edits.BuildPages(1);
  CZR_VyrnPage& page = *document.GetCurrentPage();
  EditScope edit(document, "Add");
  const std::int64_t id = page.DuplicateObject(*page.GetRoot().GetChildren().back())->GetId();
  edit.Commit();
  history.GetUndoAction()->GetFile().DeleteFile();
  const std::string report = Report();
  for (int i = 0; i < 20; ++i) edits.EditOnce();
  while (history.CanUndo()) ASSERT_TRUE(history.Undo());
  EXPECT_FALSE(document.GetCurrentPage()->FindObjectBySerial(id));
  ASSERT_TRUE(history.Redo());
  EXPECT_EQ(FirstDifference(report, Report()), "");
}

TEST_F(UndoTest, ADamagedFileIsPassedOver) {
  RandomEdits edits(document, 5);
  edits.BuildPages(1);
  EditScope edit(document, "Turn", Recording::Page);
  ZR_Rotate(*document.GetCurrentPage()->GetRoot().GetChild(0), 30);
  edit.Commit();
  const CZR_Path file = history.GetUndoAction()->GetFile();
  const Bytes bytes = *file.ReadWholeFile();
  file.WriteWholeFile(ZR_AsText(bytes).substr(0, bytes.size() / 2));
  const std::string report = Report();
  EXPECT_FALSE(history.Undo());
  EXPECT_EQ(FirstDifference(report, Report()), "");
  EXPECT_FALSE(history.CanUndo());
  history.Clear();
  EXPECT_FALSE(file.GetFolder().FileExists());
}

TEST_F(UndoTest, AGradientThatWasOnlyCopiedIsNotStored) {
  for (const bool differs : {false, true}) {
    RandomEdits edits(document, 6);
    edits.BuildPages(1);
    CZR_VyrnObject& object = *document.GetCurrentPage()->GetRoot().GetChild(0);
    object.SetOwn(Attributes::Gradient, std::make_shared<CZR_VyrnGradient>());
    const std::string report = Report();
    EditScope edit(document, "Copy");
    object.SetName("copied");
    CZR_VyrnGradient copy = *object.GetOwn(Attributes::Gradient);
    if (differs) copy.m_mTransform2 = CZR_Matrix::Translation(1, 0);  // nobody sees that, but files have it
    object.SetOwn(Attributes::Gradient, std::make_shared<CZR_VyrnGradient>(copy));
    object.SetModified();
    ASSERT_TRUE(edit.Commit());
    const Bytes bytes = *history.GetUndoAction()->GetFile().ReadWholeFile();
    EXPECT_EQ(ZR_AsText(bytes).find("Gradient") != std::string_view::npos, differs);
    ASSERT_TRUE(history.Undo());
    EXPECT_EQ(FirstDifference(report, Report()), "");
  }
}

TEST_F(UndoTest, ALineDrawnOverAnOvalGradientIsUndoneWhole) {
  RandomEdits edits(document, 6);
  edits.BuildPages(1);
  CZR_VyrnObject& object = *document.GetCurrentPage()->GetRoot().GetChild(0);
  auto gradient = std::make_shared<CZR_VyrnGradient>();
  gradient->m_nType = CZR_VyrnGradient::kRadial;
  gradient->SetRadialCircles(40, 30, 0, 40, 30, 25, CZR_Matrix::Scaling(2, 1));
  object.SetFillType(FillType::Gradient);
  object.SetOwn(Attributes::Gradient, std::move(gradient));
  const std::string oval = Report();
  EditScope edit(document, "Line");
  edit.GetAction().RecordTransforms(document.GetCurrentPage()->GetRoot());
  ZR_SetGradientLine(object, {1, 1}, {3, 2});
  ASSERT_TRUE(edit.Commit());
  const std::string round = Report();
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(FirstDifference(oval, Report()), "");
  ASSERT_TRUE(history.Redo());
  EXPECT_EQ(FirstDifference(round, Report()), "");
}

}  // namespace
