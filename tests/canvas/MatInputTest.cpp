// What the mat does with the mouse and keys before a tool gets them.
#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QWheelEvent>

#include "document/undo/UndoManager.h"
#include "tests/canvas/MatWindow.h"

namespace {

class RecordingTool : public CZR_VyrnToolUI {
 public:
  using CZR_VyrnToolUI::CZR_VyrnToolUI;
  bool OnMouseDown(const ToolEvent&) override { return ++presses; }
  bool OnKeyDown(const KeyEvent& event) override {
    typed += event.text;
    return false;
  }
  void Deactivate() override { ++finished; }
  void OnMouseLeave() override { ++left; }
  int presses = 0, finished = 0, left = 0;
  CZR_String typed{};
};

std::unique_ptr<CZR_VyrnToolUI> Make(CZR_VyrnControlMatUI& mat) { return std::make_unique<RecordingTool>(mat); }

class MatInput : public testing::Test {
 protected:
  static constexpr ToolInfo kTools[] = {{.id = 0, .make = Make, .cursor = MatCursor::Arrow, .letter = 'v'},
                                        {.id = 6, .make = Make, .cursor = MatCursor::ZoomIn, .letter = 'z'},
                                        {.id = 8, .make = Make, .cursor = MatCursor::Hand}};
  MatInput() {
    std::vector<ToolStack::Tool> tools;
    for (const ToolInfo& info : kTools) tools.push_back({&info, info.make(window.mat)});
    window.mat.SetTools(std::move(tools));
  }
  void Mouse(QEvent::Type type, QPointF at) {
    QMouseEvent event(type, at, window.GetWidget().mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(&window.GetWidget(), &event);
  }
  void Drag(QPointF from, QPointF to) {
    Mouse(QEvent::MouseButtonPress, from);
    Mouse(QEvent::MouseMove, to);
    Mouse(QEvent::MouseButtonRelease, to);
  }
  void Key(QEvent::Type type, int key, const QString& text = {}, bool repeats = false) {
    QKeyEvent event(type, key, Qt::NoModifier, text, repeats);
    QApplication::sendEvent(&window.GetWidget(), &event);
  }
  int GetTool() { return window.mat.GetTools().GetInfo()->id; }
  const CZR_VyrnSnapGuides::Guides& GetGuides(CZR_VyrnGuideline::Direction direction) {
    return window.GetCurrentPage()->GetSnapGuides().GetGuides(direction);
  }

  MatWindow window;
};

}  // namespace

TEST_F(MatInput, GuideLinesComeOutOfTheRulersAndGoBack) {
  using Guide = CZR_VyrnGuideline;
  const CZR_UndoManager_Vyrn& history = window.document.GetUndoManager();
  window.document.SetFilePath(CZR_Path("/tmp/saved.vyrp6"));
  Drag({300, 10}, {300, 5});
  EXPECT_TRUE(GetGuides(Guide::Horizontal).empty());
  EXPECT_FALSE(history.HasUnsavedChanges());
  Drag({300, 10}, {310, 178});
  EXPECT_TRUE(history.HasUnsavedChanges());
  ASSERT_EQ(GetGuides(Guide::Horizontal).size(), 1u);
  const Guide& guide = *GetGuides(Guide::Horizontal)[0];
  EXPECT_DOUBLE_EQ(guide.at.y, 1);
  Drag({10, 177}, {400, 274});  // picked up where it meets the other ruler
  EXPECT_DOUBLE_EQ(guide.at.y, 2);

  Mouse(QEvent::MouseButtonPress, {10, 274});
  Mouse(QEvent::MouseMove, {400, 500});
  Key(QEvent::KeyPress, Qt::Key_Escape);
  EXPECT_DOUBLE_EQ(guide.at.y, 2);
  window.GetCurrentPage()->GetSnapGuides().SetAllGuidesLocked(true);
  Drag({10, 274}, {400, 500});
  EXPECT_DOUBLE_EQ(guide.at.y, 2);
  window.GetCurrentPage()->GetSnapGuides().SetAllGuidesLocked(false);
  Drag({10, 274}, {400, 10});
  EXPECT_TRUE(GetGuides(Guide::Horizontal).empty());
  EXPECT_EQ(static_cast<RecordingTool*>(window.mat.GetCurrentTool())->presses, 0);
}

TEST_F(MatInput, HeldKeysPutAToolOverTheChosenOne) {
  Key(QEvent::KeyPress, Qt::Key_Space, " ");
  EXPECT_EQ(GetTool(), 8);
  Key(QEvent::KeyRelease, Qt::Key_Space, " ", true);  // it is still held
  EXPECT_EQ(GetTool(), 8);
  Key(QEvent::KeyPress, Qt::Key_Control);
  EXPECT_EQ(GetTool(), 6);
  Drag({300, 300}, {310, 310});
  EXPECT_EQ(GetTool(), 0);
  Key(QEvent::KeyPress, Qt::Key_Z, "z");
  Key(QEvent::KeyRelease, Qt::Key_Z, "z");
  EXPECT_EQ(GetTool(), 6);
  Key(QEvent::KeyPress, Qt::Key_Control);
  EXPECT_EQ(GetTool(), 0);
  Key(QEvent::KeyRelease, Qt::Key_Control);
  EXPECT_EQ(GetTool(), 6);
}

TEST_F(MatInput, TheSpaceBarOfADragGivesNoHandAfterIt) {
  Mouse(QEvent::MouseButtonPress, {300, 300});
  window.mat.BeginTracking(CZR_VyrnDragState::RubberBand, {});
  Key(QEvent::KeyPress, Qt::Key_Space, " ");
  EXPECT_TRUE(window.mat.IsSpaceDown());
  window.mat.EndTracking(false);
  Mouse(QEvent::MouseButtonRelease, {300, 300});
  Key(QEvent::KeyPress, Qt::Key_Space, " ", true);
  EXPECT_EQ(GetTool(), 0);
  Key(QEvent::KeyRelease, Qt::Key_Space, " ");
  Key(QEvent::KeyPress, Qt::Key_Space, " ");
  EXPECT_EQ(GetTool(), 8);
}

TEST_F(MatInput, ZoomingWithTheWheelLeavesWhatIsBelowThePointerThere) {
  window.onCommand = [this](Code command) {
    window.document.SetZoom(command == "mZmi"_code ? 2 : 1);
    window.mat.Refresh();
  };
  const Point before = window.mat.GetGeometry().ViewToDoc({700, 500});
  const QPointF at(700, 500);
  QWheelEvent event(at, window.GetWidget().mapToGlobal(at), {}, {0, 120}, {}, Qt::ControlModifier, {}, false);
  QApplication::sendEvent(&window.GetWidget(), &event);
  EXPECT_EQ(window.mat.GetGeometry().GetZoom(), 2);
  const Point after = window.mat.GetGeometry().ViewToDoc({700, 500});
  EXPECT_NEAR(after.x, before.x, 0.01);
  EXPECT_NEAR(after.y, before.y, 0.01);
}

TEST_F(MatInput, ToolsHearOfLeavingLostFocusAndCommands) {
  const auto& chosen = *static_cast<RecordingTool*>(window.mat.GetCurrentTool());
  QEvent leave(QEvent::Leave);
  QApplication::sendEvent(&window.GetWidget(), &leave);
  EXPECT_EQ(chosen.left, 1);

  Key(QEvent::KeyPress, Qt::Key_Space, " ");
  const auto& hand = *static_cast<RecordingTool*>(window.mat.GetCurrentTool());
  window.mat.FinishToolActions();
  EXPECT_EQ(std::pair(chosen.finished, hand.finished), std::pair(1, 1));
  EXPECT_EQ(GetTool(), 8);
  QFocusEvent lost(QEvent::FocusOut);  // the space bar is released elsewhere
  QApplication::sendEvent(&window.GetWidget(), &lost);
  EXPECT_EQ(GetTool(), 0);
}

TEST_F(MatInput, DeadKeysComposeOnlyAtACaret) {
  EXPECT_FALSE(window.GetWidget().inputMethodQuery(Qt::ImEnabled).toBool());
  window.mat.GetTextCaret().Show(true, &window);
  EXPECT_TRUE(window.GetWidget().inputMethodQuery(Qt::ImEnabled).toBool());
  QInputMethodEvent composed;
  composed.setCommitString("é");
  QApplication::sendEvent(&window.GetWidget(), &composed);
  EXPECT_EQ(static_cast<RecordingTool*>(window.mat.GetCurrentTool())->typed, "é");
}
