// Documents, files in and out, printing, and the end of the program.
#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "app/dialogs/VyrnProjectInfoDialog.h"
#include "app/documents/Export.h"
#include "app/documents/Import.h"
#include "app/documents/OpenClose.h"
#include "app/documents/Print.h"
#include "app/documents/Recovery.h"
#include "app/documents/Save.h"
#include "app/documents/VyrnRecentFiles.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "formats/base/Formats.h"
#include "workspace/Needs.h"

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

template <auto kRun>
void Run(Workspace& workspace, long) {
  kRun(ZR_MainWindow(workspace));
}

std::vector<CZR_String> RecentNames(Workspace&) {
  std::vector<CZR_String> names;
  for (const CZR_Path& path : ZR_RecentFiles().GetFiles())
    names.push_back(ZR_Settings<GeneralSettings>().display_full_settings_path ? path.GetPath() : path.GetFilename());
  return names;
}

void OpenRecent(Workspace& workspace, long index) {
  const CZR_Path path = ZR_RecentFiles().GetFiles()[std::size_t(index)];  // a copy: opening it changes the list
  ZR_OpenProject(ZR_MainWindow(workspace), path);
}

}  // namespace

Commands ZR_FileCommands() {
  static constexpr auto canExport = [](const CommandState& state) {
    return NeedsPage(state) && !ZR_Exporters().empty();
  };
  static constexpr Command rows[] = {
      {"new "_code, Run<ZR_AskForNewProject>},
      {"open"_code, Run<ZR_ShowOpenDialog>},
      {"clos"_code, Run<ZR_CloseDocument>, NeedsDocument},
      {"clsa"_code, Run<ZR_CloseAllDocuments>, NeedsDocument},
      {"save"_code, Run<ZR_Save>, NeedsDocument},
      {"svas"_code, Run<ZR_SaveAs>, NeedsDocument},
      {"rvrt"_code, Run<ZR_Revert>, NeedsDocument},
      {.code = 5000, .run = OpenRecent, .entries = RecentNames},
      {"bRec"_code, Run<ZR_ShowRecoveredDocuments>},
      {"mImp"_code, Run<ZR_ShowImportDialog>},
      {"mImg"_code, Run<ZR_ShowImageDialog>},
      {"mExp"_code, Run<ZR_ShowExportDialog>, canExport},
      {"mExT"_code, Run<ZR_ShowTilesExportDialog>, canExport},
      {"mWNt"_code, [](Workspace& workspace, long) { ZR_ShowProjectInfo(*workspace.GetDocument()); }, NeedsDocument},
      {"page"_code, Run<ZR_PageSetup>, NeedsPage},
      {"prnt"_code, Run<ZR_PrintDocument>, NeedsPage},
      SwitchRow<&ViewSettings::print_outlines_only>("mPrO"_code),
      {"quit"_code, [](Workspace& workspace, long) { ZR_MainWindow(workspace).OnClose(); }},
  };
  return rows;
}
