// The numbers of the tools, and of what the main window shows beside them.
#pragma once

namespace ToolId {
enum : int {  // projects store these numbers
  Arrow = 0,
  Nodes = 1,
  Text = 2,
  VerticalText = 3,
  PathText = 4,
  Zoom = 6,
  ZoomOut = 7,
  Hand = 8,
  Pen = 9,
  Distort = 10,
  Knife = 11,
  Dropper = 13,
  Freehand = 14,
  Lasso = 15,
  Brush = 16,
  Eraser = 17,
  Gradient = 18,
  Ruler = 19,
  Crop = 20,
  Rectangle = 21,
  Ellipse = 22,
  Star = 23,
  ArrowShape = 24,
  Triangle = 25,
  RoundRect = 26,
  Polygon = 27,
  Stencil = 28,
  ArchText = 29,
  Spiral = 30,
};
constexpr bool MakesText(int tool) {
  return tool == Text || tool == VerticalText || tool == PathText || tool == ArchText;
}
}  // namespace ToolId

// The sections of the footer; some have no controls.
namespace Footer {
enum : int {
  Unchanged = -1,
  Arrow = 1,
  Nodes,
  Text,
  Zoom,
  Pen,
  Hand,
  Freehand,
  Brush,
  Eraser,
  Gradient,
  Knife,
  Distort,
  Dropper,
  Lasso,
  Ruler,
  Rectangle,
  RoundRect,
  Ellipse,
  Star,
  Polygon,
  Triangle,
  ArrowShape,
  Spiral,
  Stencil,
  Crop,
  ArchText,
  PathText,
};
}

// The pages of the side bar's help.
namespace Hint {
enum : int {
  Home,
  Select,
  EditShapes,
  Drawing,
  Text,
  ZoomIn,
  ZoomOut,
  Hand,
  Transform,
  Weld,
  Import,
  Trace,
  CutApart,
  Colors,
  Count
};
}
