// What tools may change of some objects: groups and folders by what they hold, without all that is locked or hidden.
#pragma once

#include <span>
#include <vector>

class CZR_VyrnObject;

std::vector<CZR_VyrnObject*> ZR_GetEditable(std::span<CZR_VyrnObject* const> objects);  // texts as a whole
// Those whose nodes are edited: shapes, and the paths that carry texts.
std::vector<CZR_VyrnObject*> ZR_GetNodeObjects(std::span<CZR_VyrnObject* const> objects);

// Whether they are resized in proportion, as one of them is: letters that are squeezed with their frame are worse than
// a frame that keeps its shape with them.
bool ZR_KeepProportions(std::span<CZR_VyrnObject* const> objects);
