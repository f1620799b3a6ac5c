#include "print/PageMarks.h"

#include "core/threads/MainQueue.h"
#include "core/xml/XmlWriter.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/Neighbours.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "print/PrintedMarks.h"
#include "print/Printer.h"

namespace {

std::vector<ObjectPtr> MakeMarkShapes(const CZR_VyrnPage& page, bool withNumbers) {
  std::optional<BuiltMarks> marks;
  ZR_CallOnMain([&] {
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    if (cutter) marks = ZR_BuildPageMarks(*cutter, const_cast<CZR_VyrnPage&>(page));
    if (marks) ZR_KeepPrint(const_cast<CZR_VyrnPage&>(page), *cutter, *marks);  // elsewhere, from the file
    if (marks && withNumbers) marks->AddNumberShapes();
  });
  return marks ? std::move(marks->shapes) : std::vector<ObjectPtr>();
}

void WriteMarkSettings(CZR_XmlWriter& writer) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const CZR_VyrnRegMarks* const marks = cutter ? cutter->GetSettings().GetRegMarks() : nullptr;
  if (!marks) return;
  writer.WriteText("<regmark");
  marks->WriteXml(writer);
  writer.WriteText(" ></regmark>");
}

}  // namespace

MarkSetting ZR_GetMarkPaper(const CZR_VyrnDocument& document) {
  const PageFormat sheet = ZR_GetPageFormat(document).AsFed(document.GetMat());
  return {.paper = sheet.paper, .printable = sheet.printable};
}

std::optional<BuiltMarks> ZR_BuildPageMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page, bool onlySelected) {
  MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  paper.selectedOnly = onlySelected;
  return cutter.BuildMarks(page, paper);
}

void ZR_OfferMarksToFiles() {
  ZR_Neighbours().regMarks = MakeMarkShapes;
  ZR_Neighbours().writeMarkSettings = WriteMarkSettings;
}
