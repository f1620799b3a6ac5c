#include "document/objects/ObjectMarkers.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <unordered_set>

#include "document/objects/ObjectOutput.h"
#include "draw/DrawContext.h"

namespace {

constexpr unsigned kSelected = 0xFF5555, kPlain = 0xFFFFFF, kBlack = 0;  // 0x00BBGGRR

double SquareSide(DrawFlags flags) { return HasAny(flags, DrawFlags::SmallMarkers) ? 4 : 6; }

// Strokes the context's path in black with a white rim, so that it is seen on black artwork, too.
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

// Remembers where node markers are drawn. If there are very many nodes, a marker is left out where one that looks the
// same is drawn already, as it would be hidden.
class Crowd {
 public:
  Crowd(double scale, std::size_t nodes) : m_scale(nodes > kMost ? scale / (nodes > kMany ? kFarApart : kApart) : 0) {}

  bool HasRoom(Point at, unsigned look) { return m_scale == 0 || m_taken.insert(KeyOf(at, look)).second; }
  bool HasRoomForLine(Point from, Point to) {
    if (m_scale == 0) return true;
    const std::uint64_t start = KeyOf(from, 0), end = KeyOf(to, 0);
    return start != end && m_taken.insert(start * kMixer ^ end).second;
  }

 private:
  static constexpr std::size_t kMost = 5'000, kMany = 50'000;
  static constexpr double kApart = 2, kFarApart = 4;            // pixels
  static constexpr std::uint64_t kMixer = 0x9E3779B97F4A7C15u;  // an odd number of random bits, as hashes multiply by

  // 21 bits each for the column and the row of the cell that the marker is in, and 22 for its look.
  std::uint64_t KeyOf(Point at, unsigned look) const {
    const auto cell = [this](double value) {
      return std::uint64_t(std::int64_t(std::clamp(value * m_scale, -1e6, 1e6))) & 0x1FFFFF;
    };
    return cell(at.x) << 43 | cell(at.y) << 22 | (look & 0x3FFFFF);
  }

  double m_scale;  // cells in a unit; 0: all are drawn
  std::unordered_set<std::uint64_t> m_taken;
};

void DrawSquare(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, unsigned color, double side) {
  side /= context.GetScale();
  context.AddRectangle(node.position.x - side / 2, node.position.y - side / 2, side, side);
  Outline(context, color);
}

// An anchor between two handles, or with two on one side.
bool IsCurveAnchor(const CZR_VyrnPathPoint* node) { return node && node->IsAnchor() && node->HasHandles(); }

using Step = CZR_VyrnPathPoint* (CZR_VyrnPathPoint::*)() const;

// The handle of an anchor on one side, and beyond it the next anchor's handle on this side.
void DrawHandlesOneWay(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, const CZR_VyrnPathPoint* handle,
                       Step step, Crowd& crowd) {
  const double radius = 3 / context.GetScale();
  const auto draw = [&](const CZR_VyrnPathPoint& at, const CZR_VyrnPathPoint& anchor) {
    if (crowd.HasRoomForLine(at.position, anchor.position)) {
      context.MoveTo(at.position.x, at.position.y);
      context.LineTo(anchor.position.x, anchor.position.y);
      Outline(context);
    }
    if (!crowd.HasRoom(at.position, 0)) return;
    context.AddCircle(at.position.x, at.position.y, radius);
    Outline(context, kPlain);
  };
  if (!handle || !handle->IsControlPoint()) return;
  draw(*handle, node);
  const CZR_VyrnPathPoint* second = (handle->*step)();
  if (!second || !second->IsControlPoint()) return;
  const CZR_VyrnPathPoint* anchor = (second->*step)();
  if (!IsCurveAnchor(anchor)) return;
  if (anchor->GetNext()) draw(*second, *anchor);  // the last node has always shown its handle only when selected itself
}

void DrawHandles(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, Crowd& crowd) {
  const CZR_VyrnPath& path = *node.GetPath();
  const CZR_VyrnPathPoint* before = node.GetPrevious();
  const CZR_VyrnPathPoint* after = node.GetNext();
  if (!before && path.IsClosed()) before = path.GetLastPoint()->GetPrevious();
  if (!after && path.IsClosed()) after = path.GetFirstPoint()->GetNext();
  DrawHandlesOneWay(context, node, before, &CZR_VyrnPathPoint::GetPrevious, crowd);
  DrawHandlesOneWay(context, node, after, &CZR_VyrnPathPoint::GetNext, crowd);
}

// An anchor's square. The handles of a curve's anchor are seen when it is selected, or one of them.
void DrawNode(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, double side, Crowd& crowd) {
  const CZR_VyrnPathPoint* anchor = &node;
  if (node.IsAnchor()) {
    const unsigned color = node.selected ? kSelected : kPlain;
    if (crowd.HasRoom(node.position, color)) DrawSquare(context, node, color, side);
  } else {
    anchor = IsCurveAnchor(node.GetNext()) ? node.GetNext() : node.GetPrevious();
  }
  if (node.selected && IsCurveAnchor(anchor)) DrawHandles(context, *anchor, crowd);
}

void DrawNodesOf(CZR_DrawContext& context, const CZR_VyrnPath& path, DrawFlags flags, Crowd& crowd) {
  const CZR_VyrnPathPoint* first = path.GetFirstPoint();
  const CZR_VyrnPathPoint* last = path.GetLastPoint();
  if (!first) return;
  const double side = SquareSide(flags);
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    if (node == first && path.IsClosed()) {  // the last node lies on the first, and is drawn in its place
      if ((first->selected || last->selected) && IsCurveAnchor(first)) DrawHandles(context, *first, crowd);
    } else {
      DrawNode(context, *node, side, crowd);
    }
  }
  if (path.IsClosed() && first->selected && !last->selected) DrawSquare(context, *last, kSelected, side);
}

}  // namespace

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

void ZR_DrawNodes(CZR_DrawContext& context, std::span<const CZR_VyrnObject* const> objects, DrawFlags flags) {
  std::size_t nodes = 0;
  for (const CZR_VyrnObject* object : objects)
    ZR_VisitDrawnPaths(*object, [&nodes](const CZR_VyrnPath& path) { nodes += path.GetPointCount(); });
  Crowd crowd(context.GetScale(), nodes);
  context.Save();
  context.SetColor(kBlack);
  context.SetLineWidth(1 / context.GetScale());
  for (const CZR_VyrnObject* object : objects)
    ZR_VisitDrawnPaths(*object, [&](const CZR_VyrnPath& path) { DrawNodesOf(context, path, flags, crowd); });
  context.Restore();
}

void ZR_DrawNodes(CZR_DrawContext& context, const CZR_VyrnObject& object, DrawFlags flags) {
  const CZR_VyrnObject* const one = &object;
  ZR_DrawNodes(context, {&one, 1}, flags);
}

void ZR_DrawEndMarkers(CZR_DrawContext& context, const CZR_VyrnObject& object) {
  context.Save();
  context.SetColor(kBlack);
  context.SetLineWidth(1 / context.GetScale());
  ZR_VisitDrawnPaths(object, [&](const CZR_VyrnPath& path) {
    const CZR_VyrnPathPoint* last = path.GetLastPoint();
    if (!last) return;
    Crowd alone(1, 1);
    if (last->GetPrevious() && last->GetPrevious()->IsControlPoint()) DrawHandles(context, *last, alone);
    DrawSquare(context, *last, kPlain, 6);
  });
  context.Restore();
}
