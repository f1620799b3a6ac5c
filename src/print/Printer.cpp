#include "print/Printer.h"

#include "core/settings/groups/PageSettings.h"
#include "core/text/Lengths.h"
#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "document/cut/CutPlan.h"
#include "document/undo/EditScope.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"

static PageFormat Turned(PageFormat format) {
  const auto [left, top, right, bottom] = format.printable;
  format.printable = {top, left, bottom, right};
  format.paper = {format.paper.y, format.paper.x};
  format.landscape = !format.landscape;
  return format;
}

PageFormat PageFormat::AsFed(const DocumentMat& mat) const {
  return landscape && mat.GetOrientation() == DocumentMat::Horizontal ? Turned(*this) : *this;
}

// On a horizontal mat the sheet's top left corner lies at the bottom left.
CZR_DoubleRect PageFormat::GetPrintableOnMat(const DocumentMat& mat) const {
  if (mat.GetOrientation() != DocumentMat::Horizontal) return printable;
  const auto [left, top, right, bottom] = AsFed(mat).printable;
  const double height = mat.GetOrientedMatSize().y;
  return {top, height - right, bottom, height - left};
}

CZR_DoubleRect PageFormat::GetPaperOnMat(const DocumentMat& mat) const {
  PageFormat borderless = *this;
  borderless.printable = {0, 0, paper.x, paper.y};
  return borderless.GetPrintableOnMat(mat);
}

static bool IsSound(const PageFormat& format) {
  return format.printable.Width() > 0 && format.printable.Height() > 0 &&
         CZR_DoubleRect{0, 0, format.paper.x, format.paper.y}.Contains(format.printable);
}

// Until a printer is chosen, what is drawn in millimetres is printed on A4, and in inches on Letter.
static PageFormat GetUsualFormat(const CZR_VyrnDocument& document) {
  const PageSettings& kept = ZR_Settings<PageSettings>();
  const PageFormat format{
      .printer = kept.page_printer,
      .paperName = kept.page_paper,
      .paper = {kept.page_width, kept.page_height},
      .printable = {kept.page_margin_left, kept.page_margin_top, kept.page_width - kept.page_margin_right,
                    kept.page_height - kept.page_margin_bottom},
      .landscape = kept.page_landscape};
  if (kept.page_paper.empty() || !IsSound(format)) {
    const bool isMetric = ZR_UnitFromCode(document.displayUnit).value_or(Unit::Inch) != Unit::Inch;
    const CZR_Printer::Paper& paper = CZR_Printer::GetUsualPapers()[isMetric ? 1 : 0];
    return {
        .paperName = paper.name, .paper = paper.size, .printable = ZR_Inset({0, 0, paper.size.x, paper.size.y}, 0.25)};
  }
  // Older versions kept one format for all documents. That one of them lay in landscape does not count for others.
  return format.landscape ? Turned(format) : format;
}

static void SetUsualFormat(const PageFormat& format) {
  PageSettings& kept = ZR_Settings<PageSettings>();
  kept.page_printer = format.printer;
  kept.page_paper = format.paperName;
  kept.page_landscape = format.landscape;
  kept.page_width = format.paper.x;
  kept.page_height = format.paper.y;
  kept.page_margin_left = format.printable.left;
  kept.page_margin_top = format.printable.top;
  kept.page_margin_right = format.paper.x - format.printable.right;
  kept.page_margin_bottom = format.paper.y - format.printable.bottom;
}

static bool IsSize(Point a, Point b) { return ZR_Distance(a, b) < 0.01; }  // mats are kept in thousandths of an inch

// Null: it is no paper for printers.
static const CZR_Printer::Paper* FindMaterial(const DocumentMat& mat) {
  const Point size = mat.GetMaterialSize();
  const std::vector<CZR_Printer::Paper>& papers = CZR_Printer::GetUsualPapers();
  const auto found = std::ranges::find_if(papers, [&](const auto& paper) {
    return IsSize(paper.size, {size.y, size.x});
  });
  return found == papers.end() ? nullptr : &*found;
}

// With the printer's own margins.
static PageFormat OnMaterial(PageFormat usual, const DocumentMat& mat) {
  const CZR_Printer::Paper* const paper = FindMaterial(mat);
  if (!paper || IsSize(paper->size, usual.paper)) return usual;
  const Point larger = paper->size - usual.paper;
  const auto [left, top, right, bottom] = usual.printable;
  usual.printable = {left, top, right + larger.x, bottom + larger.y};
  usual.paper = paper->size;
  usual.paperName = paper->name;
  return usual;
}

PageFormat ZR_GetPageFormat(const CZR_VyrnDocument& document) {
  const PageFormat usual = OnMaterial(GetUsualFormat(document), document.GetMat());
  const std::optional<PrintPaper>& paper = document.GetCutPlan().paper;
  if (!paper) return usual;
  const PageFormat chosen{usual.printer, paper->name, paper->size, paper->printable, paper->landscape};
  return IsSound(chosen) ? chosen : usual;
}

CZR_DoubleRect ZR_GetRoomForMarks(const CZR_VyrnDocument& document) {
  return ZR_GetPageFormat(document).GetPrintableOnMat(document.GetMat());
}

void ZR_SetPageFormat(CZR_VyrnDocument& document, const PageFormat& format, const PageFormat& usual) {
  SetUsualFormat(usual);
  if (ZR_GetPageFormat(document) == format) return;
  document.GetCutPlan().paper = {format.paperName, format.paper, format.printable, format.landscape};
  ZR_MarkChanged(document);
}

void ZR_InitPageFormat() {
  static bool wasAsked = false;
  if (!ZR_Settings<PageSettings>().page_paper.empty() || std::exchange(wasAsked, true)) return;
  PageFormat format;
  ZR_RunJob(CZR_String(Text::kAskingPrinters), [&](CZR_VyrnProgress&) {
    const CZR_Printer printer("");
    if (!printer.GetName().empty()) format = printer.MakeFormat(printer.FindPaper(""), false);
    return true;
  });
  SetUsualFormat(format);
}

CZR_String CZR_Printer::Paper::GetTitle() const {
  const std::vector<CZR_String> parts = name.Split("_");  // a paper's standard, its name, its size
  if (parts.size() != 3) return name;
  CZR_String first = parts[1].substr(0, 1);
  first.MakeUpper();
  const bool isMetric = parts[2].ends_with("mm");
  const Point shown = size * ZR_GetUnitInfo(isMetric ? Unit::Millimetre : Unit::Inch).perInch;
  return ZR_FormatText("%s%s (%.4g × %.4g %s)", first, parts[1].substr(1), shown.x, shown.y, isMetric ? "mm" : "in");
}

const std::vector<CZR_Printer::Paper>& CZR_Printer::GetUsualPapers() {
  static const std::vector<Paper> papers{{"na_letter_8.5x11in", {8.5, 11}},
                                         {"iso_a4_210x297mm", {210 / 25.4, 297 / 25.4}},
                                         {"iso_a3_297x420mm", {297 / 25.4, 420 / 25.4}}};
  return papers;
}

std::size_t CZR_Printer::FindPaper(std::string_view name) const {
  for (const std::string_view wanted : {name, std::string_view(m_defaultPaper)}) {
    const auto found = std::ranges::find(m_papers, wanted, &Paper::name);
    if (found != m_papers.end()) return std::size_t(found - m_papers.begin());
  }
  return 0;
}

PageFormat CZR_Printer::MakeFormat(std::size_t index, bool landscape) const {
  const Paper& paper = m_papers[index];
  auto [left, top, right, bottom] = paper.margins;
  if (landscape) {  // the printer may turn the page either way
    left = right = std::max(left, right);
    top = bottom = std::max(top, bottom);
  }
  const PageFormat upright{m_name, paper.name, paper.size, {left, top, paper.size.x - right, paper.size.y - bottom}};
  return landscape ? Turned(upright) : upright;
}
