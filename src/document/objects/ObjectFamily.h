// Where an object stands in the tree of its page.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

CZR_VyrnObject& ZR_GetTopObject(CZR_VyrnObject& object);               // below the root; itself when nothing is between
CZR_VyrnObject* ZR_GetTopAncestor(const CZR_VyrnObject& object);       // below the root; null: there is none
CZR_VyrnObject* ZR_GetTopGroupAncestor(const CZR_VyrnObject& object);  // that one, when the parent is a group
CZR_VyrnObject* ZR_GetFolderAncestor(const CZR_VyrnObject& object);
// A drawing from a file or the library, in the folder or group that it came as; no longer when it is taken apart.
bool ZR_IsFromFile(const CZR_VyrnObject& container);
CZR_VyrnObject* ZR_GetDrawing(CZR_VyrnObject& part);  // such a one, also itself; null: it is in none
long ZR_GetDepth(const CZR_VyrnObject& object);       // 0: below the root
bool ZR_Contains(const CZR_VyrnObject& object, const CZR_VyrnObject& other);  // at any depth
// Adds those that have no children.
void ZR_CollectLeaves(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& leaves, bool visibleOnly,
                      bool unlockedOnly);
// Those below the root that hold the objects, each once.
std::vector<CZR_VyrnObject*> ZR_GetTopObjects(std::span<CZR_VyrnObject* const> objects);

ObjectPtr ZR_RemoveFromParent(CZR_VyrnObject& object, Leaving how = Leaving::InPlace);  // null: it has no parent
void ZR_Restack(CZR_VyrnObject& object, Stacking how);                                  // among its siblings
