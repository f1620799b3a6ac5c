#include "project/elements/ObjectRecords.h"

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnPierceSettings.h"
#include "draw/VyrnGradient.h"

namespace {

constexpr std::string_view kGradientTypes[] = {"l", "r"};
constexpr std::string_view kPresetTypes[] = {"c", "d"};
constexpr std::size_t kMostStops = 1000;

// The cells have the names "a" to "i" after the prefix, row by row. Undo leaves the usual matrix out, as a drawing can
// have thousands of gradients.
template <class Fields, class Matrix>
void MatrixFields(Fields& fields, std::string_view prefix, Matrix& matrix) {
  if (!Fields::kReads && fields.IsExact() && matrix == CZR_Matrix()) return;
  for (int i = 0; i < 9; ++i) fields(std::string(prefix) + char('a' + i), matrix.m[i / 3][i % 3]);
}

// Lists one of the gradient's points. A gradient has it three times: as set, after the matrix (suffix "a"), and as
// displayed ("d"). Older versions know some points only as set.
template <class Fields, class Gradient>
void PointFields(Fields& fields, Gradient& gradient, Point GradientPoints::*member, const std::string& x,
                 const std::string& y, bool hasAll) {
  fields(x, (gradient.m_base.*member).x);
  fields(y, (gradient.m_base.*member).y);
  if (!hasAll) return;
  // Undo leaves a point out that equals the one before it.
  const auto listNext = [&](auto& points, const GradientPoints& before, const char* suffix) {
    if constexpr (Fields::kReads) {
      if (fields.IsExact()) points.*member = before.*member;
    } else if (fields.IsExact() && points.*member == before.*member) {
      return;
    }
    fields(x + suffix, (points.*member).x);
    fields(y + suffix, (points.*member).y);
  };
  listNext(gradient.m_applied, gradient.m_base, "a");
  listNext(gradient.m_displayed, gradient.m_applied, "d");
}

template <class Fields, class Gradient>
void GradientFields(Fields& fields, Gradient& gradient) {
  fields("type", gradient.m_nType, Words(kGradientTypes));
  const bool hasAll = fields.Has(kFrom4);
  PointFields(fields, gradient, &GradientPoints::start, "x1", "y1", true);
  PointFields(fields, gradient, &GradientPoints::end, "x2", "y2", true);
  PointFields(fields, gradient, &GradientPoints::startRadius, "rx1", "ry1", hasAll);
  PointFields(fields, gradient, &GradientPoints::endRadius, "rx2", "ry2", hasAll);
  if (hasAll && (Fields::kReads || gradient.m_base.isOval)) {
    fields("oval", gradient.m_base.isOval);  // one attribute for all three: an element cannot have it twice
    if constexpr (Fields::kReads) gradient.m_applied.isOval = gradient.m_displayed.isOval = gradient.m_base.isOval;
    PointFields(fields, gradient, &GradientPoints::endSide, "sx2", "sy2", true);
  }
  MatrixFields(fields, "", gradient.m_mTransform);
  MatrixFields(fields, "g", gradient.m_mTransform2);
  if (fields.IsExact()) fields("name", gradient.m_strName);
}

template <class Fields, class Stop>
void StopFields(Fields& fields, Stop& stop) {
  fields("o", stop.m_fOffset);
  fields("c", Packed(stop.m_color));
  fields("a", stop.m_fOpacity);
}

template <class Fields, class Preset>
void PresetFields(Fields& fields, Preset& preset) {
  fields("t", preset.type, Words(kPresetTypes));
  fields("n", preset.name);
  fields("l", preset.locked);
  if (Fields::kReads || fields.IsExact() || preset.HasOwnValues()) fields("custom", preset.custom);
  if (!fields.IsExact() && !preset.HasOwnValues()) return;  // files only name a preset of the cutter
  // For each value in the table of the tools' values, which is included below.
  const auto field = [&](PresetValues bit, const char* name, auto& value) {
    fields(name, value);
    if (bit != PresetValues::LiftSpeed) return;
    // The blade, which is no value of the table, comes after the lift speed in files.
    fields("blade", preset.blade);
    fields("blade_locked", preset.bladeLocked);
    fields("blade_offset", preset.bladeOffset);
    fields("blade_offset_index", preset.bladeOffsetIndex);
    fields("overcut", preset.overcut);
    fields("overcut_index", preset.overcutIndex);
  };
#define VALUE(name, member, bit, fresh, project, ...) field(PresetValues::name, project, preset.member);
#include "document/cut/ToolValues.inc"
  fields("crs", preset.crs);
  fields("abt", preset.abt);
  if constexpr (Fields::kReads) {
    unsigned defined = 0;
    fields("defined", defined);
    preset.defined = PresetValues(defined);
  } else {
    fields("defined", unsigned(preset.defined));
  }
}

}  // namespace

void ZR_PresetFields(FieldWriter& fields, const CZR_VyrnCutMaterialPreset& preset) { PresetFields(fields, preset); }
void ZR_PresetFields(FieldReader& fields, CZR_VyrnCutMaterialPreset& preset) { PresetFields(fields, preset); }

void ZR_WritePierce(const CZR_VyrnObject& object, FieldWriter& fields) {
  const auto* const pierce = dynamic_cast<const CZR_VyrnPierceSettings*>(object.GetOwn(Attributes::Effect).get());
  if (!pierce) return;
  fields.GetWriter().WriteText("<pierce");
  fields("s", pierce->GetStep());
  fields.GetWriter().WriteText(" />\n");
}

void ZR_ReadPierce(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  constexpr double kShortestStep = 0.001;  // inches
  double step = CZR_VyrnPierceSettings().GetStep();
  FieldReader(element, format)("s", step);
  if (format != Format::Exact && !(step >= kShortestStep)) return;
  object.SetOwn(Attributes::Effect, std::make_shared<const CZR_VyrnPierceSettings>(step));
}

void ZR_WriteGradientFill(const CZR_VyrnObject& object, FieldWriter& fields) {
  const GradientPtr& gradient = object.GetOwn(Attributes::Gradient);
  if (!gradient) return;
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<gradient_fill");
  GradientFields(fields, *gradient);
  writer.WriteText(" >\n");
  for (const CZR_VyrnGradientStop& stop : gradient->GetStops()) {
    writer.WriteText("<stop");
    StopFields(fields, stop);
    writer.WriteText(" />\n");
  }
  writer.WriteText("</gradient_fill>\n");
}

void ZR_ReadGradientFill(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  auto gradient = std::make_shared<CZR_VyrnGradient>();
  FieldReader fields(element, format);
  GradientFields(fields, *gradient);
  std::vector<CZR_VyrnGradientStop> stops;
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "stop" || stops.size() == kMostStops) continue;
    FieldReader stopFields(child, format);
    StopFields(stopFields, stops.emplace_back());
  }
  if (format == Format::Exact) {
    gradient->GetStops() = std::move(stops);
  } else if (!stops.empty()) {  // AddStop sorts them. Hard edges stay, as their stops lie a hair apart
    gradient->ClearStops();
    for (const CZR_VyrnGradientStop& stop : stops) gradient->AddStop(stop.m_color, stop.m_fOffset, stop.m_fOpacity);
  }
  object.SetOwn(Attributes::Gradient, gradient);
}

void ZR_WriteCutPreset(const CZR_VyrnObject& object, FieldWriter& fields) {
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  if (!preset) return;
  fields.GetWriter().WriteText("<cmpreset");
  PresetFields(fields, *preset);
  fields.GetWriter().WriteText(" />\n");
}

void ZR_ReadCutPreset(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  auto preset = std::make_shared<CZR_VyrnCutMaterialPreset>();
  FieldReader fields(element, format);
  PresetFields(fields, *preset);
  object.SetOwn(Attributes::CutPreset, preset);
}
