/*
 * Keeps the eight grips in one table and answers from it what a grip does in each mode and which
 * one lies below a point. A grip is known by its row's index, which ZR_FindGrip returns and
 * ZR_GetGripAction takes; the boxes of ZR_GetGripBoxes must come in the same order.
 */
#include "canvas/Grips.h"
#include "core/text/SharedTexts.h"

using enum SnapSides;

const std::array<Grip, kGripCount> kGrips{{
    {"grip_move.svg", MatCursor::Falling, MatCursor::RotateTopLeft, Left | Top, Turning::Rotate, MoveAxes::Both},
    {"grip_movey.svg", MatCursor::UpDown, MatCursor::SkewTop, Top, Turning::SkewX, MoveAxes::Vertical},
    {"grip_rotate2.svg", MatCursor::Rising, MatCursor::RotateTopRight, Right | Top, Turning::Rotate, Turning::Rotate},
    {"grip_scalex.svg", MatCursor::LeftRight, MatCursor::SkewRight, Right, Turning::SkewY, Right},
    {"grip_scale.svg", MatCursor::Falling, MatCursor::RotateBottomRight, Right | Bottom, Turning::Rotate,
     Right | Bottom},
    {"grip_scaley.svg", MatCursor::UpDown, MatCursor::SkewBottom, Bottom, Turning::SkewX, Bottom},
    {"grip_rotate.svg", MatCursor::Rising, MatCursor::RotateBottomLeft, Left | Bottom, Turning::Rotate,
     Turning::Rotate},
    {"grip_movex.svg", MatCursor::LeftRight, MatCursor::SkewLeft, Left, Turning::SkewY, MoveAxes::Horizontal},
}};

// Row 0, for example, moves both ways in Basic mode, scales the left and top sides in Scale and
// rotates in Rotate. The index must be below kGripCount.
GripAction ZR_GetGripAction(std::size_t grip, GripMode mode) {
  const Grip& row = kGrips[grip];
  if (mode == GripMode::Basic) return row.basic;
  if (mode == GripMode::Scale) return row.sides;
  return row.turning;
}

TextId ZR_GetUndoText(const GripAction& action) {
  if (std::holds_alternative<MoveAxes>(action)) return Text::kMove;
  return std::holds_alternative<SnapSides>(action) ? Text::kResize : Text::kRotate;
}

std::optional<GripHit> ZR_FindGrip(const CZR_DoubleRect& frame, Point at, GripStyle style) {
  constexpr double kRing = 8;  // points
  const GripBoxes boxes = ZR_GetGripBoxes(frame, style);
  for (std::size_t i = 0; i < kGripCount; ++i) {
    const CZR_DoubleRect& box = boxes[i];
    if (box.Contains(at)) return GripHit{i, false};
    if (style == GripStyle::Icons) continue;
    const auto reach = [sides = kGrips[i].sides](SnapSides side) { return HasAny(sides, side) ? kRing : 0; };
    // The ring grows only outwards: the top right grip reaches 8 points further up and right, the
    // top one only up.
    const CZR_DoubleRect ring{box.left - reach(Left), box.top - reach(Top), box.right + reach(Right),
                              box.bottom + reach(Bottom)};
    if (ring.Contains(at)) return GripHit{i, true};
  }
  return {};
}
