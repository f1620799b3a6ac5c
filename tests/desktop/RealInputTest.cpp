// The toolkit's controls, used through the X server that tests/desktop/run starts. The user is a thread, who waits for
// what each act brings about before the next: the window manager holds clicks back, and keys would overtake them.
#include <gmock/gmock.h>

#include <QApplication>
#include <QPushButton>
#include <QWidget>
#include <cstdlib>
#include <thread>

#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "tests/ui/Controls.h"
#include "ui/windows/FileDialog.h"

namespace {

using namespace std::chrono_literals;
using Condition = std::function<bool()>;  // asked on the main thread

void Act(const std::string& xdotool) {
  if (std::system(("xdotool " + xdotool).c_str()) != 0) ADD_FAILURE() << xdotool;
}

bool Holds(const Condition& condition) {
  bool holds = false;
  ZR_CallOnMain([&] { holds = condition(); });
  return holds;
}

// Meanwhile: what is done again and again until then.
void Do(const std::string& act, const Condition& result, const std::string& meanwhile = {}) {
  Act(act);
  for (const auto limit = std::chrono::steady_clock::now() + 90s; !Holds(result); std::this_thread::sleep_for(10ms)) {
    if (!meanwhile.empty()) Act(meanwhile);
    if (std::chrono::steady_clock::now() < limit) continue;
    ADD_FAILURE() << "in vain: " << act;
    std::_Exit(1);  // the main thread may be in any loop
  }
}

std::string MoveTo(const QWidget* widget, int x, int y) {
  QPoint at;
  ZR_CallOnMain([&] { at = widget->mapToGlobal(QPoint(x < 0 ? widget->width() + x : x, y)); });
  return "mousemove " + std::to_string(at.x()) + " " + std::to_string(at.y());
}

bool IsModalActive() {
  return QApplication::activeModalWidget() && QApplication::activeModalWidget() == QApplication::activeWindow();
}

void AsUser(const std::function<void()>& acts) {
  bool isOver = false;
  const std::jthread user([&] {
    acts();
    ZR_PostToMain([&] { isOver = true; });
  });
  ZR_RunMainUntil([&] { return isOver; });
}

}  // namespace

TEST(RealInput, EveryControlHearsOfIt) {
  Controls dialog;
  dialog.list.SetItems({"Inches", "Millimetres"});
  dialog.width.AddSpinArrows(0, 10, 1);
  dialog.slider.SetPos(50);
  dialog.table.SetRows({{.cells = {{.text = "a"}}}, {.cells = {{.text = "b"}}}});
  dialog.tree.InsertItem({.text = "Leaf"}, dialog.tree.InsertItem({.text = "Folder"}));

  const auto click = [&](Code code, int x, int y) { return MoveTo(dialog.Find(code), x, y) + " click 1"; };
  const auto hasFocus = [&](Code code) { return [&, code] { return dialog.Find(code)->hasFocus(); }; };
  const auto hasHeard = [&](const char* what) { return [&, what] { return dialog.log.back() == what; }; };
  dialog.log = {"start"};
  AsUser([&] {
    Do(click("eMea"_code, 10, 10), hasFocus("eMea"_code));
    Do("key ctrl+a type '25,4 mm'", [&] { return dialog.measure.GetText() == "25,4 mm"; });
    Do(click("eWid"_code, 10, 10), hasHeard("1.00 in"));
    Do("key 7 Up", hasHeard("8.00"));
    Do(click("bChk"_code, 8, 8), [&] { return dialog.check.GetCheck(); });
    Do("key space", [&] { return !dialog.check.GetCheck(); });
    Do(MoveTo(dialog.Find("dLst"_code), 10, 10) + " mousedown 1", QApplication::activePopupWidget);
    Do("key Down Return mouseup 1", hasHeard("dLst"));
    Do(click("sSld"_code, 3, 10), hasHeard("sSld"));
    Do(click("sStp"_code, 5, 3), hasHeard("sStp"));
    Do(click("lTab"_code, 20, 8), hasHeard("lTab"));
    Do("key Down", [&] { return dialog.table.GetSelectedItem() == 1; });
    Do(click("tTre"_code, 30, 8), hasHeard("tTre"));
    Do("key Right Down", [&] { return dialog.tree.GetSelectedItem() == 2; });
    Do(click("ok  "_code, 10, 10), [&] { return !dialog.IsVisible(); });
  });
  EXPECT_EQ(dialog.list.GetCurSel(), 1);
  EXPECT_LT(dialog.slider.GetPos(), 50);
  // These go on while the button is down, which may be long on a busy machine.
  const auto repeats = [](const std::string& a, const std::string& b) {
    return a == b && (a == "sSld" || a == "sStp");
  };
  dialog.log.erase(std::unique(dialog.log.begin(), dialog.log.end(), repeats), dialog.log.end());
  EXPECT_THAT(dialog.log, testing::ElementsAre("start", "1.00 in", "8.00", "bChk", "bChk", "dLst", "sSld", "sStp",
                                               "lTab", "lTab", "tTre", "tTre", "ok  "));
}

TEST(RealInput, HeldArrowsGoOnUntilAMessageComes) {
  Controls dialog;
  dialog.width.AddSpinArrows(0, 1000, 1);
  dialog.width.SetDouble(0, 0);
  int messages = 0;
  dialog.edited = [&] {
    if (*dialog.width.GetDouble() < 3) return;
    ++messages;
    CZR_MessageBox{.flags = ZR_MB_OK, .title = "Too wide"}.Show();
  };
  QWidget* const box = dialog.Find("eWid"_code);
  AsUser([&] {
    Do(MoveTo(box, -8, 6) + " mousedown 1", IsModalActive);
    Do("mouseup 1 key Return", [&] { return box->window() == QApplication::activeWindow(); });
    bool isLater = false;  // than the arrows' next steps would be: timers fire in their order
    ZR_AfterOnMain(200ms, [&] { isLater = true; });
    Do("sleep 0", [&] { return isLater; });
  });
  EXPECT_EQ(messages, 1);
  EXPECT_EQ(dialog.width.GetInt(), 3);
}

TEST(RealInput, TheFocusComesBackFromAFilePanelThatWasCompletingAName) {
  Controls dialog;
  QWidget* const box = dialog.Find("eWid"_code);
  box->setFocus();
  std::optional<CZR_PathList> chosen;
  ZR_PostToMain([&] {
    const CZR_PathList files = ZR_OpenFiles({.folder = CZR_Path(ZR_FIXTURES)}).paths;
    ZR_RunMainUntil([&] { return box->window()->isActiveWindow(); });  // as while the file is read
    EXPECT_FALSE(QApplication::activePopupWidget());
    chosen = files;
  });
  AsUser([&] {
    Do("sleep 0", IsModalActive);
    Do(
        "type Main.ui",
        [] {
          const QWidget* const name = QApplication::activeModalWidget()->focusWidget();
          return QApplication::activePopupWidget() && name->property("text") == "Main.ui";
        },
        "key BackSpace i");
    Do("key Return", [&] { return chosen && box->hasFocus(); });
  });
  EXPECT_EQ(chosen->size(), 1u);
}

TEST(RealInput, TheKeyboardComesBackWhenADialogClosesWithTheWindowBeforeIt) {
  const auto endOnceShown = [](CZR_VyrnProgress&) {
    while (!Holds([] { return QApplication::activeModalWidget()->windowTitle() == "Work"; }))
      std::this_thread::sleep_for(1ms);
    std::this_thread::sleep_for(5ms);  // the desktop is about to give it the keyboard
    return true;
  };
  const auto answer = [] {
    Do("sleep 0", [] { return IsModalActive() && QApplication::activeWindow()->windowTitle() == "Replace"; });
    const QWidget* ok = nullptr;
    ZR_CallOnMain([&ok] { ok = QApplication::activeModalWidget()->findChild<QPushButton*>(); });
    Act(MoveTo(ok, 10, 10) + " click 1");  // the desktop may yet give the dialog the keyboard once more: no key
  };
  Controls behind;
  for (int i = 0; i < 20; ++i) {
    const bool asks = i % 2 == 1;
    CZR_Dialog dialog;
    dialog.After(100ms, [&] {
      if (asks)
        CZR_MessageBox{.flags = ZR_MB_OK, .title = "Replace"}.Show();
      else
        ZR_RunJob("Work", endOnceShown);
      dialog.OnCommand("ok  "_code);
    });
    const std::jthread user(asks ? std::function<void()>(answer) : [] {});
    dialog.DoModal(ZR_FIXTURES "/Size");
    AsUser([&] { Do("sleep 0", [&] { return behind.GetNative().GetWidget()->isActiveWindow(); }); });
  }
}

TEST(RealInput, WhatAViewDragsOutFallsIntoAnother) {
  struct View : CZR_Control, ViewClient {
    void Paint(CZR_DrawContext&, const CZR_Rect&) override {}
    void OnMouseDown(const MouseEvent&) override { isHeld = true; }
    void OnMouseMove(const MouseEvent&) override {
      if (std::exchange(isHeld, false)) wasTaken = StartDrag({.type = "test/bytes", .data = {1, 0, 2}});
    }
    bool OnDrop(const DropEvent& drop) override { return dropped = drop, true; }
    bool isHeld = false;
    std::optional<bool> wasTaken;
    DropEvent dropped;
  };
  struct Window : CZR_Dialog, QObject {
    explicit Window(long left) {
      CreateWindow(ZR_FIXTURES "/Size");
      SetWindowRect({left, 100, left + 250, 400});
      Show(true);
      ZR_RunMainUntil([this] { return m_impl.GetWidget() == QApplication::activeWindow(); });
      GetView()->installEventFilter(this);
    }
    void InitControls() override { AttachControls({{"view"_code, &view}}); }
    QWidget* GetView() const { return m_impl.FindWidget("view"_code); }
    bool eventFilter(QObject*, QEvent* event) override {
      isUnderDrag |= event->type() == QEvent::DragMove;
      return false;
    }
    View view;
    bool isUnderDrag = false;
  } source(20), target(320);
  AsUser([&] {
    Do(MoveTo(source.GetView(), 5, 5) + " mousedown 1", [&] { return source.view.isHeld; });
    Do(MoveTo(source.GetView(), 30, 5), [&] { return !source.view.isHeld; });
    const std::string over = MoveTo(target.GetView(), 5, 5) + " " + MoveTo(target.GetView(), 30, 5);
    Do(
        over, [&] { return target.isUnderDrag; }, over);
    Do("mouseup 1", [&] { return source.view.wasTaken.has_value(); });
  });
  EXPECT_TRUE(*source.view.wasTaken);
  EXPECT_EQ(target.view.dropped.type, "test/bytes");
  EXPECT_THAT(target.view.dropped.data, testing::ElementsAre(1, 0, 2));
}
