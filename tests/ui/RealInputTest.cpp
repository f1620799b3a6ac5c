// The dialog with every control, used through the X server. Elsewhere it is skipped; to run it:
//     xvfb-run -a sh -c 'openbox & sleep 1; QT_QPA_PLATFORM=xcb build/default/test_ui --gtest_filter=RealInput.*'
#include <gmock/gmock.h>

#include <QApplication>
#include <QWidget>
#include <cstdlib>
#include <thread>

#include "core/MessageBox.h"
#include "core/threads/MainQueue.h"
#include "tests/ui/Controls.h"

namespace {

void Do(const std::string& what) {
  if (std::system(("xdotool " + what).c_str()) != 0) ADD_FAILURE() << what;
}

}  // namespace

TEST(RealInput, EveryControlHearsOfIt) {
  if (QGuiApplication::platformName() != "xcb") GTEST_SKIP();
  Controls dialog;
  QWidget* const window = dialog.Find("ok  "_code)->window();
  dialog.list.SetItems({"Inches", "Millimetres"});
  dialog.width.AddSpinArrows(0, 10, 1);
  dialog.slider.SetPos(50);
  dialog.table.SetRows({{.cells = {{.text = "a"}}}, {.cells = {{.text = "b"}}}});
  dialog.tree.InsertItem({.text = "Leaf"}, dialog.tree.InsertItem({.text = "Folder"}));

  const auto click = [&](Code code, int x, int y) {
    QPoint at;
    ZR_CallOnMain([&] { at = dialog.Find(code)->mapToGlobal(QPoint(x, y)); });
    Do("mousemove --sync " + std::to_string(at.x()) + " " + std::to_string(at.y()) + " click 1");
  };
  std::jthread user([&] {
    click("eMea"_code, 10, 10);
    Do("key ctrl+a type '25,4 mm'");
    click("eWid"_code, 10, 10);
    Do("type 7");
    Do("key Up");
    click("bChk"_code, 8, 8);
    Do("key space");
    click("dLst"_code, 10, 10);
    Do("key Down Return");
    click("sSld"_code, 3, 10);
    click("sStp"_code, 5, 3);
    click("lTab"_code, 20, 8);
    Do("key Down");
    click("tTre"_code, 30, 8);
    Do("key Right Down");
    click("ok  "_code, 10, 10);
  });
  ZR_RunMainUntil([&] { return !window->isVisible(); });
  EXPECT_EQ(dialog.measure.GetText(), "1.00 in");
  EXPECT_EQ(dialog.width.GetText(), "8.00");
  EXPECT_FALSE(dialog.check.GetCheck());
  EXPECT_EQ(dialog.list.GetCurSel(), 1);
  EXPECT_LT(dialog.slider.GetPos(), 50);
  EXPECT_EQ(dialog.table.GetSelectedItem(), 1);
  EXPECT_EQ(dialog.tree.GetSelectedItem(), 2);
  EXPECT_THAT(dialog.log, testing::ElementsAre("1.00 in", "8.00", "bChk", "bChk", "dLst", "sSld", "sStp", "lTab",
                                               "lTab", "tTre", "tTre", "ok  "));
}

TEST(RealInput, HeldArrowsGoOnUntilAMessageComes) {
  if (QGuiApplication::platformName() != "xcb") GTEST_SKIP();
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
  const QPoint arrow = box->mapToGlobal(QPoint(box->width() - 8, 6));
  std::jthread user([&] {
    Do("mousemove --sync " + std::to_string(arrow.x()) + " " + std::to_string(arrow.y()) + " mousedown 1 sleep 1.5");
    Do("mouseup 1 key Return sleep 0.3");
    ZR_PostToMain([&] { dialog.Show(false); });
  });
  ZR_RunMainUntil([&] { return !box->isVisible(); });
  EXPECT_EQ(messages, 1);
  EXPECT_EQ(dialog.width.GetInt(), 3);
}

TEST(RealInput, WhatAViewDragsOutFallsIntoAnother) {
  if (QGuiApplication::platformName() != "xcb") GTEST_SKIP();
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
  struct Window : CZR_Dialog {
    explicit Window(long left) {
      CreateWindow(ZR_FIXTURES "/Size");
      SetWindowRect({left, 100, left + 250, 400});
      Show(true);
      ZR_RunMainUntil([this] { return m_impl.GetWidget()->isActiveWindow(); });
    }
    void InitControls() override { AttachControls({{"view"_code, &view}}); }
    std::string MoveHere(int x) {
      const QPoint at = m_impl.FindWidget("view"_code)->mapToGlobal(QPoint(x, 5));
      return " mousemove --sync " + std::to_string(at.x()) + " " + std::to_string(at.y()) + " sleep 0.2";
    }
    View view;
  } source(20), target(320);
  std::jthread user(Do, source.MoveHere(5) + " mousedown 1" + source.MoveHere(30) + target.MoveHere(5) +
                            target.MoveHere(30) + " mouseup 1");
  ZR_RunMainUntil([&] { return source.view.wasTaken.has_value(); });
  EXPECT_TRUE(*source.view.wasTaken);
  EXPECT_EQ(target.view.dropped.type, "test/bytes");
  EXPECT_THAT(target.view.dropped.data, testing::ElementsAre(1, 0, 2));
}
