#include "project/elements/ObjectAttributes.h"

#include <algorithm>

#include "document/DocumentHooks.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokeManager.h"

namespace {

using enum Format;

constexpr std::string_view kFillTypes[] = {"none", "color", "pattern", "gradient"};
constexpr std::string_view kStrokeTypes[] = {"none", "color", "pen"};
constexpr std::string_view kCaps[] = {"b", "r", "s"};
constexpr std::string_view kJoins[] = {"m", "r", "b"};
// Other programs know fewer ways to cut, and take the rest for "cut".
constexpr std::string_view kCutTypes[] = {
    "cut",     "draw",       "score",    "printcut_cut", "printcut_print", "colorlayerkey_cut",
    "flexcut", "flexcutkov", "creasing", "none"};
constexpr std::string_view kStyles[] = {"normal", "shadow", "blackout", "shadow_blackout", "mixed"};
constexpr std::string_view kShadowTypes[] = {"straight", "rounded", "pointed"};
constexpr std::string_view kRotateTypes[] = {"angle", "skew", "mixed"};
constexpr std::string_view kClipModes[] = {"n", "p", "m"};
constexpr std::string_view kLengths[] = {"stroke_d1", "stroke_g1", "stroke_d2", "stroke_g2", "stroke_d3",
                                         "stroke_g3", "stroke_d4", "stroke_g4", "stroke_d5", "stroke_g5"};

// Other programs pass over names of 128 bytes or more.
std::string_view Shorten(std::string_view name) {
  constexpr std::size_t kLongest = 127;
  if (name.size() <= kLongest) return name;
  std::size_t size = kLongest;
  while (size > 0 && (name[size] & 0xC0) == 0x80) --size;  // not within a character
  return name.substr(0, size);
}

// A colour as one number, and in its own components.
struct ColorNames {
  std::string_view packed, mode;
  std::string_view rgb[3], cmyk[4];
};
constexpr ColorNames kFillColor{"fill_color",
                                "fill_color_t",
                                {"fill_color_r", "fill_color_g", "fill_color_b"},
                                {"fill_color_c", "fill_color_m", "fill_color_y", "fill_color_k"}};
constexpr ColorNames kStrokeColor{"stroke_color",
                                  "stroke_color_t",
                                  {"stroke_color_r", "stroke_color_g", "stroke_color_b"},
                                  {"stroke_color_c", "stroke_color_m", "stroke_color_y", "stroke_color_k"}};

void WriteComponents(FieldWriter& fields, const ColorNames& names, const CZR_Color& color) {
  const bool inks = color.nColorMode == CZR_Color::kCmyk;
  fields(names.mode, inks ? "cmyk" : "rgb");
  if (inks) {
    const double values[] = {color.fCyan, color.fMagenta, color.fYellow, color.fBlack};
    for (int i = 0; i < 4; ++i) fields(names.cmyk[i], values[i]);
  } else {
    const double values[] = {color.fRed, color.fGreen, color.fBlue};
    for (int i = 0; i < 3; ++i) fields(names.rgb[i], values[i]);
  }
}

bool ReadComponents(FieldReader& fields, const ColorNames& names, CZR_Color& color) {
  const CZR_XmlElement mode = fields.Find(names.mode);
  if (!mode) return false;
  double values[4] = {};
  if (mode.GetText() == "cmyk") {
    for (int i = 0; i < 4; ++i) fields(names.cmyk[i], values[i]);
    color.SetColorMode(CZR_Color::kCmyk);
    for (double& value : values) value = std::clamp(value, 0.0, 1.0);
    color.SetCMYK(values[0], values[1], values[2], values[3]);
  } else {
    for (int i = 0; i < 3; ++i) fields(names.rgb[i], values[i]);
    color.SetColorMode(CZR_Color::kRgb);
    color.SetRGB(values[0], values[1], values[2]);
  }
  return true;
}

// Inches; version 2 counts points, and the units of a letter.
template <class Fields>
double ShadowUnit(const CZR_VyrnObject& object, const Fields& fields) {
  if (!fields.Has(V2)) return 1;
  return object.GetKind() == ObjectKind::Glyph ? 360 : 72;
}

// Writes an object's attributes: VisitAttributes calls it for each one.
class ObjectWriter {
 public:
  ObjectWriter(const CZR_VyrnObject& object, FieldWriter& fields) : m_object(object), m_fields(fields) {}

  void Id() { m_fields("id", m_object.GetId()); }

  template <class T, class... Rest>
  void operator()(Format formats, std::string_view name, const Attribute<T>& attribute, Rest... words) {
    if (!m_fields.Has(formats) || IsLeftOut(attribute)) return;
    const T& value = m_object.GetOwn(attribute);
    if constexpr (std::is_same_v<T, CZR_Color>) {
      m_fields(name, Packed(value));
    } else {
      m_fields(name, value, words...);
    }
  }

  // For attributes that few objects have. Programs that do not know them skip them.
  template <class T>
  void IfSet(std::string_view name, const Attribute<T>& attribute) {
    const bool isWritten = m_fields.IsExact()
                               ? !IsLeftOut(attribute)
                               : m_fields.Has(kFrom4) && m_object.GetOwn(attribute) != Standard(attribute);
    if (isWritten) m_fields(name, m_object.GetOwn(attribute));
  }

  void Name(std::string_view name, const Attribute<CZR_String>& attribute) {
    if (IsLeftOut(attribute)) return;
    const std::string_view text = m_object.GetOwn(attribute);
    m_fields(name, m_fields.Has(V4 | V5) ? Shorten(text) : text);
  }

  void FillColor() {
    const CZR_Color& color = m_object.GetOwn(Attributes::FillColor);
    if (m_fields.Has(V5)) WriteComponents(m_fields, kFillColor, color);
    m_fields(kFillColor.packed, Packed(color));
  }
  void StrokeColor() {
    const CZR_Color& color = m_object.GetOwn(Attributes::StrokeColor);
    m_fields(kStrokeColor.packed, Packed(color));
    if (m_fields.Has(V5)) WriteComponents(m_fields, kStrokeColor, color);
  }

  void Pen(Format formats) {
    const PenPtr& pen = m_object.GetOwn(Attributes::StrokePen);
    if (!pen || !m_fields.Has(formats)) return;
    m_fields("stroke_pen_color", Packed(pen->color));
    m_fields("stroke_pen_name", pen->name);
    m_fields("stroke_pen_set_name", pen->setName);
    if (!m_fields.IsExact()) return;
    m_fields("stroke_pen_id", pen->id);
    m_fields("stroke_pen_set_id", pen->setId);
  }

  void Dashes() {
    const DashPtr& dashes = m_object.GetOwn(Attributes::DashPattern);
    if (!dashes || (dashes->IsSolid() && m_fields.Has(V5))) return;
    m_fields("stroke_sz", dashes->GetLengths().size());
    m_fields("stroke_custom", dashes->IsCustom());
    const auto& lengths = dashes->GetAllLengths();
    const std::size_t count = m_fields.IsExact() || lengths[8] > 0 ? 10 : 8;  // other programs know of no more than 8
    for (std::size_t i = 0; i < count; ++i) m_fields(kLengths[i], lengths[i]);
  }

  void DataIds(Format formats, std::string_view name, ::DataIds list) {
    const auto ids = m_object.GetDataIds(list);
    if (ids.empty() || !m_fields.Has(formats)) return;
    m_fields(name, ids.size());
    for (std::size_t i = 0; i < ids.size(); ++i) m_fields(std::string(name) + std::to_string(i + 1), ids[i]);
  }

  void RotationCenter() {
    const PivotPoint& center = m_object.GetOwn(Attributes::RotationCenter);
    if (!center || !m_fields.IsExact()) return;
    m_fields("rotate_x", center->x);
    m_fields("rotate_y", center->y);
  }

  void ShadowSize() {
    m_fields("shadow_size", m_object.GetOwn(Attributes::ShadowSize) * ShadowUnit(m_object, m_fields));
  }

  // For what files tell other programs, and no reader here takes from them.
  void OnlyWritten(std::string_view name, bool value) {
    if (!m_fields.IsExact()) m_fields(name, value);
  }
  const CZR_VyrnObject& GetObject() const { return m_object; }

 private:
  template <class T>
  static const T& Standard(const Attribute<T>& attribute) {
    static const ObjectLook look;
    static const RareLook rare;
    return attribute.look ? look.*attribute.look : rare.*attribute.rare;
  }

  // Whether undo leaves a value out because each new shape has it. There may be 100,000 shapes, and most of their
  // values are of this kind. A new shape takes its colours, and whether it keeps its proportions, from the settings or
  // its group: these are always written.
  template <class T>
  bool IsLeftOut(const Attribute<T>& attribute) const {
    if constexpr (std::is_same_v<T, CZR_Color>) {
      return false;
    } else {
      return m_fields.IsExact() && m_object.GetKind() == ObjectKind::Shape &&
             attribute.id != AttributeId::KeepAspectRatio && m_object.GetOwn(attribute) == Standard(attribute);
    }
  }

  const CZR_VyrnObject& m_object;
  FieldWriter& m_fields;
};

// Reads an object's attributes: has the same functions as ObjectWriter.
class ObjectReader {
 public:
  ObjectReader(CZR_VyrnObject& object, FieldReader& fields, CZR_VyrnVyrpState& state)
      : m_object(object), m_fields(fields), m_state(state) {}

  void Id() {
    std::int64_t id = 0;
    m_fields("id", id);
    m_state.TakeId(m_object, id);
  }

  template <class T, class... Rest>
  void operator()(Format formats, std::string_view name, const Attribute<T>& attribute, Rest... words) {
    if (!m_fields.Has(formats)) return;
    T value = m_object.GetOwn(attribute);
    if constexpr (std::is_same_v<T, CZR_Color>) {
      m_fields(name, Packed(value));
    } else {
      m_fields(name, value, words...);
    }
    if constexpr (std::is_same_v<T, double>) {
      if (!m_fields.IsExact() && !HoldToRange(attribute, value)) return;
    }
    m_object.SetOwn(attribute, value);
  }

  template <class T>
  void IfSet(std::string_view name, const Attribute<T>& attribute) {
    (*this)(kFrom4, name, attribute);
  }
  void Name(std::string_view name, const Attribute<CZR_String>& attribute) { (*this)(kAll, name, attribute); }

  void FillColor() { Color(kFillColor, Attributes::FillColor); }
  void StrokeColor() { Color(kStrokeColor, Attributes::StrokeColor); }

  // A pen that is not among the user's is made from what the file says of it.
  void Pen(Format formats) {
    if (!m_fields.Has(formats) || !m_fields.Find("stroke_pen_color")) return;
    CZR_VyrnPen pen;
    m_fields("stroke_pen_color", Packed(pen.color));
    m_fields("stroke_pen_name", pen.name);
    m_fields("stroke_pen_set_name", pen.setName);
    if (m_fields.IsExact()) {
      m_fields("stroke_pen_id", pen.id);
      m_fields("stroke_pen_set_id", pen.setId);
      return m_object.SetOwn(Attributes::StrokePen, std::make_shared<const CZR_VyrnPen>(pen));
    }
    const CZR_Color& stroke = m_object.GetOwn(Attributes::StrokeColor);
    if (stroke.GetPacked() == pen.color.GetPacked()) pen.color = stroke;  // the same colour, with more digits
    const auto& findPen = ZR_DocumentHooks().findPen;
    const PenPtr known = findPen ? findPen(pen) : nullptr;
    m_object.SetOwn(Attributes::StrokePen, known ? known : m_state.Share(pen));
    // If the shape is no longer drawn with the pen, it may have a colour of its own.
    if (m_object.GetOwn(Attributes::StrokeType) == StrokeType::Pen || !m_fields.Find(kStrokeColor.packed))
      m_object.SetOwn(Attributes::StrokeColor, pen.color);
  }

  void Dashes() {
    std::int64_t count = 0;
    bool custom = false;
    m_fields("stroke_sz", count);
    if (count <= 0 && !(m_fields.IsExact() && m_fields.Find("stroke_sz"))) return;
    m_fields("stroke_custom", custom);
    CZR_VyrnStrokePattern::Lengths lengths{};
    for (std::size_t i = 0; i < lengths.size(); ++i) {
      m_fields(kLengths[i], lengths[i]);
      // Shorter ones cannot be seen, and take forever to draw.
      if (!m_fields.IsExact() && lengths[i] < 0.01) lengths[i] = 0;
    }
    m_object.SetOwn(Attributes::DashPattern, m_state.Share(CZR_VyrnStrokePattern(lengths, custom)));
  }

  void DataIds(Format formats, std::string_view name, ::DataIds list) {
    if (!m_fields.Has(formats) || !m_fields.Find(name)) return;
    std::vector<std::uint32_t> ids;
    while (const CZR_XmlElement id = m_fields.Find(std::string(name) + std::to_string(ids.size() + 1))) {
      ids.push_back(std::uint32_t(id.GetULong()));
    }
    m_object.SetDataIds(std::move(ids), list);
  }

  void RotationCenter() {
    if (!m_fields.IsExact() || !m_fields.Find("rotate_x")) return;
    Point center;
    m_fields("rotate_x", center.x);
    m_fields("rotate_y", center.y);
    m_object.SetOwn(Attributes::RotationCenter, center);
  }

  void ShadowSize() {
    if (!m_fields.Find("shadow_size")) return;
    double size = 0;
    m_fields("shadow_size", size);
    m_object.SetOwn(Attributes::ShadowSize, size / ShadowUnit(m_object, m_fields));
  }

  void OnlyWritten(std::string_view, bool) {}
  const CZR_VyrnObject& GetObject() const { return m_object; }

 private:
  // False: the value makes no sense, and the object keeps its own.
  static bool HoldToRange(const Attribute<double>& attribute, double& value) {
    if (attribute.range == ValueRange::Clamped) value = std::max(value, 0.0);
    if (attribute.range == ValueRange::AboveZero) return value > 0;
    return attribute.range != ValueRange::ZeroUp || value >= 0;
  }

  void Color(const ColorNames& names, const Attribute<CZR_Color>& attribute) {
    CZR_Color color = m_object.GetOwn(attribute);
    if (!m_fields.Has(V5 | V6) || !ReadComponents(m_fields, names, color)) m_fields(names.packed, Packed(color));
    m_object.SetOwn(attribute, color);
  }

  CZR_VyrnObject& m_object;
  FieldReader& m_fields;
  CZR_VyrnVyrpState& m_state;
};

// Lists the attributes in the file's order: the versions that have it, its name there, what it is of an object, and its
// words. `visit` is an ObjectWriter or an ObjectReader.
template <class Visitor>
void VisitAttributes(Visitor& visit) {
  namespace Own = Attributes;
  visit.Id();
  visit.Name("name", Own::Name);
  visit.Name("library", Own::Library);
  visit(kFrom3 | V3Old, "layer_color", Own::LayerColor);
  visit(kFrom3 | V3Old, "visible", Own::Visible);
  visit(kFrom3 | V3Old, "locked", Own::Locked);
  visit(kFrom3 | V3Old, "expanded", Own::Expanded);
  visit(kAll, "fill_type", Own::FillType, Words(kFillTypes));
  visit.FillColor();
  visit(kFrom4, "fill_alpha", Own::FillAlpha);
  visit(kAll, "stroke_type", Own::StrokeType, Words(kStrokeTypes));
  visit.Pen(V6);  // before the stroke's colour, which counts in version 6; in others the pen's does, and comes later
  visit.StrokeColor();
  visit(kFrom4, "stroke_alpha", Own::StrokeAlpha);
  visit(kFrom4, "stroke_width", Own::StrokeWidth);
  visit(kFrom4, "stroke_miter", Own::StrokeMiter);
  visit(kFrom4, "stroke_cap", Own::StrokeCap, Words(kCaps));
  visit(kFrom4, "stroke_join", Own::StrokeJoin, Words(kJoins));
  visit.Pen(kAll & ~V6);
  visit(kAll, "cutdraw_type", Own::CutDrawType, Words(kCutTypes));
  visit(kAll, "style", Own::Style, Words(kStyles));
  visit(kAll, "shadow_type", Own::ShadowType, Words(kShadowTypes));
  visit.ShadowSize();
  visit(kAll, "keep_aspect_ratio", Own::KeepAspectRatio);
  visit.OnlyWritten("selected", visit.GetObject().IsSelected());  // read from the page's selection
  visit(V2, "visible", Own::Visible);
  visit(V2, "locked", Own::Locked);
  visit(kAll, "weld", Own::Weld);
  visit(kFrom4, "tool", Own::Tool);
  visit(kAll, "perm_group", Own::PermGroup);
  visit.OnlyWritten("path_object", ZR_CarriesText(visit.GetObject()));
  visit(kAll, "rotate_type", Own::RotateType, Words(kRotateTypes));
  visit.Dashes();
  visit(kFrom5, "clip", Own::ClipMode, Words(kClipModes));
  visit(kFrom5, "pc_group", Own::PrintCutGroup);
  visit.DataIds(kOld | V3 | Exact, "z", DataIds::First);
  visit.DataIds(Exact, "y", DataIds::Second);
  visit.IfSet("shadow_param", Own::ShadowMiter);
  visit.IfSet("fill_rule", Own::FillRule);
  visit.IfSet("fill_open", Own::FillsOpen);
  visit.IfSet("scale_stroke", Own::ScalesStroke);
  visit.IfSet("compositing", Own::Compositing);
  visit.RotationCenter();
}

}  // namespace

void ZR_WriteObjectAttributes(const CZR_VyrnObject& object, FieldWriter& fields) {
  ObjectWriter writer(object, fields);
  VisitAttributes(writer);
}

void ZR_ReadObjectAttributes(CZR_VyrnObject& object, FieldReader& fields, CZR_VyrnVyrpState& state) {
  ObjectReader reader(object, fields, state);
  VisitAttributes(reader);
  if (fields.IsExact()) return;
  if (object.GetOwn(Attributes::CutDrawType) == CutDrawType::Score && (state.scoresToDashes || fields.Has(V2))) {
    object.SetOwn(Attributes::CutDrawType, CutDrawType::Cut);
    object.SetOwn(Attributes::DashPattern, ZR_GetStrokeManager().GetAt(1));  // the first dashes
  }
  if (!object.IsGroup()) object.SetOwn(Attributes::PrintCutGroup, false);
}
