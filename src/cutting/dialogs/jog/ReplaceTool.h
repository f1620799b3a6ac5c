// Two windows over the controller: the change of a tool, and trying an eclips' moves.
#pragma once

#include "cutting/dialogs/jog/ControllerDialog.h"
#include "ui/controls/ControlButton.h"

class CZR_VyrnHpglReplaceToolDialog : public ControllerDialog {
 public:
  CZR_VyrnHpglReplaceToolDialog(CZR_VyrnDevice& device, const CZR_VyrnDocument& document)
      : ControllerDialog(device, "hpgl/ReplaceTool"), m_document(document) {}
  Code Run() { return DoModal("CZRNS_VyrnHpglReplaceToolWindowController"); }

 private:
  void InitControls() override;
  void SetupControls() override;
  void OnPadPosition(PadEvent event) override;
  void OnOk() override;
  void OnCancel() override { Finish("not!"_code); }
  void EnterIntroStep();
  void EnterAddToolStep();
  void Finish(Code code);

  const CZR_VyrnDocument& m_document;
  CZR_ControlButton m_next;
  bool m_isAddingTool = false;
};

// The device is connected.
class CZR_VyrnSizzixEclipsControllerTestDialog : public ControllerDialog {
 public:
  explicit CZR_VyrnSizzixEclipsControllerTestDialog(CZR_VyrnDevice& device) : ControllerDialog(device, {}) {}
  Code Run() { return DoModal("CZRNS_VyrnSizzixEclipsControllerTestWindowController"); }
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  Point m_target;  // steps
};
