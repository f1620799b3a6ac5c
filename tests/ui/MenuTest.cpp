#include "ui/Menu.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QApplication>
#include <QMenu>
#include <QMenuBar>
#include <QPixmap>
#include <QScreen>

#include "core/threads/MainQueue.h"
#include "draw/DrawContext.h"
#include "tests/ui/Input.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButtonMenu.h"

namespace {

QMenu& Open() { return *static_cast<QMenu*>(QApplication::activePopupWidget()); }

class MainWindow : public CZR_Dialog {
 public:
  void InitControls() override { AttachControls({{"eNam"_code, &name}, {"bPgm"_code, &pages}}); }
  void OnEditEnd(CZR_Control& control) override { log.push_back(control.GetText()); }
  bool OnCommand(Code command) override {
    log.push_back(ZR_CodeText(command));
    return true;
  }
  QWidget* Find(Code code) { return GetNative().FindWidget(code); }

  std::vector<std::string> log;
  CZR_Control name;
  CZR_VyrnMenuButton pages;
};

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
  EXPECT_TRUE(menu.SetItemText(6002, "Ümläute & Co"));
  EXPECT_EQ(menu.GetItemText(6002), "Ümläute & Co");
  menu.AppendItem("mPnC"_code, "Print & Cut");
  menu.AppendItem({.command = "mPri"_code, .title = "&Print", .marksLetter = true});
  EXPECT_EQ(menu.GetItemText("mPnC"_code), "Print & Cut");
  EXPECT_EQ(menu.GetItemText("mPri"_code), "Print");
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

TEST(Menu, TheLastOfHundredsOfItemsCanBeReached) {
  CZR_Menu menu;
  for (Code i = 1; i <= 400; ++i) menu.AppendItem(i, "Font");
  menu.SetItemDrawer(300, 20, [](const ZR_MENU_DRAWITEM&) {});
  ZR_PostToMain([] {
    Press(&Open(), Qt::Key_End);
    const QPoint last = Open().actionGeometry(Open().actions().last()).center();
    EXPECT_TRUE(Open().screen()->geometry().contains(Open().mapToGlobal(last)));
    Press(&Open(), Qt::Key_Return);
  });
  EXPECT_EQ(menu.TrackPopup(), 400U);
}

TEST(MenuBar, SendsCommandsToItsWindowAfterTheValueBeingTyped) {
  MainWindow window;
  ASSERT_TRUE(window.CreateWindow(ZR_FIXTURES "/Main"));
  window.Show(true);
  CZR_MenuBar bar(window);
  CZR_Menu& view = bar.AppendMenu({.title = "&View", .marksLetter = true});
  view.AppendItem({.command = "mGrd"_code, .title = "Grid", .shortcut = "Ctrl+G"});
  bar.CheckItem("mGrd"_code, true);

  window.name.SetFocus();
  Type(window.Find("eNam"_code), "cat");
  const QWidget* const top = window.GetNative().GetWidget();
  QAction* const grid = top->findChild<QMenuBar*>()->actions().first()->menu()->actions().first();
  EXPECT_EQ(grid->shortcut(), QKeySequence(Qt::CTRL | Qt::Key_G));
  grid->trigger();
  EXPECT_THAT(window.log, testing::ElementsAre("cat", "mGrd"));
  EXPECT_TRUE(bar.IsItemChecked("mGrd"_code));  // only the command changes it
}

TEST(ControlButtonMenu, BringsItsMenuUpToDateAndSendsWhatIsChosen) {
  MainWindow window;
  ASSERT_TRUE(window.CreateWindow(ZR_FIXTURES "/Main"));
  window.Show(true);
  window.pages.m_OnOpening.Add([](CZR_Menu& menu) {
    menu.RemoveAllItems();
    menu.AppendItem("pag1"_code, "Page 1");
  });
  ZR_PostToMain([] {
    Open().setActiveAction(Open().actions().first());
    Press(&Open(), Qt::Key_Return);
  });
  Click(window.Find("bPgm"_code));
  EXPECT_THAT(window.log, testing::ElementsAre("pag1"));
}
