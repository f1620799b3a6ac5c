// Gives the selected objects fewer nodes, and shows them before and after.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "pathops/Inputs.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnSimplifyDialog : public FieldsDialog {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnSimplifyWindowController";
  explicit CZR_VyrnSimplifyDialog(CZR_VyrnWorkspaceUI& workspace);
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  bool AcceptThreshold();
  void DropOutput();
  void UpdatePreview();
  void RefreshPreviews();

  CZR_VyrnWorkspaceUI& m_workspace;
  ObjectList m_inputs;
  ObjectPtr m_output;  // a folder with simplified copies
  double m_threshold;  // hundredths of a unit
  bool m_showsNodes;
  CZR_VyrnControlObjectPreview m_inputPreview, m_outputPreview;
  CZR_Control m_inputNodes, m_outputNodes;
};
