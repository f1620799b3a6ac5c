#include "cutting/dialogs/setup/TrialDialogs.h"

#include "cutting/dialogs/cut/MakersCutting.h"

namespace {

constexpr Code kCut = "bCut"_code;

Code RunOnTrial(CZR_Dialog& dialog, std::string_view layout, CZR_VyrnCutterSettings& settings) {
  const CZR_VyrnCutterSettings before = settings;
  const Code end = dialog.DoModal(layout);
  if (end == Answer::kOk) return end;
  settings = before;
  settings.ForgetMissingPresets();
  return end;
}

}  // namespace

// What was found on a scrap is kept, and sent, though the cut that it was tried for may be cancelled.
Code CZR_VyrnCutterTestCutDialog::Run() {
  CZR_VyrnCutter& cutter = m_device.GetCutter();
  const Code end = RunOnTrial(*this, "CZRNS_VyrnCutterTestCutWindowController", cutter.GetSettings());
  const CZR_VyrnCutterSettings tried = cutter.GetSettings();
  if (end == Answer::kOk) cutter.ChangeForGood([&tried](auto& settings) { settings.TakeCutValues(tried); });
  return end;
}

// The speed and the force that are tried are sent, also where the job's are set on the cutter.
void CZR_VyrnCutterTestCutDialog::InitControls() {
  const CZR_VyrnCutter& cutter = m_device.GetCutter();
  if (HasAny(cutter.GetTraits().flags, ModelFlags::SoftwareSpeedBox)) cutter.GetSettings().useSoftwareSpeed = true;
  m_material.Create(*this, "vMat"_code);
}

bool CZR_VyrnCutterTestCutDialog::OnCommand(Code command) {
  if (command != kCut) return CZR_Dialog::OnCommand(command);
  ZR_CutTestShape(m_device);
  return true;
}

Code CZR_VyrnCutterPortDialog::Run() {
  return RunOnTrial(*this, "CZRNS_VyrnCutterPortWindowController", m_cutter.GetSettings());
}
