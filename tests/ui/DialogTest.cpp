/*
 * Sends clicks, keys and raw mouse events to the Qt widgets behind a CZR_Dialog and checks what
 * comes back through its virtual methods. Many tests use SizeDialog on the Size layout: commands
 * and finished edits go into one log, so their order can be checked, while mouse and paint calls
 * end up in the fields of its Preview. DoModal blocks, so whatever must happen meanwhile is queued
 * first with After(0ms). After CreateWindow, a test that has to wait runs the main loop itself
 * with ZR_RunMainUntil.
 */
#include "ui/Dialog.h"
#include "ui/qt/ControlPeers.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/resources/Resources.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"
#include "ui/controls/ControlEditBox.h"

namespace {

using namespace std::chrono_literals;

const std::string kSize = ZR_FIXTURES "/Size";

class Preview : public CZR_Control, public ViewClient {
 public:
  void Paint(CZR_DrawContext&, const CZR_Rect& dirty) override { painted = dirty; }
  void OnMouseDown(const MouseEvent& event) override {
    pressed = event.at;
    clicks.push_back(event.clicks);
  }
  // Stays empty until a paint arrives, so a test can reset it and see whether another one came.
  CZR_Rect painted{};
  Point pressed{};
  std::vector<int> clicks{};
};

class SizeDialog : public CZR_Dialog {
 public:
  bool OnCommand(Code command) override {
    // Logged before the base class acts, so a command that is then refused leaves an entry too.
    log.push_back(ZR_CodeText(command));
    return CZR_Dialog::OnCommand(command);
  }
  void InitControls() override {
    AttachControls({{"eWid"_code, &width}, {"view"_code, &preview}, {"bApp"_code, &apply}, {"none"_code, &missing}});
  }
  void UpdateControlsFromData() override { width.SetText(value); }
  bool UpdateDataFromControls() override {
    value = width.GetText();
    // False refuses the ok command and keeps the dialog open, though value has already been
    // overwritten by then.
    return value != "bad";
  }
  void OnEditEnd(CZR_Control& control) override { log.push_back("edited " + control.GetText()); }
  QWidget* Find(Code code) { return m_impl.FindWidget(code); }

  CZR_String value = "12";
  std::vector<std::string> log;
  CZR_Control width, apply, missing;
  Preview preview;
};

}  // namespace

TEST(Dialog, AViewIsToldWhichClickOfARowItGets) {
  SizeDialog dialog;
  ASSERT_TRUE(dialog.CreateWindow(kSize));
  // Qt reports a second quick press as a double click and a third as a plain press again, so the
  // count has to be worked out from time and place. The press at 1200 makes 3 and the one at 1300
  // starts over at 1. At 3100 the time would fit, but x has moved from 5 to 60, so that is a 1 as
  // well. The double click at 9000 has no press shortly before it and adds no entry: eleven
  // events, ten counts.
  const struct {
    QEvent::Type type;
    quint64 time;
    double x;
  } presses[] = {{QEvent::MouseButtonPress, 1000, 5},    {QEvent::MouseButtonDblClick, 1100, 5},
                 {QEvent::MouseButtonPress, 1200, 5},    {QEvent::MouseButtonPress, 1300, 5},
                 {QEvent::MouseButtonPress, 2900, 5},    {QEvent::MouseButtonDblClick, 3000, 5},
                 {QEvent::MouseButtonPress, 3100, 60},   {QEvent::MouseButtonPress, 4900, 5},
                 {QEvent::MouseButtonDblClick, 5000, 5}, {QEvent::MouseButtonPress, 7000, 5},
                 {QEvent::MouseButtonDblClick, 9000, 5}};  // its first click was for what lay here before
  for (const auto& [type, time, x] : presses) {
    QMouseEvent event(type, {x, 5}, {x, 5}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    // The event's own time is what counts, so the test needs no real pauses.
    event.setTimestamp(time);
    QApplication::sendEvent(dialog.Find("view"_code), &event);
  }
  EXPECT_THAT(dialog.preview.clicks, testing::ElementsAre(1, 2, 3, 1, 1, 2, 1, 1, 2, 1));
}

TEST(Dialog, ACommandComesAfterTheValueBeingTyped) {
  SizeDialog dialog;
  dialog.After(0ms, [&] {
    EXPECT_EQ(dialog.width.GetText(), "12");
    Press(dialog.Find("eWid"_code)->window()->focusWidget(), Qt::Key_3, "3");  // in place of what the first box holds
    // The click ends the edit first, hence "edited 3" before "bApp" in the log. Text set with
    // SetText, as below, logs no edit.
    Click(dialog.Find("bApp"_code));
    dialog.width.SetText("bad");
    Click(dialog.Find("ok  "_code));  // refused
    dialog.width.SetText("5");
    Press(dialog.Find("eWid"_code), Qt::Key_Return);  // the default button
  });
  EXPECT_EQ(dialog.DoModal(kSize), "ok  "_code);
  EXPECT_EQ(dialog.value, "5");
  EXPECT_THAT(dialog.log, testing::ElementsAre("edited 3", "bApp", "ok  ", "ok  "));
  EXPECT_FALSE(dialog.missing.IsEnabled());

  // The same object runs a second time, and Escape must work even when the key goes to the
  // self-drawn view.
  dialog.After(0ms, [&] { Press(dialog.Find("view"_code), Qt::Key_Escape); });
  EXPECT_EQ(dialog.DoModal(kSize), "not!"_code);
}

TEST(Dialog, SelfDrawnControlsAreToldOfTheMouse) {
  SizeDialog dialog;
  ASSERT_TRUE(dialog.CreateWindow(kSize));
  dialog.Show(true);
  Click(dialog.Find("view"_code));
  const CZR_Rect room = dialog.preview.GetClientRect();
  EXPECT_GE(room.Width(), 80);
  // Click hits the middle of the widget, and the point arrives in the view's own coordinates: a
  // room 80 wide gives x = 40.
  EXPECT_EQ(dialog.preview.pressed, Point(double(room.Width()) / 2, double(room.Height()) / 2));
}

// The job may be changing what the window shows. What was typed before counts afterwards.
TEST(Dialog, IsHeldWhileAJobRunsInFrontOfIt) {
  SizeDialog dialog;
  ASSERT_TRUE(dialog.CreateWindow(kSize));
  dialog.Show(true);
  QWidget* const view = dialog.Find("view"_code);
  // Gets a first paint over with, so that one seen after the reset below must be new.
  view->grab();
  Press(dialog.Find("eWid"_code), Qt::Key_7, "7");
  dialog.preview.painted = {};
  ZR_RunJob("", [&](CZR_VyrnProgress&) {
    // Runs on the main thread while the job is still going, which is when the window has to hold
    // everything back.
    ZR_CallOnMain([&] {
      Click(dialog.Find("bApp"_code)), Click(view), view->grab();
      ZR_FinishEdit(dialog.Find("eWid"_code));  // as when the job's own window takes the focus
    });
    return true;
  });
  EXPECT_THAT(dialog.log, testing::IsEmpty());
  EXPECT_EQ(dialog.preview.pressed, Point());
  EXPECT_EQ(dialog.preview.painted, CZR_Rect());
  // The paint and the finished edit are only delayed and arrive once the loop runs again. The two
  // clicks are dropped, so no "bApp" follows.
  ZR_RunMainUntil([&] { return dialog.preview.painted != CZR_Rect() && !dialog.log.empty(); });
  EXPECT_THAT(dialog.log, testing::ElementsAre(testing::StartsWith("edited")));
}

TEST(Dialog, AClosedWindowMayComeBack) {
  SizeDialog dialog;
  ASSERT_TRUE(dialog.CreateWindow(kSize));
  // True before the window itself is shown: the answer concerns the control's own state, not
  // whether it is on screen.
  EXPECT_TRUE(dialog.apply.IsVisible());
  dialog.apply.Show(false);
  EXPECT_FALSE(dialog.apply.IsVisible());
  dialog.Show(true);
  // Closing the native window counts as the command "not!" and merely hides it, so the same
  // widgets can be shown again.
  dialog.GetNative().GetWidget()->close();
  EXPECT_FALSE(dialog.IsVisible());
  dialog.Show(true);
  Click(dialog.Find("ok  "_code));
  EXPECT_THAT(dialog.log, testing::ElementsAre("not!", "ok  "));
}

TEST(Dialog, MayBeDeletedWhileItRuns) {
  auto dialog = std::make_unique<SizeDialog>();
  // DoModal is still on the stack here, so it has to return "not!" without touching the object
  // that has gone.
  dialog->After(0ms, [&] { dialog.reset(); });
  EXPECT_EQ(dialog->DoModal(kSize), "not!"_code);
}

TEST(Dialog, EndsWithTheWindowItBelongsTo) {
  auto outer = std::make_unique<SizeDialog>();
  ASSERT_TRUE(outer->CreateWindow(kSize));
  outer->Show(true);
  outer->BringToFront();
  // Activation arrives through the event loop. The inner dialog belongs to the window active when
  // it starts, so without this wait it might not be tied to the outer one.
  ZR_RunMainUntil([&] { return QApplication::activeWindow() == outer->GetNative().GetWidget(); });
  SizeDialog inner;
  inner.After(0ms, [&] { outer.reset(); });
  EXPECT_EQ(inner.DoModal(kSize), "not!"_code);
}

TEST(Dialog, MayEndDuringItsSetUp) {
  struct : SizeDialog {
    void SetupControls() override { EndDialog("gone"_code); }
  } dialog;
  EXPECT_EQ(dialog.DoModal(kSize), "gone"_code);
  EXPECT_FALSE(dialog.IsVisible());
}

TEST(Dialog, AModelessWindowOutlivesTheOneThatWasInFront) {
  auto first = std::make_unique<SizeDialog>();
  ASSERT_TRUE(first->CreateWindow(kSize));
  first->Show(true);
  first->BringToFront();
  ZR_RunMainUntil([&] { return QApplication::activeWindow() == first->GetNative().GetWidget(); });
  SizeDialog second;
  ASSERT_TRUE(second.CreateWindow(kSize));
  first.reset();
  // Qt carries out deleteLater only when such events are handled. Forcing it here would take the
  // second window along if it were a child of the first.
  QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  EXPECT_EQ(second.width.GetText(), "12");
}

TEST(Dialog, TimersAreKilledOrEndWithIt) {
  SizeDialog dialog;
  ASSERT_TRUE(dialog.CreateWindow(kSize));
  // The parameter is copied because the timer fires after note has returned.
  const auto note = [&](const char* what) { return dialog.After(0ms, [&, what] { dialog.log.push_back(what); }); };
  dialog.KillTimer(note("killed"));
  note("served");
  bool isOver = false;
  dialog.After(0ms, [&] {
    note("before the end");
    dialog.EndDialog("ok  "_code);
    note("after the end");
    // Belongs to the main queue rather than to the dialog, so it still fires after the end. Being
    // queued last, it gives both notes their chance to show up wrongly.
    ZR_AfterOnMain(0ms, [&] { isOver = true; });
  });
  ZR_RunMainUntil([&] { return isOver; });
  EXPECT_THAT(dialog.log, testing::ElementsAre("served"));
}

TEST(Dialog, APaneKeepsItsControlsAndLearnsItsSizeOnceItHasThem) {
  struct : CZR_Dialog {
    void InitControls() override { AttachControls({{"eNam"_code, &name}}); }
    // Writes to a control, so it has to be called after InitControls has attached name; otherwise
    // the width would be lost.
    void OnSize(long width, long) override { name.SetInt(width); }
    CZR_ControlEditBox name;
  } pane;
  struct : SizeDialog {
    using SizeDialog::AttachControls;
  } owner;
  ASSERT_TRUE(owner.CreateWindow(kSize));
  owner.Show(true);
  ASSERT_TRUE(pane.CreateView(ZR_FIXTURES "/Page", owner));
  CZR_Control stray;
  // The pane lies inside the owner and has a control with this same code. The owner's search must
  // not reach into it, or the text set next would replace the width in pane.name.
  owner.AttachControls({{"eNam"_code, &stray}});
  stray.SetText("the owner's");
  EXPECT_EQ(pane.name.GetInt(), pane.GetWindowRect().Width());
}

TEST(Dialog, SpeaksTheUsersLanguage) {
  const std::filesystem::path german = testing::TempDir() + "zandrel-de.lproj";
  std::filesystem::create_directories(german);
  std::ofstream(german / "texts.txt") << "10026 Gut";
  ASSERT_TRUE(ZR_SetLanguageBundle(CZR_Path(german.native())));
  SizeDialog dialog;
  ASSERT_TRUE(dialog.CreateWindow(kSize));
  // Text 10026 of the bundle replaces the button's own. Apply has no entry there and keeps what
  // the layout says.
  EXPECT_EQ(dialog.Find("ok  "_code)->property("text"), "Gut");
  EXPECT_EQ(dialog.apply.GetText(), "Apply");  // not translated yet
  ZR_ReleaseLanguageBundle();
}

TEST(Dialog, EveryLayoutLoadsAndItsCodesAreUnique) {
  const CZR_Path folder = CZR_Path().SetInFolder("en.lproj", CZR_Path().SetToResourceFolder());
  int layouts = 0;
  for (const CZR_Path& file : folder.GetChildPaths()) {
    if (file.GetExtension() != "ui") continue;
    ++layouts;
    CZR_Dialog dialog;
    ASSERT_TRUE(dialog.CreateWindow(file.GetStem())) << file.GetPath();
    std::set<QString> codes;
    for (const QWidget* const widget : dialog.GetNative().GetWidget()->findChildren<QWidget*>()) {
      const QString code = widget->property("code").toString();
      // Widgets without a code may be many; a second insert of the same code fails and names the
      // layout.
      EXPECT_TRUE(code.isEmpty() || codes.insert(code).second)
          << file.GetPath() << " has '" << code.toStdString() << "' twice";
    }
  }
  // Keeps the test from passing on a folder where no layout was found.
  EXPECT_GT(layouts, 0);
}

TEST(Dialog, ABadLayoutIsNamedAndTheProgramGoesOn) {
  const auto before = ZR_Platform().messageBox;
  std::vector<std::string> told;
  ZR_Platform().messageBox = [&](const CZR_MessageBox& box) {
    told.push_back(box.text);
    return "ok  "_code;
  };
  const std::string broken = testing::TempDir() + "broken";
  std::ofstream(broken + ".ui") << "<ui version=\"4.0\"><widget class=\"QDialog\"><lay";
  SizeDialog dialog;
  // The first layout does not exist and the second breaks off in the middle of a tag. Both end in
  // a message with the file's name and an ordinary failure result.
  EXPECT_EQ(dialog.DoModal("CZRNS_NoSuchController"), "not!"_code);
  EXPECT_FALSE(dialog.CreateWindow(broken));
  EXPECT_THAT(
      told, testing::ElementsAre(testing::HasSubstr("CZRNS_NoSuchController.ui"), testing::HasSubstr(broken + ".ui")));
  // The replacement refers to the local list, so it must be gone before the test returns.
  ZR_Platform().messageBox = before;
}
