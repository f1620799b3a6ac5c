#include "cutting/dialogs/setup/Firmware.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/devices/VyrnDevice.h"
#include "cutting/transports/Ports.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kChooseModel{3137}, kNoDriverNeeded{3138};
constexpr TextId kNoFirmware{3196}, kUpdated{3197}, kNotUpdated{3198}, kUpdating{20521};
}  // namespace Text

static constexpr Code kChooseFile = "bBin"_code;

void CZR_VyrnHpglFirmwareUpdateDialog::InitControls() {
  AttachControls({{"sBin"_code, &m_file}, {"bUpd"_code, &m_update}});
  m_update.Enable(false);
}

bool CZR_VyrnHpglFirmwareUpdateDialog::OnCommand(Code command) {
  if (command == kChooseFile) {
    ChooseFirmwareFile();
    return true;
  }
  if (command == m_update.GetCode()) {
    StartFirmwareUpdate();
    return true;
  }
  return CZR_Dialog::OnCommand(command);
}

void CZR_VyrnHpglFirmwareUpdateDialog::ChooseFirmwareFile() {
  CZR_FileDialogParams params;
  params.filters.AddFilter("*.bin");
  params.filters.AddAllFiles();
  for (const CZR_Path& file : ZR_OpenFiles(params).paths) {
    const bool isAccepted = m_device.ReadFirmwareFile(file);
    m_file.SetText(isAccepted ? file.GetPath() : CZR_String());
    m_update.Enable(isAccepted);
    if (!isAccepted) ZR_MessageBoxById(Text::kNoFirmware);
  }
}

// Half a firmware would leave the cutter dead: there is no Cancel.
void CZR_VyrnHpglFirmwareUpdateDialog::StartFirmwareUpdate() {
  const JobEnd end = ZR_RunJob(CZR_String(Text::kUpdating), [this](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(false);
    const bool isSent = m_device.Connect(m_document, &progress) && m_device.SendFirmware();
    return m_device.Close() && isSent;
  });
  if (end != JobEnd::Done) return ZR_MessageBoxById(Text::kNotUpdated);
  ZR_Inform(Text::kOk, Text::kUpdated);
  EndDialog(Answer::kOk);
}

void CZR_VyrnInstallUsbDriverDialog::InitControls() {
  AttachControls({{"mMod"_code, &m_models}});
  m_models.SetItems({"<Choose Model>", "KOV Laser Pro"});
}

bool CZR_VyrnInstallUsbDriverDialog::UpdateDataFromControls() {
  if (m_models.GetCurSel() <= 0) {
    ZR_MessageBoxById(Text::kChooseModel);
    return false;
  }
  ZR_Inform(Text::kProduct, Text::kNoDriverNeeded, ZR_MakeUdevRule(kFtdiBridge[0]));
  return true;
}
