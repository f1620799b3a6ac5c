#include "ui/Menu.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QMenu>
#include <QPixmap>

#include "core/threads/MainQueue.h"
#include "draw/DrawContext.h"
#include "tests/ui/Input.h"

namespace {

QMenu& Open() { return *static_cast<QMenu*>(QApplication::activePopupWidget()); }

}  // namespace

TEST(Menu, FindsItemsByTheirCodesAlsoInMenusWithin) {
  CZR_Menu menu;
  menu.AppendItem("mCut"_code, "Cut");
  menu.AppendSeparator();
  CZR_Menu& within = menu.AppendMenu("Saved", "save"_code);
  for (Code i = 0; i < 3; ++i) within.AppendItem(6000 + i, "Item " + std::to_string(i));
  menu.InsertItem("mCut"_code, {.command = "mUnd"_code, .title = "Undo", .shortcut = "Ctrl+Z"});

  EXPECT_EQ(menu.GetItemCount(), 4);
  EXPECT_EQ(menu.GetSubMenu("save"_code), &within);
  EXPECT_TRUE(menu.CheckItem(6001, true));
  EXPECT_TRUE(within.IsItemChecked(6001));
  within.UncheckAll();
  EXPECT_FALSE(menu.IsItemChecked(6001));
  EXPECT_TRUE(menu.SetItemText(6002, "Ümläute"));
  EXPECT_EQ(menu.GetItemText(6002), "Ümläute");
  for (Code i = 0; menu.DeleteItem(6000 + i);) ++i;
  EXPECT_EQ(within.GetItemCount(), 0);
  EXPECT_FALSE(menu.EnableItem(6000, true));
  menu.RemoveAllItems();
  EXPECT_EQ(menu.GetItemCount(), 0);
}

TEST(Menu, PopsUpRefreshedAndTellsWhatWasChosen) {
  CZR_Menu menu;
  menu.AppendItem("mOne"_code, "One");
  menu.AppendMenu("More").AppendItem("mTwo"_code, "Two");
  menu.SetOnOpening([&] { menu.EnableItem("mOne"_code, false); });

  ZR_PostToMain([] {
    EXPECT_FALSE(Open().actions().first()->isEnabled());
    QMenu* const more = Open().actions().last()->menu();
    Open().setActiveAction(more->menuAction());
    more->setActiveAction(more->actions().first());
    Press(more, Qt::Key_Return);
  });
  EXPECT_EQ(menu.TrackPopup(), "mTwo"_code);
  ZR_PostToMain([] { Open().close(); });
  EXPECT_EQ(menu.TrackPopup(), 0U);
}

TEST(Menu, TheProgramMayPaintTheItems) {
  CZR_Menu menu;
  menu.AppendItem(7000, "Sans");
  menu.SetItemDrawer(120, 30, [](const ZR_MENU_DRAWITEM& item) {
    item.context.FillRect({0, 0, item.width, item.height}, CZR_Color(1.0, 0.0, 0.0));
  });
  QColor seen;
  ZR_PostToMain([&] {
    const QRect place = Open().actionGeometry(Open().actions().first());
    EXPECT_EQ(place.height(), 30);
    seen = Open().grab().toImage().pixelColor(place.center());
    Open().close();
  });
  menu.TrackPopup();
  EXPECT_EQ(seen, QColor(Qt::red));
}
