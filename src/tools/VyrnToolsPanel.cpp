#include "tools/VyrnToolsPanel.h"

#include <algorithm>

#include "canvas/VyrnControlMatUI.h"
#include "tools/Tools.h"
#include "ui/Menu.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

constexpr ToolEntry kTexts[] = {{2, "tool_text.svg", 4904},
                                {3, "tool_textvert.svg", 4905},
                                {4, "tool_textpath.svg", 1157},
                                {29, "tool_textarch.svg", 1263}};
constexpr ToolEntry kKnives[] = {{11, "tool_knife.svg", 1261}, {20, "tool_crop.svg", 1262}};
constexpr ToolEntry kShapes[] = {{21, "tool_rect.svg", 1246},    {26, "tool_roundrect.svg", 1247},
                                 {22, "tool_circle.svg", 1248},  {25, "tool_triangle.svg", 1249},
                                 {27, "tool_polygon.svg", 1251}, {23, "tool_star.svg", 1250},
                                 {30, "tool_swirl.svg", 1313}};
constexpr ToolEntry kArrow[] = {{0, "tool_arrow.svg"}}, kNode[] = {{1, "tool_arrownode.svg"}},
                    kZoom[] = {{6, "tool_zoom.svg"}}, kHand[] = {{8, "tool_hand.svg"}},
                    kPen[] = {{9, "tool_bezier.svg"}}, kDistort[] = {{10, "tool_distort.svg"}},
                    kDropper[] = {{13, "tool_dropper.svg"}}, kFreehand[] = {{14, "tool_freehand.svg"}},
                    kLasso[] = {{15, "tool_lasso.svg"}}, kBrush[] = {{16, "tool_brush.svg"}},
                    kEraser[] = {{17, "tool_erase.svg"}}, kGradient[] = {{18, "tool_gradient.svg"}},
                    kRuler[] = {{19, "tool_ruler.svg"}}, kStencil[] = {{28, "tool_stencil.svg"}};

struct ButtonInfo {
  Code code;
  unsigned long toolTip;
  std::span<const ToolEntry> entries;
};
constexpr std::array<ButtonInfo, 17> kButtons{{
    {"bArw"_code, 2137, kArrow},
    {"bAro"_code, 2138, kNode},
    {"bTxt"_code, 2139, kTexts},
    {"bZmi"_code, 2140, kZoom},
    {"bHnd"_code, 2142, kHand},
    {"bBez"_code, 2143, kPen},
    {"bKnf"_code, 2175, kKnives},
    {"bDst"_code, 2190, kDistort},
    {"bDrp"_code, 2177, kDropper},
    {"bGra"_code, 2182, kGradient},
    {"bFrh"_code, 2178, kFreehand},
    {"bBsh"_code, 2179, kBrush},
    {"bLas"_code, 2181, kLasso},
    {"bEra"_code, 2180, kEraser},
    {"bRul"_code, 2183, kRuler},
    {"bStn"_code, 2191, kStencil},
    {"bShS"_code, 2184, kShapes},
}};

bool Exists(const ToolEntry& entry) { return ZR_FindTool(entry.id) != nullptr; }

}  // namespace

void CZR_VyrnToolsButton::SetEntries(std::span<const ToolEntry> entries) {
  m_entries = entries;
  const auto first = std::ranges::find_if(entries, Exists);
  Enable(first != entries.end());
  ShowEntry(first == entries.end() ? entries.front() : *first);
  if (entries.size() > 1) m_impl.SetOnHold([this] { OpenExtras(); });
}

void CZR_VyrnToolsButton::ShowEntry(const ToolEntry& entry) {
  if (m_current == &entry) return;
  m_current = &entry;
  SetImage(entry.icon);
}

void CZR_VyrnToolsButton::SetCurrentTool(int id) {
  const auto found = std::ranges::find(m_entries, id, &ToolEntry::id);
  SetPressed(found != m_entries.end());
  if (found != m_entries.end()) ShowEntry(*found);
}

void CZR_VyrnToolsButton::OpenExtras() {
  constexpr int kGap = 12;
  CZR_Menu menu;  // its codes are the ids: the selection tool, 0, is in no family
  for (const ToolEntry& entry : m_entries) {
    const auto code = static_cast<Code>(entry.id);
    menu.AppendItem({.command = code, .title = CZR_String(entry.name), .icon = entry.icon});
    menu.EnableItem(code, Exists(entry));
  }
  menu.CheckItem(static_cast<Code>(m_current->id), true);
  const CZR_Rect button = GetScreenRect();
  const Code chosen = menu.TrackPopup({double(button.right + kGap), double(button.top)});
  if (chosen) static_cast<CZR_VyrnToolsPanel*>(GetDialog())->ChooseTool(static_cast<int>(chosen));
}

void CZR_VyrnToolsPanel::InitControls() {
  for (std::size_t i = 0; i < kButtons.size(); ++i) {
    AttachControls({{kButtons[i].code, &m_buttons[i]}});
    m_buttons[i].SetEntries(kButtons[i].entries);
    m_buttons[i].SetToolTip(CZR_String(kButtons[i].toolTip));
  }
}

void CZR_VyrnToolsPanel::SetCurrentTool(int id) {
  for (CZR_VyrnToolsButton& button : m_buttons) button.SetCurrentTool(id);
}

void CZR_VyrnToolsPanel::ChooseTool(int id) {
  m_workspace.SelectTool(id);
  m_workspace.GetMatView().SetFocus();  // the next keys are for the tool
}

bool CZR_VyrnToolsPanel::OnCommand(Code command) {
  const auto button = std::ranges::find(m_buttons, command, &CZR_Control::GetCode);
  if (button == m_buttons.end()) return false;
  ChooseTool(button->GetCurrentToolId());
  return true;
}
