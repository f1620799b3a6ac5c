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

namespace Text {
constexpr TextId kSelectStatus{1133};
constexpr TextId kTextStatus{1135};
constexpr TextId kVerticalTextStatus{1136};
constexpr TextId kNodeStatus{1134}, kZoomStatus{1137}, kZoomOutStatus{1138}, kHandStatus{1139}, kPenStatus{1140};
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

constexpr ToolInfo kTools[] = {
    {.id = 0,
     .make = Make<CZR_VyrnToolUI_Arrow>,
     .cursor = MatCursor::Arrow,
     .footer = 1,
     .status = Text::kSelectStatus,
     .hint = 1,
     .letter = 'v'},
    {2, MakeText<TextKind::Straight>, MatCursor::Text, KeyboardMode::Text, 3, Text::kTextStatus, 4, 't'},
    {3, MakeText<TextKind::Vertical>, MatCursor::VerticalText, KeyboardMode::Text, 3, Text::kVerticalTextStatus, 4},
    {4, MakeText<TextKind::OnPath>, MatCursor::PathText, KeyboardMode::Text, 27, {}, 4},
    {29, MakeText<TextKind::Arch>, MatCursor::Text, KeyboardMode::Text, 26, {}, 4},
    {1, Make<CZR_VyrnToolUI_ArrowNode>, MatCursor::Node, KeyboardMode::Shortcuts, 2, Text::kNodeStatus, 2, 'a'},
    {6, Make<CZR_VyrnToolUI_Zoom>, MatCursor::ZoomIn, KeyboardMode::Shortcuts, 4, Text::kZoomStatus, 5, 'z'},
    {7, Make<CZR_VyrnToolUI_ZoomOut>, MatCursor::ZoomOut, KeyboardMode::Shortcuts, -1, Text::kZoomOutStatus, 6},
    {8, Make<CZR_VyrnToolUI_Hand>, MatCursor::Hand, KeyboardMode::Shortcuts, 6, Text::kHandStatus, 7, 'h'},
    {9, Make<CZR_VyrnToolUI_Draw>, MatCursor::PenStart, KeyboardMode::Pen, 5, Text::kPenStatus, 3, 'p'},
    {.id = 10, .make = Make<CZR_VyrnToolUI_Distort>, .cursor = MatCursor::Arrow, .footer = 12},
    {.id = 11, .make = Make<CZR_VyrnToolUI_Cut>, .cursor = MatCursor::Cross, .footer = 11},
    {.id = 13, .make = Make<CZR_VyrnToolUI_EyeDropper>, .cursor = MatCursor::Dropper, .footer = 13},
    {.id = 14, .make = Make<CZR_VyrnToolUI_DrawFreehand>, .cursor = MatCursor::Cross, .footer = 7},
    {.id = 15, .make = Make<CZR_VyrnToolUI_SelectLasso>, .cursor = MatCursor::Cross, .footer = 14},
    {.id = 16, .make = Make<CZR_VyrnToolUI_DrawBrush>, .cursor = MatCursor::Cross, .footer = 8},
    {.id = 17, .make = Make<CZR_VyrnToolUI_Erase>, .cursor = MatCursor::Cross, .footer = 9},
    {.id = 18, .make = Make<CZR_VyrnToolUI_Gradient>, .cursor = MatCursor::Cross, .footer = 10},
    {.id = 19, .make = Make<CZR_VyrnToolUI_Ruler>, .cursor = MatCursor::Cross, .footer = 15},
    {.id = 20, .make = Make<CZR_VyrnToolUI_Crop>, .cursor = MatCursor::Arrow, .footer = 25},
    {.id = 21, .make = Make<CZR_VyrnToolUI_ShapeRect>, .cursor = MatCursor::Cross, .footer = 16},
    {.id = 22, .make = Make<CZR_VyrnToolUI_ShapeCircle>, .cursor = MatCursor::Cross, .footer = 18},
    {.id = 26, .make = Make<CZR_VyrnToolUI_ShapeRectRounded>, .cursor = MatCursor::Cross, .footer = 17},
    {.id = 23, .make = Make<CZR_VyrnToolUI_ShapeStar>, .cursor = MatCursor::Cross, .footer = 19},
    {.id = 24, .make = Make<CZR_VyrnToolUI_ShapeArrow>, .cursor = MatCursor::Cross, .footer = 22},
    {.id = 25, .make = Make<CZR_VyrnToolUI_ShapeTriangle>, .cursor = MatCursor::Cross, .footer = 21},
    {.id = 27, .make = Make<CZR_VyrnToolUI_ShapePolygon>, .cursor = MatCursor::Cross, .footer = 20},
    {.id = 28, .make = Make<CZR_VyrnToolUI_StencilBridge>, .cursor = MatCursor::Cross, .footer = 24},
    {.id = 30, .make = Make<CZR_VyrnToolUI_ShapeSpiral>, .cursor = MatCursor::Cross, .footer = 23},
};

}  // namespace

std::span<const ToolInfo> ZR_GetTools() { return kTools; }

const ToolInfo* ZR_FindTool(int id) {
  const auto* const found = std::ranges::find(kTools, id, &ToolInfo::id);
  return found == std::end(kTools) ? nullptr : found;
}

std::vector<ToolStack::Tool> MakeTools(CZR_VyrnControlMatUI& mat) {
  std::vector<ToolStack::Tool> tools;
  for (const ToolInfo& info : kTools) tools.push_back({&info, info.make(mat)});
  return tools;
}
