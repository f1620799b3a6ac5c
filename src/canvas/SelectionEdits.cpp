#include "canvas/SelectionEdits.h"

#include <cmath>

#include "core/settings/VyrnAppSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"

namespace Text {
constexpr TextId kDelete{4010};
constexpr TextId kDeleteNodes{4058};
constexpr TextId kMove{4901};
}  // namespace Text

namespace {

CZR_VyrnSelection* GetSelection(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.GetCurrentPage();
  return page && !page->GetSelection().IsEmpty() ? &page->GetSelection() : nullptr;
}

void Duplicate(CZR_VyrnPage& page) {
  CZR_VyrnSelection& selection = page.GetSelection();
  selection.SortByPageOrder();
  std::vector<CZR_VyrnObject*> copies;
  for (const CZR_VyrnObject* object : selection.GetObjects()) copies.push_back(page.DuplicateObject(*object));
  selection.Clear();
  std::erase(copies, nullptr);
  selection.Add(copies);
}

}  // namespace

bool ZR_DeleteSelection(CZR_VyrnDocument& document) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection) return false;
  EditScope edit(document, CZR_String(Text::kDelete));
  const auto objects = selection->GetObjects();
  document.GetCurrentPage()->DeleteObjects(std::vector(objects.begin(), objects.end()));
  return edit.Commit();
}

bool ZR_NudgeSelection(CZR_VyrnDocument& document, Point inches) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection) return false;
  EditScope edit(document, CZR_String(Text::kMove));
  edit.GetAction().RecordTransforms(selection->GetObjects());
  selection->Nudge(inches.x, inches.y);
  return edit.Commit();
}

bool ZR_DeleteSelectedNodes(CZR_VyrnDocument& document) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection || selection->GetNodes().GetCount() == 0) return false;
  EditScope edit(document, CZR_String(Text::kDeleteNodes));
  for (const auto& entry : selection->GetNodes().GetEntries()) edit.GetAction().RecordObjects(*entry.object);
  const CZR_VyrnNodeSelection::Deleted deleted = selection->GetNodes().DeleteNodes();
  document.GetCurrentPage()->DeleteObjects(deleted.emptied);
  for (const auto& [object, anchor, control, path] : deleted.left) {
    const auto nodes = path->GetPoints().subspan(path->IsClosed() ? 1 : 0);
    for (CZR_VyrnPathPoint* node : nodes) selection->GetNodes().AddNode(*object, *node, NodePick::AnchorsOnly);
  }
  return edit.Commit();
}

bool ZR_TransformSelection(CZR_VyrnDocument& document, const TrackedStep& step, TextId name, Transformed which) {
  CZR_VyrnSelection* const selection = GetSelection(document);
  if (!selection || step.change.IsIdentity()) return false;
  EditScope edit(document, CZR_String(name));
  if (which == Transformed::Copies) Duplicate(*document.GetCurrentPage());

  const auto& m = step.change.m;
  const bool isMove = m[0][0] == 1 && m[1][1] == 1 && m[0][1] == 0 && m[1][0] == 0;
  const bool rebuilds = !isMove && selection->HasEffects();  // they fill the new outline
  if (rebuilds)
    edit.GetAction().RecordObjects(selection->GetObjects());
  else
    edit.GetAction().RecordTransforms(selection->GetObjects());
  const bool scalesStrokes = !step.angle && !isMove && ZR_AppSettings().scale_stroke;
  for (CZR_VyrnObject* object : selection->GetObjects()) {
    object->SetRotationCenter(step.angle ? PivotPoint(step.center) : PivotPoint());
    object->Transform(step.change, TransformFlags::Store);
    if (scalesStrokes) object->ScaleStrokeWidth((std::abs(m[0][0]) + std::abs(m[1][1])) / 2);
  }
  if (rebuilds) selection->RebuildEffects();
  return edit.Commit();
}
