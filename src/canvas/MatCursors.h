// The mouse's shapes over the mat.
#pragma once

#include "ui/View.h"

enum class MatCursor : int {
  Arrow = 1,
  Node,
  NodeEdge,
  NodeMove,
  Cross,
  Pen,
  PenAdd,
  PenRemove,
  PenNode2,
  PenNode,
  PenStart,
  Hand,
  ArrowDrag = 14,
  UpDown,
  LeftRight,
  Falling,  // from the top left to the bottom right
  Rising,
  Text = 21,
  VerticalText,
  PathText,
  ZoomIn = 25,
  ZoomOut,
  Dropper,
  RotateTopLeft,
  SkewTop,
  RotateTopRight,
  SkewRight,
  RotateBottomRight,
  SkewBottom,
  RotateBottomLeft,
  SkewLeft
};

// The cursor's hot spot is where a tool works. Null: its picture is missing, and the last cursor stays.
const CZR_Cursor* ZR_GetMatCursor(MatCursor cursor);
