// The eight grips around the selection: what they look like, where they are hit, and what dragging them does.
#pragma once

#include <array>
#include <optional>
#include <variant>

#include "canvas/MatCursors.h"
#include "canvas/TransformTracking.h"
#include "canvas/render/Overlay.h"

// Basic: icons that each do one thing. Scale: squares that scale the selection. Rotate: the same squares, while the
// user drags the ring around one of them, which turns or skews; after the drag they scale again.
enum class GripMode { Basic, Scale, Rotate };
constexpr GripStyle ZR_GetGripStyle(GripMode mode) {
  return mode == GripMode::Basic ? GripStyle::Icons : GripStyle::Squares;
}

using GripAction = std::variant<MoveAxes, SnapSides, Turning>;  // SnapSides: the sides that move when this grip scales

struct Grip {
  const char* icon;              // in Basic mode
  MatCursor cursor, ringCursor;  // for the squares, and for the ring around them
  SnapSides sides;               // what it does in the three modes
  Turning turning;
  GripAction basic;
};
inline constexpr std::size_t kGripCount = 8;
extern const std::array<Grip, kGripCount> kGrips;  // from the top left corner on clockwise

GripAction ZR_GetGripAction(std::size_t grip, GripMode mode);
TextId ZR_GetUndoText(const GripAction& action);

struct GripHit {
  std::size_t grip;
  bool isRing;
};
std::optional<GripHit> ZR_FindGrip(const CZR_DoubleRect& frame, Point at, GripStyle style);
