#include "document/objects/ObjectFamily.h"

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"

bool ZR_Contains(const CZR_VyrnObject& object, const CZR_VyrnObject& other) {
  for (const CZR_VyrnObject* above = other.GetParent(); above; above = above->GetParent()) {
    if (above == &object) return true;
  }
  return false;
}

CZR_VyrnObject& ZR_GetTopObject(CZR_VyrnObject& object) {
  CZR_VyrnObject* top = &object;
  while (top->GetParent() && !top->GetParent()->IsRoot()) top = top->GetParent();
  return *top;
}

CZR_VyrnObject* ZR_GetTopAncestor(const CZR_VyrnObject& object) {
  if (!object.GetParent() || object.GetParent()->IsRoot()) return nullptr;
  return &ZR_GetTopObject(*object.GetParent());
}

CZR_VyrnObject* ZR_GetTopGroupAncestor(const CZR_VyrnObject& object) {
  return object.GetParent() && object.GetParent()->IsGroup() ? ZR_GetTopAncestor(object) : nullptr;
}

CZR_VyrnObject* ZR_GetFolderAncestor(const CZR_VyrnObject& object) {
  CZR_VyrnObject* above = object.GetParent();
  while (above && above->GetKind() != ObjectKind::Folder) above = above->GetParent();
  return above;
}

bool ZR_IsFromFile(const CZR_VyrnObject& container) {
  return container.IsContainer() && !ZR_IsClipping(container) && !container.GetOwn(Attributes::Library).empty();
}

CZR_VyrnObject* ZR_GetDrawing(CZR_VyrnObject& part) {
  CZR_VyrnObject* above = &part;
  while (above && !ZR_IsFromFile(*above)) above = above->GetParent();
  return above;
}

long ZR_GetDepth(const CZR_VyrnObject& object) {
  long depth = 0;
  for (const CZR_VyrnObject* above = object.GetParent(); above && !above->IsRoot(); above = above->GetParent()) ++depth;
  return depth;
}

void ZR_CollectLeaves(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& leaves, bool visibleOnly,
                      bool unlockedOnly) {
  object.Walk([&](CZR_VyrnObject& each) {
    if (visibleOnly && !each.IsVisible()) return false;
    if (each.GetChildren().empty() && !(unlockedOnly && each.IsLocked())) leaves.push_back(&each);
    return true;
  });
}

ObjectPtr ZR_RemoveFromParent(CZR_VyrnObject& object, Leaving how) {
  return object.GetParent() ? object.GetParent()->RemoveChild(object, how) : nullptr;
}

std::vector<CZR_VyrnObject*> ZR_GetTopObjects(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CZR_VyrnObject*> tops;
  tops.reserve(objects.size());
  for (CZR_VyrnObject* object : objects) {
    CZR_VyrnObject& top = ZR_GetTopObject(*object);
    if (!top.IsMarked()) tops.push_back(&top);
    top.SetMarked(true);
  }
  for (CZR_VyrnObject* top : tops) top->SetMarked(false);
  return tops;
}

void ZR_Restack(CZR_VyrnObject& object, Stacking how) {
  CZR_VyrnObject* const itself[] = {&object};
  if (object.GetParent()) object.GetParent()->Restack(itself, how);
}
