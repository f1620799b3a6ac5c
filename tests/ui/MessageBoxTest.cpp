#include "core/MessageBox.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QApplication>
#include <QMessageBox>
#include <QPushButton>
#include <thread>

#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"
#include "ui/Dialog.h"

namespace {

struct Shown {
  std::vector<std::string> buttons;
  std::string byReturn, byEscape;  // answers
};

QMessageBox& Panel() { return *static_cast<QMessageBox*>(QApplication::activeModalWidget()); }

Code AnswerWith(const CZR_MessageBox& box, int key, Shown* shown = nullptr) {
  ZR_PostToMain([=] {
    QList<QAbstractButton*> buttons = Panel().buttons();
    std::ranges::sort(buttons, {}, &QWidget::x);
    for (const QAbstractButton* const button : buttons)
      if (shown) shown->buttons.push_back(button->text().remove('&').toStdString());
    Press(&Panel(), key);
  });
  return box.Show();
}

Shown Try(CZR_MessageBox box) {
  box.text = "<b>whole</b>";
  Shown shown;
  shown.byReturn = ZR_CodeText(AnswerWith(box, Qt::Key_Return, &shown));
  shown.byEscape = ZR_CodeText(AnswerWith(box, Qt::Key_Escape));
  return shown;
}

bool operator==(const Shown& a, const Shown& b) {
  return a.buttons == b.buttons && a.byReturn == b.byReturn && a.byEscape == b.byEscape;
}

void PrintTo(const Shown& shown, std::ostream* out) {
  *out << testing::PrintToString(shown.buttons) << " Return " << shown.byReturn << " Escape " << shown.byEscape;
}

}  // namespace

TEST(MessageBox, EachSetHasItsButtonsAndAnswers) {
  EXPECT_EQ(Try({.flags = ZR_MB_OK}), (Shown{{"OK"}, "ok  ", "ok  "}));
  EXPECT_EQ(Try({.flags = ZR_MB_OKCANCEL, .ok = "Go"}), (Shown{{"Cancel", "Go"}, "ok  ", "not!"}));
  EXPECT_EQ(Try({.flags = ZR_MB_YESNO, .ok = "Again", .no = "Done"}), (Shown{{"Done", "Again"}, "No!!", "No!!"}));
  EXPECT_EQ(Try({.flags = ZR_MB_YESNOCANCEL, .no = "Never"}), (Shown{{"Never", "Cancel", "Yes"}, "ok  ", "not!"}));
  EXPECT_EQ(Try({.flags = ZR_MB_YESNOCANCEL | ZR_MB_RETURNCANCELS}), (Shown{{"No", "Cancel", "Yes"}, "not!", "not!"}));
  EXPECT_EQ(Try({.flags = ZR_MB_SAVEDONTSAVE}), (Shown{{"Don't Save", "Cancel", "Save"}, "ok  ", "not!"}));
}

TEST(MessageBox, ReturnPressesTheButtonThatTabHasLedTo) {
  ZR_PostToMain([] {
    ZR_RunMainUntil([] { return QApplication::activeWindow() == &Panel(); });
    Press(QApplication::focusWidget(), Qt::Key_Backtab);
    Press(QApplication::focusWidget(), Qt::Key_Return);
  });
  EXPECT_EQ(CZR_MessageBox{.flags = ZR_MB_SAVEDONTSAVE}.Show(), "not!"_code);
}

TEST(MessageBox, LettersAnswer) {
  EXPECT_EQ(AnswerWith({.flags = ZR_MB_YESNO, .text = "?"}, Qt::Key_Y), "ok  "_code);
  EXPECT_EQ(AnswerWith({.flags = ZR_MB_SAVEDONTSAVE, .text = "?"}, Qt::Key_D), "No!!"_code);
}

TEST(MessageBox, AWorkerMayAskAndQuittingAnswers) {
  Code answer = 0;
  bool closed = false;
  std::jthread worker([&] { answer = CZR_MessageBox{.flags = ZR_MB_YESNOCANCEL, .text = "?"}.Show(); });
  const std::function<void()> quit = [&] {
    if (!QApplication::activeModalWidget()) return ZR_AfterOnMain(std::chrono::milliseconds(1), quit);
    ZR_CloseModals([&] { closed = true; });
  };
  quit();
  ZR_RunMainUntil([&] { return closed; });
  worker.join();
  EXPECT_EQ(answer, "not!"_code);
}
