#include "cutting/dialogs/jog/ReplaceTool.h"

#include "cutting/devices/makers/VyrnDeviceKnkForce.h"
#include "cutting/dialogs/jog/ControllerDialog.h"
#include "ui/controls/ControlButton.h"

namespace {

constexpr Code kShowPointer = "bLaz"_code, kMoveUp = "bPuu"_code, kMoveDown = "bPdd"_code, kAskPosition = "bPos"_code;

class CZR_VyrnHpglReplaceToolDialog : public ControllerDialog {
 public:
  CZR_VyrnHpglReplaceToolDialog(CZR_VyrnDevice& device, const CZR_VyrnDocument& document)
      : ControllerDialog(device, "hpgl/ReplaceTool"), m_document(document) {}

 private:
  void InitControls() override {
    ControllerDialog::InitControls();
    AttachControls({{"ok  "_code, &m_next}});
    const bool isConnected = Connect(&m_document);
    m_next.Enable(isConnected);
    m_next.SetText(CZR_String(Text::kNext));
    const long tool = m_device.GetCutter().GetSettings().GetToolIndex();
    LoadHelpPage(tool == 1 ? "intro_right" : "intro_left");
    if (!isConnected) return;
    BeginJobOnce();
    m_pad.SetPadMode(CZR_VyrnControlBladeMover::Ok);
    if (m_force)
      Talk([=, this] {
        m_force->SelectTool(tool);
        m_force->MoveUpTo({2000, 0});  // in steps, where the user changes the tool
      });
  }

  void OnPadPosition(PadEvent event) override {
    if (event == PadEvent::Report)
      OnOk();
    else
      ShowPosition();
  }

  void OnOk() override {
    if (std::exchange(m_isAddingTool, true)) return Finish(Answer::kOk);
    LoadHelpPage("add_tool");
    m_next.SetText(CZR_String(Text::kOk));
    if (m_force) Talk([this] { m_force->SendSurfaceDepth(); });
  }

  void OnCancel() override { Finish(Answer::kCancel); }

  void Finish(Code code) {
    m_pad.EnablePad(false);
    Disconnect(HeadAtEnd::Home);
    EndDialog(code);
  }

  const CZR_VyrnDocument& m_document;
  CZR_VyrnDeviceKnkForce* const m_force = dynamic_cast<CZR_VyrnDeviceKnkForce*>(&m_device);
  CZR_ControlButton m_next;
  bool m_isAddingTool = false;
};

class CZR_VyrnSizzixEclipsControllerTestDialog : public ControllerDialog {
 public:
  explicit CZR_VyrnSizzixEclipsControllerTestDialog(CZR_VyrnDevice& device) : ControllerDialog(device, {}) {}

  bool OnCommand(Code command) override {
    if (command == kShowPointer) {
      Talk([this] { m_device.SetPointer(true); });
      return true;
    }
    const bool moves = command == kMoveUp || command == kMoveDown;
    if (!moves && command != kAskPosition) return ControllerDialog::OnCommand(command);
    if (moves && !UpdateDataFromControls()) return true;
    bool isKnown = false;
    Talk([&] {
      if (moves) m_device.TestMoveTo(ZR_RoundSteps(m_target), command == kMoveDown);
      isKnown = m_device.QueryPosition();
    });
    if (isKnown) ShowPosition();
    return true;
  }

 private:
  void InitControls() override {
    constexpr FieldRange kSteps{.min = 0, .max = 100000, .decimals = 0, .least = 0, .most = 100000, .reverts = true};
    ControllerDialog::InitControls();
    AddNumber("ePnx"_code, m_target.x, kSteps);
    AddNumber("ePny"_code, m_target.y, kSteps);
  }

  Point m_target;  // steps
};

}  // namespace

Code ZR_ReplaceTool(CZR_VyrnDevice& device, const CZR_VyrnDocument& document) {
  return CZR_VyrnHpglReplaceToolDialog(device, document).DoModal("CZRNS_VyrnHpglReplaceToolWindowController");
}

void ZR_TestController(CZR_VyrnDevice& device) {
  CZR_VyrnSizzixEclipsControllerTestDialog(device).DoModal("CZRNS_VyrnSizzixEclipsControllerTestWindowController");
}
