// Groups, clips, hides and locks the selected objects of a page. The caller has an edit open. False:
// there was nothing to do.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

// If only a folder is selected, gives the visible objects in it, or else `selected` itself: each imported design is a
// folder, and people mean what they see of it.
std::vector<CZR_VyrnObject*> ZR_OpenOnlyFolder(std::span<CZR_VyrnObject* const> selected);

bool ZR_GroupSelection(CZR_VyrnPage& page);  // the group takes the place of the backmost object, and is selected
bool ZR_CanUngroupSelection(const CZR_VyrnPage& page);
bool ZR_UngroupSelection(CZR_VyrnPage& page);
// A single selected group of several members becomes a clipping group itself.
bool ZR_ClipSelection(CZR_VyrnPage& page, ClipMode mode);
bool ZR_ReleaseClips(CZR_VyrnPage& page);

void ZR_SetAllVisible(CZR_VyrnPage& page, bool visible);  // also within groups and folders
void ZR_SetAllLocked(CZR_VyrnPage& page, bool locked);
