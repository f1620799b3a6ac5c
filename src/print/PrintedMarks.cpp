#include "print/PrintedMarks.h"

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "cutting/models/CutterCatalogue.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "output/CutResult.h"
#include "raster/VyrnObjectImage.h"

namespace {

constexpr double kMoved = 0.01;  // inches

CZR_String NameOf(const CutterBrand& brand, const CutterModel& model) {
  return CZR_String(brand.company) + " " + model.name;
}

CZR_String NameOf(const CZR_VyrnCutter& cutter) { return NameOf(cutter.GetBrand(), cutter.GetModel()); }

// Whether the cutter finds marks that were printed for the named one: several models have the same.
bool HasMarksOf(const CZR_VyrnCutter& cutter, const CZR_String& name) {
  if (name == NameOf(cutter)) return true;
  for (const CZR_VyrnCutter* const other : ZR_GetCatalogue(InstallerBundle::None)) {
    for (const CutterModel& model : other->GetBrand().models) {
      const ModelTraits& traits = *model.traits;
      if (name == NameOf(other->GetBrand(), model))
        return traits.markKind != MarkKind::None && traits.markLayout == cutter.GetTraits().markLayout;
    }
  }
  return false;
}

bool IsFor(const PrintedSheet& sheet, const CZR_VyrnCutter& cutter, const DocumentMat& mat) {
  return HasMarksOf(cutter, sheet.cutter) && sheet.orientation == mat.GetOrientation() &&
         ZR_Distance(sheet.mat, mat.GetMatSize()) < kMoved;
}

CZR_String Describe(const CZR_VyrnRegMarks& marks) {
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  marks.WriteLayoutXml(writer);
  writer.Close();
  return writer.GetText();
}

void ReadMarks(const CZR_String& text, CZR_VyrnRegMarks& marks) {
  CZR_XmlReader reader;
  if (!reader.ParseMemory(text)) return;
  const CZR_XmlElement element = reader.GetRootElement();
  const long sensitivity = marks.GetValues().sensitivity;  // of the cutter's eye, not of the print
  marks.ReadLayoutXml(element);
  // The cutter's own settings do not keep these two.
  marks.SetUseSegmentsY(element.GetAttribute("usy").GetBool());
  marks.SetThickness(element.GetAttribute("th").GetDouble(marks.GetValues().thickness));
  marks.SetSensitivity(sensitivity);
}

// Numbers that tell of a line or an object what can be seen: where it is, how long, and maybe its colors.
using Look = std::vector<double>;

bool AreAlike(const Look& one, const Look& other) {
  constexpr double kSeen = kMoved * kUnitsPerInch;
  return std::ranges::equal(one, other, [](double a, double b) { return std::abs(a - b) < kSeen; });
}

std::vector<Look> ListCutLines(const CZR_VyrnPage& page) {
  const CutSheet sheet(page, page.GetDocument().GetCutPlan(), {.isPrinted = true, .crops = false});
  std::vector<Look> lines;
  for (const CutPath& each : ZR_ListCutPaths(sheet.GetObjects())) {
    const CZR_DoubleRect& box = each.path->GetCurveBounds();
    lines.push_back({box.left, box.top, box.right, box.bottom, each.path->GetLength()});
  }
  return lines;
}

bool HaveSameLines(const std::vector<Look>& a, const std::vector<Look>& b) {
  return a.size() == b.size() && std::ranges::all_of(a, [&](const Look& line) {
           return std::ranges::any_of(b, [&](const Look& other) { return AreAlike(line, other); });
         });
}

Look GetPrintedLook(const CZR_VyrnObject* object) {
  constexpr double kNone = -1;
  const auto [left, top, right, bottom] = object->GetBounds();
  Look look{left, top, right, bottom, 0};
  for (const auto& path : object->GetRenderPathList(RenderFlags::All).GetPaths()) look.back() += path->GetLength();
  look.push_back(ZR_HasVisibleFill(*object) ? object->GetOwn(Attributes::FillColor).GetPacked() : kNone);
  const bool isStroked = ZR_HasVisibleStroke(*object);
  look.push_back(isStroked ? object->GetOwn(Attributes::StrokeColor).GetPacked() : kNone);
  look.push_back(isStroked ? object->GetOwn(Attributes::StrokeWidth) : kNone);
  return look;
}

std::shared_ptr<CZR_VyrnPage> CopyOf(const CZR_VyrnPage& page, bool onlySelected) {
  auto copy = std::make_shared<CZR_VyrnPage>(page.GetDocument(), page.GetNumber());
  std::vector<const CZR_VyrnObject*> objects;
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) {
    if (object->IsVisible()) objects.push_back(object.get());
  }
  for (ObjectPtr& object : ZR_DuplicateAll(objects, DuplicateFlags::Geometry | DuplicateFlags::KeepId))
    copy->GetRoot().AddChild(std::move(object));
  copy->GetRoot().UpdateTransform();
  // A cut needs to know where pictures lie, not what they show.
  const PicturePtr pixel = Picture::FromImage(CZR_Image(1, 1, 32));
  copy->GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (CZR_VyrnObjectImage* const picture = ZR_AsImage(object)) picture->ReplacePicture(pixel);
    // Groups are copied whole, so members that are not selected are hidden. Those of a selected group are selected,
    // too.
    if (!onlySelected || object.IsGroup()) return;
    const CZR_VyrnObject* const original = const_cast<CZR_VyrnPage&>(page).FindObjectBySerial(object.GetId());
    if (!original || !original->IsSelected()) object.SetVisible(false);
  });
  return copy;
}

}  // namespace

SheetPtr ZR_GetLastPrint(const CZR_VyrnDocument& document) {
  const CZR_VyrnPage* const page = document.GetCurrentPage();
  return page ? page->printed : nullptr;
}

void ZR_KeepPrint(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks, bool onlySelected) {
  const DocumentMat& mat = page.GetDocument().GetMat();
  const MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  page.printed = std::make_shared<PrintedSheet>(PrintedSheet{.cutter = NameOf(cutter),
                                                             .marks = Describe(*cutter.GetSettings().GetRegMarks()),
                                                             .orientation = mat.GetOrientation(),
                                                             .mat = mat.GetMatSize(),
                                                             .paper = paper.paper,
                                                             .printable = paper.printable,
                                                             .artwork = marks.area,
                                                             .page = CopyOf(page, onlySelected)});
  page.GetDocument().GetUndoManager().keepsNotes = true;  // otherwise the sheet would be unknown if it is cut tomorrow
  ZR_MarkNoted(page.GetDocument());
}

SincePrint ZR_CompareWithPrint(const PrintedSheet& sheet, const CZR_VyrnPage& page, const CZR_VyrnCutter& cutter) {
  if (!IsFor(sheet, cutter, page.GetDocument().GetMat())) return SincePrint::ForOther;
  return !sheet.page || HaveSameLines(ListCutLines(*sheet.page), ListCutLines(page)) ? SincePrint::Same
                                                                                     : SincePrint::Changed;
}

bool ZR_LooksAsPrinted(const PrintedSheet& sheet, const CZR_VyrnPage& page) {
  if (!sheet.page) return true;
  std::vector<CZR_VyrnObject*> printed, now;
  ZR_CollectPrintable(sheet.page->GetRoot(), printed);
  ZR_CollectPrintable(const_cast<CZR_VyrnPage&>(page).GetRoot(), now);
  return std::ranges::equal(printed, now, AreAlike, GetPrintedLook, GetPrintedLook);
}

PrintedMarks::PrintedMarks(CZR_VyrnCutter& cutter, CZR_VyrnPage& page, SheetPtr sheet, bool onlySelected)
    : m_cutter(cutter),
      m_page(page),
      m_sheet(std::move(sheet)),
      m_settings(cutter.GetSettings()),
      m_isOfSelection(onlySelected) {
  CZR_VyrnRegMarks* const marks = m_settings.GetRegMarks();
  if (!marks || !m_sheet || !IsFor(*m_sheet, cutter, page.GetDocument().GetMat())) return;
  m_own = *marks;
  ReadMarks(m_sheet->marks, *marks);
}

PrintedMarks::~PrintedMarks() {
  if (!m_own) return;
  CZR_VyrnRegMarks& marks = *m_settings.GetRegMarks();
  m_own->SetEnabled(marks.GetValues().enabled);
  marks = *m_own;
}

std::optional<BuiltMarks> PrintedMarks::Build() const {
  if (!m_own) return ZR_BuildPageMarks(m_cutter, m_page, m_isOfSelection);
  return m_cutter.BuildMarks(m_page,
                             {.paper = m_sheet->paper, .printable = m_sheet->printable, .artwork = m_sheet->artwork});
}
