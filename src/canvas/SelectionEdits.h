// Edits of the current page's selection that tools and menus call alike. Each is one step in the history; false:
// nothing has changed.
#pragma once

#include <functional>

#include "canvas/TransformTracking.h"
#include "core/Code.h"
#include "geometry/VyrnPathPoint.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;
class CZR_VyrnSelection;

bool ZR_DeleteSelection(CZR_VyrnDocument& document);
bool ZR_NudgeSelection(CZR_VyrnDocument& document, Point inches);
double ZR_GetArrowStep(const CZR_VyrnDocument& document);                     // inches: of the arrow keys
double ZR_GetNodeStep(const CZR_VyrnDocument& document, unsigned modifiers);  // of nodes: a tenth, unless with Shift

// Moves, adds or deletes nodes, by `edit`, in the outlines that are seen. An object whose style shows a shadow layer
// (an outline that is grown from its own) gets the edited layer as its own outline, and the plain style. Effects are
// built anew.
bool ZR_EditOutlines(CZR_VyrnDocument& document, TextId name, std::span<CZR_VyrnObject* const> objects,
                     const std::function<void()>& edit);
std::optional<NodeType> ZR_GetNodeTypeOf(Code command);  // into which the command converts nodes; none: another command
bool ZR_ConvertSelectedNodes(CZR_VyrnDocument& document, NodeType type);
bool ZR_DeleteSelectedNodes(CZR_VyrnDocument& document);  // and objects that have no nodes left

void ZR_DuplicateSelection(CZR_VyrnPage& page);  // a part of an open edit; the copies are selected instead

// Shows what a drag would make of the selection. The caller has saved the transform state of the selection, and so can
// undo it.
void ZR_ShowTransformed(CZR_VyrnSelection& selection, const TrackedStep& step);

enum class Transformed { Selection, Copies };  // Copies: the selection stays, and its copies are selected
bool ZR_TransformSelection(CZR_VyrnDocument& document, const TrackedStep& step, TextId name, Transformed which);
