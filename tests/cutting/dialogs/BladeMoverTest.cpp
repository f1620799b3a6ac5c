// The jog pads and their windows, over a line that keeps what it is sent.
#include <QTextBrowser>

#include "cutting/dialogs/jog/ControllerDialog.h"
#include "cutting/dialogs/jog/ReplaceTool.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/ui/Modal.h"

namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr Point kCenter{80, 80}, kLeft{20, 80}, kUp{80, 20}, kRight{140, 80}, kDown{80, 140}, kCorner{3, 3};

struct PadWindow : ControllerDialog {
  explicit PadWindow(CZR_VyrnDevice& device) : ControllerDialog(device, {}) {
    CreateWindow("CZRNS_VyrnHpglReplaceToolWindowController");
    Show(true);
    Connect(nullptr);
  }
  void OnPadPosition(PadEvent event) override { events.push_back(event); }
  using ControllerDialog::m_pad;
  std::vector<PadEvent> events;
};

struct Pad : Workshop {
  explicit Pad(const char* brand) : Workshop(BrandNamed(brand)) { device->MoveTo({1000, 1000}), Sent(); }
  std::string Sent() { return std::exchange(wire.bytes, {}); }

  PadWindow window{*device};
  CZR_VyrnControlBladeMover& pad = window.m_pad;
};

std::string MoveKey(char key) {
  return "\x1B\0"s + key +
         "\x1B\x05"
         "FG\x03";
}

TEST(BladeMover, SendsAxisStepAndStopByMouseAndByKey) {
  const struct {
    const char* brand;
    PadKind kind;
    Point at;
    Key key;
    unsigned modifiers;
    std::string pressed, released{};
  } cases[] = {
      {"plottergeneric", PadKind::Hpgl, kLeft, Key::Left, 0, "PU1000,1050;"},
      {"plottergeneric", PadKind::Hpgl, kRight, Key::Right, kShift, "PU1000,700;"},
      {"plottergeneric", PadKind::Hpgl, kUp, Key::Up, kCommand, "PU1010,1000;"},
      {"plottergeneric", PadKind::Hpgl, kDown, Key::Down, kCommand | kShift, "PU998,1000;"},
      {"plottergeneric", PadKind::Eclips2, kUp, Key::Up, kOption, "PU2016,1000;"},
      {"plottergeneric", PadKind::BlackCat, kLeft, Key::Left, kCommand | kShift, "PU1000,1010;"},
      {"eclips", PadKind::Eclips, kUp, Key::Up, 0, "!ASP0,0;!MD;", "!MST;"},
      {"eclips", PadKind::Eclips1, kLeft, Key::Left, kShift, "!ASP150,0;!ML;", "!MST;"},
      {"silhouette_cameo", PadKind::Silhouette, kLeft, Key::Left, kShift, MoveKey(8), MoveKey(0)},
      {"silhouette_cameo", PadKind::Silhouette, kDown, Key::Down, 0, MoveKey(1), MoveKey(0)},
  };
  for (const auto& each : cases) {
    for (const bool byKey : {false, true}) {
      SCOPED_TRACE(each.pressed + (byKey ? " by key" : ""));
      Pad it(each.brand);
      it.pad.SetDevice(it.device.get(), each.kind);
      if (each.kind == PadKind::Eclips2) it.pad.OnKeyDown({Key::Return}), it.device->MoveTo({1000, 1000}), it.Sent();
      byKey ? void(it.pad.OnKeyDown({each.key, "", each.modifiers})) : it.pad.OnMouseDown({each.at, each.modifiers});
      EXPECT_EQ(it.Sent(), each.pressed);
      byKey ? void(it.pad.OnKeyUp({each.key})) : it.pad.OnMouseUp({each.at});
      EXPECT_EQ(it.Sent(), each.released);
    }
  }
}

TEST(BladeMover, NothingLeavesAHeadRunning) {
  const std::function<void(Pad&)> ends[] = {
      [](Pad& it) { it.pad.OnFocusLost(); }, [](Pad& it) { it.pad.EnablePad(false); },
      [](Pad& it) { it.pad.SetDevice(nullptr); }, [](Pad& it) { it.window.OnClose(); }};
  for (const PortKind kind : {PortKind::Usb, PortKind::Bluetooth}) {
    for (const auto& end : ends) {
      Pad it("eclips");
      it.settings.portKind = kind;
      for (int repeat = 0; repeat < 3; ++repeat) it.pad.OnKeyDown({Key::Right});
      end(it);
      EXPECT_EQ(it.Sent(), "!ASP0,0;!MR;!MST;");
    }
  }
}

TEST(BladeMover, ReportsAsItsModeSays) {
  Pad it("plottergeneric");
  const auto tryAll = [&](CZR_VyrnControlBladeMover::Mode mode) {
    it.pad.SetPadMode(mode);
    for (const Point at : {kCenter, kCorner, kUp}) it.pad.OnMouseDown({at}), it.pad.OnMouseUp({at});
    EXPECT_TRUE(it.pad.OnKeyDown({Key::Return}));
    return std::exchange(it.window.events, {});
  };
  EXPECT_THAT(tryAll(it.pad.Plain), ElementsAre(PadEvent::Up));
  EXPECT_THAT(tryAll(it.pad.Ok), ElementsAre(PadEvent::Center, PadEvent::Up, PadEvent::Report));
  it.Sent();
  std::vector<PadEvent> forwarded;
  it.pad.m_OnForward.Add([&](PadEvent arrow) { forwarded.push_back(arrow); });
  EXPECT_THAT(tryAll(it.pad.Forward), ElementsAre(PadEvent::Report));
  EXPECT_THAT(forwarded, ElementsAre(PadEvent::Up));
  EXPECT_EQ(it.Sent(), "");

  Pad eclips("eclips");
  eclips.pad.SetPadMode(it.pad.Cut);
  for (const char* answers : {"!12;  !34;", "?;"}) {
    eclips.wire.answers = answers;
    eclips.pad.OnMouseDown({kCenter}), eclips.pad.OnMouseUp({kCenter});
  }
  EXPECT_THAT(eclips.window.events, ElementsAre(PadEvent::Center));
  EXPECT_EQ(eclips.device->GetHead() + eclips.settings.originOffset, (Steps{12, 34}));
}

// Once the wait window of its connection has gone.
void InWindowWithPad(std::function<void(QWidget*)> act, Code answer) {
  QWidget* const window = QApplication::activeModalWidget();
  if (window && FindShown(window, "uDir"_code)) return InNextDialog(std::move(act), answer);
  ZR_AfterOnMain(std::chrono::milliseconds(2), [=] { InWindowWithPad(act, answer); });
}

TEST(ReplaceTool, MovesTheHeadLowersTheHolderAndGoesHome) {
  Workshop it(BrandNamed("knk_force"));
  it.settings.SelectTool(1);
  InWindowWithPad(
      [&](QWidget* window) {
        EXPECT_THAT(window->findChild<QTextBrowser*>()->toPlainText().toStdString(), HasSubstr("right holder"));
        EXPECT_THAT(std::exchange(it.wire.bytes, {}), testing::EndsWith("tool=1;U 2000,0;"));
        Click(FindShown(window, "uDir"_code));
        EXPECT_EQ(it.wire.bytes, "");
        Press(FindShown(window, "uDir"_code), Qt::Key_Return);
        EXPECT_EQ(it.wire.bytes, "ps=20;DP 300;");
      },
      "ok  "_code);
  EXPECT_EQ(ZR_ReplaceTool(*it.device, it.document), "ok  "_code);
  EXPECT_EQ(it.wire.finished, 1);
}

TEST(ControllerTestWindow, CutsToAPlaceAndShowsWhereTheHeadIs) {
  Workshop it(BrandNamed("eclips"));
  it.settings.originOffset = {};
  it.wire.answers = "!0;!0;!1;!1016;!508;";
  it.device->Connect(nullptr);
  InNextDialog(
      [&](QWidget* window) {
        Enter(FindShown(window, "ePnx"_code), "1016");
        Click(FindShown(window, "bPdd"_code));
        EXPECT_EQ(FindShown(window, "sPos"_code)->property("text"), "(1.00, 0.50)");
      },
      "not!"_code);
  ZR_TestController(*it.device);
  EXPECT_EQ(it.wire.bytes, "!GBX;!GBY;IN;SP1;PD1016,0;PG;!GBX;!GBY;");
}

}  // namespace
