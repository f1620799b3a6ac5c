// The mat in the main window: its tools, their footer, and the menus of the right mouse button.
#include <gtest/gtest.h>

#include <QApplication>
#include <QComboBox>
#include <QMenu>
#include <QMouseEvent>
#include <QToolButton>

#include "app/VyrnWorkspaceDialog.h"
#include "core/threads/MainQueue.h"
#include "document/DocumentHooks.h"
#include "document/VyrnPage.h"
#include "project/ProjectPageCodec.h"

namespace {

// Drives the mat of a real window with synthetic mouse and key events, then reads back the tool,
// the selection, the footer and the button states. The fixture opens the window with a new
// document, and positions are given in document inches. An open menu holds up the press that
// opened it, so the code that reads or answers the menu is posted to the main queue before the
// press and runs while the menu is up.
class Drawing : public testing::Test {
 protected:
  Drawing() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    EXPECT_TRUE(window.Open());
    window.NewDocument();
    for (int i = 0; i < 3; ++i) QApplication::processEvents();  // until the controls are back that Welcome had hidden
    window.GetMatView().Refresh();
  }
  // DocToView plus the scroll position gives a point in the mat widget's own coordinates.
  // sendEvent delivers directly, so the mat has handled the event when this returns.
  void Mouse(QEvent::Type type, Point inches, Qt::MouseButton button = Qt::LeftButton) {
    const MatGeometry& geometry = window.GetMatView().GetGeometry();
    const Point at = geometry.DocToView(inches) + geometry.GetScrollPosition();
    QWidget& mat = *window.GetNative().FindWidget("uPgv"_code);
    QMouseEvent event(type, {at.x, at.y}, mat.mapToGlobal(QPointF(at.x, at.y)), button, button, Qt::NoModifier);
    QApplication::sendEvent(&mat, &event);
  }
  // Which items the menu has that opens with the right button; then it is closed.
  std::vector<Code> GetMenuAt(Point inches) {
    std::vector<Code> codes;
    // The task writes to a local by reference, so the press below must not return before it has
    // run. A disabled item counts as 0, and so does a separator without data; with no menu open
    // the result stays empty.
    ZR_PostToMain([&codes] {
      auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
      if (!menu) return;
      for (const QAction* action : menu->actions()) codes.push_back(action->isEnabled() ? action->data().toUInt() : 0);
      menu->close();
    });
    Mouse(QEvent::MouseButtonPress, inches, Qt::RightButton);
    return codes;
  }

  // Of the tools panel.
  QToolButton& GetButton(Code code) { return *static_cast<QToolButton*>(window.GetNative().FindWidget(code)); }
  void Press(Code code, Qt::MouseButton button = Qt::LeftButton) {
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
      QMouseEvent event(type, QPointF(5, 5), GetButton(code).mapToGlobal(QPointF(5, 5)), button, button, {});
      QApplication::sendEvent(&GetButton(code), &event);
    }
  }
  int GetTool() { return window.GetMatView().GetTools().GetInfo()->id; }

  CZR_VyrnWorkspaceDialog window;
};

}  // namespace

TEST_F(Drawing, ToolsBringTheirOptionsAndTheRightButtonItsMenus) {
  QWidget& footer = *window.GetNative().FindWidget("vFtr"_code);
  auto* const handles = footer.findChild<QComboBox*>();
  ASSERT_TRUE(handles);
  EXPECT_TRUE(handles->isVisible());
  EXPECT_EQ(GetMenuAt({1, 1}).size(), 15u);
  window.SelectTool(21);
  EXPECT_FALSE(handles->isVisible());
  Mouse(QEvent::MouseButtonPress, {1, 1});
  Mouse(QEvent::MouseMove, {3, 3});
  Mouse(QEvent::MouseButtonRelease, {3, 3});
  EXPECT_EQ(window.GetCurrentPage()->GetSelection().GetCount(), 1u);
  const std::vector<Code> items = GetMenuAt({2, 2});
  ASSERT_GT(items.size(), 6u);
  EXPECT_EQ(items[5], 0u);  // one object makes no group

  window.SelectTool(0);
  // With nothing selected, a right press on the object drawn from 1 to 3 must still give the same
  // items, disabled ones included.
  window.GetCurrentPage()->GetSelection().Clear();
  EXPECT_EQ(GetMenuAt({2, 2}), items);  // it is for what is below the pointer
  // The object was drawn from x = 1, so a drag by 3 inches that was kept would leave it near 4.
  Mouse(QEvent::MouseButtonPress, {2, 2});
  Mouse(QEvent::MouseMove, {5, 5});
  EXPECT_TRUE(window.OnCommand("mSrl"_code));  // ends the drag first
  Mouse(QEvent::MouseButtonRelease, {5, 5});
  EXPECT_NEAR(window.GetCurrentPage()->GetSelection().GetPosition().x, 1, 0.02);
}

TEST_F(Drawing, ThePanelChoosesToolsOfAFamilyAndEachDocumentKeepsItsOwn) {
  QApplication::processEvents();
  EXPECT_TRUE(GetButton("bArw"_code).isChecked());
  Press("bShS"_code);
  EXPECT_EQ(GetTool(), 21);

  ZR_PostToMain([] {
    auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    // Return chooses the active item, here the third, and closes the menu, so that the press below
    // can return.
    menu->setActiveAction(menu->actions()[2]);
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, {});
    QApplication::sendEvent(menu, &enter);
  });
  Press("bShS"_code, Qt::RightButton);
  EXPECT_EQ(GetTool(), 22);

  // The second document starts with tool 0, and the first must have its 22 back once it is
  // selected again.
  window.NewDocument();
  QApplication::processEvents();
  EXPECT_EQ(GetTool(), 0);
  EXPECT_FALSE(GetButton("bShS"_code).isChecked());
  window.SelectDocument(0);
  QApplication::processEvents();
  EXPECT_EQ(GetTool(), 22);
  EXPECT_TRUE(GetButton("bShS"_code).isChecked());
}

TEST_F(Drawing, KeysGoToTheToolOnceItsOptionsAreSet) {
  window.SelectTool(26);
  QWidget& radius = *window.GetNative().FindWidget("eRad"_code);
  radius.setFocus();
  // Without the focus in the field first, the last check could pass although Return had moved
  // nothing.
  ASSERT_EQ(radius.window()->focusWidget(), &radius);
  QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, {}, "\r");
  QApplication::sendEvent(&radius, &enter);
  EXPECT_EQ(radius.window()->focusWidget(), window.GetNative().FindWidget("uPgv"_code));
}
