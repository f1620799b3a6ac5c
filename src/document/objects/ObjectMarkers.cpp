#include "document/objects/ObjectMarkers.h"

#include <cmath>
#include <optional>

#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"

namespace {

constexpr unsigned kSelected = 0xFF5555, kPlain = 0xFFFFFF, kBlack = 0;

double SquareSide(DrawFlags flags) { return HasAny(flags, DrawFlags::SmallMarkers) ? 4 : 6; }

// In black with a white rim, for black artwork.
void Outline(CZR_DrawContext& context, std::optional<unsigned> fill = {}) {
  const double point = 1 / context.GetScale();
  context.SetColor(kPlain);
  context.SetLineWidth(3 * point);
  context.Stroke(true);
  if (fill) {
    context.SetColor(*fill);
    context.Fill(true);
  }
  context.SetColor(kBlack);
  context.SetLineWidth(point);
  context.Stroke();
}

void DrawSquare(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, unsigned color, double side) {
  side /= context.GetScale();
  context.AddRectangle(node.position.x - side / 2, node.position.y - side / 2, side, side);
  Outline(context, color);
}

// Between two handles, or two on one side.
bool IsCurveAnchor(const CZR_VyrnPathPoint* node) { return node && node->IsAnchor() && node->HasHandles(); }

using Step = CZR_VyrnPathPoint* (CZR_VyrnPathPoint::*)() const;

// A handle of the node, and the one beyond it with the anchor it belongs to.
void DrawHandlesOneWay(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, const CZR_VyrnPathPoint* handle,
                       Step step) {
  const double radius = 3 / context.GetScale();
  const auto draw = [&](const CZR_VyrnPathPoint& at, const CZR_VyrnPathPoint& anchor) {
    context.MoveTo(at.position.x, at.position.y);
    context.LineTo(anchor.position.x, anchor.position.y);
    Outline(context);
    context.AddCircle(at.position.x, at.position.y, radius);
    Outline(context, kPlain);
  };
  if (!handle || !handle->IsControlPoint()) return;
  draw(*handle, node);
  const CZR_VyrnPathPoint* second = (handle->*step)();
  if (!second || !second->IsControlPoint()) return;
  const CZR_VyrnPathPoint* anchor = (second->*step)();
  if (!IsCurveAnchor(anchor)) return;
  const bool isEnd = !anchor->GetNext() && anchor->GetPath()->GetFirstPoint()->IsAnchor();
  if (!isEnd) draw(*second, *anchor);
}

void DrawNodesOf(CZR_DrawContext& context, const CZR_VyrnPath& path, DrawFlags flags) {
  const CZR_VyrnPathPoint* first = path.GetFirstPoint();
  const CZR_VyrnPathPoint* last = path.GetLastPoint();
  if (!first) return;
  const double side = SquareSide(flags);
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    if (node == first && path.IsClosed()) {  // the last one lies on it
      if ((first->selected || last->selected) && IsCurveAnchor(first)) ZR_DrawControlHandles(context, *first);
      continue;
    }
    if (node->IsAnchor()) {
      DrawSquare(context, *node, node->selected ? kSelected : kPlain, side);
      if (node->selected && IsCurveAnchor(node)) ZR_DrawControlHandles(context, *node);
    } else if (node->selected) {
      const CZR_VyrnPathPoint* anchor = IsCurveAnchor(node->GetNext()) ? node->GetNext() : node->GetPrevious();
      if (IsCurveAnchor(anchor)) ZR_DrawControlHandles(context, *anchor);
    }
  }
  if (first->selected && !last->selected && last->IsAnchor()) DrawSquare(context, *last, kSelected, side);
}

}  // namespace

void ZR_DrawControlHandles(CZR_DrawContext& context, const CZR_VyrnPathPoint& node) {
  const CZR_VyrnPath& path = *node.GetPath();
  const CZR_VyrnPathPoint* before = node.GetPrevious();
  const CZR_VyrnPathPoint* after = node.GetNext();
  if (!before && path.IsClosed()) before = path.GetLastPoint()->GetPrevious();
  if (!after && path.IsClosed()) after = path.GetFirstPoint()->GetNext();
  DrawHandlesOneWay(context, node, before, &CZR_VyrnPathPoint::GetPrevious);
  DrawHandlesOneWay(context, node, after, &CZR_VyrnPathPoint::GetNext);
}

void ZR_DrawNodeMarker(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, unsigned packedColor, DrawFlags flags) {
  const bool small = HasAny(flags, DrawFlags::SmallMarkers);
  context.Save();
  context.SetLineWidth(1 / context.GetScale());
  if (node.IsAnchor()) {
    DrawSquare(context, node, packedColor, small ? 4 : 8);
  } else {
    context.AddCircle(node.position.x, node.position.y, (small ? 2 : 5) / context.GetScale());
    Outline(context, packedColor);
  }
  context.Restore();
}

void ZR_DrawNodes(CZR_DrawContext& context, const CZR_VyrnObject& object, DrawFlags flags) {
  context.Save();
  context.SetColor(kBlack);
  context.SetLineWidth(1 / context.GetScale());
  object.VisitDrawnPaths([&](const CZR_VyrnPath& path) { DrawNodesOf(context, path, flags); });
  context.Restore();
}

void ZR_DrawEndMarkers(CZR_DrawContext& context, const CZR_VyrnObject& object) {
  context.Save();
  context.SetColor(kBlack);
  context.SetLineWidth(1 / context.GetScale());
  object.VisitDrawnPaths([&](const CZR_VyrnPath& path) {
    const CZR_VyrnPathPoint* last = path.GetLastPoint();
    if (!last) return;
    if (last->GetPrevious() && last->GetPrevious()->IsControlPoint()) ZR_DrawControlHandles(context, *last);
    DrawSquare(context, *last, kPlain, 6);
  });
  context.Restore();
}
