#include "cutting/dialogs/cut/MakersCutting.h"

#include "core/text/SharedTexts.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/DeviceTalk.h"
#include "document/VyrnDocument.h"
#include "geometry/PageUnits.h"

namespace Text {
constexpr TextId kCuttingTest{20107}, kHasNoTestCut{20108};
}

static constexpr Code kCut = "bCut"_code;

bool EclipsHead::SetMode(CutMode mode) {
  if (mode == m_mode) return true;
  CZR_VyrnDevice* const device = m_session.GetDevice();
  if (!device) return ZR_CheckDeviceReady(nullptr);
  if (mode != CutMode::Wysiwyg && !(ZR_ConnectDevice(*device, &m_session.document) && CheckMat(*device))) return false;
  ZR_TalkTo(*device, [&] {
    if (mode == CutMode::Center || m_mode == CutMode::Center) device->SetPointer(mode == CutMode::Center, true);
    if (IsSecond() && mode == CutMode::Center) device->BeginJob();
    if (IsSecond() && mode == CutMode::Wysiwyg) device->EndJob(HeadAtEnd::Home);
  });
  m_mode = mode;
  return true;
}

bool EclipsHead::CheckMat(CZR_VyrnDevice& device) {
  if (!IsSecond() || m_hasMat) return true;
  const Code answer = ZR_AskAboutMat();
  if (answer == Answer::kNo) MoveMat(true);
  if (answer == Answer::kOk) {
    m_hasMat = true;
    device.SetMatLoaded(true);
  }
  return m_hasMat && ZR_ConnectDevice(device, &m_session.document);
}

// Moving the mat closes the connection, which is opened again in the modes in which the user moves the head.
void EclipsHead::MoveMat(bool loads) {
  CZR_VyrnDevice* const device = m_session.GetDevice();
  if (!device) {
    ZR_CheckDeviceReady(nullptr);
    return;
  }
  const JobEnd end = ZR_RunJob(CZR_String(Text::kMovingMat), [&](CZR_VyrnProgress& progress) {
    return loads ? device->LoadMat(progress) : device->FeedOutMat(progress);
  });
  if (end != JobEnd::Done) return ZR_ReportDeviceError(device->GetError(), device->GetPortProblem());
  m_hasMat = loads;
  if (m_mode != CutMode::Wysiwyg) ZR_ConnectDevice(*device, &m_session.document);
}

bool EclipsHead::GoTo(Point inches) {
  const DocumentMat& mat = m_session.document.GetMat();
  const Point size = mat.GetOrientedMatSize();
  CZR_VyrnDevice* const device = m_session.GetDevice();
  if (inches.x < 0 || inches.y < 0 || inches.x > size.x || inches.y > size.y) return false;
  if (!device || !ZR_ConnectDevice(*device, &m_session.document)) return true;
  const Steps at = ZR_RoundSteps(m_session.cutter.MakeFrame(mat).ToDevice(inches * kUnitsPerInch));
  ZR_TalkTo(*device, [&] {
    if (m_mode == CutMode::Center)
      device->MovePointerTo(at);
    else
      device->MoveTo(at);
  });
  return true;
}

void ZR_CutTestShape(CZR_VyrnDevice& device) {
  const JobEnd end =
      ZR_RunJob(CZR_String(Text::kCuttingTest), [&](CZR_VyrnProgress& progress) { return device.TestCut(progress); });
  if (end != JobEnd::Failed) return;
  if (device.GetError())
    ZR_ReportDeviceError(device.GetError(), device.GetPortProblem());
  else
    ZR_TellOfCutter(Text::kHasNoTestCut);
}

void CZR_VyrnSilhouetteTestCutDialog::Run(const CZR_VyrnDocument& document) {
  if (!ZR_ConnectDevice(m_device, &document)) return;
  const bool cuts = DoModal("CZRNS_VyrnSilhouetteTestCutWindowController") == Answer::kOk;
  m_pad.Stop();
  if (cuts) ZR_CutTestShape(m_device);
  Disconnect(HeadAtEnd::InPlace);
}

void CZR_VyrnSilhouetteTestCutDialog::OnPadPosition(PadEvent event) {
  if (event == PadEvent::Center) OnOk();
}

std::optional<CZR_VyrnEcraftPaperModeDialog::Chosen> CZR_VyrnEcraftPaperModeDialog::Run() {
  DoModal("CZRNS_VyrnEcraftPaperModeWindowController");
  return m_chosen;
}

void CZR_VyrnEcraftPaperModeDialog::InitControls() {
  AttachControls({{"mCdm"_code, &m_lines}, {"mPap"_code, &m_paper}, {"mMul"_code, &m_passes}});
  m_lines.SetItems({"Normal", "Cut All", "Draw All"});
  m_paper.SetItems({"Tray - pull paper from Tray", "Front/Roll - feed paper in manually"});
  m_passes.SetItems({"Off", "2 times", "3 times", "4 times", "5 times"});
}

bool CZR_VyrnEcraftPaperModeDialog::OnCommand(Code command) {
  if (command != kCut) return CZR_Dialog::OnCommand(command);
  m_chosen = {EcraftValues::Lines(m_lines.GetCurSel()), EcraftValues::Paper(m_paper.GetCurSel()),
              m_passes.GetCurSel() + 1};
  EndDialog(Answer::kOk);
  return true;
}
