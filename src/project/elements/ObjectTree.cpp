#include "project/elements/ObjectTree.h"

#include <algorithm>

#include "core/xml/XmlParts.h"
#include "core/xml/XmlStream.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectGroupPath.h"
#include "document/objects/VyrnObjectPierce.h"
#include "generators/stones/VyrnObjectRhinestone.h"
#include "project/elements/EffectElements.h"
#include "project/elements/Geometry.h"
#include "project/elements/ImageElement.h"
#include "project/elements/ObjectAttributes.h"
#include "project/elements/ObjectRecords.h"
#include "project/elements/PatternElement.h"
#include "project/elements/TextElements.h"
#include "raster/VyrnObjectImage.h"
#include "text/VyrnObjectGroupText.h"

namespace {

using enum Format;

enum class Parts : unsigned {
  None = 0,
  Transform = 1,
  Outline = 2,
  Look = 4,
  CutPreset = 8,
  Objects = 16,  // the objects below this one, in an element "objects"
  Leaf = Transform | Outline | Look | CutPreset,
};

// The elements inside that of an object, in their order.
struct PartElement {
  std::string_view name;
  Parts part;
  Format formats;
  void (*write)(const CZR_VyrnObject& object, FieldWriter& fields);
  bool (*read)(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state);  // false: it is damaged
  Format alsoRead{};
};
template <auto read>
bool Always(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  read(object, element, state.format);
  return true;
}
bool ReadOutline(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  return ZR_ReadPathList(object, element, state.format);
}
constexpr PartElement kParts[] = {
    {"transform", Parts::Transform, kAll, ZR_WriteTransform, Always<ZR_ReadTransform>},
    {"outlines", Parts::Outline, kOld, ZR_WritePathList, ReadOutline, V3},
    {"path_list", Parts::Outline, kFrom3, ZR_WritePathList, ReadOutline},
    {"rhinestone", Parts::Look, kAll, ZR_WriteRhinestone, Always<ZR_ReadRhinestone>},
    {"lattice", Parts::Look, kAll, ZR_WriteLattice, Always<ZR_ReadLattice>},
    {"linefill", Parts::Look, kFrom4, ZR_WriteLineFill, Always<ZR_ReadLineFill>},
    {"pierce", Parts::Look, kFrom4, ZR_WritePierce, Always<ZR_ReadPierce>},
    {"pattern_fill", Parts::Look, kAll, ZR_WritePatternFill, ZR_ReadPatternFill},
    {"gradient_fill", Parts::Look, kFrom3 | V3Old, ZR_WriteGradientFill, Always<ZR_ReadGradientFill>},
    {"cmpreset", Parts::CutPreset, kFrom5, ZR_WriteCutPreset, Always<ZR_ReadCutPreset>},
};

template <class Object>
ObjectPtr Make() {
  return std::make_unique<Object>();
}

// Moves the outline of a group to a new member, as a group shows none of its own.
void OutlineToMember(CZR_VyrnObject& group, CZR_XmlElement, CZR_VyrnVyrpState&) {
  if (group.GetPathList().GetPaths().empty()) return;
  ObjectPtr member = Make<CZR_VyrnObjectShape>();
  ZR_ForEachAttribute([&](const auto& attribute) { member->SetOwn(attribute, group.GetOwn(attribute)); });
  group.GetPathList().MovePathsTo(member->GetPathList());
  group.InsertChild(std::move(member), 0);
}

// The elements of objects, by kind when they are written and by name when they are read. Kinds without a line are
// written as "object" or "object_group"; what is read under another name is taken for a shape.
struct ObjectElement {
  std::string_view name;
  ObjectKind kind;
  Format formats;
  Parts parts;
  ObjectPtr (*make)();
  // Called when the object is read.
  void (*finish)(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) = nullptr;
  // Writes the whole object, in a way of its own.
  void (*write)(const CZR_VyrnObject& object, FieldWriter& fields) = nullptr;
  Format alsoRead{};
};
constexpr ObjectElement TextElement(std::string_view name, Format formats) {
  return {name,        ObjectKind::Text, formats, Parts::Transform | Parts::Look, Make<CZR_VyrnObjectGroupText>,
          ZR_ReadText, ZR_WriteText};
}
constexpr ObjectElement kObjects[] = {
    {"shape", ObjectKind::Shape, kAll, Parts::Leaf, Make<CZR_VyrnObjectShape>},
    {"shape_svg", ObjectKind::Shape, kOld, Parts::Leaf, Make<CZR_VyrnObjectShape>},
    {"group", ObjectKind::Group, kAll, Parts::Transform | Parts::CutPreset | Parts::Objects, Make<CZR_VyrnObjectGroup>},
    {"group_folder", ObjectKind::Folder, kFrom3, Parts::Objects, Make<CZR_VyrnObjectGroupFolder>},
    {"group_canvas", ObjectKind::Canvas, kFrom5, Parts::Transform | Parts::Objects, Make<CZR_VyrnObjectCanvas>},
    {"image", ObjectKind::Image, kAll, Parts::Transform | Parts::Outline, Make<CZR_VyrnObjectImage>},
    {"group_path", ObjectKind::GroupPath, kFrom3, Parts::Transform | Parts::Objects, Make<CZR_VyrnObjectGroupPath>,
     ZR_ReadStartLength},
    TextElement("group_text", kAll),
    TextElement("group_text_vert", kAll),
    TextElement("group_text_path", kAll),
    TextElement("group_text_arch", kFrom4),
    {"glyph", ObjectKind::Glyph, kAll, Parts::Leaf, Make<CZR_VyrnObjectGlyph>, ZR_ReadGlyph, ZR_WriteGlyph},
    {"shape_rhinestone", ObjectKind::Stones, kFrom6, Parts::Leaf, Make<CZR_VyrnObjectRhinestone>,
     ZR_ReadShapeRhinestone, nullptr, kAll},
    {"shape_plain", ObjectKind::Object, Exact, Parts::Leaf, Make<CZR_VyrnObject>},
    {"shape_pierce", ObjectKind::Pierce, Exact, Parts::Leaf, Make<CZR_VyrnObjectPierce>},
};
// Elements that are skipped, and do not count as left out.
constexpr std::string_view kPassedOver[] = {"obj", "obj_group", "template_dsrc", "worklist_file"};
constexpr std::string_view kOfLetters[] = {"font", "transform_glypho", "transform_pathr", "hilite_box"};  // read last
constexpr ObjectElement kOtherLeaf{"object", ObjectKind::Shape, kAll, Parts::Leaf, Make<CZR_VyrnObjectShape>};
constexpr ObjectElement kOtherGroup{"object_group", ObjectKind::Group,         kAll,
                                    Parts::Leaf,    Make<CZR_VyrnObjectGroup>, OutlineToMember};

const ObjectElement& FindElement(const CZR_VyrnObject& object, Format format) {
  for (const ObjectElement& element : kObjects) {
    if (element.kind == object.GetKind() && HasAny(element.formats, format)) return element;
  }
  return object.GetChildren().empty() ? kOtherLeaf : kOtherGroup;
}

const ObjectElement* FindElement(std::string_view name, Format format) {
  for (const ObjectElement& element : kObjects) {
    if (element.name == name && HasAny(element.formats | element.alsoRead, format)) return &element;
  }
  return name == kOtherGroup.name ? &kOtherGroup : name == kOtherLeaf.name ? &kOtherLeaf : nullptr;
}

bool ShowsSomething(CZR_XmlElement element) {
  return std::ranges::any_of(element.GetChildren(), [](CZR_XmlElement child) {
    return child.GetName() == "path_list" || child.GetName() == "outlines";
  });
}

// The kind of an element that this version does not know is a plain shape, if it has an outline. Null: it has none.
const ObjectElement* KindOf(CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  // Version 5 has finished stones as a plain shape of their holes.
  const bool areStones = element.GetName() == kOtherLeaf.name && !element.GetAttribute("stone_mm").GetText().empty();
  const std::string_view name = areStones ? "shape_rhinestone" : element.GetName();
  if (const ObjectElement* known = FindElement(name, state.format)) return known;
  ++state.leftOut;  // the whole object is left out, or all but its outline
  return ShowsSomething(element) ? &kOtherLeaf : nullptr;
}

void ReadInto(CZR_VyrnObject& object, CZR_XmlElement element, const ObjectElement& kind, CZR_VyrnVyrpState& state);

// A member is put into its group before it is read: groups give their colour to what they take in.
void ReadMember(CZR_VyrnObject& parent, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  const ObjectElement* const kind = KindOf(element, state);
  if (kind) ReadInto(*parent.AddChild(kind->make()), element, *kind, state);
}

// Reads an element inside an object's: a part of the object, such as its matrix, or its members. `parts`: those that
// objects of this kind have.
void ReadPart(CZR_VyrnObject& object, CZR_XmlElement element, Parts parts, CZR_VyrnVyrpState& state) {
  const std::string_view name = element.GetName();
  for (const PartElement& part : kParts) {
    if (part.name != name || !HasAny(part.formats | part.alsoRead, state.format)) continue;
    if (HasAny(parts, part.part) && !part.read(object, element, state)) ++state.leftOut;
    return;
  }
  if (object.GetKind() == ObjectKind::Glyph && std::ranges::count(kOfLetters, name) > 0) return;
  if (object.IsText()) {
    if (name == "glyph") return ReadMember(object, element, state);
  } else if (object.IsGroup()) {
    if (name == "objects") return ZR_ReadObjects(object, element, state);
    // An older form: members without a list.
    if (FindElement(name, state.format)) return ReadMember(object, element, state);
  }
  if (std::ranges::find(kPassedOver, name) == std::end(kPassedOver)) ++state.leftOut;
}

void ReadInto(CZR_VyrnObject& object, CZR_XmlElement element, const ObjectElement& kind, CZR_VyrnVyrpState& state) {
  FieldReader fields(element, state.format);
  ZR_ReadObjectAttributes(object, fields, state);
  if (object.GetKind() == ObjectKind::Canvas) {
    static_cast<CZR_VyrnObjectCanvas&>(object).SetCanvasPath(fields.Find("srcpath").GetPath());
  }
  for (const CZR_XmlElement child : element.GetChildren()) ReadPart(object, child, kind.parts, state);
  if (CZR_VyrnObjectImage* const image = ZR_AsImage(object)) ZR_ReadImage(*image, fields, state);
  if (kind.finish) kind.finish(object, element, state);
}

void WriteParts(const CZR_VyrnObject& object, Parts parts, FieldWriter& fields) {
  for (const PartElement& part : kParts) {
    if (HasAny(parts, part.part) && fields.Has(part.formats)) part.write(object, fields);
  }
}

}  // namespace

void ZR_WriteObjectRecords(const CZR_VyrnObject& object, FieldWriter& fields) {
  WriteParts(object, Parts::Look | Parts::CutPreset, fields);
}

void ZR_WriteObject(const CZR_VyrnObject& object, FieldWriter& fields) {
  if (fields.onObject) fields.onObject();
  if (object.GetKind() == ObjectKind::Stones && ZR_GetEffectLook(object) == EffectLook::Stones && !fields.IsExact()) {
    // Finished stones go into files as a plain shape of their holes. An effect that lays other stones would then lay
    // them along these holes, so its result is written.
    const ObjectPtr result = object.Duplicate(DuplicateFlags::Geometry | DuplicateFlags::KeepId);
    result->ApplyEffects();
    return ZR_WriteObject(*result, fields);
  }
  const ObjectElement& element = FindElement(object, fields.GetFormat());
  if (element.write) return element.write(object, fields);
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<").WriteText(element.name).WriteText(" ");
  if (const CZR_VyrnObjectImage* const image = ZR_AsImage(object)) ZR_WriteImage(*image, fields);
  ZR_WriteObjectAttributes(object, fields);
  if (object.GetKind() == ObjectKind::Canvas && fields.Has(kFrom5)) {
    fields("srcpath", static_cast<const CZR_VyrnObjectCanvas&>(object).GetCanvasPath());
  }
  ZR_WriteStartLength(object, fields);
  ZR_WriteShapeRhinestone(object, fields);
  writer.WriteText(" >\n");
  WriteParts(object, element.parts, fields);
  const bool listed = HasAny(element.parts, Parts::Objects);
  if (listed) writer.WriteText("<objects>\n");
  ZR_WriteChildren(object, fields);
  if (listed) writer.WriteText("</objects>\n");
  writer.WriteText("</").WriteText(element.name).WriteText(">\n");
}

void ZR_WriteChildren(const CZR_VyrnObject& object, FieldWriter& fields) {
  if (!fields.IsExact()) {  // one after the other: the pictures of all need not be in memory together
    for (const ObjectPtr& child : object.GetChildren()) ZR_WriteObject(*child, fields);
    return;
  }
  ZR_WriteInParallel(fields.GetWriter(), object.GetChildren().size(), [&](CZR_XmlWriter& writer, std::size_t i) {
    FieldWriter part(writer, fields);
    ZR_WriteObject(*object.GetChild(i), part);
  });
}

ObjectPtr ZR_ReadObject(CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  const ObjectElement* const kind = KindOf(element, state);
  if (!kind) return nullptr;
  ObjectPtr object = kind->make();
  ReadInto(*object, element, *kind, state);
  return object;
}

void ZR_ReadObjects(CZR_VyrnObject& parent, CZR_XmlElement list, CZR_VyrnVyrpState& state) {
  XmlStream::TakeChildren(list, [&](CZR_XmlElement element) {
    if (!parent.IsRoot()) return ReadMember(parent, element, state);
    // The object is read before it is added, as a page lists its objects by their ids.
    if (ObjectPtr object = ZR_ReadObject(element, state)) parent.AddChild(std::move(object));
  });
}
