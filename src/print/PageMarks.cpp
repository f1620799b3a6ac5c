#include "print/PageMarks.h"

#include "core/threads/MainQueue.h"
#include "core/xml/XmlWriter.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/Neighbours.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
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

// Cuts off the edge that costs the least.
void KeepClear(CZR_DoubleRect& room, const CZR_DoubleRect& of) {
  if (!room.Overlaps(of)) return;
  CZR_DoubleRect best{};
  for (const CZR_DoubleRect& rest : {CZR_DoubleRect{of.right, room.top, room.right, room.bottom},
                                     {room.left, of.bottom, room.right, room.bottom},
                                     {room.left, room.top, of.left, room.bottom},
                                     {room.left, room.top, room.right, of.top}}) {
    const bool isSound = rest.Width() > 0 && rest.Height() > 0;
    if (isSound && rest.Width() * rest.Height() > best.Width() * best.Height()) best = rest;
  }
  room = best;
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

std::optional<CZR_DoubleRect> ZR_FindRoomInMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page) {
  constexpr double kClear = 0.1 * kUnitsPerInch;  // for the cutter's sensor
  MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  paper.artwork = {1, 1, 2, 2};
  const std::optional<BuiltMarks> marks = cutter.BuildMarks(page, paper);
  paper.artwork = {1, 1, 3, 3};
  if (!marks || cutter.BuildMarks(page, paper)->rectangle != marks->rectangle) return std::nullopt;
  const DocumentMat& mat = page.GetDocument().GetMat();
  const CZR_DoubleRect printable = ZR_GetPageFormat(page.GetDocument()).GetPrintableOnMat(mat);
  const CZR_DoubleRect onMat{0, 0, mat.GetOrientedMatSize().x, mat.GetOrientedMatSize().y};
  CZR_DoubleRect room = ZR_ScaledBox(ZR_Intersect(ZR_Intersect(marks->rectangle, printable), onMat), kUnitsPerInch);
  for (const ObjectPtr& shape : marks->shapes) {
    ZR_VisitDrawnPaths(*shape, [&room](const CZR_VyrnPath& path) {
      const std::vector<Point> points = path.Flatten({.step = 1});
      for (std::size_t i = 1; i < points.size(); ++i)
        KeepClear(room, ZR_Inset(ZR_BoxBetween(points[i - 1], points[i]), -kClear));
    });
  }
  if (room.Width() <= 0 || room.Height() <= 0) return std::nullopt;
  return ZR_ScaledBox(room, 1 / kUnitsPerInch);
}

void ZR_OfferMarksToFiles() {
  ZR_Neighbours().regMarks = MakeMarkShapes;
  ZR_Neighbours().writeMarkSettings = WriteMarkSettings;
}
