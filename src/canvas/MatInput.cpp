// Events on their way to the current tool, to a guide line that is dragged, or to a context menu; and which tool that
// is.
#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ViewSettings.h"
#include "core/text/String.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "workspace/CommandCodes.h"
#include "workspace/DisplayUnit.h"
#include "workspace/ToolIds.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kObjects{1158}, kPointer{1159};
}

namespace {

// A box as the status line tells it.
struct Numbers {
  Numbers(const CZR_DoubleRect& inches, Unit shown) : unit(" " + std::string(ZR_GetSuffix(shown))) {
    const double perInch = ZR_GetUnitInfo(shown).perInch;
    place = ZR_FormatText("X %.2f  Y %.2f", inches.left * perInch, inches.top * perInch);
    size = ZR_FormatText("W %.2f  H %.2f", inches.Width() * perInch, inches.Height() * perInch);
  }
  std::string GetAll() const { return place + "  " + size + unit; }

  std::string place{}, size{}, unit;
};

// The click may select what lies there; then the menu is that of the selected objects.
void OpenContextMenu(CZR_VyrnControlMatUI& mat, const ToolEvent& click) {
  using enum CZR_VyrnControlMatUI::ContextMenu;
  if (!mat.GetWorkspace().GetDocument()) return;
  mat.GetDrag().start = click.doc;  // Select Same takes the look of what lies there
  CZR_VyrnPage* const page = mat.GetWorkspace().GetCurrentPage();
  CZR_VyrnToolUI* const tool = mat.GetCurrentTool();
  if (page && tool) tool->OnRightMouseDown(click);
  const bool isOnObjects = page && page->GetSelection().CountObjects() > 0;
  mat.m_OnContextMenu.Fire(isOnObjects ? Objects : Mat);
}

// False: no tool has that letter, or the current tool takes it as text.
bool ChooseToolByLetter(CZR_VyrnControlMatUI& mat, const KeyEvent& event) {
  const ToolStack& tools = mat.GetTools();
  if (event.text.size() != 1 || event.modifiers & (kCommand | kOption)) return false;
  if (tools.GetInfo()->keyboard == KeyboardMode::Text) return false;
  const int chosen = tools.FindByLetter(event.text[0]);
  if (chosen < 0) return false;
  mat.GetWorkspace().SelectTool(chosen);
  return true;
}

}  // namespace

void CZR_VyrnControlMatUI::OnInit() {
  SetGripMode(ZR_Settings<ViewSettings>().grip_mode == Grips::Advanced ? GripMode::Scale : GripMode::Basic);
  Refresh();
}

void CZR_VyrnControlMatUI::SetTools(std::vector<ToolStack::Tool> tools) {
  m_tools.SetTools(std::move(tools));
  OnToolChanged();
}

void CZR_VyrnControlMatUI::SetTool(int id) {
  CancelTracking();
  if (m_tools.Choose(id)) OnToolChanged();
}

bool CZR_VyrnControlMatUI::UseTool(int id) {
  if (!m_tools.Push(id)) return false;
  OnToolChanged();
  return true;
}

void CZR_VyrnControlMatUI::RestoreBaseTool() {
  if (m_tools.Restore()) OnToolChanged();
}

void CZR_VyrnControlMatUI::FinishToolActions(Code command) {
  CancelTracking();
  m_tools.Finish(command);
  RedrawOverlay();
}

void CZR_VyrnControlMatUI::OnToolChanged() {
  const ToolInfo* const info = m_tools.GetInfo();
  if (!info) return;
  ShowCursor(info->cursor);
  ShowSelection(info->id == ToolId::Arrow ? SelectionLook::Grips : SelectionLook::Frame);
  m_OnTool.Fire(info->id);
}

void CZR_VyrnControlMatUI::ShowCursor(MatCursor cursor) {
  if (cursor == m_cursor) return;
  m_cursor = cursor;
  if (const CZR_Cursor* const picture = ZR_GetMatCursor(cursor)) SetCursor(*picture);
}

void CZR_VyrnControlMatUI::ShowSelection(SelectionLook look) {
  m_selectionLook = look;
  RedrawOverlay();
}

void CZR_VyrnControlMatUI::SetGripMode(GripMode mode) {
  m_gripMode = mode;
  RedrawOverlay();
}

void CZR_VyrnControlMatUI::BeginTracking(CZR_VyrnDragState::Kind kind, Point start) {
  m_drag.Begin(kind, start);
  m_paintTime = 0;
}

void CZR_VyrnControlMatUI::EndTracking(bool restoreBaseTool) {
  m_drag.End();
  m_dragged.reset();
  m_numbers.clear();
  m_OnDrag.Fire(std::nullopt);
  TellSelection();
  if (restoreBaseTool) RestoreBaseTool();
  RedrawOverlay();
}

void CZR_VyrnControlMatUI::CancelTracking() {
  if (!m_drag.IsDragging()) return;
  if (m_guideDrag.IsDragging())
    m_guideDrag.Cancel();
  else if (CZR_VyrnToolUI* const tool = GetCurrentTool())
    tool->Interrupt();
  if (m_drag.IsDragging()) EndTracking(true);
}

void CZR_VyrnControlMatUI::ShowNumbers(const CZR_DoubleRect& inches, Changing what, double clockwise) {
  const Numbers numbers(inches, ZR_GetDisplayUnit(m_workspace));
  const std::string angle = what == Changing::Angle ? ZR_FormatText("%.1f°", clockwise) : std::string();
  m_numbers = what == Changing::Angle ? angle : (what == Changing::Place ? numbers.place : numbers.size) + numbers.unit;
  m_workspace.SetStatusText(numbers.GetAll() + (angle.empty() ? "" : "   " + angle));
}

void CZR_VyrnControlMatUI::TellSelection() {
  if (!m_numbers.empty()) return;  // a drag shows its own numbers
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  if (!page || page->GetSelection().IsEmpty()) return m_workspace.SetStatusText("");
  const CZR_VyrnSelection& selection = page->GetSelection();
  const std::string count =
      selection.GetCount() > 1 ? ZR_FormatText(CZR_String(Text::kObjects), int(selection.GetCount())) + "   " : "";
  m_workspace.SetStatusText(count + Numbers(selection.GetBoundsInches(), ZR_GetDisplayUnit(m_workspace)).GetAll());
}

ToolEvent CZR_VyrnControlMatUI::MakeToolEvent(const MouseEvent& event) const {
  const MatGeometry& geometry = GetGeometry();
  const Point view = event.at - geometry.GetScrollPosition();
  return {.view = view, .doc = geometry.ViewToDoc(view), .modifiers = event.modifiers, .clicks = event.clicks};
}

void CZR_VyrnControlMatUI::OnMouseDown(const MouseEvent& event) {
  const ToolEvent input = MakeToolEvent(event);
  m_pointer = input.view;
  CancelTracking();  // a drag whose release went to another window
  m_isSpaceDown = false;
  // Ctrl may have been pressed in another window, or for a shortcut: then no key event has changed the tool.
  if (event.modifiers & kCommand && !m_tools.HasTemporary()) UseTool(ZR_GetTemporaryTool(m_tools, Key::Command));
  // During a preview, a press that would edit the hidden objects only ends it; the middle button does nothing.
  const bool isLeft = event.button == 0, isRight = event.button == 1, isMiddle = event.button == 2;
  if (m_preview && (isRight || !ZR_OnlyLooks(m_tools))) {
    if (!isMiddle) EndPreview();
    return;
  }
  if (isRight) OpenContextMenu(*this, input);
  if (!isLeft || !m_workspace.GetCurrentPage()) return;
  if (!m_preview && m_guideDrag.Begin(input.view)) return;
  CZR_VyrnToolUI* const tool = GetCurrentTool();
  if (!tool) return;
  if (event.clicks == 2 && tool->OnDoubleClick(input)) return;
  tool->OnMouseDown(input);
}

// The rulers show where the pointer is.
void CZR_VyrnControlMatUI::TrackPointer(Point at) {
  m_pointer = at;
  if (!ZR_Settings<ViewSettings>().show_rulers) return;
  const CZR_Rect& seen = GetGeometry().GetVisible();
  Redraw({seen.left, seen.top, seen.right, seen.top + MatGeometry::kRulerSize});
  Redraw({seen.left, seen.top, seen.left + MatGeometry::kRulerSize, seen.bottom});
}

void CZR_VyrnControlMatUI::OnMouseMove(const MouseEvent& event) {
  const ToolEvent input = MakeToolEvent(event);
  TrackPointer(input.view);
  if (!m_workspace.GetCurrentPage()) return;
  const Unit unit = ZR_GetDisplayUnit(m_workspace);
  const double perInch = ZR_GetUnitInfo(unit).perInch;
  m_workspace.SetPointerText(
      ZR_FormatText(CZR_String(Text::kPointer), input.doc.x * perInch, input.doc.y * perInch, ZR_GetSuffix(unit)));
  if (m_guideDrag.IsDragging())
    m_guideDrag.Move(input.view);
  else if (CZR_VyrnToolUI* const tool = GetCurrentTool())
    tool->OnMouseDragged(input);
}

void CZR_VyrnControlMatUI::OnMouseUp(const MouseEvent& event) {
  const ToolEvent input = MakeToolEvent(event);
  m_pointer = input.view;
  if (event.button != 0) return;
  if (m_guideDrag.IsDragging()) return m_guideDrag.Drop(input.view);
  if (CZR_VyrnToolUI* const tool = GetCurrentTool()) tool->OnMouseUp(input);
  // The space bar, held on after a drag with the hand, gives the hand for the next drag, too.
  if (m_tools.HasTemporary()) m_isSpaceDown = false;
  if (!ZR_StaysOverPen(m_tools, event.modifiers)) RestoreBaseTool();
}

void CZR_VyrnControlMatUI::OnMouseLeave() {
  m_workspace.SetPointerText("");
  if (CZR_VyrnToolUI* const tool = GetCurrentTool()) tool->OnMouseLeave();
  RedrawOverlay();
}

// Ctrl zooms as Alt does: many desktops move windows with Alt and the mouse.
bool CZR_VyrnControlMatUI::OnWheel(const MouseEvent& event) {
  if (!(event.modifiers & (kOption | kCommand))) {
    MakeRoom();
    return CZR_VyrnControlMatScrollView::OnWheel(event);
  }
  if (event.wheel == 0) return false;
  const Point held = GetGeometry().GetNearestIn(GetReach(), MakeToolEvent(event).view);
  const Point doc = GetGeometry().ViewToDoc(held);  // taken first: the command zooms about the middle
  m_workspace.OnCommand(event.wheel > 0 ? CommandCode::kZoomIn : CommandCode::kZoomOut);
  if (const CZR_VyrnDocument* const document = m_workspace.GetDocument()) ZoomHolding(document->GetZoom(), doc, held);
  return true;
}

// Letters without Ctrl or Alt choose tools or are typed as text: no menu may take them as its shortcuts.
bool CZR_VyrnControlMatUI::WantsKey(const KeyEvent& event) {
  return !(event.modifiers & (kCommand | kOption)) && (event.key != Key::Text || !event.text.empty());
}

bool CZR_VyrnControlMatUI::OnKeyDown(const KeyEvent& event) {
  // What Ctrl and Shift put over a text tool is for the mouse: Ctrl+Shift+Left goes on selecting words.
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  const bool isHeld = event.key == Key::Shift || event.key == Key::Command || event.key == Key::Option;
  if (document && ToolId::MakesText(document->toolData.tool) && !isHeld && !m_drag.IsDragging()) RestoreBaseTool();
  CZR_VyrnToolUI* const tool = GetCurrentTool();
  if (!tool) return false;
  if (event.key == Key::Escape) {
    if (m_preview)
      EndPreview();
    else if (m_guideDrag.IsDragging())
      m_guideDrag.Cancel();
    else
      tool->Cancel();
    return true;
  }
  // A space bar pressed during a drag belongs to the drag: held on after it, its repeats do not call the hand.
  const bool isSpace = event.key == Key::Space;
  if (m_drag.IsDragging()) m_isSpaceDown |= isSpace;
  if (m_drag.IsDragging() || (isSpace && m_isSpaceDown)) return true;
  if (const int temporary = ZR_GetTemporaryTool(m_tools, event.key); temporary >= 0 && UseTool(temporary)) return true;
  if (m_preview) return false;
  return tool->OnKeyDown(event) || ChooseToolByLetter(*this, event);
}

bool CZR_VyrnControlMatUI::OnKeyUp(const KeyEvent& event) {
  if (event.key == Key::Space) m_isSpaceDown = false;
  if (m_drag.IsDragging() || (event.key != Key::Command && ZR_StaysOverPen(m_tools, event.modifiers))) return false;
  const bool wasTemporary = m_tools.HasTemporary();
  RestoreBaseTool();
  return wasTemporary;
}

void CZR_VyrnControlMatUI::OnFocusLost() {
  m_isSpaceDown = false;
  if (!m_drag.IsDragging()) RestoreBaseTool();
}

std::optional<CZR_Rect> CZR_VyrnControlMatUI::GetTypingPlace() const {
  if (!m_caret.IsShown()) return {};
  const Point at = GetGeometry().DocToView(m_caret.GetEnd() * (1 / kUnitsPerInch)) + GetGeometry().GetScrollPosition();
  return CZR_Rect{long(at.x), long(at.y), long(at.x) + 1, long(at.y) + 1};
}
