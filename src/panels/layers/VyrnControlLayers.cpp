/*
 * Draws the list of layers and turns mouse input on it into changes of the current page.
 * UpdateRows makes m_rows anew when the page or its tree has changed; painting and presses find
 * rows by dividing by the row height, then look the objects up by id. A press on the left columns
 * switches or colours at once. One on the name selects and leaves m_press, which a move turns into
 * a drag with a marker, and the release into a drop or a final selection.
 */
#include "panels/layers/VyrnControlLayers.h"

#include <cmath>

#include "canvas/VyrnControlMatUI.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "panels/dialogs/VyrnLayerPropertiesDialog.h"
#include "text/LayerName.h"
#include "ui/Dialog.h"
#include "ui/Theme.h"
#include "ui/color/ControlColorButton.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kName{1239}, kLayerColor{14024};
}  // namespace Text

namespace {

// From the left of the list.
constexpr double kEye = 4, kLock = 20, kColor = 42, kColorWidth = 4, kIcon = 16;
// From the left of a row.
constexpr double kPicture = 4, kExpander = 34, kKind = 50, kName = 70;

const char* IconOf(const CZR_VyrnObject& object) {
  const bool isOpen = object.GetOwn(Attributes::Expanded);
  if (!object.IsContainer()) return object.IsText() ? "layer_text.svg" : "layer_single.svg";
  // A clipping group does not stop here: it gets the folder icons, like the other containers.
  if (object.GetKind() == ObjectKind::Group && !ZR_IsClipping(object)) return "layer_group.svg";
  return isOpen ? "layer_folder_open.svg" : "layer_folder.svg";
}

void DrawIconAt(CZR_DrawContext& context, const char* icon, double left, double middle, double opacity = 1) {
  ZR_DrawThemedIcon(context, icon, ZR_SquareAround({left + kIcon / 2, middle}, kIcon), opacity);
}

void DrawSwitch(CZR_DrawContext& context, bool isOn, const char* icon, double left, double middle) {
  if (isOn) return DrawIconAt(context, icon, left, middle);
  // A switch that is off leaves a faint dot, so the place to click can still be seen.
  context.AddCircle(left + kIcon / 2, middle, 1.5);
  context.SetColorAlpha(ZR_GetTheme().faintText, 0.6);
  context.Fill();
}

void DrawRow(CZR_DrawContext& context, const CZR_VyrnObject& object, double left, const CZR_DoubleRect& rect) {
  const Theme theme = ZR_GetTheme();
  const double middle = rect.Center().y, opacity = object.IsVisible() ? 1 : 0.45;
  // Filled first, because everything else in the row is drawn over it.
  if (object.IsSelected()) context.FillRect(rect, theme.selection);
  context.FillRectBlend({0, rect.bottom - 1, rect.right, rect.bottom}, theme.line, 0.45);
  DrawSwitch(context, object.IsVisible(), "layer_eye.svg", kEye, middle);
  DrawSwitch(context, object.IsLocked(), "layer_lock.svg", kLock, middle);
  if (object.GetKind() != ObjectKind::Folder)
    context.FillRect({kColor, rect.top + 6, kColor + kColorWidth, rect.bottom - 6},
                     object.GetOwn(Attributes::LayerColor));
  if (object.IsContainer())
    DrawIconAt(context, object.GetOwn(Attributes::Expanded) ? "arrow_open.svg" : "arrow_closed.svg", left + kExpander,
               middle);
  DrawIconAt(context, IconOf(object), left + kKind, middle, opacity);
  ZR_DrawLabel(context, ZR_GetLayerName(object), {left + kName, rect.top, rect.right - 4, rect.bottom},
               object.IsVisible() ? theme.text : theme.faintText);
}

void DrawMarker(CZR_DrawContext& context, const LayerMarker& marker, double right) {
  const Theme theme = ZR_GetTheme();
  // At boundary 0 the bar would begin at -1 and lose its upper half, so y is at least 1.
  const double x = marker.GetPlace().x, y = std::max(marker.GetPlace().y, 1.0);
  context.FillRect({x, y - 1, right, y + 1}, theme.accent);
  context.AddCircle(x, y, 3);
  // The dot is solid at the top level and a ring at deeper ones. The circle is filled and then
  // stroked, so the fill has to keep the path.
  context.SetColor(marker.depth > 0 ? theme.base : theme.accent);
  context.Fill(true);
  context.SetColor(theme.accent);
  context.SetLineWidth(2);
  context.Stroke();
}

bool IsOnColor(Point at) {
  constexpr double kReach = 4;  // around the bar, which is narrow
  // This takes in x from 38 to 50. The lock ends at 36, so the two do not overlap.
  return at.x >= kColor - kReach && at.x <= kColor + kColorWidth + kReach;
}

// The layer that the object belongs to, whose colour its members share: the outermost group below the page or a folder.
CZR_VyrnObject& LayerOf(CZR_VyrnObject& object) {
  // The object must not be the root, since its parent is read at once. For a shape in group B, in
  // group A, in a folder, the result is A.
  CZR_VyrnObject* layer = &object;
  while (!layer->GetParent()->IsRoot() && layer->GetParent()->GetKind() != ObjectKind::Folder)
    layer = layer->GetParent();
  return *layer;
}

}  // namespace

void CZR_VyrnControlLayerHeader::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const CZR_DoubleRect all = GetClientRect();
  DrawIconAt(context, "layer_eye.svg", kEye, all.Center().y, 0.55);
  DrawIconAt(context, "layer_lock.svg", kLock, all.Center().y, 0.55);
  ZR_DrawLabel(context, CZR_String(Text::kName), {LayerRow::kColumns + kPicture, 0, all.right, all.bottom},
               ZR_GetTheme().faintText);
}

void CZR_VyrnControlLayers::UpdateRows() {
  constexpr long kTallest = 16'000'000;  // points: the toolkit's limit for a view
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  const Source source =
      page ? Source{page->GetDocument().GetNumber(), page->GetNumber(), page->GetRoot().GetChangeStamp()} : Source();
  // Comes before the early return, so that changes which leave the root's stamp alone are shown
  // too.
  Redraw();
  if (source == m_source) return;
  // Pictures are found by object id alone, so none may be carried over to another page or
  // document.
  if (source.document != m_source.document || source.page != m_source.page) m_pictures.KeepOnly({});
  m_source = source;
  // A marker counts in the old rows and would point to a wrong place in the new ones.
  m_press.reset();
  m_rows = page ? ZR_ListLayers(*page) : std::vector<LayerRow>();
  // At 32 points a row, the limit is reached with 500,000 rows; further rows add no height.
  SetContentSize(0, std::min(std::ssize(m_rows) * LayerRow::kHeight, kTallest));
}

// The top is rounded down and the bottom up, so rows that are only partly covered count: 40 to 70
// gives rows 1 and 2. A range wholly above or below the rows gives an empty span.
LayerRows CZR_VyrnControlLayers::GetRowsIn(long top, long bottom) const {
  const long end = std::clamp((bottom + LayerRow::kHeight - 1) / LayerRow::kHeight, 0L, std::ssize(m_rows));
  return {m_rows.begin() + std::clamp(top / LayerRow::kHeight, 0L, end), m_rows.begin() + end};
}

void CZR_VyrnControlLayers::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  context.FillRect(dirty, ZR_GetTheme().base);
  CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  if (!page) return;
  const double right = double(GetClientRect().right);
  for (const LayerRow& row : GetRowsIn(dirty.top, dirty.bottom)) {
    const CZR_VyrnObject* const object = page->FindObjectBySerial(row.id);
    if (!object) continue;
    // The span points into m_rows, so the row's address tells its index.
    const double top = double((&row - m_rows.data()) * LayerRow::kHeight), left = double(row.GetLeft());
    DrawRow(context, *object, left, {0, top, right, top + LayerRow::kHeight});
    // 3 points above and 3 below centre the picture of 26 in a row of 32.
    m_pictures.DrawPreview(context, *object, left + kPicture, top + 3);
  }
  if (m_press && m_press->marker) DrawMarker(context, *m_press->marker, right);
  const CZR_Rect seen = GetVisibleRect();
  // Pictures one visible height above and below are kept for scrolling. With 320 to 640 in view,
  // those of the rows from 0 to 960 stay.
  m_pictures.KeepOnly(GetRowsIn(seen.top - seen.Height(), seen.bottom + seen.Height()));
}

void CZR_VyrnControlLayers::OnMouseDown(const MouseEvent& event) {
  CancelDrag();
  CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  if (!page) return;
  // One point in height covers exactly one row, or none below the last.
  const LayerRows rows = GetRowsIn(long(event.at.y), long(event.at.y) + 1);
  // 1 is the right button, 0 the left one.
  if (event.button == 1) return AskForMenu(rows.empty() ? nullptr : page->FindObjectBySerial(rows.front().id));
  if (event.button != 0) return;
  // A copy, and the object is looked up only after the tool has finished: that may change the
  // tree, and the rows with it.
  const LayerRow row = rows.empty() ? LayerRow() : rows.front();
  m_workspace.GetMatView().FinishToolActions();
  CZR_VyrnObject* object = rows.empty() ? nullptr : page->FindObjectBySerial(row.id);
  // An empty text cannot be seen on the mat: a click on its row deletes it.
  if (object && object->IsText() && object->GetChildren().empty()) {
    EditScope edit(page->GetDocument(), CZR_String(Text::kDelete));
    page->DeleteObjects(std::array{object});
    edit.Commit();
    // The object is gone, so the press goes on like one beside the rows.
    object = nullptr;
  }
  if (!object) {
    page->GetSelection().Clear();
    return m_OnClickBesideRows.Fire(*this);
  }
  if (event.at.x < LayerRow::kColumns) return PressColumns(*object, event.at);
  // Only to the right of the arrow, so that two quick clicks on the arrow open and close a group
  // instead of showing the dialog.
  if (event.clicks == 2 && event.at.x > double(row.GetLeft()) + kKind)
    return CZR_VyrnLayerPropertiesDialog::Run(page->GetDocument(), {object});
  PressName(*object, row, event);
}

// The menu is for the selection. An object that is not in it is selected first.
void CZR_VyrnControlLayers::AskForMenu(CZR_VyrnObject* object) {
  m_workspace.GetMatView().FinishToolActions();
  // Without an object the selection stays as it is, and the menu still opens.
  if (object && !object->IsSelected()) {
    object->GetPage()->GetSelection().Clear();
    object->GetPage()->GetSelection().Add(*object, CZR_VyrnSelection::Adding::Hidden);
  }
  m_OnContextMenu.Fire(*this);
}

void CZR_VyrnControlLayers::PressColumns(CZR_VyrnObject& object, Point at) {
  const double x = at.x;
  CZR_VyrnPage& page = *object.GetPage();
  // What is hidden or locked here may be selected, or hold what is: so the whole selection has always been given up.
  if (x >= kEye && x <= kEye + kIcon) {
    if (!object.SetVisible(!object.IsVisible())) return;
    if (!object.IsVisible()) page.GetSelection().Clear();
  } else if (x >= kLock && x <= kLock + kIcon) {
    object.SetLocked(!object.IsLocked());
    if (object.IsLocked()) page.GetSelection().Clear();
  } else if (IsOnColor(at) && object.GetKind() != ObjectKind::Folder) {
    const long left = GetScreenRect().left + long(x), top = GetScreenRect().top + long(at.y);
    // The colour picker goes beside this patch on the screen: no width, and 8 points above and
    // below the pointer.
    const CZR_Rect patch{left, top - long(kIcon) / 2, left, top + long(kIcon) / 2};
    const std::optional<CZR_Color> color = ZR_PickColor(object.GetOwn(Attributes::LayerColor), {.beside = patch});
    if (!color) return;
    // The colour shown first is the pressed object's own, but the new one is given to its whole
    // layer.
    LayerOf(object).SetLayerColor(*color);
  } else {
    return;
  }
  // Branches that change nothing have returned by now, so they do not mark the document as
  // changed.
  ZR_MarkChanged(page.GetDocument());
  page.GetDocument().Changed(Change::Objects | Change::Selection);
}

void CZR_VyrnControlLayers::SelectSpanTo(CZR_VyrnObject& object) {
  CZR_VyrnPage& page = *object.GetPage();
  CZR_VyrnSelection& selection = page.GetSelection();
  auto last = std::ranges::find(m_rows, object.GetId(), &LayerRow::id);
  auto first = std::ranges::find(m_rows, m_spanStart, &LayerRow::id);
  // The start may be -1, or its row may have gone when a group was closed. The span is then the
  // pressed row alone.
  if (first == m_rows.end()) first = last;
  if (last < first) std::swap(first, last);
  selection.Clear();
  for (const LayerRow& row : std::ranges::subrange(first, last + 1)) {
    CZR_VyrnObject& each = *page.FindObjectBySerial(row.id);
    // A group's row comes before those of its members, so once the group is selected, its members
    // are passed over.
    if (!selection.ContainsOrInside(each)) selection.Add(each, CZR_VyrnSelection::Adding::Hidden);
  }
}

// As in other lists: Shift selects all up to a row, Ctrl adds it or takes it out.
void CZR_VyrnControlLayers::PressName(CZR_VyrnObject& object, const LayerRow& row, const MouseEvent& event) {
  CZR_VyrnSelection& selection = object.GetPage()->GetSelection();
  // Taken before the selection changes, since the release needs to know what the press did.
  const bool selects = !object.IsSelected();
  if (event.modifiers & kShift) {
    SelectSpanTo(object);
  } else {
    m_spanStart = row.id;
    // A plain press on a selected row keeps the whole selection, so that all of it can be dragged.
    // If no drag follows, OnMouseUp reduces it to this row.
    if (selects && !(event.modifiers & kCommand)) selection.Clear();
    if (selects) selection.Add(object, CZR_VyrnSelection::Adding::Hidden);
  }
  const double x = event.at.x - double(row.GetLeft());
  const bool isOnExpander = row.isContainer && x > kExpander && x <= kKind;
  if (isOnExpander) object.SetExpanded(!object.GetOwn(Attributes::Expanded));
  // Has to run before m_press is set, because it clears m_press when the tree has changed.
  UpdateRows();
  if (!isOnExpander && object.IsSelected()) m_press = Press{row.id, event.at, selects};
}

void CZR_VyrnControlLayers::OnMouseMove(const MouseEvent& event) {
  if (!m_press) return SetToolTip(IsOnColor(event.at) ? CZR_String(Text::kLayerColor) : CZR_String());
  const Point moved = event.at - m_press->at;
  constexpr double kLeast = 5;  // points: a hand shakes a little when it clicks
  // Up to 5 points either way is still a click; 6 down starts a drag. Once there is a marker,
  // every move counts.
  if (!m_press->marker && std::abs(moved.x) <= kLeast && std::abs(moved.y) < kLeast + 1) return;
  m_press->at = event.at;
  m_press->marker = ZR_FindLayerMarker(m_rows, event.at);
  Redraw();
  // While a scroll step is waiting, no second one is started.
  if (!m_press->isScrolling) ScrollWhileOutside();
}

// Scrolls the faster, the further the pointer is above or below the list.
void CZR_VyrnControlLayers::ScrollWhileOutside() {
  const CZR_Rect seen = GetVisibleRect();
  // With 300 to 600 in view and the pointer at 640, beyond is 40, and the next step scrolls by 40.
  const long y = long(m_press->at.y), beyond = y - std::clamp(y, seen.top, seen.bottom);
  m_press->isScrolling = beyond != 0;
  if (beyond == 0) return;
  GetDialog()->After(std::chrono::milliseconds(30), [this, beyond] {
    // The drag may have ended during the wait.
    if (!m_press || !m_press->isScrolling) return;
    const long before = GetVisibleRect().top;
    ScrollTo(0, before + beyond);
    // Cleared first, or OnMouseMove would not plan the next step.
    m_press->isScrolling = false;
    // The pointer rests on the screen while the content moves under it, so its place in the list
    // shifts by the distance really scrolled.
    OnMouseMove({.at = m_press->at + Point{0, double(GetVisibleRect().top - before)}});
  });
}

void CZR_VyrnControlLayers::OnMouseUp(const MouseEvent& event) {
  // Comes first: if the tree has changed since the press, this drops m_press, and its id and
  // marker are not used.
  UpdateRows();
  const std::optional<Press> press = std::exchange(m_press, std::nullopt);
  if (!press) return;
  CZR_VyrnPage& page = *m_workspace.GetCurrentPage();
  CZR_VyrnObject& object = *page.FindObjectBySerial(press->id);
  if (press->marker) {
    ZR_DropLayers(page, m_rows, *press->marker);
  } else if (!(event.modifiers & (kShift | kCommand))) {
    page.GetSelection().Clear();
    page.GetSelection().Add(object, CZR_VyrnSelection::Adding::Hidden);
  } else if (event.modifiers & kCommand && !press->hasSelected) {
    page.GetSelection().Remove(object);
  }
}

void CZR_VyrnControlLayers::CancelDrag() {
  if (std::exchange(m_press, std::nullopt)) Redraw();
}

bool CZR_VyrnControlLayers::WantsKey(const KeyEvent& event) { return m_workspace.GetMatView().WantsKey(event); }

bool CZR_VyrnControlLayers::OnKeyDown(const KeyEvent& event) {
  if (!m_press || event.key != Key::Escape) return m_workspace.GetMatView().OnKeyDown(event);
  CancelDrag();
  return true;
}

bool CZR_VyrnControlLayers::OnKeyUp(const KeyEvent& event) { return m_workspace.GetMatView().OnKeyUp(event); }
