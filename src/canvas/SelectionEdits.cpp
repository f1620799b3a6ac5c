#include "canvas/SelectionEdits.h"

#include <cmath>

#include "core/Expects.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/RoundCorners.h"
#include "document/objects/VyrnObject.h"
#include "document/picking/NodePicking.h"
#include "document/selection/ShadowRoom.h"
#include "document/undo/EditScope.h"
#include "geometry/NodeTypes.h"
#include "pathops/Inputs.h"
#include "ui/View.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kToCorner{4038}, kToCusp{4039}, kToSmooth{4040}, kToSymmetric{4041};
constexpr TextId kDeleteNodes{4058};
}  // namespace Text

namespace {

struct Conversion {
  Code command;
  NodeType type;
  TextId name;
};
constexpr Conversion kConversions[] = {{"mN2C"_code, NodeType::Corner, Text::kToCorner},
                                       {"mN2P"_code, NodeType::Cusp, Text::kToCusp},
                                       {"mN2S"_code, NodeType::Smooth, Text::kToSmooth},
                                       {"mN2E"_code, NodeType::Symmetric, Text::kToSymmetric}};

// Starts at the outermost group with a matrix, not at the layer, which may hold thousands of other objects.
void BakeMatrices(CZR_VyrnObject& object) {
  CZR_VyrnObject* top = &object;
  for (CZR_VyrnObject* above = object.GetParent(); above; above = above->GetParent())
    if (!above->GetTransform().IsIdentity()) top = above;
  top->ApplyMatrix({}, TransformFlags::Bake);
}

// A handle that was dragged onto its corner node is hidden at once, as it would be after saving and opening the
// project.
void HideHandlesOfCorners(CZR_VyrnObject& object) {
  for (const auto& path : object.GetPathList().GetPaths()) {
    for (CZR_VyrnPathPoint* node : path->GetPoints())
      if (node->IsAnchor()) node->SetNodeType(node->GetNodeType());
  }
}

// False: nothing has changed.
bool Edit(CZR_VyrnDocument& document, TextId name, const std::function<void()>& change) {
  const std::uint64_t before = ZR_LastChange();
  const JobEnd end = ZR_RunEdit(document, CZR_String(name), [&change] {
    change();
    return true;
  });
  return end == JobEnd::Done && ZR_LastChange() != before;
}

CZR_VyrnSelection* GetSelection(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.GetCurrentPage();
  return page && !page->GetSelection().IsEmpty() ? &page->GetSelection() : nullptr;
}

}  // namespace

bool ZR_DeleteSelection(CZR_VyrnDocument& document) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection) return false;
  return Edit(document, Text::kDelete, [&] {
    const auto objects = selection->GetObjects();
    document.GetCurrentPage()->DeleteObjects(std::vector(objects.begin(), objects.end()));
  });
}

bool ZR_NudgeSelection(CZR_VyrnDocument& document, Point inches) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection) return false;
  return Edit(document, Text::kMove, [&] {
    document.GetOpenAction()->RecordTransforms(selection->GetObjects());
    selection->Nudge(inches.x, inches.y);
  });
}

double ZR_GetArrowStep(const CZR_VyrnDocument& document) {
  const Unit unit = ZR_GetDisplayUnit(document);
  return ZR_GetLength(&ArrangeSettings::arrow_key_increment, unit);
}

double ZR_GetNodeStep(const CZR_VyrnDocument& document, unsigned modifiers) {
  return ZR_GetArrowStep(document) / (modifiers & kShift ? 1 : 10);
}

bool ZR_EditOutlines(CZR_VyrnDocument& document, TextId name, std::span<CZR_VyrnObject* const> objects,
                     const std::function<void()>& edit) {
  return Edit(document, name, [&] {
    ObjectList recorded;
    for (CZR_VyrnObject* object : objects) recorded.push_back(&ZR_GetSelectedFor(*object));
    document.GetOpenAction()->RecordObjects(recorded);
    for (CZR_VyrnObject* object : objects) BakeMatrices(*object);
    edit();
    for (CZR_VyrnObject* object : objects) {
      object->ClearStyle();  // an edited shadow layer becomes the object's own outline
      HideHandlesOfCorners(*object);
      object->GetPathList().UpdateBoundsAndNotify();
      object->BuildResults();
    }
  });
}

std::optional<NodeType> ZR_GetNodeTypeOf(Code command) {
  const Conversion* const found = std::ranges::find(kConversions, command, &Conversion::command);
  return found == std::end(kConversions) ? std::nullopt : std::optional(found->type);
}

bool ZR_ConvertSelectedNodes(CZR_VyrnDocument& document, NodeType type) {
  CZR_VyrnNodeSelection& nodes = document.GetCurrentPage()->GetSelection().GetNodes();
  const auto changes = [type](const CZR_VyrnNodeSelection::Entry& entry) {
    return ZR_IsToConvert(*entry.path, *entry.anchor, type);
  };
  return std::ranges::any_of(nodes.GetEntries(), changes) &&
         ZR_EditOutlines(document, std::ranges::find(kConversions, type, &Conversion::type)->name, nodes.GetObjects(),
                         [&] { nodes.SetNodeType(type); });
}

bool ZR_DeleteSelectedNodes(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.GetCurrentPage();
  if (!page || page->GetSelection().GetNodes().GetCount() == 0) return false;
  CZR_VyrnNodeSelection& nodes = page->GetSelection().GetNodes();
  const ObjectList objects = nodes.GetObjects();
  return Edit(document, Text::kDeleteNodes, [&] {
    CZR_VyrnNodeSelection::Deleted deleted;
    ZR_EditOutlines(document, Text::kDeleteNodes, objects, [&] {
      deleted = nodes.DeleteNodes();
      // What is left of these sub-paths has always been selected next, so that Delete once more takes all of it. On a
      // closed one the last node also stands for the first.
      for (const auto& [object, anchor, control, path] : deleted.left) {
        for (CZR_VyrnPathPoint* node : path->GetPoints().subspan(path->IsClosed() ? 1 : 0))
          nodes.AddNode(*object, *node, NodePick::AnchorsOnly);
      }
    });
    page->DeleteObjects(deleted.emptied);
  });
}

void ZR_DuplicateSelection(CZR_VyrnPage& page) {
  ZR_EXPECTS(page.GetOpenAction());
  CZR_VyrnSelection& selection = page.GetSelection();
  selection.SortByPageOrder();
  std::vector<const CZR_VyrnObject*> sources(selection.GetObjects().begin(), selection.GetObjects().end());
  // The copy of an object without a parent would have no place.
  std::erase_if(sources, [](const CZR_VyrnObject* object) { return !object->GetParent(); });
  std::vector<ObjectPtr> duplicates = ZR_DuplicateAll(sources, DuplicateFlags::Geometry);
  std::vector<CZR_VyrnObject*> copies;
  for (std::size_t i = 0; i < sources.size(); ++i) {  // each copy comes in front of its siblings
    copies.push_back(sources[i]->GetParent()->AddChild(std::move(duplicates[i])));
    copies.back()->UpdateTransform();
    copies.back()->RebuildEffects();
  }
  selection.Clear();
  selection.Add(copies);
}

static bool IsMove(const CZR_Matrix& change) {
  const auto& m = change.m;
  return m[0][0] == 1 && m[1][1] == 1 && m[0][1] == 0 && m[1][0] == 0;
}

static void Transform(CZR_VyrnSelection& selection, const CZR_Matrix& change, bool isTurn, TransformFlags flags) {
  const auto& m = change.m;
  const bool scalesAll = ZR_Settings<ArrangeSettings>().scale_stroke;
  for (CZR_VyrnObject* object : selection.GetObjects()) {
    object->Transform(change, flags);
    if (!isTurn && !IsMove(change))
      ZR_ScaleStrokeWidth(*object, (std::abs(m[0][0]) + std::abs(m[1][1])) / 2, scalesAll);
  }
}

void ZR_ShowTransformed(CZR_VyrnSelection& selection, const TrackedStep& step) {
  selection.RestoreTransformState();
  Transform(selection, ZR_LeaveRoomForShadows(selection, step.change), step.angle.has_value(), TransformFlags::None);
}

// Within an open edit.
static void ApplyStep(CZR_VyrnDocument& document, const TrackedStep& step, Transformed which) {
  CZR_VyrnSelection& selection = document.GetCurrentPage()->GetSelection();
  if (which == Transformed::Copies) ZR_DuplicateSelection(*document.GetCurrentPage());

  const CZR_Matrix change = ZR_LeaveRoomForShadows(selection, step.change);
  const bool isMove = IsMove(change);
  const RoundCorners corners(step.angle ? ObjectSpan() : selection.GetObjects(), {change.m[0][0], change.m[1][1]});
  if (corners.AreAny() || (!isMove && selection.HasEffects()))  // effects are made anew for the new size
    document.GetOpenAction()->RecordObjects(selection.GetObjects());
  else
    document.GetOpenAction()->RecordTransforms(selection.GetObjects());
  // The next turn is about the same point, unless the objects are moved or resized first.
  for (CZR_VyrnObject* object : selection.GetObjects())
    object->SetRotationCenter(step.angle ? PivotPoint(step.center) : PivotPoint());
  Transform(selection, change, step.angle.has_value(), TransformFlags::Store);
  corners.Restore();
  if (!isMove) selection.RebuildEffects();
}

bool ZR_TransformSelection(CZR_VyrnDocument& document, const TrackedStep& step, TextId name, Transformed which) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection || step.change.IsIdentity()) return false;
  return Edit(document, name, [&] { ApplyStep(document, step, which); });
}
