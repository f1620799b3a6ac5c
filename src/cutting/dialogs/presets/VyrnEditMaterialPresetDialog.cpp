#include "cutting/dialogs/presets/VyrnEditMaterialPresetDialog.h"

#include "core/text/SharedTexts.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

// Where the objects have none of their kind in common: the tool's values for a blade, the first preset for a pen.
Preset GetCommonPreset(const CZR_VyrnSelection& selection, const CZR_VyrnCutMaterialPresetManager& presets) {
  const ToolKind type = selection.GetCommonCutDrawType().value == CutDrawType::Draw ? Preset::Draw : Preset::Cut;
  const Common<CutPresetPtr> common = selection.GetCommonCutPreset();
  const Preset* const own = common.agreement == Agreement::Same ? common.value.get() : nullptr;
  if (own && own->type == type && presets.FindPreset(*own)) return *own;
  return type == Preset::Draw ? presets.GetDefault(type) : Preset{};
}

}  // namespace

CZR_VyrnEditMaterialPresetDialog::CZR_VyrnEditMaterialPresetDialog(CZR_VyrnCutter& cutter, long tool,
                                                                   const Preset& start)
    : m_settings(cutter.GetSettings()),
      m_tool(m_settings.GetToolWith(tool, start)),
      m_controls(cutter, {.toolLocked = true}) {}

void CZR_VyrnEditMaterialPresetDialog::InitControls() {
  m_controls.Create(*this, "uMat"_code);
  m_controls.SetToolData(m_tool);
}

Preset CZR_VyrnEditMaterialPresetDialog::GetValuesOf(MaterialControls::Tool tool) const {
  Preset values = ToolEditor(m_settings, tool).MakeMaterialPreset();
  values.name = kCustomPresetNames[values.type];
  values.custom = true;
  values.locked = false;
  values.defined |= PresetValues::MoveSpeed;  // where it has no control, it follows the speed
  values.moveSpeed = tool.moveSpeed;
  return values;
}

std::optional<Preset> CZR_VyrnEditMaterialPresetDialog::Run() {
  if (DoModal("CZRNS_VyrnEditMaterialPresetWindowController") != "ok  "_code) return std::nullopt;
  const Preset &chosen = m_settings.GetMaterialPreset(m_tool), values = GetValuesOf(m_tool);
  return values == GetValuesOf(m_settings.GetToolWith(m_tool.slot, chosen)) ? chosen : values;
}

void ZR_EditPresetOfSelection(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter) return void(workspace.OnCommand("mMgC"_code));
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  const Preset start = GetCommonPreset(selection, cutter->GetSettings().GetMaterialPresets());
  const std::optional<Preset> preset =
      CZR_VyrnEditMaterialPresetDialog(*cutter, selection.GetCommonTool().value, start).Run();
  if (!preset) return;
  CZR_VyrnDocument& document = *workspace.GetDocument();
  ZR_RunEdit(document, CZR_String(Text::kMaterialPreset), [&] {
    selection.SetCutPreset(std::make_shared<const Preset>(*preset));
    return true;
  });
}
