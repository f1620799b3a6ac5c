/*
 * Hooks windows into the tables of importers and exporters by file ending, so that a format can
 * ask its questions first. The plt, nc and fcm exports go through AgreesToDrawing, which edits the
 * document's cut plan in place and puts it back if the user gives up at one of the steps.
 */
#include "formats/dialogs/CraftDialogs.h"

#include "core/settings/groups/FileSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "formats/base/Formats.h"
#include "formats/craft/CutOutlines.h"
#include "formats/dialogs/VyrnBatchFcmDialog.h"
#include "formats/dialogs/VyrnExportPltOptionsDialog.h"
#include "formats/dialogs/VyrnImportDxfDialog.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "workspace/DoubtsDialog.h"
#include "workspace/LargeWork.h"

// Asks the same questions as before a cut, and the project keeps the answers for both. `ask` shows the window, with the
// tick for CutPlan::asSeen. False: the user has cancelled.
static bool AgreesToDrawing(const CZR_VyrnPage& page, const std::function<bool(bool& asSeen)>& ask) {
  CZR_VyrnDocument& document = page.GetDocument();
  CutPlan& plan = document.GetCutPlan();
  // The window writes straight into the plan, so a cancel needs this copy to restore it.
  const CutPlan before = plan;
  std::vector<Doubt> doubts;
  const auto find = [&] { doubts = ZR_FindDrawingDoubts(page); };
  // The order counts: the search starts only once the window is accepted, and the doubts are moved
  // on only after it has filled them.
  if (!ask(plan.asSeen) || !ZR_RunStoppable(find) || !ZR_SettleDoubts(std::move(doubts), plan.answers)) {
    plan = before;
    return false;
  }
  if (plan != before) ZR_MarkNoted(document);
  return true;
}

static std::optional<ExportAnswers> AskForLines(const CZR_VyrnPage& page) {
  const auto ask = [](bool& asSeen) { return ExportLinesDialog(asSeen).Ask(); };
  return AgreesToDrawing(page, ask) ? std::optional(ExportAnswers()) : std::nullopt;
}

void ZR_AddCraftQuestions() {
  for (const char* const ending : {"svg", "svgz"}) {
    // Reads the setting whenever an importer is made, so a changed resolution holds for the next
    // import.
    ZR_Importers()[ending].make = [] {
      return std::make_unique<CZR_VyrnObjectImporterSvg>(double(ZR_Settings<FileSettings>().GetSvgDpi()));
    };
  }
  ZR_Importers()["dxf"].ask = [](const CZR_Path& file, CZR_VyrnObjectImporter& importer) {
    // The cast is unchecked: the "dxf" row must make this type of importer.
    return CZR_VyrnImportDxfDialog(file).Ask(static_cast<CZR_VyrnObjectImporterDxf&>(importer));
  };
  ZR_Exporters()["plt"].ask = [](const CZR_VyrnPage& page) -> std::optional<ExportAnswers> {
    std::optional<PlotOptions> plot;
    const auto ask = [&plot](bool& asSeen) {
      plot = CZR_VyrnExportPltOptionsDialog(asSeen).Ask();
      return plot.has_value();
    };
    if (!AgreesToDrawing(page, ask)) return std::nullopt;
    // The plot options are set here, since AgreesToDrawing gives true only if the window returned
    // some.
    return ExportAnswers(ExportParts::All, *plot);
  };
  ZR_Exporters()["nc"].ask = AskForLines;
  ZR_Exporters()["fcm"].ask = AskForLines;
}

Commands ZR_CraftCommands() {
  static constexpr Command rows[] = {
      {"mFCM"_code, [](CZR_VyrnWorkspaceUI&, long) { CZR_VyrnBatchFcmDialog().Run(); }},
  };
  return rows;
}
