// The cutter finds the marks: at the head of the job, or beforehand, while the user waits.
#include <thread>

#include "core/MessageBox.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/DeviceTalk.h"
#include "printcut/dialogs/MarkWizard.h"
#include "ui/windows/PleaseWaitDialog.h"

namespace Text {
constexpr TextId kScanAndCut{1253}, kScanFailed{3141};
constexpr TextId kScanning{27012}, kFailed{27013};
}  // namespace Text

namespace {

// Those who print the sheet themselves refuse until it has come to the sensor; their user says when it has failed.
bool PrintsSheets(const CZR_VyrnDevice& device) {
  return device.GetCutter().GetTraits().device == DeviceKind::MadrelPrinter;
}

class ScanWindow : public CZR_PleaseWaitDialog {
 public:
  explicit ScanWindow(bool saysFailed) : CZR_PleaseWaitDialog(CZR_String(Text::kScanning)), m_saysFailed(saysFailed) {
    SetCanCancel(true);
  }

 private:
  void InitControls() override {
    CZR_PleaseWaitDialog::InitControls();
    if (m_saysFailed) m_cancel.SetText(CZR_String(Text::kFailed));
  }

  const bool m_saysFailed;
};

class CZR_VyrnHpglAutoPrint2CutDialog : public MarkWizard {
 public:
  explicit CZR_VyrnHpglAutoPrint2CutDialog(CutSession& session) : MarkWizard(session, "hpgl/PrintCutAuto") {}

 private:
  void InitControls() override;
  void OnOk() override;
  void OnPrevious() override { m_isAtScan = false, ShowIntro(); }
  void OnPadPosition(PadEvent event) override;
  void Leave(Code code) override;

  void ShowScanPage();
  bool Scan();
  bool ScanOnce(CZR_VyrnProgress& progress, std::optional<Corners>& found);

  bool m_isAtScan = false;
};

void CZR_VyrnHpglAutoPrint2CutDialog::InitControls() {
  MarkWizard::InitControls();
  m_marksBox.Show(false);
  m_calibrate.Show(!m_device.ScansWithJob() && ZR_HasCutDialog(m_session.cutter.GetFamily(), CutDialog::CalibrateEdit));
  m_pad.SetClickFilter([this] { return ZR_ConnectDevice(m_device, &m_session.document); });
  GetRegMarks().GetLayout().isStartedAtCutter ? ShowScanPage() : ShowIntro();
}

void CZR_VyrnHpglAutoPrint2CutDialog::ShowScanPage() {
  const bool isKov = m_session.cutter.GetFamily() == Family::Kov;
  const char* const page = isKov ? "scan_quillet" : GetRegMarks().GetLayout().isStartedAtCutter ? "scan_mach" : "scan";
  ShowPage(page, Text::kScanAndCut, CZR_VyrnControlBladeMover::Ok);
  if (isKov) m_pad.EnablePad(false);  // it takes its origin from its own keys
  m_isAtScan = true;
}

void CZR_VyrnHpglAutoPrint2CutDialog::OnOk() {
  if (!m_isAtScan) {
    if (ZR_ConnectDevice(m_device, &m_session.document)) ShowScanPage();
    return;
  }
  if (!UpdateDataFromControls()) return;
  // Whether it scans with the job may depend on the line.
  if (!m_device.ScansWithJob() && !ZR_ConnectDevice(m_device, &m_session.document)) return;
  if (m_device.ScansWithJob() || Scan()) EndDialog("bNxt"_code);
}

void CZR_VyrnHpglAutoPrint2CutDialog::OnPadPosition(PadEvent event) {
  ShowPosition();
  if (m_isAtScan && (event == PadEvent::Report || event == PadEvent::Center)) OnOk();
}

void CZR_VyrnHpglAutoPrint2CutDialog::Leave(Code code) {
  Talk([this] { m_device.EndJob(HeadAtEnd::Home); });
  MarkWizard::Leave(code);
}

bool CZR_VyrnHpglAutoPrint2CutDialog::ScanOnce(CZR_VyrnProgress& progress, std::optional<Corners>& found) {
  if (!m_device.Connect(&m_session.document, &progress) || !m_device.StartMarkScan(*m_session.marks, progress))
    return false;
  found = m_device.ReadMarks(progress);
  return m_device.GetError() == DeviceError::None;
}

bool CZR_VyrnHpglAutoPrint2CutDialog::Scan() {
  constexpr int kTries = 3;
  std::optional<Corners> found;
  ScanWindow window(PrintsSheets(m_device));
  const JobEnd end = ZR_RunJob(window, [&](CZR_VyrnProgress& progress) {
    for (int tries = 1; !ScanOnce(progress, found); ++tries) {
      const bool mayComeYet = PrintsSheets(m_device) && m_device.GetError() == DeviceError::MarksRefused;
      if (!mayComeYet || tries == kTries || progress.IsCancelled()) return false;
      std::this_thread::sleep_for(std::chrono::seconds(1));
    }
    return !progress.IsCancelled();
  });
  if (end == JobEnd::Done && (!found || Correct(*found))) return true;
  Disconnect(HeadAtEnd::InPlace);
  if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kScanFailed);
  return false;
}

}  // namespace

Code ZR_RunAutoPrint2CutDialog(CutSession& session) { return CZR_VyrnHpglAutoPrint2CutDialog(session).Run(); }
