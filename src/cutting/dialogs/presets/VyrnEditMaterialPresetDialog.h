// The window in which objects get a material preset, or values of their own. The cutter's tools stay as they are.
#pragma once

#include "cutting/dialogs/cut/MaterialControls.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnEditMaterialPresetDialog : public CZR_Dialog {
 public:
  // It opens with the values that this tool would cut such objects with.
  CZR_VyrnEditMaterialPresetDialog(CZR_VyrnCutter& cutter, long tool, const CZR_VyrnCutMaterialPreset& start);
  // One of the cutter's presets where that says all, else one that HasOwnValues. None: cancelled.
  std::optional<CZR_VyrnCutMaterialPreset> Run();

 private:
  void InitControls() override;
  CZR_VyrnCutMaterialPreset GetValuesOf(MaterialControls::Tool tool) const;

  const CZR_VyrnCutterSettings& m_settings;
  MaterialControls::Tool m_tool;
  MaterialControls m_controls;
};

void ZR_EditPresetOfSelection(CZR_VyrnWorkspaceUI& workspace);  // one undo step
