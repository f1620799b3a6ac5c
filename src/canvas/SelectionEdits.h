// Edits of the current page's selection that tools and menus call alike. Each is one step in the history; false:
// nothing has changed.
#pragma once

#include "canvas/TransformTracking.h"

class CZR_VyrnDocument;

bool ZR_DeleteSelection(CZR_VyrnDocument& document);
bool ZR_NudgeSelection(CZR_VyrnDocument& document, Point inches);
bool ZR_DeleteSelectedNodes(CZR_VyrnDocument& document);  // and objects of which nothing is left

enum class Transformed { Selection, Copies };  // Copies: the selection stays, and its copies are selected
bool ZR_TransformSelection(CZR_VyrnDocument& document, const TrackedStep& step, TextId name, Transformed which);
