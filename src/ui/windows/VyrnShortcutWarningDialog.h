// The notice before a folder is linked into the library, until the user wants it no more.
#pragma once

#include "core/settings/groups/GeneralSettings.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"

class CZR_VyrnShortcutWarningDialog : public CZR_Dialog {
 public:
  static void ShowIfWanted() {
    if (ZR_Settings<GeneralSettings>().shortcut_warn)
      CZR_VyrnShortcutWarningDialog().DoModal("CZRNS_VyrnShortcutWarningWindowController");
  }

 private:
  void InitControls() override { AttachControls({{"cDon"_code, &m_noMore}}); }
  bool UpdateDataFromControls() override {
    ZR_Settings<GeneralSettings>().shortcut_warn = !m_noMore.GetCheck();
    return true;
  }

  CZR_ControlCheckBox m_noMore;
};
