#include "print/PrintedMarks.h"

#include <unordered_map>
#include <unordered_set>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "cutting/jobs/PrintedPlaces.h"
#include "cutting/models/CutterCatalogue.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "output/Remedies.h"
#include "output/VyrnOutputPrep.h"
#include "text/LayerName.h"

namespace {

constexpr double kMoved = 0.01;  // inches
constexpr std::size_t kMostPrints = 4;

CZR_String NameOf(const CutterBrand& brand, const CutterModel& model) {
  return CZR_String(brand.company) + " " + model.name;
}

CZR_String NameOf(const CZR_VyrnCutter& cutter) { return NameOf(cutter.GetBrand(), cutter.GetModel()); }

// Some cutters find each other's.
bool HasMarksOf(const CZR_VyrnCutter& cutter, const CZR_String& name) {
  if (name == NameOf(cutter)) return true;
  for (const CZR_VyrnCutter* const other : ZR_GetCatalogue(InstallerBundle::None)) {
    for (const CutterModel& model : other->GetBrand().models) {
      const ModelTraits& its = *model.traits;
      if (name == NameOf(other->GetBrand(), model))
        return its.markKind != MarkKind::None && its.markLayout == cutter.GetTraits().markLayout;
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

const CZR_VyrnObject& FindOutermostGroup(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* group = &object;
  while (group->GetParent() && group->GetParent()->GetKind() == ObjectKind::Group) group = group->GetParent();
  return *group;
}

// What can be moved by itself, and is printed or cut; also groups that are such a one.
template <class IsOne, class Visit>
void ForEachItem(const CZR_VyrnPage& page, IsOne isOne, Visit visit) {
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (!object.IsVisible()) return false;
    if (&object == &page.GetRoot() || (ZR_IsPlainGroup(object) && !isOne(object))) return true;
    if (!object.IsEmpty()) visit(object, ZR_DescribePlace(object));
    return false;
  });
}

// By their places in the page's order: a date on a label, say, belongs to the print without a word.
std::unordered_set<std::int64_t> FindOnlyPrinted(const CZR_VyrnPage& page) {
  CZR_VyrnOutputPrep prepared;
  prepared.AddCuttableObjects(&page);
  prepared.Process({.weld = false, .crop = false, .dash = false});
  std::vector<CZR_VyrnObject*> objects;
  prepared.CollectPaths(objects);
  std::vector<CZR_VyrnObject*> cut = objects;
  ZR_LeaveOutOnPrint(page, cut, page.GetDocument().GetCutPlan().answers);
  std::unordered_set<std::int64_t> places;
  for (const CZR_VyrnObject* const object : objects) places.insert(object->GetTreeOrder());
  for (const CZR_VyrnObject* const object : cut) places.erase(object->GetTreeOrder());
  return places;
}

bool IsCut(const CZR_VyrnObject& object, const std::unordered_set<std::int64_t>& onlyPrinted) {
  bool isCut = false;
  object.Walk([&](const CZR_VyrnObject& each) {
    isCut = isCut || (!each.IsGroup() && each.GetKind() != ObjectKind::Image && each.CanBeCut() &&
                      !onlyPrinted.contains(each.GetTreeOrder()));
  });
  return isCut;
}

std::shared_ptr<PrintedSheet> Record(const CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks,
                                     bool onlySelected) {
  const DocumentMat& mat = page.GetDocument().GetMat();
  const MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  auto sheet = std::make_shared<PrintedSheet>(PrintedSheet{.cutter = NameOf(cutter),
                                                           .marks = Describe(*cutter.GetSettings().GetRegMarks()),
                                                           .orientation = mat.GetOrientation(),
                                                           .mat = mat.GetMatSize(),
                                                           .paper = paper.paper,
                                                           .printable = paper.printable,
                                                           .artwork = marks.area});
  const auto isNone = [](const CZR_VyrnObject&) { return false; };
  ForEachItem(page, isNone, [&](const CZR_VyrnObject& object, PrintedSheet::Item item) {
    if (!onlySelected || object.IsSelected()) sheet->items.push_back(std::move(item));
  });
  return sheet;
}

bool IsSamePrint(const PrintedSheet& one, const PrintedSheet& other) {
  const auto isSameItem = [](const PrintedSheet::Item& a, const PrintedSheet::Item& b) {
    return a.id == b.id && !ZR_HasChangedSince(a, b);
  };
  return one.isFile == other.isFile && one.cutter == other.cutter && one.marks == other.marks &&
         one.orientation == other.orientation && one.mat == other.mat && one.paper == other.paper &&
         one.printable == other.printable && one.artwork == other.artwork &&
         std::ranges::equal(one.items, other.items, isSameItem);
}

}  // namespace

SheetPtr ZR_GetLastPrint(const CZR_VyrnDocument& document) {
  const CZR_VyrnPage* const page = document.GetCurrentPage();
  return page && !page->prints.empty() ? page->prints.front() : nullptr;
}

void ZR_KeepPrint(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks, bool onlySelected,
                  long copies) {
  const std::shared_ptr<PrintedSheet> sheet = Record(page, cutter, marks, onlySelected);
  sheet->left = copies;
  std::erase_if(page.prints, [&sheet](const SheetPtr& print) {
    if (IsSamePrint(*print, *sheet)) sheet->left += print->left;
    return (print->left <= 0 && !print->isFile) || IsSamePrint(*print, *sheet);
  });
  page.prints.insert(page.prints.begin(), sheet);
  page.prints.resize(std::min(page.prints.size(), kMostPrints));
}

void ZR_KeepExported(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks, bool onlySelected) {
  std::shared_ptr<PrintedSheet> sheet = Record(page, cutter, marks, onlySelected);
  sheet->isFile = true;
  std::erase_if(page.prints, [&sheet](const SheetPtr& print) {
    return print->isFile && ((print->file.empty() && print->left <= 0) || IsSamePrint(*print, *sheet));
  });
  const bool isBehindPrint = !page.prints.empty() && !page.prints.front()->isFile;
  page.prints.insert(page.prints.begin() + isBehindPrint, std::move(sheet));
  page.prints.resize(std::min(page.prints.size(), kMostPrints));
}

void ZR_NameExported(CZR_VyrnPage& page, const CZR_String& file) {
  const auto its =
      std::ranges::find_if(page.prints, [](const SheetPtr& print) { return print->isFile && print->file.empty(); });
  if (its == page.prints.end()) return;
  auto named = std::make_shared<PrintedSheet>(**its);
  named->file = file;
  *its = named;
  std::erase_if(page.prints,
                [&](const SheetPtr& print) { return print != named && print->file == file && print->left <= 0; });
  for (SheetPtr& print : page.prints) {  // its sheets are there, though the file is another one now
    if (print == named || print->file != file) continue;
    auto sheets = std::make_shared<PrintedSheet>(*print);
    sheets->file = {};
    print = std::move(sheets);
  }
}

// What is only printed may have changed: the cut is the same.
std::optional<ChangesSincePrint> ZR_FindChangesSince(const PrintedSheet& sheet, const CZR_VyrnPage& page,
                                                     const CZR_VyrnCutter& cutter) {
  if (!IsFor(sheet, cutter, page.GetDocument().GetMat())) return ChangesSincePrint{.isForOther = true};
  std::unordered_map<std::int64_t, PrintedSheet::Item> printed;
  for (const PrintedSheet::Item& item : ZR_WithSuccessors(page, sheet).items) printed[item.id] = item;
  const auto isPrinted = [&printed](const CZR_VyrnObject& object) { return printed.contains(object.GetId()); };
  ChangesSincePrint changes;
  std::unordered_set<const CZR_VyrnObject*> told;
  std::optional<std::unordered_set<std::int64_t>> onlyPrinted;
  ForEachItem(page, isPrinted, [&](const CZR_VyrnObject& object, const PrintedSheet::Item& now) {
    const auto its = printed.find(object.GetId());
    if (its != printed.end() && !ZR_HasChangedSince(its->second, now)) return;
    if (!onlyPrinted) onlyPrinted = FindOnlyPrinted(page);
    if (!IsCut(object, *onlyPrinted)) return;
    const CZR_VyrnObject& named = FindOutermostGroup(object);
    if (!told.insert(&named).second) return;
    std::vector<CZR_String>& names = its == printed.end()               ? changes.missing
                                     : ZR_FindWayBack(its->second, now) ? changes.moved
                                                                        : changes.altered;
    names.push_back(ZR_GetLayerName(named));
  });
  const bool isSame = changes.moved.empty() && changes.altered.empty() && changes.missing.empty();
  return isSame ? std::nullopt : std::optional(std::move(changes));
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
