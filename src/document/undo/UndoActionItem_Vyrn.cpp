#include "document/undo/UndoActionItem_Vyrn.h"

#include <charconv>

#include "document/DocumentHooks.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/PropertyItems.h"
#include "document/undo/TransformItem.h"
#include "document/undo/TreeItems.h"

std::unique_ptr<CZR_UndoActionItem_Vyrn> CZR_UndoActionItemFactory(int kind, CZR_VyrnDocument& document) {
  switch (UndoItemKind(kind)) {
    case UndoItemKind::Pages:
      return std::make_unique<PagesItem>(document);
    case UndoItemKind::WholePage:
      return std::make_unique<WholePageItem>(document);
    case UndoItemKind::Tree:
      return std::make_unique<TreeItem>(document);
    case UndoItemKind::Objects:
      return std::make_unique<ObjectsItem>(document);
    case UndoItemKind::Transforms:
      return std::make_unique<TransformItem>(document);
    case UndoItemKind::Attributes:
      return std::make_unique<AttributesItem>(document);
  }
  return ZR_DocumentHooks().textItem ? ZR_DocumentHooks().textItem(kind) : nullptr;
}

bool CZR_UndoActionItem_Vyrn::Covers(const CZR_VyrnObject& object) { return m_recorded.Contains(object.GetId()); }

void RecordedIds::OnTakenWhole(std::span<CZR_VyrnObject* const> objects) {
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([this](const CZR_VyrnObject& each) { OnTaken(each.GetId()); });
  }
}

bool ZR_ReadIds(const CZR_XmlElement& element, std::int64_t& first, std::int64_t& count) {
  constexpr std::int64_t kLargestId = std::int64_t{1} << 60, kMostObjects = 10'000'000;
  first = element.GetAttribute("i").GetLong(-1);
  count = element.GetAttribute("n").GetLong(1);
  return first >= 0 && first <= kLargestId && count >= 1 && count <= kMostObjects;
}

void ZR_WriteNumbers(CZR_XmlWriter& writer, std::string_view name, std::span<const double> numbers) {
  writer.WriteText(" ").WriteText(name).WriteText("=\"");
  char text[32];
  for (std::size_t i = 0; i < numbers.size(); ++i) {
    if (i > 0) writer.WriteText(" ");
    writer.WriteText({text, std::to_chars(text, std::end(text), numbers[i]).ptr});
  }
  writer.WriteText("\"");
}

std::vector<double> ZR_ReadNumbers(const CZR_XmlElement& attribute) {
  const CZR_String text = attribute.GetText();
  std::vector<double> numbers;
  const char* const end = text.data() + text.size();
  for (const char* at = text.data(); at < end; ++at) {
    double number;
    const auto [next, error] = std::from_chars(at, end, number);
    if (error != std::errc()) return {};
    numbers.push_back(number);
    at = next;
  }
  return numbers;
}

void ZR_WriteMatrix(CZR_XmlWriter& writer, std::string_view name, const CZR_Matrix& matrix) {
  const auto& m = matrix.m;
  const double all[] = {m[0][0], m[0][1], m[1][0], m[1][1], m[2][0], m[2][1], m[0][2], m[1][2], m[2][2]};
  const std::span numbers = all;
  if (matrix.IsIdentity()) return ZR_WriteNumbers(writer, name, numbers.first(1));
  if (matrix == CZR_Matrix::Translation(all[4], all[5])) return ZR_WriteNumbers(writer, name, numbers.subspan(4, 2));
  const bool affine = all[6] == 0 && all[7] == 0 && all[8] == 1;
  ZR_WriteNumbers(writer, name, affine ? numbers.first(6) : numbers);
}

// The numbers are in the order of ZR_WriteMatrix.
bool ZR_ReadMatrix(const CZR_XmlElement& attribute, CZR_Matrix& matrix) {
  const std::vector<double> n = ZR_ReadNumbers(attribute);
  switch (n.size()) {
    case 1:
      matrix = {};
      return true;
    case 2:
      matrix = CZR_Matrix::Translation(n[0], n[1]);
      return true;
    case 6:
      matrix = CZR_Matrix::Affine(n[0], n[1], n[2], n[3], n[4], n[5]);
      return true;
    case 9:
      matrix = {{{n[0], n[1], n[6]}, {n[2], n[3], n[7]}, {n[4], n[5], n[8]}}};
      return true;
    default:
      return false;
  }
}

void ZR_WriteExactColor(CZR_XmlWriter& writer, std::string_view name, const CZR_Color& color) {
  const double numbers[] = {double(color.nColorMode), color.fRed,    color.fGreen, color.fBlue, color.fCyan,
                            color.fMagenta,           color.fYellow, color.fBlack, color.fAlpha};
  ZR_WriteNumbers(writer, name, numbers);
}

CZR_Color ZR_ReadExactColor(const CZR_XmlElement& attribute) {
  const std::vector<double> n = ZR_ReadNumbers(attribute);
  CZR_Color color;
  if (n.size() != 9) return color;
  color.nColorMode = static_cast<int>(n[0]);
  double* const fields[] = {&color.fRed,     &color.fGreen,  &color.fBlue,  &color.fCyan,
                            &color.fMagenta, &color.fYellow, &color.fBlack, &color.fAlpha};
  for (std::size_t i = 0; i < std::size(fields); ++i) *fields[i] = n[i + 1];
  return color;
}

void ZR_WritePivot(CZR_XmlWriter& writer, std::string_view name, const PivotPoint& pivot) {
  const Point at = pivot.value_or(Point{});
  const double numbers[] = {at.x, at.y};
  ZR_WriteNumbers(writer, name, std::span(numbers).first(pivot ? 2 : 0));
}

PivotPoint ZR_ReadPivot(const CZR_XmlElement& attribute) {
  const std::vector<double> n = ZR_ReadNumbers(attribute);
  if (n.size() != 2) return {};
  return Point{n[0], n[1]};
}
