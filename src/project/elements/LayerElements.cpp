#include "project/elements/LayerElements.h"

#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectGroupPath.h"
#include "project/elements/Geometry.h"
#include "project/elements/ObjectTree.h"
#include "project/elements/TextElements.h"

namespace {

using enum Format;

struct Layer {
  CZR_String name{};
  CZR_Color color{};
  bool visible = true, locked = false, expanded = false;
};

template <class Fields, class Properties>
void LayerFields(Fields& fields, Properties& layer) {
  fields("name", layer.name);
  fields("color", Packed(layer.color));
  fields("visible", layer.visible);
  fields("locked", layer.locked);
  fields("expanded", layer.expanded);
}

bool HoldsLayers(const CZR_VyrnObject& object) { return object.IsGroup() && !object.IsText(); }
bool IsGroupElement(CZR_XmlElement element) {
  return element.GetName() == "group" || element.GetName() == "group_path";
}

// A layer for each object. What holds others is a folder, in which a group names its members.
void WriteLayer(const CZR_VyrnObject& object, FieldWriter& fields) {
  CZR_XmlWriter& writer = fields.GetWriter();
  const std::string_view tag = HoldsLayers(object) ? "layer_folder" : "layer";
  const Layer layer{object.GetOwn(Attributes::Name), object.GetOwn(Attributes::LayerColor), object.IsVisible(),
                    object.IsLocked(), object.GetOwn(Attributes::Expanded)};
  writer.WriteText("<").WriteText(tag);
  LayerFields(fields, layer);
  writer.WriteText(" >\n<objects>\n");
  if (!HoldsLayers(object)) {
    ZR_WriteObject(object, fields);
  } else if (object.GetKind() != ObjectKind::Folder) {
    const std::string_view group = object.GetKind() == ObjectKind::GroupPath ? "group_path" : "group";
    writer.WriteText("<").WriteText(group);
    fields("id", object.GetId());
    ZR_WriteStartLength(object, fields);
    writer.WriteText(" >\n");
    ZR_WriteTransform(object, fields);
    for (const ObjectPtr& child : object.GetChildren()) {
      writer.WriteText(child->IsGroup() ? "<obj_group" : "<obj");
      fields("id", child->GetId());
      writer.WriteText(" />\n");
    }
    writer.WriteText("</").WriteText(group).WriteText(">\n");
  }
  writer.WriteText("</objects>\n");
  if (HoldsLayers(object)) {
    writer.WriteText("<layers>\n");
    for (const ObjectPtr& child : object.GetChildren()) WriteLayer(*child, fields);
    writer.WriteText("</layers>\n");
  }
  writer.WriteText("</").WriteText(tag).WriteText(">\n");
}

// Layers are no objects: what they hold takes their properties.
class LayerReader {
 public:
  explicit LayerReader(CZR_VyrnVyrpState& state) : m_state(state) {}

  void ReadList(CZR_VyrnObject& parent, CZR_XmlElement layers) {
    for (const CZR_XmlElement layer : layers.GetChildren()) {
      if (layer.GetName() == "layer") ReadLayer(parent, layer);
      if (layer.GetName() == "layer_folder") ReadFolder(parent, layer);
    }
  }

  // A group, and whom it names as its members.
  ObjectPtr ReadGroup(CZR_XmlElement element, std::vector<std::int64_t>& members) {
    const bool hasPath = element.GetName() == "group_path";
    ObjectPtr group = hasPath ? std::make_unique<CZR_VyrnObjectGroupPath>() : std::make_unique<CZR_VyrnObjectGroup>();
    if (m_state.format == V2) m_state.TakeId(*group, element.GetAttribute("id").GetLong());
    if (hasPath) m_pathGroups[group->GetId()] = element;
    for (const CZR_XmlElement child : element.GetChildren()) {
      const std::string_view name = child.GetName();
      if (name == "transform") ZR_ReadTransform(*group, child, m_state.format);
      if (name == "obj" || name == "obj_group") members.push_back(child.GetAttribute("id").GetLong());
    }
    return group;
  }

  // When their members are in them.
  void ReadStartLengths(CZR_VyrnObject& root) {
    root.Walk([this](CZR_VyrnObject& object) {
      const auto element = m_pathGroups.find(object.GetId());
      if (element != m_pathGroups.end()) ZR_ReadStartLength(object, element->second, m_state);
    });
  }

 private:
  Layer ReadProperties(CZR_XmlElement element) const {
    Layer layer;
    FieldReader fields(element, m_state.format);
    LayerFields(fields, layer);
    return layer;
  }

  static void Apply(const Layer& layer, CZR_VyrnObject& object) {
    object.SetName(layer.name);
    object.SetLayerColor(layer.color);
    object.SetLocked(layer.locked);
    object.SetVisible(layer.visible);
  }

  void ReadLayer(CZR_VyrnObject& parent, CZR_XmlElement element) {
    const Layer layer = ReadProperties(element);
    for (const CZR_XmlElement list : element.GetChildren()) {
      if (list.GetName() != "objects") continue;
      for (const CZR_XmlElement child : list.GetChildren()) {
        ObjectPtr object = ZR_ReadObject(child, m_state);
        if (!object) continue;
        Apply(layer, *object);
        Place(parent, std::move(object));
      }
    }
  }

  // It stands for a group or a folder, which its own objects say; what is in it comes from the layers within.
  void ReadFolder(CZR_VyrnObject& parent, CZR_XmlElement element) {
    const Layer layer = ReadProperties(element);
    ObjectPtr folder;
    for (const CZR_XmlElement child : element.GetChildren()) {
      if (child.GetName() == "objects" && !folder) folder = ReadFolderObject(child);
    }
    if (!folder) folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
    bool hasLayers = false;
    for (const CZR_XmlElement child : element.GetChildren()) {
      if (child.GetName() != "layers") continue;
      hasLayers = true;
      ReadList(*folder, child);
    }
    if (!hasLayers) return Forget(*folder);
    Apply(layer, *folder);
    folder->SetExpanded(layer.expanded);
    Place(parent, std::move(folder));
  }

  // A folder is dropped: its groups wait for no members.
  void Forget(const CZR_VyrnObject& folder) {
    for (const ObjectPtr& group : folder.GetChildren()) m_byId.erase(group->GetId());
  }

  ObjectPtr ReadFolderObject(CZR_XmlElement list) {
    if (m_state.format != V2) {
      std::vector<std::int64_t> members;  // all that the layers within hold
      for (const CZR_XmlElement child : list.GetChildren()) {
        if (IsGroupElement(child)) return ReadGroup(child, members);
      }
      return nullptr;
    }
    auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
    for (const CZR_XmlElement child : list.GetChildren()) {
      if (IsGroupElement(child)) {
        std::vector<std::int64_t> members;
        CZR_VyrnObject* const group = folder->AddChild(ReadGroup(child, members));
        for (const std::int64_t member : members) m_groups[member] = group->GetId();
        m_byId[group->GetId()] = group;
      } else if (ObjectPtr object = ZR_ReadObject(child, m_state)) {
        folder->AddChild(std::move(object));
      }
    }
    return folder;
  }

  // The group that waits for the object, unless it lies within the object itself.
  CZR_VyrnObject* TakeGroupOf(const CZR_VyrnObject& object) {
    const auto found = m_groups.find(m_state.GetIdInFile(object));
    if (found == m_groups.end()) return nullptr;
    CZR_VyrnObject* const group = m_byId[found->second];
    m_groups.erase(found);
    return !group || group == &object || object.ContainsDescendant(*group) ? nullptr : group;
  }

  void Place(CZR_VyrnObject& parent, ObjectPtr object) {
    if (CZR_VyrnObject* group = TakeGroupOf(*object)) {
      group->AddChild(std::move(object));
      return;
    }
    // A group that is a member of another one comes in a folder of its own.
    CZR_VyrnObject* const first = object->GetKind() == ObjectKind::Folder ? object->GetChild(0) : nullptr;
    if (CZR_VyrnObject* group = first ? TakeGroupOf(*first) : nullptr; group && !object->ContainsDescendant(*group)) {
      group->AddChild(object->RemoveChild(*first, Leaving::WithOwnMatrix));
      if (object->GetChildren().empty()) return;
    }
    parent.AddChild(std::move(object));
  }

  CZR_VyrnVyrpState& m_state;
  std::unordered_map<std::int64_t, std::int64_t> m_groups;  // by the ids of members that are still to come
  std::unordered_map<std::int64_t, CZR_VyrnObject*> m_byId;
  std::unordered_map<std::int64_t, CZR_XmlElement> m_pathGroups;
};

}  // namespace

void ZR_WriteLayers(const CZR_VyrnPage& page, FieldWriter& fields) {
  fields.GetWriter().WriteText("<layers current=\"0\" >\n");
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) WriteLayer(*object, fields);
  fields.GetWriter().WriteText("</layers>\n");
}

void ZR_ReadLayers(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  // Detached, so that the page sees each object once, in its place.
  CZR_VyrnObjectRoot root;
  LayerReader reader(state);
  reader.ReadList(root, element);
  reader.ReadStartLengths(root);
  for (ObjectPtr& object : root.RemoveAllChildren(Leaving::WithOwnMatrix)) page.GetRoot().AddChild(std::move(object));
}

void ZR_ReadGroupList(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "group") continue;
    std::vector<std::int64_t> members;
    ObjectPtr group = LayerReader(state).ReadGroup(child, members);
    for (const std::int64_t id : members) {
      CZR_VyrnObject* const member = page.FindObjectBySerial(state.GetTakenId(id));
      if (member && member->GetParent()) group->AddChild(member->RemoveFromParent(Leaving::WithOwnMatrix));
    }
    if (!group->GetChildren().empty()) page.GetRoot().AddChild(std::move(group));
  }
}
