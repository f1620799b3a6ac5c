#include "pathops/Brush.h"

#include <algorithm>
#include <ranges>

#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "pathops/ClipperBridge.h"
#include "pathops/PlainShapes.h"

namespace {

bool IsOpened(const CZR_VyrnObject& object) { return object.IsContainer() && !ZR_TextOf(object); }

bool TouchesAny(const CZR_VyrnObject& object, const IntFigure& area) {
  return std::ranges::any_of(ZR_GetPieces(object), [&area](const auto* piece) { return ZR_Touches(*piece, area); });
}

// The frontmost object that a stroke of the brush grows. Those within a clipping group stay as they are: much of the
// stroke would not be seen there.
CZR_VyrnObject* FindTarget(CZR_VyrnObject& object, const CZR_VyrnObject& stroke, const IntFigure& area) {
  if (!ZR_IsWithinReach(object, stroke) || ZR_IsClipping(object)) return nullptr;
  if (!IsOpened(object)) return TouchesAny(object, area) ? &object : nullptr;
  for (const ObjectPtr& child : object.GetChildren() | std::views::reverse) {
    if (CZR_VyrnObject* target = FindTarget(*child, stroke, area)) return target;
  }
  return nullptr;
}

// What the eraser leaves of a piece. Its outline may have a million nodes, so it is read once for both questions.
Erased ErasePiece(const CZR_VyrnObject& piece, const IntFigure& area, BoolOp op) {
  auto figure = ClipperBridge::Read(piece);
  const auto common = figure ? ClipperBridge::Combine(*figure, area, BoolOp::Intersection) : std::nullopt;
  if (!common || common->IsEmpty()) return {false, ZR_PlainShape(piece)};
  if (op == BoolOp::LinesDifference) figure = ClipperBridge::Read(piece, {.asLines = true});  // above: what it fills
  const auto left = figure ? ClipperBridge::Combine(*figure, area, op) : std::nullopt;
  if (!left) return {true, ZR_PlainShape(piece)};
  ObjectPtr shape = ClipperBridge::NewShape(*left, true, {&piece});
  if (shape) ZR_CopyLook(piece, *shape, kLookOfRemains);
  return {true, std::move(shape)};
}

// Whether everything that clips a group is erased. Then its members are erased, too: what was hidden must not come to
// light.
bool LosesItsClip(const CZR_VyrnObject& group, const CZR_VyrnObject& eraser, const IntFigure& area) {
  const CZR_VyrnObject* const clip = ZR_IsClipping(group) ? group.GetChildren().back().get() : nullptr;
  if (!clip || !ZR_IsWithinReach(*clip, eraser)) return false;
  const Erased erased = ZR_Erase(*clip, area, BoolOp::Difference, ObjectKind::Folder);
  return erased.isTouched && !erased.left;
}

}  // namespace

bool ZR_IsWithinReach(const CZR_VyrnObject& object, const CZR_VyrnObject& tool) {
  return object.IsVisible() && !object.IsLocked() && object.GetKind() != ObjectKind::Image &&
         object.GetBounds().Overlaps(tool.GetBounds());
}

bool ZR_Touches(const CZR_VyrnObject& piece, const IntFigure& area) {
  const auto figure = ClipperBridge::Read(piece);
  const auto common = figure ? ClipperBridge::Combine(*figure, area, BoolOp::Intersection) : std::nullopt;
  return common && !common->IsEmpty();
}

Erased ZR_Erase(const CZR_VyrnObject& object, const IntFigure& area, BoolOp op, ObjectKind container) {
  if (object.GetChildren().empty()) return ErasePiece(object, area, op);
  Erased all{false, ZR_NewContainerFor(object, container)};
  for (const CZR_VyrnObject* piece : ZR_JoinLetters(ZR_GetPieces(object))) {
    auto [isTouched, left] = ErasePiece(*piece, area, op);
    all.isTouched |= isTouched;
    if (left) all.left->AddChild(std::move(left));
  }
  if (all.left->GetChildren().empty()) all.left.reset();
  return all;
}

bool ZR_MergeBrushStroke(CZR_VyrnPage& page, const CZR_VyrnObject& stroke) {
  const auto area = ClipperBridge::ReadUnited({&stroke});
  if (!area) return false;
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) {
    CZR_VyrnObject* const target = FindTarget(*object, stroke, *area);
    if (!target) continue;
    ObjectPtr united = ZR_Combine(*target, stroke, BoolOp::Union, true);
    if (united) target->CopyPropertiesTo(*united, CopyFlags::Layer | CopyFlags::Names);
    page.GetSelection().Clear();  // not before: the user may stop the work
    return ZR_ReplaceWith({&target, 1}, *target, std::move(united));
  }
  page.GetSelection().Clear();
  return false;
}

int ZR_EraseWithPath(CZR_VyrnPage& page, const CZR_VyrnObject& eraser, bool keepClosed) {
  const auto area = ClipperBridge::ReadUnited({&eraser});
  if (!area) return 0;
  Replacements changes;
  for (const ObjectPtr& top : page.GetRoot().GetChildren()) {
    top->Walk([&](CZR_VyrnObject& object) {
      if (!ZR_IsWithinReach(object, eraser)) return false;
      if (LosesItsClip(object, eraser, *area)) {
        for (CZR_VyrnObject* member : ZR_GetEditable(ZR_GetMembers(object))) changes.Replace(*member, nullptr);
        return false;
      }
      if (IsOpened(object)) return true;
      const bool staysClosed = keepClosed || ZR_GetGroupClippedBy(object);  // open, it would hide all that it clips
      Erased erased =
          ZR_Erase(object, *area, staysClosed ? BoolOp::Difference : BoolOp::LinesDifference, ObjectKind::Folder);
      if (erased.isTouched) changes.Replace(object, std::move(erased.left));
      return false;
    });
  }
  page.GetSelection().Clear();  // not before: the user may stop the work
  const int count = int(changes.GetCount());
  const ObjectList wereEmpty = page.FindEmptyContainers(EmptyContainers::All);  // as a layer that is yet to be filled
  changes.Apply();
  ObjectList emptied = page.FindEmptyContainers(EmptyContainers::All);
  std::erase_if(emptied, [&](const CZR_VyrnObject* each) { return std::ranges::count(wereEmpty, each) > 0; });
  if (!emptied.empty()) page.DeleteObjects(emptied);
  return count;
}
