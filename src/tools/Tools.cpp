#include "tools/Tools.h"

#include <algorithm>

#include "tools/VyrnToolUI_Arrow.h"
#include "tools/VyrnToolUI_ShapeRect.h"

namespace Text {
constexpr TextId kSelectStatus{1133};
}  // namespace Text

namespace {

template <class Tool>
std::unique_ptr<CZR_VyrnToolUI> Make(CZR_VyrnControlMatUI& mat) {
  return std::make_unique<Tool>(mat);
}

constexpr ToolInfo kTools[] = {
    {.id = 0,
     .make = Make<CZR_VyrnToolUI_Arrow>,
     .cursor = MatCursor::Arrow,
     .footer = 1,
     .status = Text::kSelectStatus,
     .hint = 1,
     .letter = 'v'},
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
