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

// After OK the cutter keeps the tried values, even if the user cancels the cut that they were tried for.
Code CZR_VyrnCutterTestCutDialog::Run() {
  CZR_VyrnCutter& cutter = m_device.GetCutter();
  const Code end = RunOnTrial(*this, "CZRNS_VyrnCutterTestCutWindowController", cutter.GetSettings());
  const CZR_VyrnCutterSettings tried = cutter.GetSettings();
  if (end == Answer::kOk) cutter.ChangeForGood([&tried](auto& settings) { settings.TakeCutValues(tried); });
  return end;
}

// A test sends its speed and its force, even if jobs leave those to what is set on the cutter itself.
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
