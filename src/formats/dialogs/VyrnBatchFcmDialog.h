// Converts SVG drawings that are dropped on it to FCM files, into a folder.
#pragma once

#include "core/files/Path.h"
#include "ui/Dialog.h"
#include "ui/View.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlStaticText.h"

// Gathers files from its drop view or a folder choice and hands both to OnDropFiles, which starts
// no conversion until m_output is a folder. DropView is both the control and the client that
// paints it and takes the drops, which it passes on to the dialog.
class CZR_VyrnBatchFcmDialog : public CZR_Dialog {
 public:
  void Run();
  bool OnCommand(Code command) override;
  void OnDropFiles(const CZR_PathList& items);

 protected:
  void InitControls() override;
  void UpdateControlsFromData() override;

 private:
  struct DropView : CZR_Control, ViewClient {
    void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
    bool WantsFocus() const override { return false; }
    bool OnDrop(const DropEvent& event) override;
  };

  void ChooseOutputFolder();

  CZR_Path m_output;
  CZR_ControlCheckBox m_withSubfolders, m_keepsFolders;
  CZR_ControlStaticText m_outputText, m_status;
  CZR_ControlProgressBar m_progress;
  DropView m_dropView;
};
