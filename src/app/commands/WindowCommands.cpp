// The open documents, other windows and their arrangements, languages, help.
#include "app/Help.h"
#include "app/SystemReport.h"
#include "app/VyrnWorkspaceDialog.h"
#include "app/WorkspaceLayouts.h"
#include "app/commands/CommandTable.h"
#include "app/dialogs/VyrnManageWorkspaceDialog.h"
#include "app/dialogs/VyrnSaveWorkspaceDialog.h"
#include "app/dialogs/XAppAboutBox.h"
#include "app/start/Languages.h"
#include "app/start/SettingsAtQuit.h"
#include "core/MessageBox.h"
#include "core/settings/SharedSettings.h"
#include "core/settings/groups/WindowSettings.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kEnglish{1421};
constexpr TextId kSimplifiedChinese{1422};
constexpr TextId kDutch{1423};
constexpr TextId kFrench{1424};
constexpr TextId kGerman{1425};
constexpr TextId kItalian{1426};
constexpr TextId kPortuguese{1427};
constexpr TextId kSpanish{1428};
constexpr TextId kJapanese{1462};
constexpr TextId kTraditionalChinese{1469};
constexpr TextId kRussian{1498};
constexpr TextId kSharedSettings{3221}, kSettingsShared{3222};
constexpr TextId kAboutItem{11135};
}  // namespace Text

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
  for (const CZR_VyrnWorkspaceLayout& layout : ZR_Settings<WindowSettings>().workspaces) names.push_back(layout.name);
  return names;
}

void ArrangeWindows(Workspace& workspace, long layout) { ZR_ArrangeWindows(ZR_MainWindow(workspace), layout); }

void SaveLayout(Workspace& workspace, long) {
  CZR_VyrnWorkspaceLayout layout = ZR_CaptureWindows(ZR_MainWindow(workspace));
  CZR_VyrnSaveWorkspaceDialog dialog(layout.name);
  if (!dialog.Run()) return;
  layout.name = dialog.GetName();
  ZR_Settings<WindowSettings>().AddWorkspaceLayout(layout);
  ZR_StoreSettings();  // if it fails, the end of the program tries again
  workspace.Changed(Change::Settings);
}

void ManageLayouts(Workspace& workspace, long) {
  CZR_VyrnManageWorkspaceDialog().Run();
  ZR_StoreSettings();
  workspace.Changed(Change::Settings);
}

void ShareSettings(Workspace&, long) {
  if (!ZR_SaveCutters()) return;
  if (const WriteResult result = ZR_CopySettingsToSharedLocation(); !result)
    return ZR_TellNotWritten(ZR_GetSharedSettings(), result);
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONINFO,
                 .title = CZR_String(Text::kSharedSettings),
                 .text = ZR_FormatText(CZR_String(Text::kSettingsShared), ZR_GetSharedSettings().GetPath(),
                                       ZR_GetMachineSettings().GetPath())}
      .Show();
}

template <WebPage kPage>
constexpr Command WebPageRow(Code code) {
  return {.code = code,
          .run = [](Workspace&, long) { ZR_OpenWebPage(kPage); },
          .hasAddress = [] { return ZR_HasWebPage(kPage); }};
}

template <Code kLanguage, TextId kTitle>
constexpr Command LanguageRow() {
  return {.code = kLanguage,
          .run = [](Workspace&, long) { ZR_SetLanguage(kLanguage); },
          .enabled = [](const CommandState&) { return ZR_HasLanguage(kLanguage); },
          .checked = [](Workspace&, long) { return ZR_IsLanguage(kLanguage); },
          .title = TextOf<kTitle>};
}

}  // namespace

Commands ZR_WindowCommands() {
  static constexpr auto isCurrentLayout = IsChosen<&WindowSettings::current_workspace>;
  static constexpr Command rows[] = {
      {.code = 4000,
       .run = [](Workspace& workspace, long index) { ZR_MainWindow(workspace).SelectDocument(std::size_t(index)); },
       .enabled = NeedsDocument,
       .checked = IsCurrentDocument,
       .entries = DocumentNames},
      ToolGoesOn({"mWsb"_code,
                  [](Workspace& workspace, long) { ZR_MainWindow(workspace).GetSideBar().m_strip.TakeKeys(); },
                  NeedsDocument}),
      {.code = "mWkb"_code, .run = ArrangeWindows, .checked = isCurrentLayout, .arg = kBasicLayout},
      {.code = "mWka"_code, .run = ArrangeWindows, .checked = isCurrentLayout, .arg = kAdvancedLayout},
      {.code = 6000,
       .run = ArrangeWindows,
       .checked = isCurrentLayout,
       .arg = kFirstSavedLayout,
       .entries = LayoutNames},
      {"mWks"_code, SaveLayout},
      {"mWkm"_code, ManageLayouts,
       [](const CommandState&) { return !ZR_Settings<WindowSettings>().workspaces.empty(); }},

      // These two have always had numbers.
      WebPageRow<WebPage::Shop>(800),
      {803, ShareSettings},

      LanguageRow<"mlEN"_code, Text::kEnglish>(),
      LanguageRow<"mlDE"_code, Text::kGerman>(),
      LanguageRow<"mlES"_code, Text::kSpanish>(),
      LanguageRow<"mlFR"_code, Text::kFrench>(),
      LanguageRow<"mlIT"_code, Text::kItalian>(),
      LanguageRow<"mlNL"_code, Text::kDutch>(),
      LanguageRow<"mlPT"_code, Text::kPortuguese>(),
      LanguageRow<"mlRU"_code, Text::kRussian>(),
      LanguageRow<"mlJA"_code, Text::kJapanese>(),
      LanguageRow<"mlZH"_code, Text::kSimplifiedChinese>(),
      LanguageRow<"mlZT"_code, Text::kTraditionalChinese>(),

      {"help"_code, [](Workspace&, long) { ZR_OpenHelpDocument(); }},
      WebPageRow<WebPage::Tutorials>("mVid"_code),
      WebPageRow<WebPage::Forum>("mFrm"_code),
      WebPageRow<WebPage::Support>("mSup"_code),
      {.code = "bUpd"_code, .run = [](Workspace&, long) { ZR_CheckForUpdates(); }, .hasAddress = ZR_HasUpdates},
      {"mSys"_code, [](Workspace& workspace, long) { ZR_WriteSystemInfoFile(ZR_MainWindow(workspace)); }},
      {.code = "abou"_code,
       .run = [](Workspace&, long) { CZR_XAppAboutBox().Run(); },
       .title = TextOf<Text::kAboutItem>},
  };
  return rows;
}
