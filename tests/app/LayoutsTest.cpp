// Arrangements of the windows: saved under a name, chosen, renamed and deleted.
#include <gtest/gtest.h>

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QTreeView>

#include "app/VyrnWorkspaceDialog.h"
#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/settings/groups/WindowSettings.h"
#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"

namespace {

// Saves, applies, renames and deletes window layouts through the window's commands, and checks the
// stored list and the window's rectangle. The commands open modal dialogs that hold up the caller,
// so each answer is posted to the main queue before the command that needs it.
void TypeNameInNextDialog(const char* name) {
  ZR_PostToMain([name] {
    auto* const edit = QApplication::activeModalWidget()->findChild<QLineEdit*>();
    edit->selectAll();
    Type(edit, name);
    Press(edit, Qt::Key_Return);
  });
}

// The first button must be disabled until a row is chosen. The buttons are clicked in order, so
// the one that closes the dialog comes last.
void ClickInNextDialog(std::vector<const char*> buttons) {
  ZR_PostToMain([buttons = std::move(buttons)] {
    QWidget* const dialog = QApplication::activeModalWidget();
    auto* const list = dialog->findChild<QTreeView*>();
    EXPECT_FALSE(dialog->findChild<QPushButton*>(buttons[0])->isEnabled());
    list->setCurrentIndex(list->model()->index(0, 0));
    for (const char* const button : buttons) dialog->findChild<QPushButton*>(button)->click();
  });
}

}  // namespace

TEST(Layouts, AreSavedChosenRenamedAndDeleted) {
  // Message boxes are answered with OK at once, since a real one would wait for a user; the old
  // handler is put back at the end.
  const auto messageBox = std::exchange(ZR_Platform().messageBox, [](const CZR_MessageBox&) { return "ok  "_code; });
  CZR_VyrnWorkspaceDialog window;
  ASSERT_TRUE(window.Open());
  const std::vector<CZR_VyrnWorkspaceLayout>& layouts = ZR_Settings<WindowSettings>().workspaces;

  window.SetWindowRect({20, 60, 740, 560});
  for (int i = 0; i < 2; ++i) {  // the second time in place of the first
    TypeNameInNextDialog("Wide");
    window.OnCommand("mWks"_code);
  }
  ASSERT_EQ(layouts.size(), 1u);
  // Moves the window away, so that left 20 and width 740 - 20 = 720 can come only from the saved
  // layout.
  window.SetWindowRect({0, 40, 700, 540});
  window.OnCommand(6000);
  EXPECT_EQ(window.GetWindowRect().left, 20);
  EXPECT_EQ(window.GetWindowRect().Width(), 720);

  // Answers run in the order posted: the click on rename opens the dialog that the second one
  // fills in.
  ClickInNextDialog({"rename", "close"});
  TypeNameInNextDialog("WIDE");  // its own name is free
  window.OnCommand("mWkm"_code);
  EXPECT_EQ(layouts.front().name, "WIDE");
  ClickInNextDialog({"delete", "close"});
  window.OnCommand("mWkm"_code);
  EXPECT_TRUE(layouts.empty());
  ZR_Platform().messageBox = messageBox;
}
