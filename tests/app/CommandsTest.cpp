// Every item of the menu bar reaches its handler by its code, or is greyed.
#include <gtest/gtest.h>

#include <QAction>
#include <QMenu>
#include <QMenuBar>
#include <functional>
#include <map>
#include <set>

#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "core/Unit.h"
#include "core/settings/PrefsManager.h"
#include "core/settings/groups/ViewSettings.h"
#include "core/threads/MainQueue.h"
#include "document/VyrnPage.h"
#include "tests/KeptSettings.h"
#include "workspace/VyrnCustomMat.h"

namespace {

class MainWindow : public testing::Test {
 protected:
  MainWindow() { EXPECT_TRUE(window.Open()); }

  // What is queued by now is done.
  static void Settle() {
    bool done = false;
    ZR_PostToMain([&done] { done = true; });
    ZR_RunMainUntil([&done] { return done; });
  }
  static void Collect(const QWidget& menu, std::vector<QAction*>& items) {
    for (QAction* const action : menu.actions()) {
      if (action->menu()) Collect(*action->menu(), items);
      if (!action->menu() && !action->isSeparator()) items.push_back(action);
    }
  }
  std::vector<QAction*> GetItems() const {
    std::vector<QAction*> items;
    Collect(*window.GetNative().GetWidget()->findChild<QMenuBar*>(), items);
    return items;
  }
  QAction* Find(Code code) const {
    for (QAction* const action : GetItems())
      if (action->data().toUInt() == code) return action;
    return nullptr;
  }
  void Choose(Code code) {
    Settle();
    ASSERT_TRUE(Find(code)) << ZR_CodeText(code);
    ASSERT_TRUE(Find(code)->isEnabled()) << ZR_CodeText(code);
    Find(code)->trigger();
    Settle();
  }
  void NewDocument() {
    window.NewDocument();
    Settle();
  }

  const std::shared_ptr<void> m_settings = KeepSettings();
  mutable CZR_VyrnWorkspaceDialog window;
};

}  // namespace

TEST(Commands, EachCodeHasOneRowAndOneMenuItem) {
  std::set<Code> rows, items;
  for (const Commands& theme : ZR_AllCommands())
    for (const Command& row : theme) EXPECT_TRUE(rows.insert(row.code).second) << ZR_CodeText(row.code);
  for (const MenuRow& item : ZR_MenuRows()) {
    if (item.code == 0) continue;
    ASSERT_TRUE(rows.contains(item.code)) << ZR_CodeText(item.code);
    EXPECT_TRUE(items.insert(item.code).second) << ZR_CodeText(item.code);
    const Command& row = *ZR_FindCommand(item.code);
    EXPECT_TRUE(item.text || row.title || row.entries) << ZR_CodeText(item.code);
  }
}

TEST_F(MainWindow, ShortcutsAreUnique) {
  std::map<QKeySequence, QString> taken;
  for (const QAction* const action : GetItems())
    for (const QKeySequence& keys : action->shortcuts()) {
      EXPECT_FALSE(keys.isEmpty() || keys.toString().isEmpty()) << action->text().toStdString();
      EXPECT_TRUE(taken.emplace(keys, action->text()).second) << keys.toString().toStdString();
    }
}

TEST_F(MainWindow, LettersChooseOneItemOfAMenu) {
  NewDocument();
  const std::function<void(const QWidget&)> check = [&check](const QWidget& menu) {
    std::map<QKeySequence, QString> taken;
    for (const QAction* const action : menu.actions()) {
      const QKeySequence letter = QKeySequence::mnemonic(action->text());
      EXPECT_TRUE(letter.isEmpty() || taken.emplace(letter, action->text()).second)
          << action->text().toStdString() << " and " << taken[letter].toStdString();
      if (action->menu()) check(*action->menu());
    }
  };
  check(*window.GetNative().GetWidget()->findChild<QMenuBar*>());
}

TEST_F(MainWindow, ItemsAreGreyedWithoutADocument) {
  EXPECT_FALSE(Find("mSz2"_code)->isEnabled());
  EXPECT_TRUE(window.OnCommand("mSz2"_code));  // known, without effect
  EXPECT_FALSE(window.OnCommand("none"_code));
  EXPECT_FALSE(window.OnCommand(4000));
  NewDocument();
  EXPECT_TRUE(Find("mSz2"_code)->isEnabled());
}

TEST_F(MainWindow, DocumentsAreListedAndChosen) {
  NewDocument();
  NewDocument();
  EXPECT_EQ(Find(4001)->text(), "Untitled-2");
  EXPECT_TRUE(Find(4001)->isChecked());
  Choose(4000);
  EXPECT_EQ(window.GetDocument()->GetName(), "Untitled-1");
  EXPECT_TRUE(Find(4000)->isChecked());
  Choose("clsa"_code);
  EXPECT_FALSE(window.GetDocument());
  EXPECT_FALSE(Find(4001));
  EXPECT_FALSE(Find(4000)->isEnabled());  // says that there are none
}

// There may be hundreds: the start does not wait for their menu.
TEST_F(MainWindow, FontsAreListedWhenTheirMenuOpens) {
  Settle();
  ZR_FontList().Load({});
  Settle();
  EXPECT_FALSE(Find(7000));
  QMenu* const texts = window.GetNative().GetWidget()->findChild<QMenuBar*>()->actions()[5]->menu();
  QAction* const fonts = texts->actions()[0];
  for (int time = 0; time < 2; ++time) {
    texts->popup({});
    texts->setActiveAction(fonts);
    EXPECT_TRUE(fonts->menu()->isVisible());
    EXPECT_EQ(std::size_t(fonts->menu()->actions().size()), ZR_FontList().GetList().size());
    texts->hide();
  }
  EXPECT_EQ(Find(7000)->text().toStdString(), ZR_FontList().GetList().front().GetName());
  EXPECT_FALSE(Find(7000)->isEnabled());  // no text is selected
}

TEST_F(MainWindow, MatAndMaterialFollowTheMenu) {
  NewDocument();
  const DocumentMat& mat = window.GetDocument()->GetMat();
  Choose("mSz8"_code);
  EXPECT_EQ(mat.GetOrientedMatSize(), (Point{18.032, 12.008}));
  EXPECT_TRUE(Find("mSz8"_code)->isChecked());
  Choose("mSz2"_code);
  Choose("mPz6"_code);
  EXPECT_EQ(mat.GetMaterialSizeUnits(), (MatSize{12000, 12000}));  // no larger than the mat
  Choose("mMoH"_code);
  EXPECT_EQ(mat.GetOrientation(), DocumentMat::Horizontal);
  Choose("mRu2"_code);
  EXPECT_EQ(Unit(window.GetDocument()->displayUnit), Unit::Centimetre);
  EXPECT_TRUE(Find("mRu2"_code)->isChecked());
  EXPECT_FALSE(Find("mRu1"_code)->isChecked());
}

TEST_F(MainWindow, SnappingFollowsTheMenuAndTheGrid) {
  const std::shared_ptr<void> settings = KeepSettings();
  ZR_Settings<ViewSettings>().user_grid_hdistance = 1;
  ZR_Settings<ViewSettings>().user_grid_hsubdivisions = 4;
  NewDocument();
  Choose("mVSb"_code);
  Choose("mVSl"_code);
  EXPECT_TRUE(ZR_SnapSettings().insideGroups);
  EXPECT_EQ(ZR_SnapSettings().gridSpacing, 0.25);
}

TEST_F(MainWindow, MatsOfTheUsersOwnComeFromTheSettings) {
  CZR_PrefsManager prefs{CZR_Path()};
  prefs.Set("custom_mat_sz", 3);
  prefs.Set("custom_mat_name_0", "Poster");
  prefs.Set("custom_mat_u_0", "CM");
  prefs.Set("custom_mat_w_0", 10000);
  prefs.Set("custom_mat_h_0", 20000);
  prefs.Set("custom_mat_name_2", "Square");  // the second one is damaged
  ZR_CustomMats().Load(prefs);
  ZR_CustomMats().Save(prefs);
  ZR_CustomMats().Load(prefs);
  NewDocument();
  EXPECT_EQ(Find(6900)->text(), "Poster (25.40 × 50.80 cm)");
  EXPECT_EQ(Find(6901)->text(), "Square (12 × 12 in)");
  EXPECT_FALSE(Find(6902));
  Choose(6900);
  EXPECT_EQ(window.GetDocument()->GetMat().GetOrientedMatSize(), (Point{10, 20}));
  EXPECT_TRUE(Find(6900)->isChecked());
  EXPECT_FALSE(Find("mSz5"_code)->isChecked());
  ZR_CustomMats().mats.clear();
}
