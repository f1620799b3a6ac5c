// The items of TreeItems.h that keep the list of pages, and whole pages.
#include "document/objects/VyrnObject.h"
#include "document/undo/TreeItems.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <optional>

#include "core/xml/XmlStream.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoManager.h"

// In this order files have them, and ZR_ReadMat reads them.
static std::vector<double> NumbersOf(const DocumentMat& mat) {
  const MatSize size = mat.GetMatSizeUnits(), material = mat.GetMaterialSizeUnits(), offset = mat.materialOffset;
  return {double(mat.preset),     double(mat.GetOrientation()), double(size.width),   double(size.height),
          double(material.width), double(material.height),      double(offset.width), double(offset.height)};
}

void ZR_WriteMat(CZR_XmlWriter& writer, std::string_view name, const DocumentMat& mat) {
  ZR_WriteNumbers(writer, name, NumbersOf(mat));
}

void ZR_ReadMat(const CZR_XmlElement& attribute, CZR_VyrnDocument& document, const CZR_XmlElement& other) {
  std::vector<double> numbers = ZR_ReadNumbers(attribute);  // in the order of NumbersOf
  const std::vector<double> now = NumbersOf(document.GetMat()), otherSide = ZR_ReadNumbers(other);
  if (numbers.size() != now.size()) return;
  for (std::size_t i = 0; i < numbers.size() && i < otherSide.size(); ++i) {
    if (numbers[i] == otherSide[i]) numbers[i] = now[i];  // the edit has not changed it
  }
  const auto size = [&numbers](std::size_t at) {
    return MatSize{static_cast<std::int64_t>(numbers[at]), static_cast<std::int64_t>(numbers[at + 1])};
  };
  DocumentMat mat = document.GetMat();
  mat.preset = static_cast<int>(numbers[0]);
  mat.SetOrientation(static_cast<DocumentMat::Orientation>(numbers[1]));
  mat.SetMatSizeUnits(size(2));
  mat.SetMaterialSizeUnits(size(4));
  mat.materialOffset = size(6);
  document.SetMat(mat);
  document.UpdateUsableArea();
}

static void WriteMarks(CZR_XmlWriter& writer, const PageRegMarks& marks) {
  if (marks == PageRegMarks{}) return;
  const auto& [left, top, right, bottom] = marks.rectangle;
  const double numbers[] = {double(marks.kind),
                            left,
                            top,
                            right,
                            bottom,
                            marks.topLeft.x,
                            marks.topLeft.y,
                            marks.topRight.x,
                            marks.topRight.y,
                            marks.bottomRight.x,
                            marks.bottomRight.y,
                            marks.bottomLeft.x,
                            marks.bottomLeft.y,
                            double(marks.useSegmentX),
                            marks.segmentX,
                            double(marks.useSegmentY),
                            marks.segmentY};
  ZR_WriteNumbers(writer, "marks", numbers);
}

// The numbers are in the order of WriteMarks.
static PageRegMarks ReadMarks(const CZR_XmlElement& attribute) {
  const std::vector<double> n = ZR_ReadNumbers(attribute);
  if (n.size() != 17) return {};
  return {.kind = static_cast<PageRegMarks::Kind>(n[0]),
          .rectangle = {n[1], n[2], n[3], n[4]},
          .topLeft = {n[5], n[6]},
          .topRight = {n[7], n[8]},
          .bottomRight = {n[9], n[10]},
          .bottomLeft = {n[11], n[12]},
          .useSegmentX = n[13] != 0,
          .useSegmentY = n[15] != 0,
          .segmentX = n[14],
          .segmentY = n[16]};
}

// Pages

PagesItem::List PagesItem::ListPages() const {
  List list;
  for (const auto& page : m_document.GetPages()) {
    list.push_back({page->GetNumber(), page->GetName(), page->GetColor(), page->GetRegMarks()});
  }
  return list;
}

void PagesItem::RecordPages() {
  m_mat = m_document.GetMat();
  m_list = ListPages();
}

bool PagesItem::Had(std::int64_t number) const { return std::ranges::count(m_list, number, &State::number) > 0; }

void PagesItem::OnPageLeaves(const CZR_VyrnPage& page, PageCodec& codec) {
  if (!Had(page.GetNumber())) return;
  m_left[page.GetNumber()] = ZR_WriteToText([&](CZR_XmlWriter& writer) { codec.WritePage(page, writer); });
}

void PagesItem::WriteList(CZR_XmlWriter& writer, std::string_view name, const List& list) {
  writer.WriteText("<").WriteText(name).WriteText(">");
  for (const State& page : list) {
    writer.WriteText("<p").WriteAttribute("pg", page.number).WriteAttribute("name", page.name);
    ZR_WriteExactColor(writer, "color", page.color);
    WriteMarks(writer, page.marks);
    writer.WriteText("/>");
  }
  writer.WriteText("</").WriteText(name).WriteText(">\n");
}

void PagesItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Pages));
  if (!(m_mat == m_document.GetMat())) {
    ZR_WriteMat(writer, "mat0", m_mat);
    ZR_WriteMat(writer, "mat1", m_document.GetMat());
  }
  writer.WriteText(">\n");
  WriteList(writer, "before", m_list);
  WriteList(writer, "after", ListPages());
  const auto writePage = [&writer](std::int64_t number, const auto& write) {
    writer.WriteText("<whole").WriteAttribute("pg", number).WriteText(">");
    write();
    writer.WriteText("</whole>\n");
  };
  for (const auto& [number, text] : m_left) {
    if (!m_document.FindPageByNumber(number)) writePage(number, [&] { writer.WriteText(text); });
  }
  for (const auto& page : m_document.GetPages()) {
    if (!Had(page->GetNumber())) writePage(page->GetNumber(), [&] { codec.WritePage(*page, writer); });
  }
  writer.WriteText("</item>\n");
}

std::unique_ptr<CZR_VyrnPage> ZR_ReadPage(CZR_VyrnDocument& document, std::int64_t number, const CZR_XmlElement& parent,
                                          PageCodec& codec) {
  for (const CZR_XmlElement& element : parent.GetChildren()) {
    auto page = std::make_unique<CZR_VyrnPage>(document, number);
    if (!codec.ReadPage(*page, element)) return nullptr;
    page->SetNumber(number);
    page->GetRoot().UpdateTransform();
    return page;
  }
  return nullptr;
}

bool PagesItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) {
  m_readMat = element.GetAttribute(direction == UndoDirection::Undo ? "mat0" : "mat1");
  m_otherMat = element.GetAttribute(direction == UndoDirection::Undo ? "mat1" : "mat0");
  for (const CZR_XmlElement& child : element.GetChildren()) {
    if (child.GetName() == "whole") {
      const std::int64_t number = child.GetAttribute("pg").GetLong(-1);
      if (!Had(number)) {        // in the list to restore, which comes first in the file
        XmlStream::Pass(child);  // the page only leaves, so it is not read
        continue;
      }
      auto& page = m_pages[number] = ZR_ReadPage(m_document, number, child, codec);
      if (!page) return false;
      continue;
    }
    if (child.GetName() != ZR_NameOfState(direction)) continue;
    for (const CZR_XmlElement& page : child.GetChildren()) {
      m_list.push_back({page.GetAttribute("pg").GetLong(-1), page.GetAttribute("name").GetText(),
                        ZR_ReadExactColor(page.GetAttribute("color")), ReadMarks(page.GetAttribute("marks"))});
    }
  }
  return true;
}

void PagesItem::Apply(CZR_VyrnDocument&) {
  ZR_ReadMat(m_readMat, m_document, m_otherMat);
  CZR_UndoManager_Vyrn& history = m_document.GetUndoManager();
  std::vector<std::unique_ptr<CZR_VyrnPage>> old = m_document.TakePages(), pages;
  for (const State& state : m_list) {
    const auto there =
        std::ranges::find_if(old, [&](const auto& page) { return page && page->GetNumber() == state.number; });
    std::unique_ptr<CZR_VyrnPage> page = there == old.end() ? std::move(m_pages[state.number]) : std::move(*there);
    if (!page) continue;
    if (there == old.end()) history.GiveExtrasBack(*page);
    page->SetName(state.name);
    page->SetColor(state.color);
    page->SetRegMarks(state.marks);
    pages.push_back(std::move(page));
  }
  for (const auto& page : old) {
    if (page) history.KeepExtras(*page);
  }
  m_document.SetPages(std::move(pages));
}

// A whole page

WholePageItem::WholePageItem(const CZR_VyrnPage& page, PageCodec& codec)
    : m_document(page.GetDocument()), m_number(page.GetNumber()) {
  m_before = ZR_WriteToText([&](CZR_XmlWriter& writer) { codec.WritePage(page, writer); });
}

void WholePageItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::WholePage)).WriteAttribute("pg", m_number);
  writer.WriteText(">\n<before>").WriteText(m_before).WriteText("</before>\n<after>");
  if (const CZR_VyrnPage* page = m_document.FindPageByNumber(m_number)) codec.WritePage(*page, writer);
  writer.WriteText("</after>\n</item>\n");
}

bool WholePageItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) {
  m_number = element.GetAttribute("pg").GetLong(-1);
  for (const CZR_XmlElement& side : element.GetChildren()) {
    if (side.GetName() != ZR_NameOfState(direction)) XmlStream::Pass(side);
    if (side.GetChildren().empty()) continue;  // the page was not there in that state, or it is the other state
    m_page = ZR_ReadPage(m_document, m_number, side, codec);
    if (!m_page) return false;
  }
  return m_page || direction == UndoDirection::Redo;  // the edit may have deleted the page later
}

void WholePageItem::Apply(CZR_VyrnDocument&) {
  const CZR_VyrnPage* const old = m_document.FindPageByNumber(m_number);
  if (!m_page || !old) return;
  KeptExtras(*old).GiveTo(*m_page);
  m_document.ReplacePage(std::move(m_page), m_number);
}
