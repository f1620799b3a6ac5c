// What a cutter needs from outside: new firmware, and a driver.
#pragma once

#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnDevice;
class CZR_VyrnDocument;

// The device checks the file, and sends it. The document is the one for ZR_ConnectDevice, which may be null.
class CZR_VyrnHpglFirmwareUpdateDialog : public CZR_Dialog {
 public:
  CZR_VyrnHpglFirmwareUpdateDialog(CZR_VyrnDevice& device, const CZR_VyrnDocument* document)
      : m_device(device), m_document(document) {}
  Code Run() { return DoModal("CZRNS_VyrnHpglFirmwareUpdateWindowController"); }
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void ChooseFirmwareFile();
  void StartFirmwareUpdate();

  CZR_VyrnDevice& m_device;
  const CZR_VyrnDocument* const m_document;
  CZR_ControlButton m_update;
  CZR_ControlStaticText m_file;
};

// Linux needs none: OK tells what to do instead.
class CZR_VyrnInstallUsbDriverDialog : public CZR_Dialog {
 public:
  Code Run() { return DoModal("CZRNS_VyrnInstallUsbDriverWindowController"); }

 private:
  void InitControls() override;
  bool UpdateDataFromControls() override;

  CZR_ControlDropList m_models;
};
