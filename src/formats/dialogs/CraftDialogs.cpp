#include "formats/dialogs/CraftDialogs.h"

#include "core/settings/groups/FileSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "formats/base/Formats.h"
#include "formats/craft/CutOutlines.h"
#include "formats/craft/PlotWriters.h"
#include "formats/dialogs/VyrnBatchFcmDialog.h"
#include "formats/dialogs/VyrnExportPltOptionsDialog.h"
#include "formats/dialogs/VyrnImportDxfDialog.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "workspace/DoubtsDialog.h"
#include "workspace/LargeWork.h"

// The same questions as before a cut, and the answers are kept for both.
static bool AgreesToDrawing(const CZR_VyrnPage& page, CutDrawing::Pieces pieces, bool isGCode = false) {
  CZR_VyrnDocument& document = page.GetDocument();
  CZR_VyrnObject* const all = &document.GetCurrentPage()->GetRoot();
  std::vector<Doubt> doubts;
  const auto find = [&] {
    const CutDrawing drawing(page, pieces);
    doubts = drawing.GetDoubts();
    if (const auto corner = isGCode ? ZR_FindSheetCorner(page, drawing) : std::nullopt) doubts.push_back(corner->doubt);
  };
  if (!ZR_RunForNodes({&all, 1}, find)) return false;
  DoubtAnswers answers = document.GetCutPlan().answers;
  if (!ZR_SettleDoubts(std::move(doubts), answers)) return false;
  if (std::exchange(document.GetCutPlan().answers, answers) != answers) ZR_MarkChanged(document);
  return true;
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
    const auto plot =
        AgreesToDrawing(page, CutDrawing::Pieces::Fixed) ? CZR_VyrnExportPltOptionsDialog().Ask() : std::nullopt;
    return plot ? std::optional(ExportAnswers(ExportParts::All, *plot)) : std::nullopt;
  };
  ZR_Exporters()["nc"].ask = [](const CZR_VyrnPage& page) {
    return AgreesToDrawing(page, CutDrawing::Pieces::Fixed, true) ? std::optional(ExportAnswers()) : std::nullopt;
  };
  ZR_Exporters()["fcm"].ask = [](const CZR_VyrnPage& page) {
    return AgreesToDrawing(page, CutDrawing::Pieces::Movable) ? std::optional(ExportAnswers()) : std::nullopt;
  };
}

Commands ZR_CraftCommands() {
  static constexpr Command rows[] = {
      {"mFCM"_code, [](CZR_VyrnWorkspaceUI&, long) { CZR_VyrnBatchFcmDialog().Run(); }},
  };
  return rows;
}
