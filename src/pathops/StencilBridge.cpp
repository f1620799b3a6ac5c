#include "pathops/StencilBridge.h"

#include <algorithm>
#include <utility>

#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/ClipperBridge.h"
#include "pathops/PlainShapes.h"

namespace {

class Bridging {
 public:
  explicit Bridging(const StencilBridge& bridge) : m_cuts(bridge.cuts), m_sparesSheets(bridge.cuts) {
    const Point from = bridge.from * kUnitsPerInch, to = bridge.to * kUnitsPerInch;
    const Point side = ZR_OffsetPerpendicular(from, to, bridge.width * kUnitsPerInch / 2) - from;
    CZR_VyrnPathList& paths = m_strip->GetPathList();
    for (const Point corner : {from + side, to + side, to - side, from - side}) paths.LineTo(corner.x, corner.y);
    paths.EndPath(PathEnd::Close);
    m_area = ClipperBridge::ReadUnited({m_strip.get()});
  }

  std::size_t Run(ObjectSpan objects) {
    if (!m_area || m_area->IsEmpty()) return 0;
    PlanAll(objects);
    if (m_planned.empty() && std::exchange(m_sparesSheets, false)) PlanAll(objects);
    if (!m_area) return 0;
    const std::size_t count = m_planned.size();
    Replacements changes;
    for (auto& [object, with] : m_planned) changes.Replace(*object, std::move(with));
    changes.Apply();
    return count;
  }

 private:
  void PlanAll(ObjectSpan objects) {
    for (CZR_VyrnObject* input : objects) {
      input->Walk([this](CZR_VyrnObject& object) { return Plan(object); });
      if (m_welded.empty()) continue;
      Weld(*input);
      break;
    }
  }

  // Whether the strip takes something of the leaf's area, or of its lines.
  bool Crosses(const CZR_VyrnObject& leaf) {
    if (leaf.GetKind() == ObjectKind::Image || !leaf.GetBounds().Overlaps(m_strip->GetBounds())) return false;
    const auto common = Combined(leaf, BoolOp::Intersection);
    return common && !common->IsEmpty() && !(m_sparesSheets && IsAround(leaf));
  }

  // Whether the strip lies in the middle of the leaf.
  bool IsAround(const CZR_VyrnObject& leaf) {
    const auto figure = ClipperBridge::Read(leaf);
    const auto beyond = figure && m_area ? ClipperBridge::Combine(*m_area, *figure, BoolOp::Difference) : std::nullopt;
    return beyond && beyond->IsEmpty();
  }

  std::optional<IntFigure> Combined(const CZR_VyrnObject& leaf, BoolOp op) {
    auto figure = ClipperBridge::Read(leaf);
    figure = figure && m_area ? ClipperBridge::Combine(*figure, *m_area, op) : std::nullopt;
    if (!figure) m_area.reset();
    return figure;
  }

  // What stays in the place of a leaf that is crossed.
  ObjectPtr Take(const CZR_VyrnObject& leaf) {
    if (!m_cuts) m_welded.push_back(&leaf);
    const auto figure = m_cuts ? Combined(leaf, BoolOp::Difference) : std::nullopt;
    ObjectPtr left = figure ? ClipperBridge::NewShape(*figure, true, {&leaf}) : nullptr;
    if (left) ZR_CopyLook(leaf, *left, kLookOfRemains);
    return left;
  }

  // Gives true when the object's members are to be planned, too.
  bool Plan(CZR_VyrnObject& object) {
    if (m_cuts && (!object.IsVisible() || object.IsLocked())) return false;
    const CZR_VyrnObject* const text = ZR_TextOf(object);
    if (!text && object.IsGroup()) return true;
    if (!std::ranges::any_of(ZR_GetPieces(object), [this](auto* piece) { return Crosses(*piece); })) {
      return false;
    }
    ObjectPtr left = text ? TakeOfText(*text) : Take(object);
    std::vector<ObjectPtr>& with = m_planned.emplace_back(&object, std::vector<ObjectPtr>()).second;
    if (left) with.push_back(std::move(left));
    return false;
  }

  ObjectPtr TakeOfText(const CZR_VyrnObject& text) {
    ObjectPtr group = ZR_NewContainerFor(text, ObjectKind::Group);
    for (const CZR_VyrnObject* glyph : ZR_GetPieces(text)) {
      if (ObjectPtr left = Crosses(*glyph) ? Take(*glyph) : ZR_PlainShape(*glyph)) group->AddChild(std::move(left));
    }
    return group->GetChildren().empty() ? nullptr : std::move(group);
  }

  // Puts the strip, united with the leaves that it crosses, in the place of the frontmost leaf.
  void Weld(const CZR_VyrnObject& input) {
    m_welded.push_back(m_strip.get());
    const auto united = ClipperBridge::ReadUnited(m_welded);
    ObjectPtr shape = united ? ClipperBridge::NewShape(*united, true, m_welded) : nullptr;
    if (!shape) return m_area.reset();
    ZR_CopyLook(input, *shape, kLook);
    m_planned.back().second.push_back(std::move(shape));
  }

  bool m_cuts;
  // A strip across letters holds their islands to the card that they are cut from, so the card itself is not cut. A
  // card without letters is.
  bool m_sparesSheets;
  ObjectPtr m_strip = ZR_NewShape();
  std::optional<IntFigure> m_area;  // none: something has failed
  PieceList m_welded;
  std::vector<std::pair<CZR_VyrnObject*, std::vector<ObjectPtr>>> m_planned;
};

}  // namespace

std::size_t ZR_ApplyStencilBridge(ObjectSpan objects, const StencilBridge& bridge) {
  return Bridging(bridge).Run(objects);
}
