// The mouse's shapes over the mat.
#pragma once

#include "ui/View.h"

enum class MatCursor : int {
  None,
  Arrow,
  Node,      // the node tool
  NodeEdge,  // over a segment
  NodeMove,  // over a node
  Cross,
  Pen,
  PenAdd,
  PenRemove,
  PenNode2,  // over the end of an open path, which the pen would go on drawing
  PenNode,   // over any other path or node
  PenStart,  // where a new path would begin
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
