#include "pathops/Knockout.h"

#include <algorithm>

#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"
#include "pathops/Booleans.h"
#include "pathops/Offset.h"

ObjectPtr ZR_Knockout(ObjectSpan objects, double gap) {
  const auto isInReach = [](const auto* piece) { return ZR_IsInReach(piece->GetRenderPathList(RenderFlags::All)); };
  if (objects.size() < 2 || !(std::abs(gap) < 1000) || !std::ranges::all_of(ZR_GetPieces(objects), isInReach)) {
    return nullptr;
  }
  const CZR_VyrnObject& front = *objects.back();
  const ObjectSpan backs = objects.first(objects.size() - 1);
  const ObjectPtr offset =
      gap != 0 ? ZR_Offset(objects.last(1), {.distance = gap * kUnitsPerInch, .simplify = false}) : nullptr;

  ObjectPtr folder = ZR_NewContainer(ObjectKind::Folder);
  folder->SetName("<Knockout>");
  const CZR_VyrnObject& hole = gap > 0 && offset ? *offset : front;
  for (ObjectPtr& left : ZR_CombineEach(backs, ZR_GetPieces(hole), BoolOp::Difference, true, ObjectKind::Group)) {
    if (left) folder->AddChild(std::move(left))->SetName("Back");
  }

  const CZR_VyrnObject* const inlay = gap < 0 ? offset.get() : &front;
  const ObjectPtr ground = ZR_Unite(backs, false);
  ObjectPtr trimmed =
      inlay && ground ? ZR_CombinePieces(*ground, *inlay, BoolOp::Intersection, true, ObjectKind::Group) : nullptr;
  if (trimmed) {
    ZR_CopyLook(front, *trimmed, kLook | CopyFlags::Holes);
    folder->AddChild(std::move(trimmed))->SetName("Front");
  }
  return folder->GetChildren().empty() ? nullptr : std::move(folder);
}
