#include "formats/dialogs/CraftDialogs.h"

#include "core/settings/groups/FileSettings.h"
#include "core/text/SharedTexts.h"
#include "formats/base/Formats.h"
#include "formats/craft/CutOutlines.h"
#include "formats/dialogs/VyrnBatchFcmDialog.h"
#include "formats/dialogs/VyrnExportPltOptionsDialog.h"
#include "formats/dialogs/VyrnImportDxfDialog.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "workspace/DoubtsDialog.h"

static bool AgreesToCutOff(const CZR_VyrnPage& page) {
  DoubtAnswers forThisFile;
  return !ZR_IsBeyondReach(page) || ZR_SettleDoubts({{"open", CZR_String(Text::kBeyondReach)}}, forThisFile);
}

void ZR_AddCraftQuestions() {
  for (const char* const ending : {"svg", "svgz"}) {
    ZR_Importers()[ending].make = [] {
      return std::make_unique<CZR_VyrnObjectImporterSvg>(double(ZR_Settings<FileSettings>().GetSvgDpi()));
    };
  }
  ZR_Importers()["dxf"].ask = [](const CZR_Path& file, CZR_VyrnObjectImporter& importer) {
    return CZR_VyrnImportDxfDialog(file).Ask(static_cast<CZR_VyrnObjectImporterDxf&>(importer));
  };
  ZR_Exporters()["plt"].ask = [](const CZR_VyrnPage& page) -> std::optional<ExportAnswers> {
    const auto plot = AgreesToCutOff(page) ? CZR_VyrnExportPltOptionsDialog().Ask() : std::nullopt;
    return plot ? std::optional(ExportAnswers(ExportParts::All, *plot)) : std::nullopt;
  };
  for (const char* const ending : {"nc", "fcm"}) {
    ZR_Exporters()[ending].ask = [](const CZR_VyrnPage& page) {
      return AgreesToCutOff(page) ? std::optional(ExportAnswers()) : std::nullopt;
    };
  }
}

Commands ZR_CraftCommands() {
  static constexpr Command rows[] = {
      {"mFCM"_code, [](CZR_VyrnWorkspaceUI&, long) { CZR_VyrnBatchFcmDialog().Run(); }},
  };
  return rows;
}
