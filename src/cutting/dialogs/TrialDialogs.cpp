#include "cutting/dialogs/TrialDialogs.h"

#include "cutting/dialogs/DeviceMessages.h"

namespace Text {
constexpr TextId kTestCut{20540}, kHasNoTestCut{20541};
}

namespace {

Code RunOnTrial(CZR_Dialog& dialog, std::string_view layout, CZR_VyrnCutterSettings& settings) {
  const CZR_VyrnCutterSettings before = settings;
  const Code end = dialog.DoModal(layout);
  if (end == "ok  "_code) return end;
  settings = before;
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) settings.KeepCustomValues(settings.GetTool(slot));
  return end;
}

}  // namespace

Code CZR_VyrnCutterTestCutDialog::Run() {
  return RunOnTrial(*this, "CZRNS_VyrnCutterTestCutWindowController", m_device.GetCutter().GetSettings());
}

bool CZR_VyrnCutterTestCutDialog::OnCommand(Code command) {
  if (command != "bCut"_code) return CZR_Dialog::OnCommand(command);
  const auto cut = [this](CZR_VyrnProgress& progress) { return m_device.TestCut(progress); };
  if (ZR_RunJob(CZR_String(Text::kTestCut), cut) != JobEnd::Failed) return true;
  m_device.GetError() ? ZR_ReportDeviceError(m_device.GetError(), m_device.GetPortProblem())
                      : ZR_TellOfCutter(Text::kHasNoTestCut);
  return true;
}

Code CZR_VyrnCutterPortDialog::Run() {
  return RunOnTrial(*this, "CZRNS_VyrnCutterPortWindowController", m_cutter.GetSettings());
}
