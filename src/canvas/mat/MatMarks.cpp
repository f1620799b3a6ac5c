#include "canvas/mat/MatMarks.h"

#include <span>

#include "canvas/mat/StyledMat.h"
#include "draw/DrawContext.h"

namespace {

// Points at zoom 1 from the middle of an arrow's base, when it points up.
constexpr Point kWide[] = {{-48, 0}, {48, 0}, {0, -16}};
constexpr Point kSmall[] = {{-8, 0}, {8, 0}, {0, -16}};
constexpr Point kMedium[] = {{-18, 0}, {18, 0}, {0, -16}};
constexpr Point kBlock[] = {{-15, 0}, {15, 0}, {15, -8}, {30, -8}, {0, -16}, {-30, -8}, {-15, -8}};

struct ArrowShape {
  std::span<const Point> outline;
  int count;  // along the edge, evenly
};
// By the numbers of MatMarks::Arrow.
constexpr ArrowShape kArrows[] = {{{}, 0}, {kWide, 1}, {kSmall, 2}, {kWide, 2}, {kMedium, 1}, {kBlock, 1}};

void AddOutline(CZR_DrawContext& context, std::span<const Point> points) {
  context.MoveTo(points[0].x, points[0].y);
  for (const Point& point : points.subspan(1)) context.LineTo(point.x, point.y);
  context.ClosePath();
}

// The arrows point up at the top edge, or left at the left one, where they leave room for three digits.
void DrawArrows(CZR_DrawContext& context, const MatScene& scene, const MatParts& at) {
  const ArrowShape& arrow = kArrows[scene.style.marks.arrow];
  const bool isUp = scene.orientation == DocumentMat::Vertical;
  for (int i = 1; i <= arrow.count; ++i) {
    const double along = static_cast<double>(i) / (arrow.count + 1);
    const double base = (isUp ? 24 : 14) * at.zoom;  // from the mat's edge
    context.Save();
    if (isUp) {
      context.Translate(at.mat.left + at.mat.Width() * along, at.mat.top + base);
    } else {
      context.Translate(at.mat.left + base, at.mat.top + at.mat.Height() * along);
      context.Rotate(-90);
    }
    context.Scale(at.zoom, at.zoom * (isUp ? 1 : 0.65));
    AddOutline(context, arrow.outline);
    context.SetColor(scene.style.arrow);
    context.Fill();
    context.Restore();
  }
}

struct Corner {
  bool isRight, isBottom;
};
// The corner that has this number in the models of cutters.
Corner CornerOf(int number, DocumentMat::Orientation orientation) {
  static constexpr Corner kLying[] = {{false, true}, {false, false}, {true, true}, {true, false}};
  static constexpr Corner kUpright[] = {{false, false}, {true, false}, {false, true}, {true, true}};
  const int known = number >= 0 && number <= 3 ? number : 3;
  return orientation == DocumentMat::Vertical ? kUpright[known] : kLying[known];
}

// The corner itself, and which way the cutting area lies.
struct Place {
  Place(Corner corner, const CZR_DoubleRect& area)
      : at{corner.isRight ? area.right : area.left, corner.isBottom ? area.bottom : area.top},
        inward{corner.isRight ? -1.0 : 1.0, corner.isBottom ? -1.0 : 1.0} {}
  void AddTriangle(CZR_DrawContext& context, Point first, Point second) const {
    const Point corners[] = {at, at + Point{first.x * inward.x, first.y * inward.y},
                             at + Point{second.x * inward.x, second.y * inward.y}};
    AddOutline(context, corners);
  }
  Point at, inward;
};

void DrawOrigin(CZR_DrawContext& context, const MatScene& scene, const MatParts& at) {
  const MatMarks& marks = scene.style.marks;
  const double size = marks.originSize * at.zoom;
  context.SetColor(scene.style.origin);
  context.SetLineWidth(1);
  if (!marks.isWedge) {
    Place(CornerOf(marks.originCorner, scene.orientation), at.cutting).AddTriangle(context, {size, 0}, {0, size});
    return context.Fill();
  }
  // Two wedges outside the cutting area, whose points touch its corners.
  const Point flat{-size, -size / 2}, steep{-size / 2, -size};
  Place(CornerOf(marks.originCorner, scene.orientation), at.cutting).AddTriangle(context, flat, steep);
  context.Fill();
  const int besideOrigin = marks.originCorner ^ 1;  // at the other end of an upright mat's top or bottom
  Place(CornerOf(besideOrigin, scene.orientation), at.cutting).AddTriangle(context, flat, steep);
  context.Stroke();
}

}  // namespace

void ZR_DrawMatMarks(CZR_DrawContext& context, const MatScene& scene, const MatParts& at) {
  const MatMarks& marks = scene.style.marks;
  if (scene.IsDecorated() || marks.arrowInPreview) DrawArrows(context, scene, at);
  if (marks.originSize > 0) DrawOrigin(context, scene, at);
}
