// The mat in the main window: its tools, their footer, and the menus of the right mouse button.
#include <gtest/gtest.h>

#include <QApplication>
#include <QComboBox>
#include <QMenu>
#include <QMouseEvent>

#include "app/VyrnWorkspaceDialog.h"
#include "core/threads/MainQueue.h"
#include "document/Neighbours.h"
#include "document/VyrnPage.h"
#include "project/ProjectPageCodec.h"

namespace {

class Drawing : public testing::Test {
 protected:
  Drawing() {
    ZR_Neighbours().codec = ZR_MakePageCodec;
    EXPECT_TRUE(window.Open());
    window.NewDocument();
    window.GetMatView().Refresh();
  }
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
    ZR_PostToMain([&codes] {
      auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
      if (!menu) return;
      for (const QAction* action : menu->actions()) codes.push_back(action->isEnabled() ? action->data().toUInt() : 0);
      menu->close();
    });
    Mouse(QEvent::MouseButtonPress, inches, Qt::RightButton);
    return codes;
  }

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
  Mouse(QEvent::MouseButtonPress, {2, 2});
  Mouse(QEvent::MouseMove, {5, 5});
  EXPECT_TRUE(window.OnCommand("mSrl"_code));  // ends the drag first
  Mouse(QEvent::MouseButtonRelease, {5, 5});
  EXPECT_NEAR(window.GetCurrentPage()->GetSelection().GetPosition().x, 1, 0.02);
}
