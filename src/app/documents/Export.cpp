#include "app/documents/Export.h"

#include <algorithm>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "ui/FileDialog.h"

std::vector<Exporter>& ZR_Exporters() {
  static std::vector<Exporter> exporters;
  return exporters;
}

bool ZR_ExportTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  const CZR_VyrnPage* const page = window.GetCurrentPage();
  if (!page) return false;
  const CZR_String ending = path.GetExtension();
  const auto exporter =
      std::ranges::find_if(ZR_Exporters(), [&](const Exporter& each) { return ZR_IsEqualNoCase(each.ending, ending); });
  if (exporter == ZR_Exporters().end()) {
    ZR_MessageBoxById(Text::kCannotWriteKind, path.GetFilename());
    return false;
  }
  if (exporter->write(*page, path)) return true;
  ZR_MessageBoxById(Text::kCannotWrite, path.GetPath());
  return false;
}

void ZR_ShowExportDialog(CZR_VyrnWorkspaceDialog& window) {
  CZR_FileDialogParams params{.name = window.GetDocument()->GetName()};
  for (const Exporter& exporter : ZR_Exporters()) params.filters.AddFilter("*." + std::string(exporter.ending));
  for (const CZR_Path& path : ZR_SaveFile(params).paths) ZR_ExportTo(window, path);
}
