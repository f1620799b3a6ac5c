#include "cutting/dialogs/presets/VyrnEditMaterialPresetDialog.h"

#include "core/text/SharedTexts.h"
#include "cutting/dialogs/cut/MaterialControls.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/CommandCodes.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

// Objects without a common preset start with the tool's values for a blade, and with the first preset for a pen.
Preset GetCommonPreset(const CZR_VyrnSelection& selection, const CZR_VyrnCutMaterialPresetManager& presets) {
  const ToolKind type = selection.GetCommonCutDrawType().value == CutDrawType::Draw ? Preset::Draw : Preset::Cut;
  const Common<CutPresetPtr> common = selection.GetCommonCutPreset();
  const Preset* const own = common.agreement == Agreement::Same ? common.value.get() : nullptr;
  if (own && own->type == type && presets.FindPreset(*own)) return *own;
  return type == Preset::Draw ? presets.GetDefault(type) : Preset{};
}

class CZR_VyrnEditMaterialPresetDialog : public CZR_Dialog {
 public:
  CZR_VyrnEditMaterialPresetDialog(CZR_VyrnCutter& cutter, long tool, const Preset& start)
      : m_settings(cutter.GetSettings()),
        m_tool(m_settings.GetToolWith(tool, start)),
        m_controls(cutter, {.toolLocked = true, .isPreset = true}) {}

  std::optional<Preset> Run() {
    if (DoModal("CZRNS_VyrnEditMaterialPresetWindowController") != Answer::kOk) return std::nullopt;
    const Preset &chosen = m_settings.GetMaterialPreset(m_tool), values = GetValuesOf(m_tool);
    return values == GetValuesOf(m_settings.GetToolWith(m_tool.slot, chosen)) ? chosen : values;
  }

 private:
  void InitControls() override {
    m_controls.Create(*this, "uMat"_code);
    m_controls.SetToolData(m_tool);
  }

  Preset GetValuesOf(MaterialControls::Tool tool) const {
    Preset values = ToolEditor(m_settings, tool).MakeMaterialPreset();
    values.name = kCustomPresetNames[values.type];
    values.custom = true;
    values.locked = false;
    values.defined |= PresetValues::MoveSpeed;  // it follows the speed where the model has no control for it
    values.moveSpeed = tool.moveSpeed;
    return values;
  }

  const CZR_VyrnCutterSettings& m_settings;
  MaterialControls::Tool m_tool;
  MaterialControls m_controls;
};

}  // namespace

std::optional<Preset> ZR_EditPreset(CZR_VyrnCutter& cutter, long tool, const Preset& start) {
  return CZR_VyrnEditMaterialPresetDialog(cutter, tool, start).Run();
}

void ZR_EditPresetOfSelection(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter) {
    workspace.OnCommand(CommandCode::kManageCutters);
    return;
  }
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  const Preset start = GetCommonPreset(selection, cutter->GetSettings().GetMaterialPresets());
  const std::optional<Preset> preset = ZR_EditPreset(*cutter, selection.GetCommonTool().value, start);
  if (!preset) return;
  CZR_VyrnDocument& document = *workspace.GetDocument();
  ZR_RunEdit(document, CZR_String(Text::kMaterialPreset), [&] {
    selection.SetCutPreset(std::make_shared<const Preset>(*preset));
    return true;
  });
}
