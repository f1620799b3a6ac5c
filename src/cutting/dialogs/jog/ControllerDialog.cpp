#include "cutting/dialogs/jog/ControllerDialog.h"

#include "core/text/SharedTexts.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/DeviceTalk.h"
#include "cutting/dialogs/Hints.h"

namespace Text {
constexpr TextId kNotReady{3085}, kNoDevice{3087}, kNotKnown{21101};
}  // namespace Text

static constexpr Code kLoadMat = "bMat"_code;

ControllerDialog::ControllerDialog(CZR_VyrnDevice& device, std::string_view hintFolder, Unit unit)
    : FieldsDialog(unit), m_device(device), m_pad(device), m_hintFolder(hintFolder) {
  m_pad.m_OnPosition.Add([this](PadEvent event) { OnPadPosition(event); });
}

void ControllerDialog::InitControls() {
  const PadKind kind = m_device.GetCutter().GetTraits().pad;
  AttachControls({{"uDir"_code, &m_pad}});
  if (!m_hintFolder.empty()) AttachControls({{"uHlp"_code, &m_hints}});
  if (kind != PadKind::Silhouette) AttachControls({{"sPos"_code, &m_position}});
  m_position.SetText(CZR_String(Text::kNotKnown));
  m_pad.SetFocus();
  if ((kind != PadKind::Eclips && kind != PadKind::Eclips2) || !m_device.IsConnected()) return;
  bool isKnown = false;
  Talk([&] { isKnown = m_device.QueryPosition(); });
  if (isKnown) ShowPosition();
}

bool ControllerDialog::OnCommand(Code command) {
  m_pad.Stop();
  if (command == Answer::kOk) {
    OnOk();
    return true;
  }
  if (command == Answer::kCancel) {
    OnCancel();
    return true;
  }
  if (command != kLoadMat || !m_device.MovesMat()) return FieldsDialog::OnCommand(command);
  const bool wasConnected = m_device.IsConnected();
  ZR_RunJob(CZR_String(Text::kMovingMat), [&](CZR_VyrnProgress& progress) { return m_device.LoadMat(progress); });
  if (wasConnected) Connect(nullptr);  // loading the mat has closed the connection
  return true;
}

void ControllerDialog::Talk(const std::function<void()>& talk) { ZR_TalkTo(m_device, talk); }

bool ControllerDialog::Connect(const CZR_VyrnDocument* document) {
  const bool isConnected = ZR_ConnectDevice(m_device, document);
  m_pad.EnablePad(isConnected);
  return isConnected;
}

void ControllerDialog::BeginJobOnce() {
  if (!std::exchange(m_hasBegunJob, true)) Talk([this] { m_device.BeginJob(); });
}

void ControllerDialog::Disconnect(HeadAtEnd head) {
  m_pad.Stop();
  StopAntiTimeoutTimer();
  Talk([this, head, endsJob = std::exchange(m_hasBegunJob, false)] {
    if (endsJob) m_device.EndJob(head);
    m_device.Close();
  });
}

void ControllerDialog::ShowPosition() {
  const CZR_VyrnCutterSettings& settings = m_device.GetCutter().GetSettings();
  const Steps head = m_device.GetHead();
  m_position.SetText(ZR_FormatText("(%.2f, %.2f)", settings.FromDeviceX(GetUnit(), double(head.x)),
                                   settings.FromDeviceY(GetUnit(), double(head.y))));
}

void ControllerDialog::LoadHelpPage(std::string_view name) { ZR_ShowHintPage(m_hints, m_hintFolder, name); }

void ControllerDialog::StartAntiTimeoutTimer() {
  StopAntiTimeoutTimer();
  m_timer = After(std::chrono::seconds(1), [this] {
    StartAntiTimeoutTimer();
    Talk([this] { m_device.SendTerminator(); });
  });
}

bool ZR_CheckDeviceReady(CZR_VyrnDevice* device) {
  bool isReady = false;
  if (device) ZR_TalkTo(*device, [&] { isReady = device->CheckMachineReady(); });
  if (!isReady) ZR_TellOfCutter(device ? Text::kNotReady : Text::kNoDevice);
  return isReady;
}
