#include "printcut/dialogs/SetOriginDialog.h"

#include "cutting/dialogs/jog/ControllerDialog.h"
#include "ui/controls/ControlButton.h"
#include "workspace/DisplayUnit.h"

namespace {

class CZR_VyrnHpglSetOriginDialog : public ControllerDialog {
 public:
  CZR_VyrnHpglSetOriginDialog(CutSession& session, CZR_VyrnDevice& device)
      : ControllerDialog(device, "hpgl/SetOrigin", ZR_GetDisplayUnit(session.workspace)),
        m_session(session),
        m_settings(session.cutter.GetSettings()) {}

  bool OnCommand(Code command) override {
    if (command == m_reset.GetCode()) {
      SendReset();
      return true;
    }
    return ControllerDialog::OnCommand(command);
  }

 private:
  void InitControls() override {
    ControllerDialog::InitControls();
    AttachControls({{"sMvx"_code, &m_across}, {"sMvy"_code, &m_along}, {"bRes"_code, &m_reset}, {Answer::kOk, &m_ok}});
    m_reset.Show(HasAny(m_settings.GetTraits().dialogGroups, DialogGroups::OriginReset));
    LoadHelpPage("intro");
    ShowHead();
    After({}, [this] { PrepareDevice(); });
  }

  void PrepareDevice() {
    const bool isConnected = Connect(&m_session.document);
    m_ok.Enable(isConnected);
    m_reset.Enable(isConnected);
    if (!isConnected) return;
    BeginJobOnce();
    ShowHead();  // another window may have moved it before
    if (m_reset.IsVisible()) SendReset();
    m_pad.SetPadMode(CZR_VyrnControlBladeMover::Ok);
    m_pad.SetFocus();
  }

  void SendReset() {
    Talk([this] { m_device.SendReset(); });
  }

  // The feed is the device's x, on most cutters.
  void ShowHead() {
    const DocumentMat& mat = m_session.document.GetMat();
    const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;  // it goes in by its upper edge
    const bool feedsAlongX = m_session.cutter.MakeFrame(mat).SwapsAxes() == isVertical;
    const Steps head = m_device.GetHead();
    const CZR_String x = ZR_SayLength(m_settings.FromDeviceX(Unit::Inch, double(head.x)), GetUnit());
    const CZR_String y = ZR_SayLength(m_settings.FromDeviceY(Unit::Inch, double(head.y)), GetUnit());
    m_along.SetText(feedsAlongX ? x : y);
    m_across.SetText(feedsAlongX ? y : x);
  }

  void OnPadPosition(PadEvent event) override {
    ShowHead();
    if (event == PadEvent::Report || event == PadEvent::Center) OnOk();
  }

  void OnOk() override {
    if (!m_ok.IsEnabled()) return;
    if (m_settings.GetTraits().originAtPointer) {
      Talk([this] { m_device.MoveTo(m_device.GetHead() - m_device.GetPointerShift()); });
    }
    Disconnect(m_settings.GetTraits().keepsOrigin ? HeadAtEnd::InPlace : HeadAtEnd::AsOrigin);
    EndDialog(Answer::kOk);
  }

  void OnCancel() override {
    Disconnect(HeadAtEnd::Home);
    EndDialog(Answer::kCancel);
  }

  CutSession& m_session;
  CZR_VyrnCutterSettings& m_settings;
  CZR_ControlStaticText m_across, m_along;
  CZR_ControlButton m_reset, m_ok;
};

}  // namespace

Code ZR_RunSetOriginDialog(CutSession& session) {
  CZR_VyrnDevice* const device = session.GetDevice();
  return device ? CZR_VyrnHpglSetOriginDialog(session, *device).DoModal("CZRNS_VyrnHpglSetOriginWindowController")
                : Answer::kCancel;
}
