#include "project/elements/ObjectRecords.h"

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnPierceSettings.h"
#include "draw/VyrnGradient.h"

namespace {

constexpr std::string_view kGradientTypes[] = {"l", "r"};
constexpr std::string_view kPresetTypes[] = {"c", "d"};
constexpr std::size_t kMostStops = 1000;

// Undo leaves the usual matrix out, as a drawing can have thousands of gradients.
template <class Fields, class Matrix>
void MatrixFields(Fields& fields, std::string_view prefix, Matrix& matrix) {
  if (!Fields::kReads && fields.IsExact() && matrix == CZR_Matrix()) return;
  std::string name(prefix);
  for (int i = 0; i < 9; ++i) fields(name.replace(prefix.size(), 1, 1, char('a' + i)), matrix.m[i / 3][i % 3]);
}

template <class Fields, class Gradient>
void GradientFields(Fields& fields, Gradient& gradient) {
  fields("type", gradient.m_nType, Words(kGradientTypes));
  const auto point = [&](std::string x, std::string y, Point GradientPoints::*member, bool hasAll) {
    const GradientPoints* before = nullptr;  // in undo, points that equal those written before them are left out
    const auto one = [&](auto& points, const char* suffix) {
      const GradientPoints* const likely = fields.IsExact() ? std::exchange(before, &points) : nullptr;
      if constexpr (Fields::kReads) {
        if (likely) points.*member = likely->*member;
      } else if (likely && points.*member == likely->*member) {
        return;
      }
      fields(x + suffix, (points.*member).x);
      fields(y + suffix, (points.*member).y);
    };
    one(gradient.m_base, "");
    if (!hasAll) return;
    one(gradient.m_applied, "a");
    one(gradient.m_displayed, "d");
  };
  const bool hasAll = fields.Has(kFrom4);
  point("x1", "y1", &GradientPoints::start, true);
  point("x2", "y2", &GradientPoints::end, true);
  point("rx1", "ry1", &GradientPoints::startRadius, hasAll);
  point("rx2", "ry2", &GradientPoints::endRadius, hasAll);
  if (hasAll && (Fields::kReads || gradient.m_base.isOval)) {
    fields("oval", gradient.m_base.isOval);  // one attribute for all three: an element cannot have it twice
    if constexpr (Fields::kReads) gradient.m_applied.isOval = gradient.m_displayed.isOval = gradient.m_base.isOval;
    point("sx2", "sy2", &GradientPoints::endSide, true);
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
  const auto field = [&](PresetValues bit, const char* name, auto& value) {
    fields(name, value);
    if (bit != PresetValues::LiftSpeed) return;  // after which files have the blade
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
  } else if (!stops.empty()) {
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
