// What is done to a page's selected objects as a whole: groups, clipping groups, what is hidden and locked. The caller
// has an edit open. False: there was nothing to do.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

// A folder, as which every design is imported, stands for what is shown in it while nothing else is selected.
std::vector<CZR_VyrnObject*> ZR_OpenOnlyFolder(std::span<CZR_VyrnObject* const> selected);

bool ZR_GroupSelection(CZR_VyrnPage& page);  // where the backmost one was; the group is selected afterwards
bool ZR_CanUngroupSelection(const CZR_VyrnPage& page);
bool ZR_UngroupSelection(CZR_VyrnPage& page);
// One group of several members becomes the clipping group itself.
bool ZR_ClipSelection(CZR_VyrnPage& page, ClipMode mode);
bool ZR_ReleaseClips(CZR_VyrnPage& page);

void ZR_SetAllVisible(CZR_VyrnPage& page, bool visible);  // also in groups and folders
void ZR_SetAllLocked(CZR_VyrnPage& page, bool locked);
