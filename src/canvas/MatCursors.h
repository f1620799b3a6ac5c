// The mouse's shapes over the mat.
#pragma once

#include "ui/View.h"

enum class MatCursor : int {
  None,
  Arrow,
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
  ArrowDrag,
  UpDown,
  LeftRight,
  Falling,  // from the top left to the bottom right
  Rising,
  Text,
  VerticalText,
  PathText,
  ZoomIn,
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

// The cursor's hot spot is where a tool works. Null: None has no picture, and the last cursor stays.
const CZR_Cursor* ZR_GetMatCursor(MatCursor cursor);
