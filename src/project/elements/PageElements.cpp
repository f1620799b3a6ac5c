#include "project/elements/PageElements.h"

#include <algorithm>
#include <cmath>

#include "document/VyrnDocument.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "generators/GeneratedEffect.h"
#include "project/elements/LayerElements.h"
#include "project/elements/ObjectTree.h"
#include "project/elements/TextElements.h"

namespace {

using enum Format;

constexpr std::string_view kRegMarks[] = {"n", "r", "a"};
constexpr std::string_view kSplits[] = {"even", "fixed", "custom"};
constexpr std::string_view kDirections[] = {"h", "v"};
constexpr std::string_view kSourceKinds[] = {"l", "f"};

// Registration marks

template <class Fields, class Marks>
void RegMarkFields(Fields& fields, Marks& marks) {
  fields("regmark", marks.kind, Words(kRegMarks));
  const bool listsBoth = fields.IsExact();  // undo keeps also the marks that are not in use
  if (marks.kind == PageRegMarks::Rectangle || listsBoth) {
    fields("rreg_l", marks.rectangle.left);
    fields("rreg_r", marks.rectangle.right);
    fields("rreg_t", marks.rectangle.top);
    fields("rreg_b", marks.rectangle.bottom);
    const bool hasSegments = marks.useSegmentX || marks.useSegmentY || marks.segmentX != 0 || marks.segmentY != 0;
    if (Fields::kReads || fields.Has(kFrom6) || hasSegments) {  // programs that do not know them pass over them
      fields("reg_usesegx", marks.useSegmentX);
      fields("reg_segx", marks.segmentX);
      fields("reg_usesegy", marks.useSegmentY);
      fields("reg_segy", marks.segmentY);
    }
  }
  if (marks.kind == PageRegMarks::Corners || listsBoth) {
    const auto corner = [&fields](std::string_view x, std::string_view y, auto& point) {
      fields(x, point.x);
      fields(y, point.y);
    };
    corner("areg_tlx", "areg_tly", marks.topLeft);
    corner("areg_trx", "areg_try", marks.topRight);
    corner("areg_blx", "areg_bly", marks.bottomLeft);
    corner("areg_brx", "areg_bry", marks.bottomRight);
  }
}

// The sheet that the page was printed on. What tells of it are attributes, which other versions pass over.

template <class Fields, class Sheet>
void PrintedFields(Fields& fields, Sheet& sheet) {
  fields("print_for", sheet.cutter);
  fields("print_marks", sheet.marks);
  fields("print_turn", sheet.orientation);
  const auto size = [&](const std::string& name, auto& at) {
    fields(name + "w", at.x);
    fields(name + "h", at.y);
  };
  size("print_m", sheet.mat);
  size("print_p", sheet.paper);
  const auto box = [&](const std::string& name, auto& sides) {
    fields(name + "l", sides.left);
    fields(name + "t", sides.top);
    fields(name + "r", sides.right);
    fields(name + "b", sides.bottom);
  };
  box("print_p", sheet.printable);
  box("print_a", sheet.artwork);
}

// Tiles

template <class Fields, class Tiling>
void TilingFields(Fields& fields, Tiling& tiling) {
  fields("col_type", tiling.columns.split, Words(kSplits));
  fields("row_type", tiling.rows.split, Words(kSplits));
  fields("col_even", tiling.columns.count);
  fields("row_even", tiling.rows.count);
  fields("col_fixed", tiling.columns.size);
  fields("row_fixed", tiling.rows.size);
  fields("col_overlap", tiling.columns.overlaps);
  fields("col_overlap_inch", tiling.columns.overlap);
  fields("row_overlap", tiling.rows.overlaps);
  fields("row_overlap_inch", tiling.rows.overlap);
}

template <class Fields, class Tile>
void TileFields(Fields& fields, Tile& tile) {
  fields("l", tile.area.left);
  fields("t", tile.area.top);
  fields("r", tile.area.right);
  fields("b", tile.area.bottom);
  fields("active", tile.active);
}

void WriteTiles(const CZR_VyrnPage& page, FieldWriter& fields) {
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<tiles");
  TilingFields(fields, page.tiling);
  if (page.tiling.keepsSeams) fields("keeps_seams", page.tiling.keepsSeams);
  writer.WriteText(" >\n");
  for (const CZR_VyrnTilingData_Tile& tile : page.tiling.tiles) {
    writer.WriteText("<tile");
    TileFields(fields, tile);
    writer.WriteText(" />\n");
  }
  writer.WriteText("</tiles>");
}

// Puts sizes and overlaps right that a damaged file may have. Code that lays out tiles relies on them.
void MakeSensible(CZR_VyrnTilingData::Axis& axis) {
  constexpr double kSmallest = 0.1;       // inches
  constexpr double kWidestOverlap = 200;  // 5,000 mm may be typed
  axis.count = std::clamp<std::int64_t>(axis.count, 1, 1000);
  axis.size = std::max(axis.size, kSmallest);
  axis.overlap = std::clamp(axis.overlap, 0.0, kWidestOverlap);
}

void ReadTiles(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  FieldReader fields(element, state.format);
  TilingFields(fields, page.tiling);
  fields("keeps_seams", page.tiling.keepsSeams);
  MakeSensible(page.tiling.columns);
  MakeSensible(page.tiling.rows);
  page.tiling.tiles.clear();
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "tile") continue;
    FieldReader tileFields(child, state.format);
    TileFields(tileFields, page.tiling.tiles.emplace_back());
  }
}

// Guide lines

constexpr int kMostGuides = 10'000;  // each guide line is compared with all before it

template <class Fields, class Guide>
void GuideFields(Fields& fields, Guide& guide) {
  if constexpr (Fields::kReads) {
    if (const CZR_XmlElement direction = fields.Find("d")) {
      guide.direction = direction.GetText() == "h" ? Guide::Horizontal : Guide::Vertical;
    }
  } else {
    fields("d", guide.direction, Words(kDirections));
  }
  fields("n", guide.name);
  fields("c", guide.color);
  fields("x", guide.at.x);
  fields("y", guide.at.y);
  fields("a", guide.angle);
  fields("l", guide.locked);
  fields("v", guide.visible);
}

void WriteGuides(const CZR_VyrnPage& page, FieldWriter& fields) {
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<guides>");
  for (const auto direction : {CZR_VyrnGuideline::Horizontal, CZR_VyrnGuideline::Vertical}) {
    for (const auto& guide : page.GetSnapGuides().GetGuides(direction)) {
      writer.WriteText("<guide");
      GuideFields(fields, *guide);
      writer.WriteText("/>\n");
    }
  }
  writer.WriteText("</guides>\n");
}

void ReadGuides(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  int count = 0;
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "guide") continue;
    if (++count > kMostGuides) {
      ++state.leftOut;
      return;
    }
    CZR_VyrnGuideline guide;
    FieldReader fields(child, state.format);
    GuideFields(fields, guide);
    page.GetSnapGuides().AddGuide(guide);
  }
}

// The canvas

template <class Fields, class Source>
void CanvasFields(Fields& fields, Source& source) {
  if (!Fields::kReads || fields.IsExact()) fields("id", source.id);
  fields("st", source.kind, Words(kSourceKinds));
  fields("x", source.x);
  fields("y", source.y);
  fields("w", source.width);
  fields("h", source.height);
  fields("kr", source.keepRatio);
  fields("a", source.angle);
  fields("fh", source.flipHorizontal);
  fields("fv", source.flipVertical);
  fields("ufc", source.useFillColor);
  fields("fc", source.fillColor);
  fields("vn", source.viewName);
  fields("sn", source.sizeName);
}

void WriteCanvasSource(const CZR_VyrnPage& page, FieldWriter& fields) {
  const CZR_VyrnObject* const object = page.GetCanvasBackground().get();
  if (!object || object->GetKind() != ObjectKind::Canvas) return;
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<canvas");
  CanvasFields(fields, static_cast<const CZR_VyrnObjectCanvas*>(object)->GetCanvasSource());
  writer.WriteText(">\n<objects>");
  ZR_WriteObject(*object, fields);
  writer.WriteText("</objects></canvas>");
}

void ReadCanvasSource(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  constexpr double kSmallest = 0.1;  // inches
  CZR_VyrnCanvasSource source;
  FieldReader fields(element, state.format);
  CanvasFields(fields, source);
  if (!(source.width >= kSmallest)) source.width = 1;
  if (!(source.height >= kSmallest)) source.height = 1;
  source.angle = std::fmod(source.angle, 360);
  if (source.angle < 0) source.angle += 360;
  for (const CZR_XmlElement list : element.GetChildren()) {
    if (list.GetName() != "objects" || list.GetChildren().empty()) continue;
    ObjectPtr object = ZR_ReadObject(*list.GetChildren().begin(), state);
    if (!object || object->GetKind() != ObjectKind::Canvas) continue;
    static_cast<CZR_VyrnObjectCanvas&>(*object).RestoreCanvasSource(source);
    object->UpdateTransform();
    object->BuildResults();
    page.SetCanvasBackground(std::move(object));
  }
}

// The photograph of the mat, which only this program keeps.

void WriteScan(const CZR_VyrnPage& page, FieldWriter& fields) {
  if (!page.GetScanBackground()) return;
  fields.GetWriter().WriteText("<scan>");
  ZR_WriteObject(*page.GetScanBackground(), fields);
  fields.GetWriter().WriteText("</scan>");
}

void ReadScan(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  ObjectPtr object = element.GetChildren().empty() ? nullptr : ZR_ReadObject(*element.GetChildren().begin(), state);
  if (!object) return;
  object->UpdateTransform();
  page.SetScanBackground(std::move(object));
}

// Builds what a page's objects show, when all of them are read.
void Finish(CZR_VyrnPage& page, CZR_VyrnVyrpState& state) {
  const bool isExact = state.format == Exact;
  if (!isExact) ZR_SettleTexts(page.GetRoot());
  page.GetRoot().UpdateTransform();
  if (!isExact) state.leftOut += ZR_AdmitEffects(page.GetRoot());
  page.GetRoot().BuildResults();
}

// What was on the printed sheet

void WritePrintedPage(const CZR_VyrnPage& page, FieldWriter& fields) {
  if (!page.printed || !page.printed->page) return;
  fields.GetWriter().WriteText("<printed>");
  ZR_WriteChildren(page.printed->page->GetRoot(), fields);
  fields.GetWriter().WriteText("</printed>\n");
}

void ReadPrintedPage(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  if (!page.printed || page.printed->page) return;
  auto sheet = std::make_shared<PrintedSheet>(*page.printed);
  sheet->page = std::make_shared<CZR_VyrnPage>(page.GetDocument(), page.GetNumber());
  // By the ids of the page's objects, the selection is found on the sheet.
  state.ReadCopies([&] { ZR_ReadObjects(sheet->page->GetRoot(), element, state); });
  Finish(*sheet->page, state);
  page.printed = std::move(sheet);
}

// The selection and the objects

void WriteSelection(const CZR_VyrnPage& page, FieldWriter& fields) {
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<selection>");
  for (const CZR_VyrnObject* object : page.GetSelection().GetObjects()) {
    writer.WriteText("<select");
    fields("id", object->GetId());
    writer.WriteText(" />\n");
  }
  writer.WriteText("</selection>");
}

void ReadSelection(CZR_VyrnPage&, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  if (state.intoOpenDocument && HasAny(state.format, kFrom5)) return;
  for (const CZR_XmlElement child : element.GetChildren()) {
    const CZR_XmlElement id = child.GetName() == "select" ? child.GetAttribute("id") : CZR_XmlElement();
    if (id) state.AddPendingSelection(id.GetLong());
  }
}

void WriteObjects(const CZR_VyrnPage& page, FieldWriter& fields) {
  fields.GetWriter().WriteText("<objects>");
  ZR_WriteChildren(page.GetRoot(), fields);
  fields.GetWriter().WriteText("</objects>");
}

void ReadObjects(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  ZR_ReadObjects(page.GetRoot(), element, state);
}

// Whether a folder is a PNG with its cut line as older versions have imported it.
bool IsPictureWithCut(const CZR_VyrnObject& folder) {
  if (folder.GetChildren().size() != 2) return false;
  const CZR_VyrnObject &picture = *folder.GetChild(0), &line = *folder.GetChild(1);
  return picture.GetKind() == ObjectKind::Image && picture.GetOwn(Attributes::Name) == "Print" &&
         line.GetOwn(Attributes::Name) == "Cut" && line.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut;
}

// Makes groups of such folders: in a folder, the mouse would move the picture without its cut line.
void JoinPicturesWithCuts(CZR_VyrnObject& container) {
  for (std::size_t i = 0; i < container.GetChildren().size(); ++i) {
    auto* const folder = dynamic_cast<CZR_VyrnObjectGroupFolder*>(container.GetChild(i));
    if (!folder) continue;
    if (!IsPictureWithCut(*folder)) {
      JoinPicturesWithCuts(*folder);
      continue;
    }
    ObjectPtr pair = folder->ConvertToGroup();
    ZR_ForEachAttribute([&](const auto& attribute) { pair->SetOwn(attribute, folder->GetOwn(attribute)); });
    pair->SetOwn(Attributes::PrintCutGroup, true);
    pair->SetId(folder->GetId());
    container.RemoveChild(*folder);
    container.InsertChild(std::move(pair), i);
  }
}

struct ChildElement {
  std::string_view name;
  Format formats;
  void (*read)(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state);
};
constexpr ChildElement kChildren[] = {
    {"guides", kFrom5, ReadGuides},   {"canvas", kFrom5, ReadCanvasSource}, {"scan", kFrom5, ReadScan},
    {"tiles", kAll, ReadTiles},       {"printed", kFrom5, ReadPrintedPage}, {"selection", kAll, ReadSelection},
    {"objects", kFrom3, ReadObjects}, {"layers", kOld, ZR_ReadLayers},      {"groups", V2, ZR_ReadGroupList}};

void ReadChild(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  for (const ChildElement& child : kChildren) {
    if (child.name == element.GetName() && HasAny(child.formats, state.format)) return child.read(page, element, state);
  }
  ++state.leftOut;
}

// Whether the page can keep its number from the file. Undo finds pages by their numbers, so each must be unique.
bool TakesNumber(const CZR_VyrnPage& page, std::int64_t number, const CZR_VyrnVyrpState& state) {
  constexpr std::int64_t kLargest = std::int64_t{1} << 53;
  if (state.format == Exact) return true;
  return !state.intoOpenDocument && number > 0 && number < kLargest && !page.GetDocument().FindPageByNumber(number);
}

void ReadPageFields(CZR_VyrnPage& page, FieldReader& fields, const CZR_VyrnVyrpState& state) {
  std::int64_t number = page.GetNumber();
  CZR_String name = page.GetName();
  CZR_Color color = page.GetColor();
  PageRegMarks marks = page.GetRegMarks();
  fields("id", number);
  fields("name", name);
  fields("color", Packed(color));
  if (fields.Has(kFrom4)) RegMarkFields(fields, marks);
  if (fields.Has(kFrom5)) {
    fields("guides", page.showGuides);
    fields("canvas", page.showCanvas);
  }
  // In an open document, the page is a new one, of which nothing has been printed yet.
  if (fields.Has(kFrom5) && !state.intoOpenDocument && fields.Find("print_marks")) {
    auto sheet = std::make_shared<PrintedSheet>();
    PrintedFields(fields, *sheet);
    page.printed = std::move(sheet);
  }
  if (fields.IsExact()) fields("next_layer_color", page.nextLayerColor);
  if (TakesNumber(page, number, state)) page.SetNumber(number);
  page.SetName(name);
  page.SetColor(color);
  page.SetRegMarks(marks);
}

}  // namespace

void ZR_WritePage(const CZR_VyrnPage& page, FieldWriter& fields) {
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<page");
  fields("id", page.GetNumber());
  fields("name", page.GetName());
  fields("color", Packed(page.GetColor()));
  if (fields.Has(kFrom4)) RegMarkFields(fields, page.GetRegMarks());
  if (fields.Has(kFrom5)) {
    fields("guides", page.showGuides);
    fields("canvas", page.showCanvas);
  }
  if (fields.Has(kFrom5) && page.printed) PrintedFields(fields, *page.printed);
  if (fields.IsExact()) fields("next_layer_color", page.nextLayerColor);
  writer.WriteText(" >\n");
  if (fields.Has(kFrom5)) {
    WriteGuides(page, fields);
    WriteCanvasSource(page, fields);
    WriteScan(page, fields);
    WritePrintedPage(page, fields);
  }
  if (fields.Has(kFrom3)) WriteTiles(page, fields);
  WriteSelection(page, fields);
  if (fields.Has(kOld))
    ZR_WriteLayers(page, fields);
  else
    WriteObjects(page, fields);
  writer.WriteText("</page>\n");
}

void ZR_ReadPage(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  FieldReader fields(element, state.format);
  ReadPageFields(page, fields, state);
  for (const CZR_XmlElement child : element.GetChildren()) ReadChild(page, child, state);
  if (!fields.IsExact()) JoinPicturesWithCuts(page.GetRoot());
  Finish(page, state);
  state.ApplySelection(page);
}
