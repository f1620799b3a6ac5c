// What tools show of the point that the pointer is at: that it has snapped, and the mark on a node below it.
#pragma once

#include <optional>

#include "document/objects/ObjectFlags.h"
#include "document/picking/VyrnSnapGuides.h"
#include "geometry/VyrnPathPoint.h"

class CZR_DrawContext;
class MatGeometry;

class PointSnapper {
 public:
  Point Snap(CZR_VyrnPage& page, Point inches, bool skipSelected);  // as the settings say
  void Forget() { *this = {}; }                                     // its lines, and what it knows of the page
  bool HasLines() const { return m_lines.GetCount() > 0; }          // the last point lies on some
  void DrawLines(CZR_DrawContext& context, const MatGeometry& geometry) const;  // that the last point lies on

 private:
  std::optional<std::pair<std::uint64_t, bool>> m_indexed{};  // the page's stamp, and skipSelected
  CZR_VyrnSnapResult m_lines{};
  Point m_snapped{};
};

struct NodeMark {
  Point at;  // units
  PointKind kind;
  unsigned color;
  DrawFlags size;

  void Draw(CZR_DrawContext& context, const MatGeometry& geometry) const;
  friend bool operator==(const NodeMark&, const NodeMark&) = default;
};

// A hairline with its nodes; where those are too many to be drawn at every move, without them.
void ZR_DrawWithNodes(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object,
                      DrawFlags size);
