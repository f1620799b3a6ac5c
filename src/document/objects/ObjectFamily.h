// Where an object stands in the tree of its page.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

CZR_VyrnObject& ZR_GetTopObject(CZR_VyrnObject& object);  // that lies directly in the root; perhaps the object itself
CZR_VyrnObject* ZR_GetTopAncestor(const CZR_VyrnObject& object);  // that lies directly in the root; null: there is none
CZR_VyrnObject* ZR_GetTopGroupAncestor(const CZR_VyrnObject& object);  // the same, if the parent is a group
CZR_VyrnObject* ZR_GetFolderAncestor(const CZR_VyrnObject& object);  // the nearest folder above it; null: there is none
// True for a folder or group that came from a file or the library as one drawing, until it is taken apart.
bool ZR_IsFromFile(const CZR_VyrnObject& container);
CZR_VyrnObject* ZR_GetDrawing(CZR_VyrnObject& part);  // the drawing that the part is in, or is; null: none
long ZR_GetDepth(const CZR_VyrnObject& object);       // 0: directly in the root
bool ZR_Contains(const CZR_VyrnObject& object, const CZR_VyrnObject& other);  // at any depth below it
// Adds the objects that have no children.
void ZR_CollectLeaves(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& leaves, bool visibleOnly,
                      bool unlockedOnly);
// Gives the objects directly in the root that contain these, each once.
std::vector<CZR_VyrnObject*> ZR_GetTopObjects(std::span<CZR_VyrnObject* const> objects);

ObjectPtr ZR_RemoveFromParent(CZR_VyrnObject& object, Leaving how = Leaving::InPlace);  // null: it has no parent
void ZR_Restack(CZR_VyrnObject& object, Stacking how);                                  // among its siblings
