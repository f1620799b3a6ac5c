// What tools show at the pointer: the lines that it has snapped to, and a mark on the node below it.
#pragma once

#include <optional>

#include "document/objects/ObjectFlags.h"
#include "document/picking/VyrnSnapGuides.h"
#include "geometry/VyrnPathPoint.h"

class CZR_DrawContext;
class MatGeometry;

class PointSnapper {
 public:
  Point Snap(CZR_VyrnPage& page, Point inches, bool skipSelected);  // snaps to what the settings say
  void Forget() { *this = {}; }                                     // forgets the lines, and what it knows of the page
  bool HasLines() const { return m_lines.GetCount() > 0; }          // true: the last point lies on some
  // The lines on which the last point lies.
  void DrawLines(CZR_DrawContext& context, const MatGeometry& geometry) const;

 private:
  std::optional<std::pair<std::uint64_t, bool>> m_indexed{};  // what the page was searched for: its stamp, skipSelected
  CZR_VyrnSnapResult m_lines{};
  Point m_snapped{};
};

struct NodeMark {
  Point at;  // units
  PointKind kind;
  unsigned color;
  DrawFlags size;  // SmallMarkers, or None for the usual size

  void Draw(CZR_DrawContext& context, const MatGeometry& geometry) const;
  friend bool operator==(const NodeMark&, const NodeMark&) = default;
};

// Draws an outline as a hairline, with its nodes unless they are too many to be drawn at every move.
void ZR_DrawWithNodes(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object,
                      DrawFlags size);
