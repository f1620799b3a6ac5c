#include "cutting/dialogs/setup/TrialDialogs.h"

#include "cutting/dialogs/cut/MakersCutting.h"

namespace {

Code RunOnTrial(CZR_Dialog& dialog, std::string_view layout, CZR_VyrnCutterSettings& settings) {
  const CZR_VyrnCutterSettings before = settings;
  const Code end = dialog.DoModal(layout);
  if (end == "ok  "_code) return end;
  settings = before;
  settings.ForgetMissingPresets();
  return end;
}

}  // namespace

Code CZR_VyrnCutterTestCutDialog::Run() {
  return RunOnTrial(*this, "CZRNS_VyrnCutterTestCutWindowController", m_device.GetCutter().GetSettings());
}

bool CZR_VyrnCutterTestCutDialog::OnCommand(Code command) {
  if (command != "bCut"_code) return CZR_Dialog::OnCommand(command);
  ZR_CutTestShape(m_device);
  return true;
}

Code CZR_VyrnCutterPortDialog::Run() {
  return RunOnTrial(*this, "CZRNS_VyrnCutterPortWindowController", m_cutter.GetSettings());
}
