#include "app/documents/Export.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnExportDialog.h"
#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "formats/base/Formats.h"

bool ZR_ExportTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  const CZR_VyrnPage* const page = window.GetCurrentPage();
  if (!page) return false;
  const Exporter* const exporter = ZR_FindExporter(path);
  if (!exporter) {
    ZR_MessageBoxById(Text::kCannotWriteKind, path.GetFilename());
    return false;
  }
  const auto write = [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(false);
    return exporter->write(*page, path);
  };
  if (ZR_RunJob(CZR_String(Text::kExporting), write) == JobEnd::Done) return true;
  ZR_MessageBoxById(Text::kCannotWrite, path.GetPath());
  return false;
}

void ZR_ShowExportDialog(CZR_VyrnWorkspaceDialog& window) {
  for (const CZR_Path& path : CZR_VyrnExportDialog().Show()) {
    const Exporter* const exporter = ZR_FindExporter(path);
    const CZR_VyrnPage* const page = window.GetCurrentPage();
    if (page && (!exporter || !exporter->ask || exporter->ask(*page))) ZR_ExportTo(window, path);
  }
}
