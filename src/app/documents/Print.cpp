#include "app/documents/Print.h"

#include <unordered_set>

#include "app/dialogs/VyrnPrintDialog.h"
#include "core/MessageBox.h"
#include "core/settings/groups/ViewSettings.h"
#include "core/threads/Job.h"
#include "cutting/dialogs/MarksWarning.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/undo/EditScope.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "output/CutResult.h"
#include "print/PrintPage.h"
#include "print/PrintedMarks.h"
#include "text/dialogs/LackingLetters.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNoPrinter{22016}, kPrinting{22017}, kNoPrintFile{22018}, kBeyondPaper{22008}, kPrintAnyway{22009},
    kCancel{10027}, kLeaveOutLines{22019};
}  // namespace Text

namespace {

bool Send(const CZR_VyrnPage& page, const PrintOptions& options, int copies) {
  const PageFormat format = ZR_GetPageFormat(page.GetDocument());
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("print.pdf");
  WriteResult written = WriteResult::kNotMade;
  std::optional<CZR_String> problem;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kPrinting), [&](CZR_VyrnProgress& progress) {
    const auto write = [&] {
      written = ZR_WritePrintFile(page, format, options, file);
      return bool(written);
    };
    if (!ZR_WorkUntilCancelled(progress, write) || progress.IsCancelled()) return false;
    progress.SetCanCancel(false);  // what the printer has got cannot be called back
    problem = ZR_SendToPrinter(file, format, copies, page.GetDocument().GetName());
    return !problem;
  });
  file.DeleteFile();
  if (!written) problem = ZR_FormatText(CZR_String(Text::kNoPrintFile), file.GetPath()) + "\n" + ZR_SayWhyNot(written);
  if (end == JobEnd::Failed)
    CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR, .title = CZR_String(Text::kProduct), .text = *problem}.Show();
  return end == JobEnd::Done;
}

// Asks when a part of the design lies beyond the paper by more than a bleed.
bool AgreesToPaper(CZR_VyrnPage& page, bool onlySelected) {
  return ZR_LiesOnPaper(page, onlySelected) || CZR_MessageBox{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                                                              .title = CZR_String(Text::kProduct),
                                                              .text = CZR_String(Text::kBeyondPaper),
                                                              .ok = CZR_String(Text::kPrintAnyway),
                                                              .no = CZR_String(Text::kCancel)}
                                                       .Show() == Answer::kOk;
}

// Whether the page has cut lines for which the printed sheet needs marks. The line around a picture does not count:
// each imported PNG has one.
bool HasLinesToCutAlong(const CZR_VyrnPage& page) {
  bool has = false;
  page.GetRoot().Walk([&has](const CZR_VyrnObject& object) {
    if (has || !object.IsVisible() || object.GetOwn(Attributes::PrintCutGroup)) return false;
    has = !object.IsGroup() && object.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut;
    return true;
  });
  return has;
}

// Finds lines that would be both printed and cut, such as empty shapes around labels: half of the ink would stay on
// each label.
std::vector<CZR_VyrnObject*> FindPrintedCutLines(CZR_VyrnPage& page) {
  std::vector<CZR_VyrnObject*> lines;
  ZR_RunStoppable([&] {
    const CutSheet sheet(page, page.GetDocument().GetCutPlan(), {.isPrinted = true});
    // The sheet's objects may be copies: they keep the tree order of those on the page.
    std::unordered_set<std::int64_t> cut;
    for (const CZR_VyrnObject* const object : sheet.GetObjects()) cut.insert(object->GetTreeOrder());
    page.GetRoot().Walk([&](CZR_VyrnObject& object) {
      const bool isLine = !object.IsGroup() && !object.IsText() && ZR_HasVisibleStroke(object) &&
                          !ZR_HasVisibleFill(object) && !ZR_GetDashes(object);
      if (isLine && object.GetOwn(Attributes::CutDrawType) == CutDrawType::Cut && cut.contains(object.GetTreeOrder()))
        lines.push_back(&object);
    });
  });
  return lines;
}

// Has the lines only cut from now on, and no longer printed.
void LeaveOut(std::span<CZR_VyrnObject* const> lines, CZR_VyrnDocument& document) {
  EditScope edit(document, CZR_String(Text::kLeaveOutLines));
  edit.GetAction().RecordObjects(lines);
  for (CZR_VyrnObject* const line : lines) line->SetCutDrawType(CutDrawType::PrintCutCut);
  edit.Commit();
}

}  // namespace

bool ZR_LiesOnPaper(CZR_VyrnPage& page, bool onlySelected) {
  constexpr double kBleed = 0.4;  // inches, with the paper's margins
  const CZR_VyrnDocument& document = page.GetDocument();
  const CZR_DoubleRect paper = ZR_Inset(ZR_GetPageFormat(document).GetPrintableOnMat(document.GetMat()), -kBleed);
  if (onlySelected) return paper.Contains(page.GetSelection().GetBoundsInches());
  std::vector<CZR_VyrnObject*> printed;
  ZR_CollectPrintable(page.GetRoot(), printed);
  return std::ranges::all_of(printed, [&paper](const CZR_VyrnObject* object) {
    return paper.Contains(ZR_ScaledBox(object->GetBounds(), 1 / kUnitsPerInch));
  });
}

void ZR_PageSetup(CZR_VyrnWorkspaceUI& workspace) {
  if (PageSetupDialog(*workspace.GetDocument()).Run()) workspace.Changed(Change::Settings);
}

// Whether the print dialog proposes marks: the user has them on, has printed the page with some, or will cut the sheet.
static bool ProposesMarks(const CZR_VyrnRegMarks& layout, const CZR_VyrnPage& page) {
  return layout.GetValues().enabled || page.printed || page.GetDocument().GetCutPlan().showsMarks ||
         HasLinesToCutAlong(page);
}

void ZR_PrintDocument(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  if (!ZR_ConfirmLackingLetters(page.GetRoot())) return;
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const CZR_VyrnRegMarks* const layout = cutter ? cutter->GetSettings().GetRegMarks() : nullptr;
  const std::vector<CZR_VyrnObject*> cutLines = FindPrintedCutLines(page);
  CZR_VyrnPrintDialogSettings chosen{.outlines = ZR_Settings<ViewSettings>().print_outlines_only,
                                     .marks = layout && ProposesMarks(*layout, page),
                                     .hasMarks = layout != nullptr,
                                     .hasSelection = page.GetSelection().CountObjects() > 0,
                                     .hasCutLines = !cutLines.empty()};
  CZR_VyrnPrintDialog dialog(page.GetDocument(), chosen);
  if (!dialog.HasPrinters()) return ZR_MessageBoxById(Text::kNoPrinter);
  if (!dialog.Run()) return;
  if (chosen.leavesOutCutLines) LeaveOut(cutLines, page.GetDocument());
  workspace.Changed(Change::Settings);  // the dialog also sets the paper up, whose margins the mat shows

  PrintOptions options{.outlinesOnly = chosen.outlines,
                       .selectionOnly = chosen.selection,
                       .openPathsApart = ZR_Settings<ViewSettings>().fill_closed_only};  // filled as on the mat
  const auto buildMarks = [&] { return ZR_BuildPageMarks(*cutter, page, chosen.selection); };
  std::optional<BuiltMarks> marks = chosen.marks ? buildMarks() : std::nullopt;
  if (marks) {
    const PageFormat format = ZR_GetPageFormat(page.GetDocument());
    const CZR_DoubleRect printable = format.GetPrintableOnMat(page.GetDocument().GetMat());
    const AboutMarks answer = ZR_AskAboutMarks(*marks, printable, workspace, chosen.selection);
    if (answer == AboutMarks::Stop) return;
    if (answer == AboutMarks::Moved) marks = buildMarks();
    options.drawMarks = [&marks](CZR_DrawContext& context) { marks->Draw(context, true); };
  } else if (!AgreesToPaper(page, chosen.selection)) {
    return;
  }
  if (!Send(page, options, int(chosen.copies)) || !marks) return;
  ZR_KeepPrint(page, *cutter, *marks, chosen.selection);
}
