#include "project/elements/LayerElements.h"

#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectGroupPath.h"
#include "document/objects/VyrnObjectRoot.h"
#include "project/elements/Geometry.h"
#include "project/elements/ObjectTree.h"
#include "project/elements/TextElements.h"

namespace {

using enum Format;

// Groups name their members by id, so a file can nest them as deeply as it likes. Deeper ones than this could not be
// saved and read again.
constexpr long kDeepest = 200;

long HeightOf(const CZR_VyrnObject& object) {
  long height = 0;
  for (const ObjectPtr& child : object.GetChildren()) height = std::max(height, HeightOf(*child) + 1);
  return height;
}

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

// Writes a layer for each object. Groups and folders become a "layer_folder", with the layers of their members in it. A
// group also lists the ids of its members.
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

// Reads the objects in layers. The layers themselves are dropped: their objects take their names, colours and so on.
class LayerReader {
 public:
  explicit LayerReader(CZR_VyrnVyrpState& state) : m_state(state) {}

  void ReadList(CZR_VyrnObject& parent, CZR_XmlElement layers) {
    for (const CZR_XmlElement layer : layers.GetChildren()) {
      if (layer.GetName() == "layer") ReadLayer(parent, layer);
      if (layer.GetName() == "layer_folder") ReadFolder(parent, layer);
    }
  }

  // Gives a group that is still empty, and the ids of its members.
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

  // Call it when the groups have their members: a start length belongs to the text in the group.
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

  // Reads a layer that stands for a group or a folder. Its <objects> say which; its members come from the layers within
  // it.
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
    if (!hasLayers) {  // such a folder has always been left out
      Forget(*folder);
      return;
    }
    Apply(layer, *folder);
    folder->SetExpanded(layer.expanded);
    Place(parent, std::move(folder));
  }

  // The folder will be deleted, so no member may be put into its groups any more.
  void Forget(const CZR_VyrnObject& folder) {
    for (const ObjectPtr& group : folder.GetChildren()) m_byId.erase(group->GetId());
  }

  // Gives the group that a layer folder stands for, or null if it is a mere folder. In version 2 a layer may hold
  // several groups, whose members lie anywhere in the rest of the file: the groups come in a folder, and `Place` puts
  // the members into them when they are read.
  ObjectPtr ReadFolderObject(CZR_XmlElement list) {
    if (m_state.format != V2) {
      std::vector<std::int64_t> members;  // not needed: they are what the layers within hold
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

  // The group that has named the object as a member. Null: there is none, or it lies within the object itself.
  CZR_VyrnObject* TakeGroupOf(const CZR_VyrnObject& object) {
    const auto found = m_groups.find(m_state.GetIdInFile(object));
    if (found == m_groups.end()) return nullptr;
    CZR_VyrnObject* const group = m_byId[found->second];
    m_groups.erase(found);
    if (!group || group == &object || ZR_Contains(object, *group)) return nullptr;
    if (ZR_GetDepth(*group) + HeightOf(object) < kDeepest) return group;
    ++m_state.leftOut;
    return nullptr;
  }

  // Puts the object into the group that has named it, or else into the parent.
  void Place(CZR_VyrnObject& parent, ObjectPtr object) {
    if (CZR_VyrnObject* group = TakeGroupOf(*object)) {
      group->AddChild(std::move(object));
      return;
    }
    // A group that is a member of another one comes in a folder of its own.
    CZR_VyrnObject* const first = object->GetKind() == ObjectKind::Folder ? object->GetChild(0) : nullptr;
    if (CZR_VyrnObject* group = first ? TakeGroupOf(*first) : nullptr; group && !ZR_Contains(*object, *group)) {
      group->AddChild(object->RemoveChild(*first, Leaving::WithOwnMatrix));
      if (object->GetChildren().empty()) return;
    }
    parent.AddChild(std::move(object));
  }

  CZR_VyrnVyrpState& m_state;
  std::unordered_map<std::int64_t, std::int64_t> m_groups;   // their ids, by the ids of members that are still to come
  std::unordered_map<std::int64_t, CZR_VyrnObject*> m_byId;  // these groups
  std::unordered_map<std::int64_t, CZR_XmlElement> m_pathGroups;  // groups of a text and its path, by their ids
};

// The groups of version 2, which are listed after all layers. A group takes the objects that it names from wherever
// they lie, and may name earlier groups. If several name an object, the last one gets it. `Read` only notes this;
// `Gather` moves the objects, as each parent can then give up all its objects in one pass.
class GroupList {
 public:
  GroupList(CZR_VyrnPage& page, CZR_VyrnVyrpState& state) : m_page(page), m_state(state) {}

  void Read(CZR_XmlElement element) {
    std::vector<std::int64_t> ids;
    Entry entry{LayerReader(m_state).ReadGroup(element, ids)};
    for (const std::int64_t id : ids) {
      const auto [object, height] = Find(m_state.GetTakenId(id));
      if (!object) continue;
      if (height >= kDeepest) {
        ++m_state.leftOut;
        continue;
      }
      entry.members.push_back(object);
      entry.height = std::max(entry.height, height + 1);
      m_claims[object] = {entry.group.get(), height};  // in place of an earlier group's claim
    }
    m_indexById[entry.group->GetId()] = m_entries.size();
    m_entries.push_back(std::move(entry));
  }

  void Gather() {
    // First all objects that are named leave their parents, and are held in their claims. Groups of this list have no
    // parent yet, and are held below.
    std::vector<CZR_VyrnObject*> named;
    for (const auto& [object, claim] : m_claims) named.push_back(object);
    ZR_ForEachParent(std::move(named), [this](CZR_VyrnObject& parent, auto members) {
      for (ObjectPtr& object : parent.RemoveChildren(members, Leaving::WithOwnMatrix)) Hold(std::move(object));
    });
    // Then each group gets its members. It comes before any group that it is a member of itself.
    std::vector<ObjectPtr> outermost;
    for (Entry& entry : m_entries) {
      for (CZR_VyrnObject* member : entry.members) {
        Claim& claim = m_claims[member];
        if (claim.group == entry.group.get() && claim.held) entry.group->AddChild(std::move(claim.held));
      }
      if (entry.group->GetChildren().empty()) continue;
      if (m_claims.contains(entry.group.get()))
        Hold(std::move(entry.group));  // for a later group, which has named it
      else
        outermost.push_back(std::move(entry.group));
    }
    m_page.GetRoot().AddChildren(std::move(outermost));
  }

 private:
  struct Entry {
    ObjectPtr group;
    std::vector<CZR_VyrnObject*> members{};
    long height = 0;  // how many levels of objects are below it
  };
  struct Claim {
    const CZR_VyrnObject* group = nullptr;  // the last that names the object
    long height = 0;                        // of the object
    ObjectPtr held{};                       // the object itself, after it has left its parent
  };

  // An object and its height in the tree; null for a letter, which stays in its text.
  std::pair<CZR_VyrnObject*, long> Find(std::int64_t id) const {
    if (const auto earlier = m_indexById.find(id); earlier != m_indexById.end()) {
      return {m_entries[earlier->second].group.get(), m_entries[earlier->second].height};
    }
    CZR_VyrnObject* const object = m_page.FindObjectBySerial(id);
    if (!object || !object->GetParent() || object->GetParent()->IsText()) return {};
    return {object, m_claims.contains(object) ? m_claims.at(object).height : HeightOf(*object)};
  }

  void Hold(ObjectPtr object) {
    Claim& claim = m_claims[object.get()];
    claim.held = std::move(object);
  }

  CZR_VyrnPage& m_page;
  CZR_VyrnVyrpState& m_state;
  std::vector<Entry> m_entries;
  std::unordered_map<std::int64_t, std::size_t> m_indexById;
  std::unordered_map<CZR_VyrnObject*, Claim> m_claims;
};

}  // namespace

void ZR_WriteLayers(const CZR_VyrnPage& page, FieldWriter& fields) {
  fields.GetWriter().WriteText("<layers current=\"0\" >\n");
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) WriteLayer(*object, fields);
  fields.GetWriter().WriteText("</layers>\n");
}

void ZR_ReadLayers(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  // Read into a root of their own: while they are read, objects move from parent to parent.
  CZR_VyrnObjectRoot root;
  LayerReader reader(state);
  reader.ReadList(root, element);
  reader.ReadStartLengths(root);
  for (ObjectPtr& object : root.RemoveAllChildren(Leaving::WithOwnMatrix)) page.GetRoot().AddChild(std::move(object));
}

void ZR_ReadGroupList(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  GroupList list(page, state);
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() == "group") list.Read(child);
  }
  list.Gather();
}
