// The Text menu: fonts, sizes and the alignment of texts. While the user types they concern the selected letters.
#include "text/dialogs/TextCommands.h"

#include "document/VyrnDocument.h"
#include "text/SelectionText.h"
#include "text/Texts.h"
#include "text/dialogs/FontLists.h"
#include "text/dialogs/VyrnFontPreviewDialog.h"
#include "tools/VyrnPropTextInputDialog.h"
#include "ui/FieldsDialog.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"
#include "workspace/Needs.h"

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

class CZR_VyrnFontSizeDialog : public FieldsDialog {
 public:
  using FieldsDialog::FieldsDialog;
  CZR_VyrnTextStyle style = ZR_TextStyle();

 private:
  void InitControls() override {
    const FieldValue size([this] { return style.size; },
                          [this](double inches) { return style.Set(TextSetting::Size, inches); });
    AddLength("eSiz"_code, size, {.min = 0.1, .max = 99999, .step = 0.1});
  }
};

std::vector<CZR_String> GetFontNames(Workspace& workspace) {
  std::vector<CZR_String> names;
  for (const CZR_VyrnFontRef& font : workspace.GetFontList().GetList()) names.push_back(font.GetName());
  return names;
}

void ApplyFont(Workspace& workspace, long index) {
  ZR_ApplyFont(workspace.GetCurrentPage(), workspace.GetFontList().GetList()[std::size_t(index)]);
  workspace.Changed(Change::Selection);
}

void SetSelectedTextSize(Workspace& workspace, double inches) {
  ZR_RunEdit(*workspace.GetDocument(), CZR_String(Text::kUndoMenuTextSize), [&workspace, inches] {
    ZR_SetTextSetting(workspace.GetCurrentPage(), TextSetting::Size, inches);
    return true;
  });
  workspace.Changed(Change::Selection);
}

void AskForSize(Workspace& workspace, long) {
  CZR_VyrnFontSizeDialog dialog(ZR_GetDisplayUnit(workspace));
  if (dialog.DoModal("CZRNS_VyrnFontSizeWindowController") == Answer::kOk)
    SetSelectedTextSize(workspace, dialog.style.size);
}

constexpr Command SizeRow(Code code, long inches) {
  const auto run = [](Workspace& workspace, long size) { SetSelectedTextSize(workspace, double(size)); };
  return ToolGoesOn({code, run, NeedsPage, nullptr, inches});
}

constexpr Command AlignRow(Code code, Justify justify) {
  const auto run = [](Workspace& workspace, long chosen) {
    ZR_SetTextSetting(workspace.GetCurrentPage(), TextSetting::Justify, double(chosen));
    workspace.Changed(Change::Selection);
  };
  return ToolGoesOn({code, run, NeedsDocument, nullptr, long(justify)});
}

void SwitchTypingInDialog(Workspace& workspace, long) {
  ZR_TypesInDialog() = !ZR_TypesInDialog();
  workspace.Changed(Change::Settings);
}

}  // namespace

Commands ZR_TextCommands() {
  static constexpr Command rows[] = {
      ToolGoesOn({.code = kFirstFontCommand,
                  .run = ApplyFont,
                  .enabled = NeedsPage,  // without a text it sets the font of the next one
                  .entries = GetFontNames,
                  .prepareMenu = ZR_DrawFontsInMenu}),
      SizeRow("mTs1"_code, 1),
      SizeRow("mTs2"_code, 2),
      SizeRow("mTs3"_code, 3),
      SizeRow("mTs4"_code, 4),
      SizeRow("mTs5"_code, 5),
      SizeRow("mTs6"_code, 6),
      SizeRow("mTs7"_code, 7),
      SizeRow("mTs8"_code, 8),
      SizeRow("mTs9"_code, 9),
      SizeRow("mTs0"_code, 10),
      ToolGoesOn({"mTso"_code, AskForSize, NeedsPage}),
      AlignRow("mTAl"_code, Justify::Left),
      AlignRow("mTAc"_code, Justify::Center),
      AlignRow("mTAr"_code, Justify::Right),
      {"mFPv"_code, [](Workspace& workspace, long) { CZR_VyrnFontPreviewDialog::Run(workspace); }, NeedsTexts},
      ToolGoesOn({"mTlf"_code, [](Workspace&, long) { ZR_ShowFontFileDialog(); }}),
      {.code = "mTin"_code,
       .run = SwitchTypingInDialog,
       .checked = [](Workspace&, long) { return ZR_TypesInDialog(); },
       .isSwitch = true},
  };
  return rows;
}
