// The eight grips around the selection: what they look like, where they are hit, and what dragging them does.
#pragma once

#include <array>
#include <optional>
#include <variant>

#include "canvas/MatCursors.h"
#include "canvas/TransformTracking.h"
#include "canvas/render/Overlay.h"

// Basic: icons that each do one thing. Else squares that scale, and turn or skew when dragged by the ring around them.
enum class GripMode { Basic, Scale, Rotate };
constexpr GripStyle ZR_GetGripStyle(GripMode mode) {
  return mode == GripMode::Basic ? GripStyle::Icons : GripStyle::Squares;
}

using GripAction = std::variant<MoveAxes, SnapSides, Turning>;  // SnapSides: those that move when it scales

struct Grip {
  const char* icon;
  MatCursor cursor, ringCursor;  // of the squares
  SnapSides sides;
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
