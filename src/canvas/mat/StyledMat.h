// The one routine that draws every mat: its frame with names, numbers and ticks, the cutting area with its grid.
#pragma once

#include <optional>

#include "canvas/MatGeometry.h"
#include "canvas/mat/PrintArea.h"
#include "canvas/mat/VyrnMatStyle.h"
#include "core/Unit.h"
#include "document/DocumentMat.h"

class CZR_DrawContext;

// All that a mat's look depends on; as long as it stays equal, nothing needs to be drawn anew.
struct MatScene {
  CZR_VyrnMatStyle style{};
  MatGeometry geometry{};  // its scroll position plays no part
  DocumentMat::Orientation orientation = DocumentMat::Vertical;
  Unit unit = Unit::Inch;
  CZR_DoubleRect usableArea{};  // inches, as on a horizontal mat
  Point materialSize{};         // inches, as on a horizontal mat
  double gridStep = 0;          // inches between major lines; 0: no grid
  long gridParts = 0;           // into which the grid divides the room between two major lines
  bool circles = false;         // cake circles, an inch apart, around the mat's middle
  bool isPreview = false;       // a preview's mat, which has no frame, names, numbers and ticks
  std::optional<PrintArea> printArea{};

  bool IsDecorated() const { return !isPreview || style.fullInPreview; }
  friend bool operator==(const MatScene&, const MatScene&) = default;
};

// The parts of the picture, in points of the canvas.
struct MatParts {
  explicit MatParts(const MatGeometry& geometry);
  CZR_DoubleRect mat, cutting;
  double zoom, inch, outer, inner;  // `outer` carries names and numbers, `inner` the ticks
};

// Draws what lies in that part of the canvas.
void ZR_DrawStyledMat(CZR_DrawContext& context, const MatScene& scene, const CZR_DoubleRect& part);
