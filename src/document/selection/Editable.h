// Lists the objects that tools may change. Groups and folders count by what they hold, without
// locked and hidden objects.
#pragma once

#include <span>
#include <vector>

class CZR_VyrnObject;

std::vector<CZR_VyrnObject*> ZR_GetEditable(std::span<CZR_VyrnObject* const> objects);  // a text counts as one
// Lists the objects whose nodes can be edited: shapes, and paths that carry texts.
std::vector<CZR_VyrnObject*> ZR_GetNodeObjects(std::span<CZR_VyrnObject* const> objects);

// True if one of the objects is to keep its proportions: then all are scaled in proportion, since letters in a frame
// must not be squeezed with it.
bool ZR_KeepProportions(std::span<CZR_VyrnObject* const> objects);
