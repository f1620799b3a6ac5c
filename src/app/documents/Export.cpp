#include "app/documents/Export.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnExportDialog.h"
#include "app/documents/Print.h"
#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "cutting/dialogs/MarksWarning.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "print/PageMarks.h"
#include "print/PrintedMarks.h"
#include "print/Printer.h"
#include "raster/dialogs/ExportOptionsDialogs.h"
#include "workspace/LargeWork.h"

// Tells why the file would be empty; none: it would not.
static TextId FindNothing(const Exporter& exporter, const CZR_VyrnPage& page, ExportParts parts) {
  if (exporter.findsCuts) return exporter.findsCuts(page) ? TextId{} : Text::kNothingToCutInFile;
  return parts == ExportParts::Selected && page.GetSelection().IsEmpty() ? Text::kNothingSelectedForFile : TextId{};
}

static bool AgreesToMarks(CZR_VyrnWorkspaceDialog& window, bool onlySelected) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter) {
    ZR_MessageBoxById(Text::kMarksNeedCutter);
    return false;
  }
  const std::optional<BuiltMarks> marks = ZR_BuildPageMarks(*cutter, *window.GetCurrentPage());
  const CZR_DoubleRect printable = ZR_GetRoomForMarks(*window.GetDocument());
  return !marks || ZR_AskAboutMarks(*marks, printable, window, onlySelected) != AboutMarks::Stop;
}

// An exported sheet with marks is printed by another program. The page is kept as it was exported, to be cut like that.
static void KeepPrint(CZR_VyrnPage& page, bool onlySelected) {
  const CZR_VyrnCutter& cutter = *ZR_UserCutters().GetCurrent();
  if (const auto marks = ZR_BuildPageMarks(cutter, page)) ZR_KeepPrint(page, cutter, *marks, onlySelected);
}

// A page as large as the mat would be shrunk by a printer, or lose its marks.
static std::optional<CZR_DoubleRect> FindPaper(CZR_VyrnPage& page, bool onlySelected) {
  const PageFormat format = ZR_GetPageFormat(page.GetDocument());
  const CZR_DoubleRect paper = ZR_ScaledBox(format.GetPaperOnMat(page.GetDocument().GetMat()), kUnitsPerInch);
  if (!ZR_LiesOnPaper(page, onlySelected)) return std::nullopt;
  const auto marks = ZR_BuildPageMarks(*ZR_UserCutters().GetCurrent(), page);
  const auto isOnPaper = [&paper](const ObjectPtr& mark) { return paper.Contains(mark->GetBounds()); };
  return !marks || std::ranges::all_of(marks->shapes, isOnPaper) ? std::optional(paper) : std::nullopt;
}

bool ZR_ExportTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path, ExportAnswers answers, bool byTiles) {
  const CZR_VyrnPage* const page = window.GetCurrentPage();
  if (!page) return false;
  const Exporter* const exporter = ZR_FindExporter(path);
  if (!exporter || (byTiles && !exporter->writeTiles)) {
    ZR_MessageBoxById(Text::kCannotWriteKind, path.GetFilename());
    return false;
  }
  answers.stored = ZR_GetExportOptions();
  const bool onlySelected = answers.parts == ExportParts::Selected;
  const bool isSheet = !byTiles && !exporter->findsCuts;  // one that can be printed, and then cut by its marks
  const bool hasMarks = answers.stored.wantsRegMarks && isSheet;
  if (hasMarks && !AgreesToMarks(window, onlySelected)) return false;
  if (hasMarks) answers.paper = FindPaper(*window.GetCurrentPage(), onlySelected);
  TextId problem{};
  WriteResult result = WriteResult::kNotMade;
  const auto write = [&] {
    problem = FindNothing(*exporter, *page, answers.parts);
    if (problem == TextId{}) result = (byTiles ? exporter->writeTiles : exporter->write)(*page, path, answers);
    return problem == TextId{} && result;
  };
  const JobEnd end = ZR_RunJob(CZR_String(Text::kExporting),
                               [&write](CZR_VyrnProgress& progress) { return ZR_WorkUntilCancelled(progress, write); });
  if (end == JobEnd::Done && hasMarks) KeepPrint(*window.GetCurrentPage(), onlySelected);
  if (end != JobEnd::Failed) return end == JobEnd::Done;
  if (problem == TextId{})
    ZR_TellNotWritten(path, result);
  else
    ZR_MessageBoxById(problem);
  return false;
}

// Each page goes to a file of its own.
static CZR_String ProposeName(CZR_VyrnWorkspaceDialog& window) {
  const CZR_VyrnDocument* const document = window.GetDocument();
  if (!document || !window.GetCurrentPage()) return "Untitled";
  CZR_String name = document->GetName();
  const CZR_String& page = window.GetCurrentPage()->GetName();
  if (document->GetPageCount() > 1 && !page.empty()) name += " " + page;
  return name;
}

static void AskAndExport(CZR_VyrnWorkspaceDialog& window, bool byTiles) {
  for (const CZR_Path& path : CZR_VyrnExportDialog().Show(ProposeName(window), byTiles)) {
    const Exporter* const exporter = ZR_FindExporter(path);
    const CZR_VyrnPage* const page = window.GetCurrentPage();
    if (!page) return;
    const auto answers = exporter && exporter->ask ? exporter->ask(*page) : ExportAnswers();
    if (answers) ZR_ExportTo(window, path, *answers, byTiles);
  }
}

void ZR_ShowExportDialog(CZR_VyrnWorkspaceDialog& window) { AskAndExport(window, false); }
void ZR_ShowTilesExportDialog(CZR_VyrnWorkspaceDialog& window) { AskAndExport(window, true); }
