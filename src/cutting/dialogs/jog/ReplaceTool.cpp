#include "cutting/dialogs/jog/ReplaceTool.h"

#include "core/text/SharedTexts.h"
#include "cutting/devices/makers/VyrnDeviceKnkForce.h"

void CZR_VyrnHpglReplaceToolDialog::InitControls() {
  ControllerDialog::InitControls();
  AttachControls({{"ok  "_code, &m_next}});
}

void CZR_VyrnHpglReplaceToolDialog::SetupControls() {
  const bool isConnected = Connect(&m_document);
  m_next.Enable(isConnected);
  if (isConnected) BeginJobOnce(), m_pad.SetPadMode(CZR_VyrnControlBladeMover::Ok);
  EnterIntroStep();
}

void CZR_VyrnHpglReplaceToolDialog::EnterIntroStep() {
  const long tool = m_device.GetCutter().GetSettings().GetToolIndex();
  LoadHelpPage(tool == 1 ? "intro_right" : "intro_left");
  m_next.SetText(CZR_String(Text::kNext));
  if (auto* const force = dynamic_cast<CZR_VyrnDeviceKnkForce*>(&m_device)) {
    Talk([=] { force->SelectTool(tool), force->MoveUpTo({2000, 0}); });
  }
}

void CZR_VyrnHpglReplaceToolDialog::EnterAddToolStep() {
  m_isAddingTool = true;
  LoadHelpPage("add_tool");
  m_next.SetText(CZR_String(Text::kOk));
  if (auto* const force = dynamic_cast<CZR_VyrnDeviceKnkForce*>(&m_device)) Talk([=] { force->SendSurfaceDepth(); });
}

void CZR_VyrnHpglReplaceToolDialog::OnPadPosition(PadEvent event) {
  event == PadEvent::Report ? OnOk() : ShowPosition();
}

void CZR_VyrnHpglReplaceToolDialog::OnOk() { m_isAddingTool ? Finish("ok  "_code) : EnterAddToolStep(); }

void CZR_VyrnHpglReplaceToolDialog::Finish(Code code) {
  m_pad.EnablePad(false);
  Disconnect(HeadAtEnd::Home);
  EndDialog(code);
}

void CZR_VyrnSizzixEclipsControllerTestDialog::InitControls() {
  constexpr FieldRange kSteps{.min = 0, .max = 100000, .decimals = 0, .least = 0, .most = 100000, .reverts = true};
  ControllerDialog::InitControls();
  AddNumber("ePnx"_code, m_target.x, kSteps);
  AddNumber("ePny"_code, m_target.y, kSteps);
}

bool CZR_VyrnSizzixEclipsControllerTestDialog::OnCommand(Code command) {
  if (command == "bLaz"_code) return Talk([this] { m_device.SetPointer(true); }), true;
  const bool moves = command == "bPuu"_code || command == "bPdd"_code;
  if (!moves && command != "bPos"_code) return ControllerDialog::OnCommand(command);
  if (moves && !UpdateDataFromControls()) return true;
  bool isKnown = false;
  Talk([&] {
    if (moves) m_device.TestMoveTo(ZR_RoundSteps(m_target), command == "bPdd"_code);
    isKnown = m_device.QueryPosition();
  });
  if (isKnown) ShowPosition();
  return true;
}
