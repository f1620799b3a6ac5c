#include "formats/dialogs/CraftDialogs.h"

#include "formats/base/Formats.h"
#include "formats/dialogs/VyrnBatchFcmDialog.h"
#include "formats/dialogs/VyrnExportPltOptionsDialog.h"
#include "formats/dialogs/VyrnImportDxfDialog.h"

void ZR_AddCraftQuestions() {
  ZR_Importers()["dxf"].ask = [](const CZR_Path& file, CZR_VyrnObjectImporter& importer) {
    return CZR_VyrnImportDxfDialog(file).Ask(static_cast<CZR_VyrnObjectImporterDxf&>(importer));
  };
  ZR_Exporters()["plt"].ask = [](const CZR_VyrnPage&) { return CZR_VyrnExportPltOptionsDialog().Ask(); };
}

Commands ZR_CraftCommands() {
  static constexpr Command rows[] = {
      {"mFCM"_code, [](CZR_VyrnWorkspaceUI&, long) { CZR_VyrnBatchFcmDialog().Run(); }},
  };
  return rows;
}
