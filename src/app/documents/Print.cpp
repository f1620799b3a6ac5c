#include "app/documents/Print.h"

#include "app/dialogs/VyrnPrintDialog.h"
#include "core/MessageBox.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/threads/Job.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "print/PageMarks.h"
#include "print/PrintPage.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kNoPrinter{22016}, kPrinting{22017}, kNoPrintFile{22018};
}  // namespace Text

namespace {

bool MayPrintMarksOutOfBounds() {
  return CZR_Dialog().DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController") == "ok  "_code;
}

void Send(const CZR_VyrnPage& page, const PrintOptions& options, int copies) {
  const PageFormat format = ZR_PageFormat();
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("print.pdf");
  std::optional<CZR_String> problem = ZR_FormatText(CZR_String(Text::kNoPrintFile), file.GetPath());
  const JobEnd end = ZR_RunJob(CZR_String(Text::kPrinting), [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(true);
    if (!ZR_WritePrintFile(page, format, options, file) || progress.IsCancelled()) return false;
    progress.SetCanCancel(false);
    problem = ZR_SendToPrinter(file, format, copies, page.GetDocument().GetName());
    return !problem;
  });
  file.DeleteFile();
  if (end == JobEnd::Failed)
    CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR, .title = CZR_String(Text::kProduct), .text = *problem}.Show();
}

}  // namespace

void ZR_PageSetup(CZR_VyrnWorkspaceUI& workspace) {
  if (PageSetupDialog(ZR_GetDisplayUnit(workspace)).Run()) workspace.Changed(Change::Settings);
}

void ZR_PrintDocument(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const CZR_VyrnRegMarks* const layout = cutter ? cutter->GetSettings().GetRegMarks() : nullptr;
  CZR_VyrnPrintDialogSettings chosen{.outlines = ZR_AppSettings().print_outlines_only,
                                     .marks = layout && layout->GetValues().enabled,
                                     .hasMarks = layout != nullptr,
                                     .hasSelection = page.GetSelection().CountObjects() > 0};
  CZR_VyrnPrintDialog dialog(ZR_GetDisplayUnit(workspace), chosen);
  if (!dialog.HasPrinters()) return ZR_MessageBoxById(Text::kNoPrinter);
  if (!dialog.Run()) return;
  workspace.Changed(Change::Settings);
  if (cutter) cutter->GetSettings().cutSelection = chosen.selection;  // the cut has the marks that were printed

  const DocumentMat& mat = page.GetDocument().GetMat();
  PrintOptions options{.outlinesOnly = chosen.outlines, .selectionOnly = chosen.selection};
  const auto marks = chosen.marks ? ZR_BuildPageMarks(*cutter, page) : std::nullopt;
  if (marks) {
    if (!marks->CheckFits(ZR_PageFormat().GetPrintableOnMat(mat)) && !MayPrintMarksOutOfBounds()) return;
    options.drawMarks = [&marks](CZR_DrawContext& context) { marks->Draw(context, true); };
  }
  Send(page, options, int(chosen.copies));
}
