/*
 * Builds the tool palette from constant tables and keeps its buttons in step with the current
 * tool. Each button stands for one tool or a family of them, and shows the member that was current
 * last. A click reaches OnCommand, while holding a family's button opens a menu; both end in
 * ChooseTool, which selects the tool in the workspace. SetCurrentTool goes the other way, from a
 * tool id to the buttons.
 */
#include "tools/VyrnToolsPanel.h"

#include <algorithm>

#include "canvas/VyrnControlMatUI.h"
#include "ui/Menu.h"
#include "workspace/ToolIds.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kTextOnPath{1157};
constexpr TextId kRectangle{1246};
constexpr TextId kRoundedRectangle{1247};
constexpr TextId kEllipse{1248};
constexpr TextId kTriangle{1249};
constexpr TextId kStar{1250};
constexpr TextId kPolygon{1251};
constexpr TextId kKnife{1261};
constexpr TextId kCrop{1262};
constexpr TextId kTextOnArch{1263};
constexpr TextId kSpiral{1313};
constexpr TextId kSelectTip{2137};
constexpr TextId kNodesTip{2138};
constexpr TextId kTextTip{2139};
constexpr TextId kZoomTip{2140};
constexpr TextId kScrollTip{2142};
constexpr TextId kPenTip{2143};
constexpr TextId kKnifeTip{2175};
constexpr TextId kEyedropperTip{2177};
constexpr TextId kFreehandTip{2178};
constexpr TextId kBrushTip{2179};
constexpr TextId kEraserTip{2180};
constexpr TextId kLassoTip{2181};
constexpr TextId kGradientTip{2182};
constexpr TextId kMeasureTip{2183};
constexpr TextId kShapesTip{2184};
constexpr TextId kDistortTip{2190};
constexpr TextId kStencilTip{2191};
constexpr TextId kPlainText{4904};
constexpr TextId kVerticalText{4905};
constexpr TextId kArrowShape{19000};
}  // namespace Text

namespace {

// The first entry of a family is the one its button shows at the start, and the order here is also
// the order in the menu.
constexpr ToolEntry kTexts[] = {{ToolId::Text, "tool_text.svg", Text::kPlainText},
                                {ToolId::VerticalText, "tool_textvert.svg", Text::kVerticalText},
                                {ToolId::PathText, "tool_textpath.svg", Text::kTextOnPath},
                                {ToolId::ArchText, "tool_textarch.svg", Text::kTextOnArch}};
constexpr ToolEntry kKnives[] = {{ToolId::Knife, "tool_knife.svg", Text::kKnife},
                                 {ToolId::Crop, "tool_crop.svg", Text::kCrop}};
constexpr ToolEntry kShapes[] = {{ToolId::Rectangle, "tool_rect.svg", Text::kRectangle},
                                 {ToolId::RoundRect, "tool_roundrect.svg", Text::kRoundedRectangle},
                                 {ToolId::Ellipse, "tool_circle.svg", Text::kEllipse},
                                 {ToolId::Triangle, "tool_triangle.svg", Text::kTriangle},
                                 {ToolId::Polygon, "tool_polygon.svg", Text::kPolygon},
                                 {ToolId::Star, "tool_star.svg", Text::kStar},
                                 {ToolId::Spiral, "tool_swirl.svg", Text::kSpiral},
                                 {ToolId::ArrowShape, "tool_shapearrow.svg", Text::kArrowShape}};
// Families of one have no menu, so their entries carry no name; ListTools uses the button's tool
// tip for them instead.
constexpr ToolEntry kArrow[] = {{ToolId::Arrow, "tool_arrow.svg"}}, kNode[] = {{ToolId::Nodes, "tool_arrownode.svg"}},
                    kZoom[] = {{ToolId::Zoom, "tool_zoom.svg"}}, kHand[] = {{ToolId::Hand, "tool_hand.svg"}},
                    kPen[] = {{ToolId::Pen, "tool_bezier.svg"}}, kDistort[] = {{ToolId::Distort, "tool_distort.svg"}},
                    kDropper[] = {{ToolId::Dropper, "tool_dropper.svg"}},
                    kFreehand[] = {{ToolId::Freehand, "tool_freehand.svg"}},
                    kLasso[] = {{ToolId::Lasso, "tool_lasso.svg"}}, kBrush[] = {{ToolId::Brush, "tool_brush.svg"}},
                    kEraser[] = {{ToolId::Eraser, "tool_erase.svg"}},
                    kGradient[] = {{ToolId::Gradient, "tool_gradient.svg"}},
                    kRuler[] = {{ToolId::Ruler, "tool_ruler.svg"}},
                    kStencil[] = {{ToolId::Stencil, "tool_stencil.svg"}};

struct ButtonInfo {
  Code code;
  TextId toolTip;
  // Only a view: the arrays above are constants that live as long as the program, so buttons may
  // keep pointers to their entries.
  std::span<const ToolEntry> entries;
};
// The count must equal the number of rows. A larger one would still compile, but leave rows with
// no entries, and SetEntries needs at least one.
constexpr std::array<ButtonInfo, 17> kButtons{{
    {"bArw"_code, Text::kSelectTip, kArrow},
    {"bAro"_code, Text::kNodesTip, kNode},
    {"bTxt"_code, Text::kTextTip, kTexts},
    {"bZmi"_code, Text::kZoomTip, kZoom},
    {"bHnd"_code, Text::kScrollTip, kHand},
    {"bBez"_code, Text::kPenTip, kPen},
    {"bKnf"_code, Text::kKnifeTip, kKnives},
    {"bDst"_code, Text::kDistortTip, kDistort},
    {"bDrp"_code, Text::kEyedropperTip, kDropper},
    {"bGra"_code, Text::kGradientTip, kGradient},
    {"bFrh"_code, Text::kFreehandTip, kFreehand},
    {"bBsh"_code, Text::kBrushTip, kBrush},
    {"bLas"_code, Text::kLassoTip, kLasso},
    {"bEra"_code, Text::kEraserTip, kEraser},
    {"bRul"_code, Text::kMeasureTip, kRuler},
    {"bStn"_code, Text::kStencilTip, kStencil},
    {"bShS"_code, Text::kShapesTip, kShapes},
}};

}  // namespace

void CZR_VyrnToolsButton::SetEntries(std::span<const ToolEntry> entries) {
  m_entries = entries;
  ShowEntry(entries.front());
  if (entries.size() > 1) m_impl.SetOnHold([this] { OpenExtras(); });
}

void CZR_VyrnToolsButton::ShowEntry(const ToolEntry& entry) {
  // Comparing addresses is enough, since entries are never copied: the same tool is always the
  // same table element. The image is set only when the entry really changes.
  if (m_current == &entry) return;
  m_current = &entry;
  SetImage(entry.icon);
}

void CZR_VyrnToolsButton::SetCurrentTool(int id) {
  const auto found = std::ranges::find(m_entries, id, &ToolEntry::id);
  // A button whose family lacks the tool is released but keeps its entry. After Star and then
  // Zoom, the shapes button still shows the star, and a click on it brings the star back.
  SetPressed(found != m_entries.end());
  if (found != m_entries.end()) ShowEntry(*found);
}

void CZR_VyrnToolsButton::OpenExtras() {
  constexpr int kGap = 12;
  CZR_Menu menu;  // item codes are tool ids; the only id that is 0, no code, is in no family
  for (const ToolEntry& entry : m_entries) {
    const auto code = static_cast<Code>(entry.id);
    menu.AppendItem({.command = code, .title = CZR_String(entry.name), .icon = entry.icon});
  }
  // Marks the member that the button shows, even while a tool of another button is in use.
  menu.CheckItem(static_cast<Code>(m_current->id), true);
  const CZR_Rect button = GetScreenRect();
  const Code chosen = menu.TrackPopup({double(button.right + kGap), double(button.top)});
  // The cast relies on these buttons being placed only on this panel. Zero means that nothing was
  // chosen, and the tool stays as it is.
  if (chosen) static_cast<CZR_VyrnToolsPanel*>(GetDialog())->ChooseTool(static_cast<int>(chosen));
}

void CZR_VyrnToolsPanel::InitControls() {
  // Buttons and table rows are paired by index, so adding a row to the table also needs a larger
  // m_buttons.
  static_assert(std::size(kButtons) == std::tuple_size_v<decltype(m_buttons)>);
  for (std::size_t i = 0; i < kButtons.size(); ++i) {
    AttachControls({{kButtons[i].code, &m_buttons[i]}});
    m_buttons[i].SetEntries(kButtons[i].entries);
    m_buttons[i].SetToolTip(CZR_String(kButtons[i].toolTip));
  }
}

void CZR_VyrnToolsPanel::SetCurrentTool(int id) {
  // Every button is told, not just the matching one, because the others have to release
  // themselves.
  for (CZR_VyrnToolsButton& button : m_buttons) button.SetCurrentTool(id);
}

void CZR_VyrnToolsPanel::ChooseTool(int id) {
  m_workspace.SelectTool(id);
  m_workspace.GetMatView().SetFocus();  // the next keys are for the tool
}

bool CZR_VyrnToolsPanel::OnCommand(Code command) {
  // Matches the code of a button, not a tool id: "bShS" chooses whichever shape that button shows
  // now. Other commands are left to the caller by returning false.
  const auto button = std::ranges::find(m_buttons, command, &CZR_Control::GetCode);
  if (button == m_buttons.end()) return false;
  ChooseTool(button->GetCurrentToolId());
  return true;
}

// Lists the tools in the order of the buttons, with all members of a family one after another: the
// four texts follow the arrow and node tools.
std::vector<std::pair<int, TextId>> CZR_VyrnToolsPanel::ListTools() {
  std::vector<std::pair<int, TextId>> tools;
  for (const ButtonInfo& button : kButtons) {
    for (const ToolEntry& entry : button.entries)
      tools.emplace_back(entry.id, entry.name != TextId{} ? entry.name : button.toolTip);
  }
  return tools;
}
