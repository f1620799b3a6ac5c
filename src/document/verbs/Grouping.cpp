#include "document/verbs/Grouping.h"

#include <algorithm>
#include <iterator>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/VyrnObjectList.h"

std::vector<CZR_VyrnObject*> ZR_OpenOnlyFolder(std::span<CZR_VyrnObject* const> selected) {
  std::vector<CZR_VyrnObject*> objects(selected.begin(), selected.end());
  while (objects.size() == 1 && objects.front()->GetKind() == ObjectKind::Folder) {
    const CZR_VyrnObject& folder = *objects.front();
    objects.clear();
    for (const ObjectPtr& member : folder.GetChildren())
      if (member->IsVisible() && !member->IsLocked()) objects.push_back(member.get());
  }
  return objects;
}

// Sorted from the back; what is selected afterwards is up to the caller.
static CZR_VyrnObjectList TakeSelection(CZR_VyrnPage& page) {
  CZR_VyrnSelection& selection = page.GetSelection();
  selection.SortByPageOrder();
  const CZR_VyrnObjectList objects(selection.GetObjects().begin(), selection.GetObjects().end());
  selection.Clear();
  return objects;
}

// Whether their group would lie, or hold others, deeper than a saved project can be read again.
static bool WouldBeTooDeep(const CZR_VyrnObjectList& objects) {
  // Each group takes an element for itself and one for its members, and readers take 2,000 levels.
  constexpr long kDeepest = 900;
  long levels = 0;
  for (const CZR_VyrnObject* top : objects) {
    top->Walk([&levels, above = ZR_GetDepth(*top)](const CZR_VyrnObject& object) {
      if (!object.GetChildren().empty()) levels = std::max(levels, ZR_GetDepth(object) - above + 1);
    });
  }
  return ZR_GetDepth(*objects.front()) + levels >= kDeepest;
}

static CZR_VyrnObject* Group(CZR_VyrnPage& page, CZR_VyrnObjectList& objects) {
  if (objects.size() < 2 || WouldBeTooDeep(objects)) return nullptr;
  CZR_VyrnObject& parent = *objects.front()->GetParent();
  const std::size_t place = *parent.IndexOfChild(*objects.front());  // the first object is the hindmost
  CZR_VyrnObjectList formerParents;
  ZR_ForEachParent(objects, [&](CZR_VyrnObject& former, auto) { formerParents.push_back(&former); });
  CZR_VyrnObject* const group = parent.InsertChild(objects.Group(Leaving::ToReturn), place);
  // The members have taken the matrices of all groups above them along, which must not act once more.
  const CZR_Matrix above = group->GetAncestorMatrix();
  if (!above.IsIdentity()) group->Transform(above.GetInverse(), TransformFlags::Store);
  // Groups that have lost all members to the new one are deleted. Folders stay.
  std::erase_if(formerParents, [](const CZR_VyrnObject* former) {
    return former->GetKind() != ObjectKind::Group || !former->GetChildren().empty();
  });
  page.DeleteObjects(formerParents);
  return group;
}

bool ZR_GroupSelection(CZR_VyrnPage& page) {
  const CZR_VyrnObjectList selected = TakeSelection(page);
  const std::vector<CZR_VyrnObject*> members = ZR_OpenOnlyFolder(selected);
  CZR_VyrnObjectList objects(members.begin(), members.end());
  CZR_VyrnObject* const group = Group(page, objects);
  if (group) {
    page.GetSelection().Add(*group);
  } else {
    page.GetSelection().Add(selected);
  }
  return group;
}

// Adds the groups to dissolve. Imported designs are folders: a folder stays, and the groups in it are dissolved, but
// not clipping ones, which would show what they hide. Those are dissolved only if they are selected themselves.
static void FindGroups(CZR_VyrnObject& selected, CZR_VyrnObjectList& groups) {
  if (selected.GetKind() != ObjectKind::Folder) {
    if (selected.IsGroup()) groups.push_back(&selected);
    return;
  }
  selected.Walk([&groups](CZR_VyrnObject& object) {
    if (!object.IsVisible() || object.IsLocked()) return false;
    if (object.GetKind() == ObjectKind::Group && !ZR_IsClipping(object)) groups.push_back(&object);
    return object.GetKind() == ObjectKind::Folder;
  });
}

bool ZR_CanUngroupSelection(const CZR_VyrnPage& page) {
  CZR_VyrnObjectList groups;
  for (CZR_VyrnObject* const object : page.GetSelection().GetObjects()) {
    if (ZR_IsFromFile(*object)) return true;
    if (groups.empty() && object->GetKind() == ObjectKind::Folder) FindGroups(*object, groups);
  }
  return !groups.empty() || page.GetSelection().HasGroupOrText();
}

// The folder of an imported design forgets the file that it came from, so that its parts are no longer selected and
// nested as one object.
bool ZR_UngroupSelection(CZR_VyrnPage& page) {
  CZR_VyrnObjectList groups;
  std::vector<CZR_VyrnObject*> parts;
  bool takesApart = false;
  for (CZR_VyrnObject* const object : TakeSelection(page)) {
    const std::size_t groupsBefore = groups.size();
    FindGroups(*object, groups);
    if (!ZR_IsFromFile(*object)) continue;
    takesApart = true;
    object->SetLibrary({});
    const bool hasGroups = groups.size() > groupsBefore;
    if (!hasGroups) std::ranges::copy(ZR_OpenOnlyFolder({&object, 1}), std::back_inserter(parts));
  }
  groups.Ungroup();
  page.GetSelection().Add(parts);
  return takesApart || !groups.empty();
}

static void SetClip(CZR_VyrnObject& group, ClipMode mode, const char* name) {
  group.SetClipMode(mode);
  if (name) group.SetName(name);
}

bool ZR_ClipSelection(CZR_VyrnPage& page, ClipMode mode) {
  CZR_VyrnObjectList objects = TakeSelection(page);
  CZR_VyrnObject* group = nullptr;
  if (objects.size() == 1 && objects[0]->GetKind() == ObjectKind::Group && objects[0]->GetChildren().size() > 1) {
    group = objects[0];
  } else {
    group = Group(page, objects);
  }
  if (!group) return false;
  SetClip(*group, mode, mode == ClipMode::Path ? "<ClipPath>" : "<ClipMask>");
  page.GetSelection().Add(*group);
  return true;
}

bool ZR_ReleaseClips(CZR_VyrnPage& page) {
  bool released = false;
  for (CZR_VyrnObject* object : page.GetSelection().GetObjects()) {
    if (object->GetClipMode().value == ClipMode::None) continue;
    const CZR_String name = object->GetName().value;
    const bool isNamedForIt = name.starts_with("<ClipPath>") || name.starts_with("<ClipMask>");  // or a copy: "… (1)"
    SetClip(*object, ClipMode::None, isNamedForIt ? "<Group>" : nullptr);
    released = true;
  }
  return released;
}

// The root is only ever shown and unlocked: if it were hidden or locked, new objects would be, too.
template <auto kSet>
static void SetAll(CZR_VyrnPage& page, bool value, bool usual) {
  if (value == usual)
    (page.GetRoot().*kSet)(value);
  else
    page.GetSelection().Clear();  // neither hidden nor locked objects are selected
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) (*object.*kSet)(value);
}

void ZR_SetAllVisible(CZR_VyrnPage& page, bool visible) { SetAll<&CZR_VyrnObject::SetVisible>(page, visible, true); }
void ZR_SetAllLocked(CZR_VyrnPage& page, bool locked) { SetAll<&CZR_VyrnObject::SetLocked>(page, locked, false); }
