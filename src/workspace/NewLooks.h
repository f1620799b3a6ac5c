// What new objects look like: as the user last made a shape, or a text, in this project.
#pragma once

#include <vector>

class CZR_VyrnObject;
class CZR_VyrnWorkspaceUI;

// Those that take what the user gives now: of the selected kinds or, without a selection, of what the tool makes.
std::vector<CZR_VyrnObject*> ZR_GetNewLooks(CZR_VyrnWorkspaceUI& workspace);
