#include "tools/Tools.h"

#include <algorithm>

#include "tools/VyrnToolUI_Arrow.h"
#include "tools/VyrnToolUI_ShapeRect.h"
#include "tools/VyrnToolUI_Text.h"

namespace Text {
constexpr TextId kSelectStatus{1133};
constexpr TextId kTextStatus{1135};
constexpr TextId kVerticalTextStatus{1136};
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
    {.id = 21, .make = Make<CZR_VyrnToolUI_ShapeRect>, .cursor = MatCursor::Cross, .footer = 16},
    {.id = 22, .make = Make<CZR_VyrnToolUI_ShapeCircle>, .cursor = MatCursor::Cross, .footer = 18},
    {.id = 26, .make = Make<CZR_VyrnToolUI_ShapeRectRounded>, .cursor = MatCursor::Cross, .footer = 17},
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
