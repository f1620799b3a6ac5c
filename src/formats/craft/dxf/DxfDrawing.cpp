/*
 * Sorts the flat run of a DXF file's records in one pass. The constructor takes a record from the
 * front and goes by its type; a block or the section of entities then claims all records up to its
 * end mark. What a block holds is therefore not looked at here, but kept with the block.
 */
#include "formats/craft/dxf/DxfDrawing.h"

namespace {

using Records = std::span<const DxfRecord>;

constexpr int kName = 2, kPoint = 10;

// Units are given in inches, so a metre is 1000 / 25.4, about 39.37.
constexpr double kMillimetre = 1 / 25.4;
// By the values of $INSUNITS.
constexpr struct {
  int code;
  DxfUnit unit;
} kStated[] = {{1, kDxfInch},
               {2, {"ft", 12}},
               {4, kDxfMillimetre},
               {5, {"cm", 10 * kMillimetre}},
               {6, {"m", 1000 * kMillimetre}},
               {9, {"mil", 0.001}},
               {10, {"yd", 36}},
               {13, {"µm", kMillimetre / 1000}},
               {14, {"dm", 100 * kMillimetre}}};

// The end mark stays in `records`, where the constructor passes over it. Without one, all the rest
// is taken.
Records TakeUpTo(Records& records, std::string_view end) {
  const Records taken(records.begin(), std::ranges::find(records, end, &DxfRecord::type));
  records = records.subspan(taken.size());
  return taken;
}

}  // namespace

DxfDrawing::DxfDrawing(Records records) {
  constexpr int kArrowSize = 41;
  while (!records.empty()) {
    const DxfRecord& record = records.front();
    const std::string_view name = record.GetText(kName);
    records = records.subspan(1);
    if (record.type == "BLOCK") {
      blocks[name] = {record.GetPoint(kPoint), TakeUpTo(records, "ENDBLK")};
    } else if (record.type == "DIMSTYLE") {
      arrowSizes[name] = record.GetNumber(kArrowSize, kUsualDxfArrow);
    } else if (record.type == "LAYER") {
      layers.Add(record);
    } else if (record.type == "LTYPE") {
      layers.AddLinetype(record);
    } else if (record.type == "SECTION" && name == "ENTITIES") {
      entities = TakeUpTo(records, "ENDSEC");
    } else if (record.type == "SECTION" && name == "HEADER") {
      ReadHeader(record);
    }
  }
}

// A header is one record, in which each variable's name stands before its value.
void DxfDrawing::ReadHeader(const DxfRecord& header) {
  constexpr int kWholeValue = 70, kRealValue = 40;
  // Gives the tags from the variable's name onward, so the first one with the code asked for is
  // its value. A missing variable gives an empty record.
  const auto find = [&header](std::string_view name) {
    return DxfRecord{name, {std::ranges::find(header.tags, name, &DxfTag::text), header.tags.end()}};
  };
  const auto* const stated =
      std::ranges::find(kStated, find("$INSUNITS").GetInt(kWholeValue), [](auto& row) { return row.code; });
  if (stated != std::end(kStated)) unit = stated->unit;
  if (const double scale = find("$LTSCALE").GetNumber(kRealValue); scale > 0) dashScale = scale;
}
