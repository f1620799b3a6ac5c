#include "document/undo/PropertyItems.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

#include "core/xml/XmlParts.h"
#include "core/xml/XmlStream.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/VyrnGradient.h"

namespace {

// Gradients, pens, patterns, presets and effects: values that a codec writes.
template <class T>
constexpr bool kIsRecord = std::is_convertible_v<std::nullptr_t, T> && !std::is_same_v<T, CZR_String>;

ObjectPtr HoldAttributes(const CZR_VyrnObject& object) {
  auto holder = std::make_unique<CZR_VyrnObjectShape>();
  ZR_ForEachAttribute([&](const auto& attribute) { holder->SetOwn(attribute, object.GetOwn(attribute)); });
  return holder;
}

template <class T>
void WriteValue(CZR_XmlWriter& writer, std::string_view name, const T& value) {
  if constexpr (std::is_same_v<T, CZR_Color>) {
    ZR_WriteExactColor(writer, name, value);
  } else if constexpr (std::is_same_v<T, PivotPoint>) {
    ZR_WritePivot(writer, name, value);
  } else if constexpr (std::is_enum_v<T>) {
    writer.WriteAttribute(name, int(value));
  } else {
    writer.WriteAttribute(name, value);
  }
}

template <class T>
T ReadValue(const CZR_XmlElement& attribute) {
  if constexpr (std::is_same_v<T, CZR_Color>) {
    return ZR_ReadExactColor(attribute);
  } else if constexpr (std::is_same_v<T, PivotPoint>) {
    return ZR_ReadPivot(attribute);
  } else if constexpr (std::is_same_v<T, CZR_String>) {
    return attribute.GetText();
  } else if constexpr (std::is_same_v<T, bool>) {
    return attribute.GetBool();
  } else if constexpr (std::is_same_v<T, double>) {
    return attribute.GetDouble();
  } else {
    return static_cast<T>(attribute.GetLong());
  }
}

// An object that is read again, or copied, has a gradient of its own. All that files have of it counts, also what the
// user does not see.
bool AreSame(const GradientPtr& a, const GradientPtr& b) {
  if (a == b || !a || !b) return a == b;
  const auto all = [](const CZR_VyrnGradient& g) {
    return std::tie(g.m_nType, g.m_base, g.m_applied, g.m_displayed, g.m_mTransform, g.m_mTransform2, g.m_strName,
                    g.GetStops());
  };
  return all(*a) == all(*b);
}

template <class T>
bool AreSame(const T& a, const T& b) {
  return a == b;
}

bool SameAttributes(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  bool same = true;
  ZR_ForEachAttribute([&](const auto& attribute) { same = same && AreSame(a.GetOwn(attribute), b.GetOwn(attribute)); });
  return same;
}

// Whether shadows and patterns must be built anew when the attribute changes.
bool ShapesResults(AttributeId id) {
  return id == AttributeId::Style || id == AttributeId::ShadowType || id == AttributeId::ShadowSize ||
         id == AttributeId::ShadowMiter || id == AttributeId::PatternFill || id == AttributeId::FillRule ||
         id == AttributeId::FillsOpen;
}

}  // namespace

AttributesItem::AttributesItem(const CZR_VyrnPage& page) : m_document(page.GetDocument()), m_page(page.GetNumber()) {}

bool AttributesItem::Record(const CZR_VyrnObject& object) {
  if (!m_recorded.Add(object.GetId())) return false;
  RecordOne(object);
  return true;
}

// Whether an object only holds others: it then has attributes, but nothing else that could be written.
static bool OnlyHolds(const CZR_VyrnObject& object) {
  return object.IsContainer() || object.IsRoot() || object.GetKind() == ObjectKind::GroupPath;
}

void AttributesItem::OnTakenWhole(std::span<CZR_VyrnObject* const> objects) {
  m_recorded.OnTakenWhole(objects);
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([this](const CZR_VyrnObject& each) {
      if (m_recorded.Add(each.GetId()) && OnlyHolds(each)) RecordOne(each);
    });
  }
}

void AttributesItem::RecordOne(const CZR_VyrnObject& object) {
  const std::int64_t id = object.GetId();
  if (m_before.empty() || !SameAttributes(*m_before.back().values, object) || !m_before.back().ids.TakeNext(id)) {
    m_before.push_back({{id, id + 1}, HoldAttributes(object)});
  }
}

void AttributesItem::WriteValues(CZR_XmlWriter& writer, PageCodec& codec, std::string_view name,
                                 const CZR_VyrnObject& values, const CZR_VyrnObject* other) {
  writer.WriteText("<").WriteText(name);
  CZR_String records;
  ZR_ForEachAttribute([&]<class T>(const Attribute<T>& attribute) {
    const T& value = values.GetOwn(attribute);
    if (other && AreSame(value, other->GetOwn(attribute))) return;
    if constexpr (!kIsRecord<T>) {
      WriteValue(writer, attribute.name, value);
    } else if (value) {
      records += attribute.name;
      records += " ";
    } else {
      writer.WriteAttribute(attribute.name, "");  // none
    }
  });
  if (records.empty()) {
    writer.WriteText("/>");
    return;
  }
  writer.WriteAttribute("records", records).WriteText(">");
  // Gradients, pens and other records are written as those of an object that has them all.
  codec.WriteObjectsBegin(*HoldAttributes(values), writer);
  writer.WriteText("</").WriteText(name).WriteText(">");
}

// Objects that were alike before the edit are written together as far as they are alike after it. Gives the id behind
// the last one of them; `end` is behind the last that were alike before.
std::int64_t AttributesItem::FindEndOfRun(CZR_VyrnPage* page, std::int64_t first, std::int64_t end) const {
  const CZR_VyrnObject* const object = page ? page->FindObjectBySerial(first) : nullptr;
  for (std::int64_t next = first + 1; next < end; ++next) {
    const CZR_VyrnObject* const other = page ? page->FindObjectBySerial(next) : nullptr;
    const bool areAlike = object && other ? SameAttributes(*object, *other) : object == other;
    if (!areAlike || m_recorded.MustWrite(first) != m_recorded.MustWrite(next)) return next;
  }
  return end;
}

void AttributesItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  CZR_VyrnPage* const page = m_document.FindPageByNumber(m_page);
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Attributes)).WriteAttribute("pg", m_page);
  writer.WriteText(">\n");
  const auto write = [&](const Before& before, std::int64_t first, std::int64_t end) {
    const CZR_VyrnObject* const object = page ? page->FindObjectBySerial(first) : nullptr;
    // All values before the edit are written if the object was deleted later in it. So they are if another item has
    // recorded the object from the middle of the edit on, since undo first restores that state.
    const bool all = !object || m_recorded.MustWrite(first);
    if (!all && SameAttributes(*before.values, *object)) return;
    writer.WriteText("<o").WriteAttribute("i", first).WriteAttribute("n", end - first).WriteText(">");
    WriteValues(writer, codec, "before", *before.values, all ? nullptr : object);
    if (object) WriteValues(writer, codec, "after", *object, before.values.get());
    writer.WriteText("</o>\n");
  };
  for (const Before& before : m_before) {
    for (std::int64_t first = before.ids.first; first < before.ids.end;) {
      const std::int64_t next = FindEndOfRun(page, first, before.ids.end);
      write(before, first, next);
      first = next;
    }
  }
  writer.WriteText("</item>\n");
}

bool AttributesItem::ReadValues(const CZR_XmlElement& element, PageCodec& codec, Values& values) {
  ObjectPtr records;
  for (const CZR_XmlElement& child : element.GetChildren()) records = codec.ReadObjectOfKind(child.GetName(), child);
  const CZR_String recordNames = element.GetAttribute("records").GetText();
  if (!recordNames.empty() && !records) return false;
  values.holder = std::make_unique<CZR_VyrnObjectShape>();
  ZR_ForEachAttribute([&]<class T>(const Attribute<T>& attribute) {
    const CZR_XmlElement written = element.GetAttribute(attribute.name);
    if constexpr (kIsRecord<T>) {
      const bool isRecord = (" " + recordNames).find(" " + std::string(attribute.name) + " ") != std::string::npos;
      if (!isRecord && !written) return;
      values.holder->SetOwn(attribute, isRecord ? records->GetOwn(attribute) : T{});
    } else {
      if (!written) return;
      values.holder->SetOwn(attribute, ReadValue<T>(written));
    }
    values.changed.push_back(attribute.id);
  });
  return true;
}

bool AttributesItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) {
  m_page = element.GetAttribute("pg").GetLong(-1);
  bool isSound = true;
  XmlStream::TakeChildren(element, [&](CZR_XmlElement each) {
    Change& change = m_changes.emplace_back();
    isSound = isSound && ZR_ReadIds(each, change.id, change.count);
    for (const CZR_XmlElement& side : each.GetChildren()) {
      if (side.GetName() == ZR_NameOfState(direction)) isSound = isSound && ReadValues(side, codec, change.values);
    }
    if (direction == UndoDirection::Undo && !change.values.holder) isSound = false;
  });
  return isSound;
}

void AttributesItem::Apply(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.FindPageByNumber(m_page);
  if (!page) return;
  const auto apply = [this](const Values& values, CZR_VyrnObject& object) {
    ZR_ForEachAttribute([&](const auto& attribute) {
      if (!std::ranges::count(values.changed, attribute.id)) return;
      object.SetOwn(attribute, values.holder->GetOwn(attribute));
      if (object.IsGroup()) return;
      if (ShapesResults(attribute.id)) m_stale.Add(object, StaleResults::Which::All);
      if (attribute.id == AttributeId::Effect || ZR_GetEffectThatFollows(object, attribute.id))
        m_stale.Add(object, StaleResults::Which::Effect);
    });
    if (!object.IsGroup() && !object.GetOwn(Attributes::Effect)) object.RebuildEffects();  // drops the last result
    object.SetModified();
    object.OnBoundsChanged();
  };
  for (const Change& change : m_changes) {
    for (std::int64_t id = change.id; id < change.id + change.count; ++id) {
      CZR_VyrnObject* const object = page->FindObjectBySerial(id);
      if (!object) break;  // all were deleted later in the edit; or the file is damaged, and tells of very many
      apply(change.values, *object);
    }
  }
}

ObjectsItem::ObjectsItem(const CZR_VyrnPage& page) : m_document(page.GetDocument()), m_page(page.GetNumber()) {}

void ObjectsItem::Record(std::span<CZR_VyrnObject* const> objects, PageCodec& codec) {
  std::vector<const CZR_VyrnObject*> wholes;
  for (const CZR_VyrnObject* object : objects) {
    const bool isLetter = object->GetParent() && object->GetParent()->IsText();
    if (isLetter) object = object->GetParent();  // a text is recorded whole
    object->Walk([&](const CZR_VyrnObject& each) {
      if (OnlyHolds(each)) return true;
      if (!m_recorded.Add(each.GetId())) return false;
      m_ids.push_back(each.GetId());
      wholes.push_back(&each);
      return false;
    });
  }
  const auto write = [&](CZR_XmlWriter& writer, std::size_t i) { codec.WriteObjectsBegin(*wholes[i], writer); };
  std::ranges::move(ZR_WriteTexts(wholes.size(), write), std::back_inserter(m_before));
}

void ObjectsItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Objects)).WriteAttribute("pg", m_page);
  writer.WriteText(">\n<before>");
  for (const std::string& before : m_before) writer.WriteText(before);
  writer.WriteText("</before>\n<after>");
  CZR_VyrnPage* const page = m_document.FindPageByNumber(m_page);
  std::vector<const CZR_VyrnObject*> objects;
  for (const std::int64_t id : m_ids) objects.push_back(page ? page->FindObjectBySerial(id) : nullptr);
  ZR_WriteInParallel(writer, objects.size(), [&](CZR_XmlWriter& part, std::size_t i) {
    if (objects[i]) codec.WriteObjectsBegin(*objects[i], part);
  });
  writer.WriteText("</after>\n</item>\n");
}

bool ObjectsItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) {
  m_page = element.GetAttribute("pg").GetLong(-1);
  const auto read = [&codec](CZR_XmlElement each) {
    ObjectPtr object = codec.ReadObjectOfKind(each.GetName(), each);
    return object ? std::move(object) : throw XmlIsDamaged();
  };
  for (const CZR_XmlElement& side : element.GetChildren()) {
    if (side.GetName() != ZR_NameOfState(direction)) {
      XmlStream::Pass(side);
      continue;
    }
    XmlStream::TakeInParallel(
        side, [](std::string_view) { return XmlStream::Wanted::Whole; }, read,
        [this](ObjectPtr object) { m_objects.push_back(std::move(object)); });
  }
  return true;
}

// Puts the objects that were read in place of those that are on the page now.
void ObjectsItem::Apply(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.FindPageByNumber(m_page);
  if (!page) return;
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> replacements;
  std::vector<CZR_VyrnObject*> parents;  // each once
  std::unordered_set<const CZR_VyrnObject*> known;
  for (ObjectPtr& object : m_objects) {
    CZR_VyrnObject* const live = page->FindObjectBySerial(object->GetId());
    if (!live || !live->GetParent()) continue;
    if (known.insert(live->GetParent()).second) parents.push_back(live->GetParent());
    replacements[live] = std::move(object);
  }
  for (CZR_VyrnObject* parent : parents) {  // all children of one at once: there may be very many
    std::vector<CZR_VyrnObject*> leaving;
    std::vector<PlacedChild> arriving;
    for (std::size_t i = 0; i < parent->GetChildren().size(); ++i) {
      const auto replacement = replacements.find(parent->GetChild(i));
      if (replacement == replacements.end()) continue;
      leaving.push_back(parent->GetChild(i));
      arriving.push_back({i, std::move(replacement->second)});
    }
    std::vector<CZR_VyrnObject*> arrived;
    for (const PlacedChild& child : arriving) arrived.push_back(child.object.get());
    parent->RemoveChildren(leaving, Leaving::WithOwnMatrix);
    parent->PutBackChildren(std::move(arriving));
    for (CZR_VyrnObject* object : arrived) {
      object->UpdateTransform();
      m_stale.Add(*object, StaleResults::Which::All);
    }
  }
}
