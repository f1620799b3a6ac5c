// The cutter finds the marks: at the head of the job, or beforehand, while the user waits.
#include <thread>

#include "core/MessageBox.h"
#include "cutting/dialogs/DeviceTalk.h"
#include "printcut/dialogs/MarkWizard.h"
#include "ui/windows/PleaseWaitDialog.h"

namespace Text {
constexpr TextId kScanAndCut{1253}, kScanFailed{3141};
constexpr TextId kScanning{27012}, kFailed{27013};
}  // namespace Text

namespace {

// Cutters that print the sheet themselves refuse to scan until it has come to the sensor. So the scan is tried again,
// and the user says when it has failed.
bool PrintsSheets(const CZR_VyrnDevice& device) { return device.GetCutter().GetTraits().printsSheets; }

struct StartOfScan {
  const char* hint;
  bool followsPad = true;  // false: the scan begins at the origin that was set with the cutter's own keys
};

StartOfScan GetStartOfScan(const CZR_VyrnCutter& cutter) {
  if (const char* const hint = cutter.GetTraits().scanHint) return {hint, false};
  if (cutter.GetTraits().pad == PadKind::Silhouette) return {"scan_search"};
  return {cutter.GetSettings().GetRegMarks()->GetLayout().isStartedAtCutter ? "scan_mach" : "scan"};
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
  void OnPrevious() override {
    m_isAtScan = false;
    ShowIntro();
  }
  void OnPadPosition(PadEvent event) override;
  void Leave(Code code) override;

  bool ScansInOwnJob() const;
  bool ConnectForScan();
  void ShowScanPage();
  bool Scan();
  bool ScanOnce(CZR_VyrnProgress& progress, std::optional<Corners>& found);

  bool m_isAtScan = false;
};

void CZR_VyrnHpglAutoPrint2CutDialog::InitControls() {
  MarkWizard::InitControls();
  m_marksBox.Show(false);
  m_calibrate.Show(!m_device.ScansWithJob() && ZR_HasCutDialog(m_session.cutter, CutDialog::CalibrateEdit));
  m_pad.SetClickFilter([this] { return ConnectForScan(); });
  if (GetRegMarks().GetLayout().isStartedAtCutter)
    ShowScanPage();
  else
    ShowIntro();
}

// Most cutters take no command before a job has begun; a Silhouette's search needs no job.
bool CZR_VyrnHpglAutoPrint2CutDialog::ScansInOwnJob() const {
  return !m_device.ScansWithJob() && !GetRegMarks().GetLayout().isStartedAtCutter &&
         m_session.cutter.GetTraits().pad != PadKind::Silhouette;
}

bool CZR_VyrnHpglAutoPrint2CutDialog::ConnectForScan() {
  const bool wasConnected = m_device.IsConnected();
  if (!ZR_ConnectDevice(m_device, &m_session.document)) return false;
  if (wasConnected) return true;
  m_device.SetMarkScanOptions({.triesAgain = true});
  if (ScansInOwnJob()) Talk([this] { m_device.BeginJob(); });
  return true;
}

void CZR_VyrnHpglAutoPrint2CutDialog::ShowScanPage() {
  const StartOfScan start = GetStartOfScan(m_session.cutter);
  ShowPage(start.hint, Text::kScanAndCut, CZR_VyrnControlBladeMover::Ok);
  m_pad.EnablePad(start.followsPad);
  if (!start.followsPad) m_next.SetFocus();  // or the arrow keys would choose another tool
  m_isAtScan = true;
}

void CZR_VyrnHpglAutoPrint2CutDialog::OnOk() {
  if (!m_isAtScan) {
    if (ConnectForScan()) ShowScanPage();
    return;
  }
  if (!UpdateDataFromControls()) return;
  // Whether the cutter scans with the job may depend on the line.
  if (!m_device.ScansWithJob() && !ConnectForScan()) return;
  if (m_device.ScansWithJob() || Scan()) EndDialog(CutAnswer::kNextSheet);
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
