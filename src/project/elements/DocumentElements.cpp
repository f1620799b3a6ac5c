#include "project/elements/DocumentElements.h"

#include <algorithm>

#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObject.h"
#include "formats/cricut/CricutData.h"
#include "project/elements/CutPlanElement.h"
#include "project/elements/PageElements.h"

namespace {

using enum Format;

constexpr std::string_view kOrientations[] = {"horizontal", "vertical"};
constexpr std::string_view kUnits[] = {"in", "mm", "cm"};
constexpr std::string_view kTools[] = {"arrow",
                                       "arrow_node",
                                       "text",
                                       "text_vert",
                                       "text_path",
                                       "",
                                       "zoom",
                                       "zoom_out",
                                       "hand",
                                       "draw_bezier",
                                       "distort",
                                       "cut",
                                       "",
                                       "dropper",
                                       "freehand",
                                       "lasso",
                                       "brush",
                                       "erase",
                                       "gradient",
                                       "ruler",
                                       "crop",
                                       "shape_rect",
                                       "shape_circle",
                                       "shape_star",
                                       "shape_arrow",
                                       "shape_triangle",
                                       "shape_roundrect",
                                       "shape_polygon",
                                       "stencil",
                                       "text_arch",
                                       "shape_spiral"};
constexpr std::string_view kOldTools[] = {"arrow",       "arrow_node", "text",     "text_vert", "text_path",
                                          "text_circle", "zoom",       "zoom_out", "hand",      "draw_bezier"};

Words ToolWords(Format format) { return HasAny(format, kOld | V3) ? Words(kOldTools) : Words(kTools); }

std::string_view RootName(Format format) {
  return HasAny(format, kOld) ? "vyrn2_data" : format == V3 ? "vyrn3_data" : format == V4 ? "vyrn4_data" : "vyrn5_data";
}

MatSize ReadMatSize(FieldReader& fields, MatSize size) {
  const auto read = [&fields](std::string_view units, std::string_view inches, std::int64_t& length) {
    double old = 0;
    fields(inches, old);
    if (old > 0) length = ZR_ToThousandths(std::min(old, 1e6));
    fields(units, length);
  };
  read("mat_wu", "mat_w", size.width);
  read("mat_hu", "mat_h", size.height);
  if (ZR_MatLimits().Allow(size)) return size;
  // Another edition of the program may know larger mats.
  const auto& [smallest, largest] = ZR_MatLimits();
  return {std::clamp(size.width, smallest.width, largest.width),
          std::clamp(size.height, smallest.height, largest.height)};
}

// The oldest files name one of three mats, and mean the first if they name none.
// The oldest files name one of three mats, in place of a size.
void ReadMatPreset(FieldReader& fields, DocumentMat& mat, MatSize& size) {
  constexpr std::string_view kPresets[] = {"12x6", "12x12", "24x12"};
  constexpr MatSize kSizes[] = {{12000, 6000}, {12000, 12000}, {24000, 12000}};
  int preset = -1;
  fields("mat_size", preset, Words(kPresets));
  size = kSizes[std::max(preset, 0)];
  if (preset >= 0) mat.preset = preset;
}

template <class Fields, class Piece>
void RotaryFields(Fields& fields, Piece& round) {
  fields("rotary_d", round.diameter);
  fields("rotary_o", round.offset);
}

void ReadCutPlan(CutPlan& plan, FieldReader& fields) {
  CZR_String text;
  fields("cut_plan", text);
  ZR_ReadCutPlan(text, plan);
  RotaryPiece round{.diameter = 0};
  RotaryFields(fields, round);
  if (round.diameter > 0) plan.laser.rotary = round;
}

void WriteCutPlan(const CutPlan& plan, FieldWriter& fields) {
  if (const CZR_String text = ZR_WriteCutPlan(plan); !text.empty()) fields("cut_plan", text);
  if (plan.laser.rotary) RotaryFields(fields, *plan.laser.rotary);
}

void ReadMat(CZR_VyrnDocument& document, CZR_XmlElement element, Format format) {
  FieldReader fields(element, format);
  DocumentMat mat = document.GetMat();
  MatSize size = mat.GetMatSizeUnits();
  if (fields.Find("mat_size") || element.GetName() == "vyrn_data") ReadMatPreset(fields, mat, size);
  mat.SetMatSizeUnits(ReadMatSize(fields, size));
  MatSize material = mat.GetMaterialSizeUnits();
  fields("material_xu", mat.materialOffset.width);
  fields("material_yu", mat.materialOffset.height);
  fields("material_wu", material.width);
  fields("material_hu", material.height);
  const MatSize most = mat.GetMatSizeUnits();
  mat.SetMaterialSizeUnits({std::min(material.width, most.width), std::min(material.height, most.height)});
  DocumentMat::Orientation orientation = mat.GetOrientation();
  fields("mat_orientation", orientation, Words(kOrientations));
  mat.SetOrientation(orientation);
  document.SetMat(mat);
  fields("mat_units", document.displayUnit, Words(kUnits));
  fields("tool_type", document.toolData.tool, ToolWords(format));
  ReadCutPlan(document.GetCutPlan(), fields);
  // A page that was cut and then deleted has left its values in the plan, always with a mirror. A new page must not get
  // its number.
  for (const auto& [page, mirror] : document.GetCutPlan().mirrors) document.ReservePageNumber(page.page);
}

void ReadPages(CZR_VyrnDocument& document, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "page") continue;
    auto page = std::make_unique<CZR_VyrnPage>(document);
    ZR_ReadPage(*page, child, state);
    document.AddPage(std::move(page));
  }
  const CZR_XmlElement index = element.GetAttribute("current");
  if (!index && state.format == V2) return;
  CZR_VyrnPage* const current = document.GetPage(index.GetULong());
  if (current) document.SetCurrentPage(current);
}

// Version 1 knows no pages, and its mat is not the document's.
void ReadDesign(CZR_VyrnDocument& document, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  // The units of an inch give 96 / 56 = 1.7143, but all later versions read these files with this factor.
  constexpr double kEnlargement = 1.71526586620926;
  CricutDesign design = ZR_ReadCricutData(element);
  state.leftOut += design.leftOut;
  auto page = std::make_unique<CZR_VyrnPage>(document);
  page->GetRoot().AddChildren(std::move(design.groups));
  ZR_Scale(page->GetRoot(), kEnlargement, kEnlargement);
  document.AddPage(std::move(page));
}

void ReadChildren(CZR_VyrnDocument& document, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  // Elements that hold nothing of the document.
  constexpr std::string_view kPassedOver[] = {"regmark", "layer_presets", "template_dsrc_list"};
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() == "pages") {
      ReadPages(document, child, state);
    } else if (std::ranges::count(kPassedOver, child.GetName()) == 0) {
      ++state.leftOut;
    }
  }
}

}  // namespace

void ZR_WriteOrientationAndUnit(const CZR_VyrnDocument& document, FieldWriter& fields) {
  fields("mat_orientation", document.GetMat().GetOrientation(), Words(kOrientations));
  fields("mat_units", document.displayUnit, Words(kUnits));
}

void ZR_WriteDocumentData(const CZR_VyrnDocument& document, FieldWriter& fields) {
  const DocumentMat& mat = document.GetMat();
  CZR_XmlWriter& writer = fields.GetWriter();
  const std::string_view root = RootName(fields.GetFormat());
  writer.WriteText("<").WriteText(root);
  fields("mat_wu", mat.GetMatSizeUnits().width);
  fields("mat_hu", mat.GetMatSizeUnits().height);
  fields("material_wu", mat.GetMaterialSizeUnits().width);
  fields("material_hu", mat.GetMaterialSizeUnits().height);
  if (mat.materialOffset != MatSize{0, 0}) {  // other programs' files have an offset
    fields("material_xu", mat.materialOffset.width);
    fields("material_yu", mat.materialOffset.height);
  }
  ZR_WriteOrientationAndUnit(document, fields);
  fields("mat_zoom", document.GetZoom());
  const CutterFrame cutter = ZR_DocumentHooks().cutter ? ZR_DocumentHooks().cutter() : CutterFrame{};
  if (!cutter.name.empty()) {
    fields("cut_machine", cutter.name);
    fields("cut_model", cutter.modelName);
  }
  fields("tool_type", document.toolData.tool, ToolWords(fields.GetFormat()));
  if (fields.Has(kFrom5)) WriteCutPlan(document.GetCutPlan(), fields);
  writer.WriteText(" >\n");
  // Files of version 5 have always had them, though nobody reads them: each page has marks of its own.
  if (fields.GetFormat() == Format::V5 && ZR_DocumentHooks().writeMarkSettings)
    ZR_DocumentHooks().writeMarkSettings(writer);
  writer.WriteText("<pages ");
  const CZR_VyrnPage* const current = document.GetCurrentPage();
  const auto index = current ? document.GetPageIndex(*current) : std::nullopt;
  if (index) writer.WriteText("current=\"").WriteValue(*index).WriteText("\"");
  writer.WriteText(">\n");
  for (const auto& page : document.GetPages()) ZR_WritePage(*page, fields);
  writer.WriteText("</pages>\n</").WriteText(root).WriteText(">\n");
}

void ZR_ReadDocumentData(CZR_VyrnDocument& document, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  document.InitDefaults();
  if (state.format != V1) ReadMat(document, element, state.format);
  if (state.format == V1)
    ReadDesign(document, element, state);
  else
    ReadChildren(document, element, state);
  if (document.GetPageCount() == 0) document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  document.UpdateUsableArea();
}
