// The open documents, other windows and their arrangements, languages, help.
#include "app/VyrnWorkspaceDialog.h"
#include "app/WorkspaceLayouts.h"
#include "app/commands/CommandTable.h"
#include "app/commands/Needs.h"
#include "app/dialogs/VyrnManageWorkspaceDialog.h"
#include "app/dialogs/VyrnSaveWorkspaceDialog.h"
#include "app/dialogs/XAppAboutBox.h"
#include "app/start/Languages.h"

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

std::vector<CZR_String> DocumentNames(Workspace& workspace) {
  std::vector<CZR_String> names;
  for (const auto& document : ZR_MainWindow(workspace).GetDocuments().GetDocuments())
    names.push_back(document->GetName());
  return names;
}

bool IsCurrentDocument(Workspace& workspace, long index) {
  return ZR_MainWindow(workspace).GetDocuments().GetAt(std::size_t(index)) == workspace.GetDocument();
}

std::vector<CZR_String> LayoutNames(Workspace&) {
  std::vector<CZR_String> names;
  for (const CZR_VyrnWorkspaceLayout& layout : ZR_AppSettings().workspaces) names.push_back(layout.name);
  return names;
}

void ArrangeWindows(Workspace& workspace, long layout) { ZR_ArrangeWindows(ZR_MainWindow(workspace), layout); }

void SaveLayout(Workspace& workspace, long) {
  CZR_VyrnWorkspaceLayout layout = ZR_CaptureWindows(ZR_MainWindow(workspace));
  CZR_VyrnSaveWorkspaceDialog dialog(layout.name);
  if (!dialog.Run()) return;
  layout.name = dialog.GetName();
  ZR_AppSettings().AddWorkspaceLayout(layout);
  workspace.Changed(Change::Settings);
}

void ManageLayouts(Workspace& workspace, long) {
  CZR_VyrnManageWorkspaceDialog().Run();
  workspace.Changed(Change::Settings);
}

template <Code kLanguage, unsigned long kTitle>
constexpr Command LanguageRow() {
  return {.code = kLanguage,
          .run = [](Workspace&, long) { ZR_SetLanguage(kLanguage); },
          .enabled = [](const CommandState&) { return ZR_HasLanguage(kLanguage); },
          .checked = [](Workspace&, long) { return ZR_IsLanguage(kLanguage); },
          .title = TextOf<kTitle>};
}

}  // namespace

Commands ZR_WindowCommands() {
  static constexpr auto isCurrentLayout = IsChosen<&AppSettingsValues::current_workspace>;
  static constexpr Command rows[] = {
      {4000, [](Workspace& workspace, long index) { ZR_MainWindow(workspace).SelectDocument(std::size_t(index)); },
       NeedsDocument, IsCurrentDocument, 0, nullptr, DocumentNames},
      {"mWkb"_code, ArrangeWindows, nullptr, isCurrentLayout, kBasicLayout},
      {"mWka"_code, ArrangeWindows, nullptr, isCurrentLayout, kAdvancedLayout},
      {6000, ArrangeWindows, nullptr, isCurrentLayout, kFirstSavedLayout, nullptr, LayoutNames},
      {"mWks"_code, SaveLayout},
      {"mWkm"_code, ManageLayouts, [](const CommandState&) { return !ZR_AppSettings().workspaces.empty(); }},

      {"mWlb"_code},
      {"mWns"_code},
      {"mDWM"_code},
      {"mBuy"_code},
      {"mLgI"_code},
      {800},
      {803},

      LanguageRow<"mlEN"_code, 1421>(),
      {.code = "mlD1"_code, .run = Accept, .title = TextOf<1420>},
      LanguageRow<"mlDE"_code, 1425>(),
      LanguageRow<"mlES"_code, 1428>(),
      LanguageRow<"mlFR"_code, 1424>(),
      LanguageRow<"mlIT"_code, 1426>(),
      LanguageRow<"mlNL"_code, 1423>(),
      LanguageRow<"mlPT"_code, 1427>(),
      LanguageRow<"mlRU"_code, 1498>(),
      LanguageRow<"mlJA"_code, 1462>(),
      LanguageRow<"mlZH"_code, 1422>(),
      LanguageRow<"mlZT"_code, 1469>(),

      {"help"_code},
      {"mVid"_code},
      {"mFrm"_code},
      {"mSup"_code},
      {"mSys"_code},
      {.code = "abou"_code, .run = [](Workspace&, long) { CZR_XAppAboutBox().Run(); }, .title = TextOf<11135>},
      {"mUpd"_code, Accept},
      {"mWpl"_code, Accept},
      {"mNsh"_code, Accept},
      {"mPbC"_code, Accept},
  };
  return rows;
}
