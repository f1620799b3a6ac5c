#include "pathops/StencilBridge.h"

#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/Brush.h"
#include "pathops/ClipperBridge.h"
#include "pathops/PlainShapes.h"

static ObjectPtr NewStrip(const StencilBridge& bridge) {
  const Point from = bridge.from * kUnitsPerInch, to = bridge.to * kUnitsPerInch;
  const Point side = ZR_OffsetPerpendicular(from, to, bridge.width * kUnitsPerInch / 2) - from;
  ObjectPtr strip = ZR_NewShape();
  CZR_VyrnPathList& paths = strip->GetPathList();
  for (const Point corner : {from + side, to + side, to - side, from - side}) paths.LineTo(corner.x, corner.y);
  paths.EndPath(PathEnd::Close);
  return strip;
}

// Lists the texts, each as a whole, and all other shapes.
static ObjectList ListShapes(CZR_VyrnObject& object, const CZR_VyrnObject& strip) {
  ObjectList shapes;
  object.Walk([&](CZR_VyrnObject& each) {
    if (!ZR_IsWithinReach(each, strip)) return false;
    const bool isShape = ZR_TextOf(each) || !each.IsGroup();
    if (isShape) shapes.push_back(&each);
    return !isShape;
  });
  return shapes;
}

static bool IsAround(const CZR_VyrnObject& sheet, const IntFigure& strip) {
  const auto figure = ClipperBridge::ReadUnited(ZR_GetPieces(sheet));
  const auto beyond = figure ? ClipperBridge::Combine(strip, *figure, BoolOp::Difference) : std::nullopt;
  return beyond && beyond->IsEmpty();
}

// Cuts the strip out of letters, but not out of the card that they are cut from: the strip holds their islands to it. A
// card without letters is cut.
static std::size_t Cut(ObjectSpan objects, const CZR_VyrnObject& strip, const IntFigure& area) {
  std::vector<std::pair<CZR_VyrnObject*, ObjectPtr>> letters, cards;
  for (CZR_VyrnObject* const object : objects) {
    for (CZR_VyrnObject* const shape : ListShapes(*object, strip)) {
      Erased erased = ZR_Erase(*shape, area, BoolOp::Difference, ObjectKind::Group);
      if (erased.isTouched) (IsAround(*shape, area) ? cards : letters).emplace_back(shape, std::move(erased.left));
    }
  }
  Replacements changes;
  for (auto& [shape, left] : letters.empty() ? cards : letters) changes.Replace(*shape, std::move(left));
  const std::size_t count = changes.GetCount();
  changes.Apply();
  return count;
}

// Unites the strip with all that it crosses of an object. The result is one shape in the place of the frontmost.
static std::size_t Weld(CZR_VyrnObject& object, const CZR_VyrnObject& strip, const IntFigure& area) {
  std::vector<PieceList> lists;  // these own some of the pieces
  PieceList welded;
  std::vector<std::pair<CZR_VyrnObject*, std::vector<ObjectPtr>>> planned;  // shapes, and what replaces each
  for (CZR_VyrnObject* const shape : ListShapes(object, strip)) {
    const std::size_t before = welded.size();
    ObjectPtr others = ZR_NewContainerFor(*shape, ObjectKind::Group);
    for (const CZR_VyrnObject* const piece : lists.emplace_back(ZR_JoinLetters(ZR_GetPieces(*shape)))) {
      if (ZR_Touches(*piece, area))
        welded.push_back(piece);
      else
        others->AddChild(ZR_PlainShape(*piece));
    }
    if (welded.size() == before) continue;
    std::vector<ObjectPtr>& with = planned.emplace_back(shape, std::vector<ObjectPtr>()).second;
    if (!others->GetChildren().empty()) with.push_back(std::move(others));
  }
  if (planned.empty()) return 0;
  welded.push_back(&strip);
  auto united = ClipperBridge::ReadUnited(welded);
  ObjectPtr shape = united ? ClipperBridge::NewShape(std::move(*united), true, welded) : nullptr;
  if (!shape) return 0;
  ZR_CopyLook(object, *shape, kLook);
  planned.back().second.push_back(std::move(shape));  // the list comes from the back
  Replacements changes;
  for (auto& [old, with] : planned) changes.Replace(*old, std::move(with));
  changes.Apply();
  return planned.size();
}

std::size_t ZR_ApplyStencilBridge(ObjectSpan objects, const StencilBridge& bridge) {
  const ObjectPtr strip = NewStrip(bridge);
  const auto area = ClipperBridge::ReadUnited({strip.get()});
  if (!area || area->IsEmpty()) return 0;
  if (bridge.cuts) return Cut(objects, *strip, *area);
  std::size_t count = 0;
  for (std::size_t i = 0; i < objects.size() && count == 0; ++i) count = Weld(*objects[i], *strip, *area);
  return count;
}
