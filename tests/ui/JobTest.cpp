// Jobs behind their windows, with a user who presses buttons.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QApplication>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <thread>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/resources/Resources.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"
#include "ui/windows/VyrnProgressDialog.h"

namespace {

using namespace std::chrono_literals;

QPushButton* Button(const char* code) {
  for (QPushButton* const button : QApplication::activeModalWidget()->findChildren<QPushButton*>())
    if (button->property("code").toString() == code) return button;
  return nullptr;
}

// Calls as soon as it holds.
void When(std::function<bool()> holds, std::function<void()> call) {
  ZR_AfterOnMain(1ms, [=] { holds() ? call() : When(holds, call); });
}

bool WindowIsOpen() { return QApplication::activeModalWidget() != nullptr; }

void WaitFor(const std::function<bool()>& condition) {
  while (!condition()) std::this_thread::sleep_for(1ms);
}

bool UntilCancelled(CZR_VyrnProgress& progress) {
  WaitFor([&] { return progress.IsCancelled(); });
  return true;
}

}  // namespace

TEST(JobWindow, ShowsHowFarTheJobIsAndStaysUntilItHasStopped) {
  bool stillOpen = false;
  When(WindowIsOpen, [&] {
    const auto* const bar = QApplication::activeModalWidget()->findChild<QProgressBar*>();
    When([bar] { return bar->value() == bar->maximum() / 4 && Button("not!")->isEnabled(); },
         [&] {
           Click(Button("not!"));
           EXPECT_FALSE(Button("not!")->isEnabled());
           stillOpen = WindowIsOpen();
         });
  });
  const JobEnd end = ZR_RunJob("Copying", [](CZR_VyrnProgress& progress) {
    progress.SetStatus("<file>");
    progress.SetProgress(1L << 40, 1L << 42);
    return UntilCancelled(progress);
  });
  EXPECT_EQ(end, JobEnd::Cancelled);
  EXPECT_TRUE(stillOpen);
  EXPECT_FALSE(WindowIsOpen());
}

// A dialog that had the jobs built before it opened got clicks that were meant for it later.
TEST(JobWindow, WithPatienceNothingElseHappensUnlessTheJobIsLong) {
  bool isServed = false;
  ZR_PostToMain([&isServed] { isServed = true; });
  const auto end = [](CZR_VyrnProgress&) { return true; };
  EXPECT_EQ(ZR_RunJob("Short", end, 1h), JobEnd::Done);
  EXPECT_FALSE(isServed);
  When([] { return WindowIsOpen() && Button("not!")->isEnabled(); }, [] { Click(Button("not!")); });
  EXPECT_EQ(ZR_RunJob("Long", UntilCancelled, 1ms), JobEnd::Cancelled);
  EXPECT_TRUE(isServed);
}

TEST(JobWindow, AJobThatNeverAsksCannotBeCancelled) {
  std::atomic<bool> escaped = false;
  When(WindowIsOpen, [&] {
    EXPECT_FALSE(Button("not!")->isEnabled());
    Press(QApplication::activeModalWidget(), Qt::Key_Escape);
    escaped = true;
  });
  const auto write = [&](CZR_VyrnProgress&) {
    WaitFor([&] { return escaped.load(); });
    return true;
  };
  EXPECT_EQ(ZR_RunJob("Writing", write), JobEnd::Done);
}

TEST(JobWindow, QuittingCancelsTheJobAndWaitsForIt) {
  std::atomic<bool> over = false;
  bool quit = false;
  When(WindowIsOpen, [&] { ZR_CloseModals([&] { quit = over; }); });
  EXPECT_EQ(ZR_RunJob("Saving",
                      [&](CZR_VyrnProgress& progress) {
                        UntilCancelled(progress);
                        std::this_thread::sleep_for(20ms);
                        return over = true;
                      }),
            JobEnd::Cancelled);
  ZR_RunMainUntil([&] { return quit; });
}

TEST(JobWindow, WhatComesFromOutsideWaitsForItsEnd) {
  bool hasCome = false;
  When([] { return WindowIsOpen() && Button("not!")->isEnabled(); },
       [&] {
         ZR_AfterModals([&] { hasCome = true; });
         Click(Button("not!"));
       });
  EXPECT_EQ(ZR_RunJob("Saving", UntilCancelled), JobEnd::Cancelled);
  EXPECT_FALSE(hasCome);
  ZR_RunMainUntil([&] { return hasCome; });
}

TEST(JobWindow, TheEndOfTheProgramWaitsForTheJob) {
  JobEnd end = JobEnd::Done;
  ZR_PostToMain([&] {
    When(WindowIsOpen, [] { QApplication::exit(); });
    end = ZR_RunJob("Saving", [](CZR_VyrnProgress& progress) {
      UntilCancelled(progress);
      ZR_CallOnMain([] {});  // still served
      return true;
    });
  });
  QApplication::exec();
  EXPECT_EQ(end, JobEnd::Cancelled);
}

TEST(JobWindow, WithoutItsLayoutTheJobRunsAllTheSame) {
  const auto messageBox = ZR_Platform().messageBox;
  std::string told;
  std::atomic<bool> isTold = false;
  ZR_Platform().messageBox = [&](const CZR_MessageBox& box) {
    told = box.text;
    isTold = true;
    return "ok  "_code;
  };
  const CZR_Path resources = CZR_Path().SetToResourceFolder();
  ZR_SetResourceBundle(CZR_Path(testing::TempDir()));
  const auto fail = [&](CZR_VyrnProgress&) {
    WaitFor([&] { return isTold.load(); });
    return false;
  };
  EXPECT_EQ(ZR_RunJob("Saving", fail), JobEnd::Failed);
  EXPECT_THAT(told, testing::HasSubstr("CZRNS_PleaseWaitWindowController.ui"));
  ZR_SetResourceBundle(resources);
  ZR_Platform().messageBox = messageBox;
}

TEST(JobWindow, ThatACutterTakesNothingIsSaidWhileItDoesNot) {
  CZR_VyrnProgressDialog window("Cutting");
  const auto waitForStatus = [](const char* start) {
    const auto isShown = [start] {
      return WindowIsOpen() && std::ranges::any_of(QApplication::activeModalWidget()->findChildren<QLabel*>(),
                                                   [&](QLabel* label) { return label->text().startsWith(start); });
    };
    WaitFor([&] {
      bool is = false;
      ZR_CallOnMain([&] { is = isShown(); });
      return is;
    });
  };
  const JobEnd end = ZR_RunJob(window, [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(true);
    progress.SetStatus("Sending");
    waitForStatus("Sending");
    window.SetHeld(true);
    waitForStatus("The cutter is busy");
    window.SetHeld(false);
    waitForStatus("Sending");
    return true;
  });
  EXPECT_EQ(end, JobEnd::Done);
}

TEST(JobWindow, ACuttersJobIsPausedRewoundAndDone) {
  CZR_VyrnProgressDialog window("Cutting");
  const auto press = [](const char* code, const char* text) {
    When([=] { return WindowIsOpen() && Button(code)->isVisible() && Button(code)->isEnabled(); },
         [=] {
           EXPECT_EQ(Button(code)->text(), text);
           Click(Button(code));
         });
  };
  press("bPau", "Pause");
  const JobEnd end = ZR_RunJob(window, [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(true);
    WaitFor([&] { return progress.IsPaused(); });
    press("bPau", "Resume");
    progress.SetCanPause(true);
    WaitFor([&] { return !progress.IsPaused(); });
    press("bRew", "Rewind");
    progress.SetCanRewind(true);
    WaitFor([&] { return progress.IsRewindRequested(); });
    press("bDon", "Done");
    progress.SetCanKeepConnectionAlive(true);
    progress.SetCanRewind(false);
    WaitFor([&] { return progress.IsDoneRequested(); });
    ZR_CallOnMain([] { EXPECT_FALSE(Button("not!")->isVisible()); });
    return true;
  });
  EXPECT_EQ(end, JobEnd::Done);
}
