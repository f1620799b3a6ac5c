#include "tools/Tools.h"

#include <algorithm>

#include "tools/HandleTool.h"
#include "tools/LineTool.h"
#include "tools/ShapeTools.h"
#include "tools/TrailTool.h"
#include "tools/VyrnToolUI_Arrow.h"
#include "tools/VyrnToolUI_ArrowNode.h"
#include "tools/VyrnToolUI_Draw.h"
#include "tools/VyrnToolUI_EyeDropper.h"
#include "tools/VyrnToolUI_Text.h"
#include "tools/VyrnToolUI_Zoom.h"
#include "workspace/ToolIds.h"

namespace Text {
constexpr TextId kSelectStatus{1133};
constexpr TextId kTextStatus{1135};
constexpr TextId kVerticalTextStatus{1136};
constexpr TextId kNodeStatus{1134}, kZoomStatus{1137}, kZoomOutStatus{1138}, kHandStatus{1139}, kPenStatus{1140};
constexpr TextId kSelected{1160}, kNodesShown{1161}, kTyping{1162};
constexpr TextId kPathTextStatus{19030}, kArchTextStatus{19031}, kDistortStatus{19032}, kKnifeStatus{19033},
    kDropperStatus{19034}, kFreehandStatus{19035}, kLassoStatus{19036}, kBrushStatus{19037}, kEraserStatus{19038},
    kGradientStatus{19039}, kRulerStatus{19040}, kCropStatus{19041}, kShapeStatus{19042}, kStencilStatus{19043},
    kRegularShapeStatus{19045};
}  // namespace Text

namespace {

template <class Tool>
std::unique_ptr<CZR_VyrnToolUI> Make(CZR_VyrnControlMatUI& mat) {
  return std::make_unique<Tool>(mat);
}

template <TextKind kKind>
std::unique_ptr<CZR_VyrnToolUI> MakeText(CZR_VyrnControlMatUI& mat) {
  return std::make_unique<CZR_VyrnToolUI_Text>(mat, kKind);
}

constexpr KeyboardMode kKeys = KeyboardMode::Shortcuts;
constexpr ToolInfo kTools[] = {
    {ToolId::Arrow, Make<CZR_VyrnToolUI_Arrow>, MatCursor::Arrow, kKeys, Footer::Arrow, Text::kSelectStatus,
     Hint::Select, 'v', Text::kSelected},
    {ToolId::Text, MakeText<TextKind::Straight>, MatCursor::Text, KeyboardMode::Text, Footer::Text, Text::kTextStatus,
     Hint::Text, 't', Text::kTyping},
    {ToolId::VerticalText, MakeText<TextKind::Vertical>, MatCursor::VerticalText, KeyboardMode::Text, Footer::Text,
     Text::kVerticalTextStatus, Hint::Text, 0, Text::kTyping},
    {ToolId::PathText, MakeText<TextKind::OnPath>, MatCursor::PathText, KeyboardMode::Text, Footer::PathText,
     Text::kPathTextStatus, Hint::Text, 0, Text::kTyping},
    {ToolId::ArchText, MakeText<TextKind::Arch>, MatCursor::Text, KeyboardMode::Text, Footer::ArchText,
     Text::kArchTextStatus, Hint::Text, 0, Text::kTyping},
    {ToolId::Nodes, Make<CZR_VyrnToolUI_ArrowNode>, MatCursor::Node, kKeys, Footer::Nodes, Text::kNodeStatus,
     Hint::EditShapes, 'a', Text::kNodesShown},
    {ToolId::Zoom, Make<CZR_VyrnToolUI_Zoom>, MatCursor::ZoomIn, kKeys, Footer::Zoom, Text::kZoomStatus, Hint::ZoomIn,
     'z'},
    {ToolId::ZoomOut, Make<CZR_VyrnToolUI_ZoomOut>, MatCursor::ZoomOut, kKeys, Footer::Unchanged, Text::kZoomOutStatus,
     Hint::ZoomOut},
    {ToolId::Hand, Make<CZR_VyrnToolUI_Hand>, MatCursor::Hand, kKeys, Footer::Hand, Text::kHandStatus, Hint::Hand, 'h'},
    {ToolId::Pen, Make<CZR_VyrnToolUI_Draw>, MatCursor::PenStart, kKeys, Footer::Pen, Text::kPenStatus, Hint::Drawing,
     'p'},
    {ToolId::Distort, Make<CZR_VyrnToolUI_Distort>, MatCursor::Arrow, kKeys, Footer::Distort, Text::kDistortStatus,
     Hint::Transform},
    {ToolId::Knife, Make<CZR_VyrnToolUI_Cut>, MatCursor::Cross, kKeys, Footer::Knife, Text::kKnifeStatus,
     Hint::CutApart},
    {ToolId::Dropper, Make<CZR_VyrnToolUI_EyeDropper>, MatCursor::Dropper, kKeys, Footer::Dropper, Text::kDropperStatus,
     Hint::Colors},
    {ToolId::Freehand, Make<CZR_VyrnToolUI_DrawFreehand>, MatCursor::Cross, kKeys, Footer::Freehand,
     Text::kFreehandStatus, Hint::Drawing},
    {ToolId::Lasso, Make<CZR_VyrnToolUI_SelectLasso>, MatCursor::Cross, kKeys, Footer::Lasso, Text::kLassoStatus,
     Hint::Select},
    {ToolId::Brush, Make<CZR_VyrnToolUI_DrawBrush>, MatCursor::Cross, kKeys, Footer::Brush, Text::kBrushStatus,
     Hint::Drawing},
    {ToolId::Eraser, Make<CZR_VyrnToolUI_Erase>, MatCursor::Cross, kKeys, Footer::Eraser, Text::kEraserStatus,
     Hint::CutApart},
    {ToolId::Gradient, Make<CZR_VyrnToolUI_Gradient>, MatCursor::Cross, kKeys, Footer::Gradient, Text::kGradientStatus,
     Hint::Colors},
    {ToolId::Ruler, Make<CZR_VyrnToolUI_Ruler>, MatCursor::Cross, kKeys, Footer::Ruler, Text::kRulerStatus,
     Hint::Transform},
    {ToolId::Crop, Make<CZR_VyrnToolUI_Crop>, MatCursor::Arrow, kKeys, Footer::Crop, Text::kCropStatus, Hint::CutApart},
    {ToolId::Rectangle, Make<CZR_VyrnToolUI_ShapeRect>, MatCursor::Cross, kKeys, Footer::Rectangle, Text::kShapeStatus,
     Hint::Drawing},
    {ToolId::Ellipse, Make<CZR_VyrnToolUI_ShapeCircle>, MatCursor::Cross, kKeys, Footer::Ellipse, Text::kShapeStatus,
     Hint::Drawing},
    {ToolId::RoundRect, Make<CZR_VyrnToolUI_ShapeRectRounded>, MatCursor::Cross, kKeys, Footer::RoundRect,
     Text::kShapeStatus, Hint::Drawing},
    {ToolId::Star, Make<CZR_VyrnToolUI_ShapeStar>, MatCursor::Cross, kKeys, Footer::Star, Text::kRegularShapeStatus,
     Hint::Drawing},
    {ToolId::ArrowShape, Make<CZR_VyrnToolUI_ShapeArrow>, MatCursor::Cross, kKeys, Footer::ArrowShape,
     Text::kShapeStatus, Hint::Drawing},
    {ToolId::Triangle, Make<CZR_VyrnToolUI_ShapeTriangle>, MatCursor::Cross, kKeys, Footer::Triangle,
     Text::kShapeStatus, Hint::Drawing},
    {ToolId::Polygon, Make<CZR_VyrnToolUI_ShapePolygon>, MatCursor::Cross, kKeys, Footer::Polygon,
     Text::kRegularShapeStatus, Hint::Drawing},
    {ToolId::Stencil, Make<CZR_VyrnToolUI_StencilBridge>, MatCursor::Cross, kKeys, Footer::Stencil,
     Text::kStencilStatus, Hint::CutApart},
    {ToolId::Spiral, Make<CZR_VyrnToolUI_ShapeSpiral>, MatCursor::Cross, kKeys, Footer::Spiral,
     Text::kRegularShapeStatus, Hint::Drawing},
};

}  // namespace

std::span<const ToolInfo> ZR_GetTools() { return kTools; }

const ToolInfo* ZR_FindTool(int id) {
  const auto* const found = std::ranges::find(kTools, id, &ToolInfo::id);
  return found == std::end(kTools) ? nullptr : found;
}

std::vector<ToolStack::Tool> ZR_MakeTools(CZR_VyrnControlMatUI& mat) {
  std::vector<ToolStack::Tool> tools;
  for (const ToolInfo& info : kTools) tools.push_back({&info, info.make(mat)});
  return tools;
}
