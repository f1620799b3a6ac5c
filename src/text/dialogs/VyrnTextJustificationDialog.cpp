/*
 * Edits one set of justification settings, taken from the first selected straight text, and writes
 * it to the selected straight texts. The preview button, a changed value while previews are on,
 * and OK all lead to Apply, which works inside an edit scope kept in m_edit. A new Apply drops
 * that scope and opens another, so previews never build on one another. The last scope stays in
 * the document only if Run commits it after OK.
 */
#include "text/dialogs/VyrnTextJustificationDialog.h"

#include "canvas/VyrnControlMatUI.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "text/SelectionText.h"
#include "text/Texts.h"
#include "text/VyrnObjectGroupText.h"
#include "workspace/DisplayUnit.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kCharAndWord{15001}, kWord{15002}, kCharWidth{15003}, kCharSize{15004};
constexpr TextId kCustomWidth{15005}, kLongestLine{15006};
constexpr TextId kLastFull{15007}, kLastLeft{15008}, kLastCenter{15009}, kLastRight{15010};
}  // namespace Text

static TextList GetTexts(CZR_VyrnWorkspaceUI& workspace) {
  return ZR_GetSelectedTexts(workspace.GetCurrentPage()->GetSelection(), TextKind::Straight);
}

void CZR_VyrnTextJustificationDialog::Run(CZR_VyrnWorkspaceUI& workspace) {
  workspace.GetMatView().FinishToolActions();
  CZR_VyrnTextJustificationDialog dialog(workspace);
  // Any other answer leaves without Commit, and the last preview goes with the dialog.
  if (dialog.DoModal("CZRNS_VyrnTextJustifyFullWindowController") != Answer::kOk) return;
  // Applies once more even after a preview, so m_edit surely holds a scope to commit.
  dialog.Apply();
  dialog.m_edit->Commit();
}

CZR_VyrnTextJustificationDialog::CZR_VyrnTextJustificationDialog(CZR_VyrnWorkspaceUI& workspace)
    : FieldsDialog(ZR_GetDisplayUnit(workspace)), m_workspace(workspace) {
  // Without a straight text in the selection, the default settings remain.
  if (const TextList texts = GetTexts(workspace); !texts.empty()) m_settings = texts.front()->GetSettings().full;
}

void CZR_VyrnTextJustificationDialog::InitControls() {
  // By the unit: inches, millimetres, centimetres. Each has its limits in inches, and a step in its unit.
  constexpr FieldRange kWidths[] = {{0.001, 10, 0.1}, {0.001 / 25.4, 200 / 25.4, 5}, {0.001 / 2.54, 20 / 2.54, 0.2}};
  const FieldValue width([this] { return m_settings.width; },
                         [this](double inches) {
                           // Tests the width among otherwise default settings, so no other value
                           // can cause a refusal. A refused width leaves m_settings as it was.
                           const bool isValid = TextSettings{.full = {.width = inches}}.IsValid();
                           if (isValid) m_settings.width = inches;
                           return isValid;
                         });
  AddList("mAdj"_code, m_settings.adjustMethod, {Text::kCharAndWord, Text::kWord, Text::kCharWidth, Text::kCharSize});
  AddList("mWid"_code, m_settings.widthMode, {Text::kCustomWidth, Text::kLongestLine});
  // The unit's number picks the row of kWidths, so the rows must keep the order of the units.
  AddLength("eWid"_code, width, kWidths[int(GetUnit())]);
  AddList("mLst"_code, m_settings.lastLineMode,
          {Text::kLastFull, Text::kLastLeft, Text::kLastCenter, Text::kLastRight});
  AddCheck("cUpd"_code, m_previews);
  ShowWhen("eWid"_code, [this] { return m_settings.widthMode == CZR_VyrnTextJustifySettings::Custom; });
}

void CZR_VyrnTextJustificationDialog::OnValueChanged(Code) {
  if (m_previews) Apply();
}

bool CZR_VyrnTextJustificationDialog::OnCommand(Code command) {
  constexpr Code kPreview = "bUpd"_code;
  if (command != kPreview) return FieldsDialog::OnCommand(command);
  // Reads the fields first; if one is refused, the texts stay as they are.
  if (UpdateDataFromControls()) Apply();
  return true;
}

// Applies the settings to the texts as they were before the window: some methods change the letters for good.
void CZR_VyrnTextJustificationDialog::Apply() {
  m_edit.reset();
  m_edit.emplace(*m_workspace.GetDocument(), CZR_String(Text::kUndoFullJustification));
  // The texts are looked up after the old preview is gone, not kept from before it.
  ZR_ChangeTextSettings(GetTexts(m_workspace), Text::kUndoFullJustification,
                        [this](TextSettings& text) { text.full = m_settings; });
  m_workspace.Changed(Change::Objects);
}
