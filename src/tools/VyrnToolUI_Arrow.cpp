#include "tools/VyrnToolUI_Arrow.h"

#include <algorithm>

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectHit.h"
#include "geometry/Boxes.h"
#include "geometry/Hull.h"
#include "geometry/Lines.h"
#include "pathops/Inputs.h"
#include "text/VyrnObjectGroupText.h"
#include "tools/VyrnToolUI_Text.h"
#include "ui/Arrows.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kDuplicate{4034};
}  // namespace Text

using DragKind = CZR_VyrnDragState;

namespace {

// The convex hull: however the objects are turned, their box is that of the hull, which has few points.
std::vector<Point> GetHull(std::span<CZR_VyrnObject* const> objects) {
  std::vector<Point> corners;
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([&corners](const CZR_VyrnObject& part) {
      for (const auto& path : part.GetPathList().GetPaths()) {
        std::ranges::copy(ZR_ConvexHull(path->Flatten({})), std::back_inserter(corners));
      }
    });
  }
  return ZR_ConvexHull(std::move(corners));
}

// False: the objects have too many nodes to be drawn at each step of a drag, which then shows their outlines. The
// objects around them are not counted: ShowStep asks how long painting takes.
bool AreQuicklyDrawn(std::span<CZR_VyrnObject* const> objects) {
  constexpr std::size_t kMostNodes = 15'000;
  std::size_t nodes = 0;
  for (const CZR_VyrnObject* object : objects) nodes += ZR_CountRenderAnchors(*object);
  return nodes <= kMostNodes;
}

TransformTracking::Options GetOptions(const CZR_VyrnSelection& selection, const MatGeometry& geometry) {
  const ArrangeSettings& settings = ZR_Settings<ArrangeSettings>();
  const ViewSettings& view = ZR_Settings<ViewSettings>();
  TransformTracking::Options options{
      .snaps = view.snap_obj || view.snap_grid || view.snap_guide,
      .keepProportions = settings.keep_proportions_free_transform && selection.GetCommonKeepAspectRatio().value,
      .angleStep = settings.angle_constrain};
  const auto [width, height] = geometry.GetMatSize();
  if (settings.keep_drag_objects_on_mat) options.keepOn = CZR_DoubleRect{0, 0, width, height};
  return options;
}

}  // namespace

CZR_VyrnObject* CZR_VyrnToolUI_Arrow::FindPart(Point inches) const {
  return GetPage()->FindObjectAtPoint(inches, GetReach());
}

double CZR_VyrnToolUI_Arrow::GetReach() const { return 5 / m_mat.GetGeometry().GetZoom(); }

// An imported design is taken as one, until some of its parts are selected.
CZR_VyrnObject* CZR_VyrnToolUI_Arrow::FindObject(Point inches) const {
  CZR_VyrnObject* const part = FindPart(inches);
  CZR_VyrnObject* const design = part ? ZR_GetDrawing(*part) : nullptr;
  const auto isPart = [design](const CZR_VyrnObject* selected) { return ZR_Contains(*design, *selected); };
  const bool isOne = design && std::ranges::none_of(GetPage()->GetSelection().GetObjects(), isPart);
  return isOne ? design : part;
}

std::optional<GripHit> CZR_VyrnToolUI_Arrow::FindGrip(Point view) const {
  const CZR_VyrnSelection& selection = GetPage()->GetSelection();
  if (selection.CountObjects() == 0) return {};  // empty folders have no place
  const CZR_DoubleRect frame = ZR_GetSelectionFrame(m_mat.GetGeometry(), selection.GetBoundsInches());
  return ZR_FindGrip(frame, view, ZR_GetGripStyle(m_mat.GetGripMode()));
}

// Ctrl works like Alt, since many desktops move windows with Alt and the mouse. It does not while the user holds it to
// use this tool in place of another one.
unsigned CZR_VyrnToolUI_Arrow::GetModifiers(const ToolEvent& event) const {
  const bool isOption = event.modifiers & kCommand && !m_mat.GetTools().HasTemporary();
  return event.modifiers | (isOption ? kOption : 0);
}

bool CZR_VyrnToolUI_Arrow::OnMouseDown(const ToolEvent& event) {
  CZR_VyrnPage* const page = GetPage();
  if (!page || PressGrip(event)) return true;
  CZR_VyrnSelection& selection = page->GetSelection();
  CZR_VyrnObject* const object = FindObject(event.doc);
  const bool isNew = !object || !selection.ContainsOrInside(*object);
  if (isNew && !(event.modifiers & kShift)) selection.Clear();
  if (!object) {
    m_mat.BeginTracking(DragKind::RubberBand, event.doc);
    return true;
  }
  if (isNew) selection.Add(*object);
  constexpr bool kCanCopy = true;
  BeginDrag(event, MoveAxes::Both, kCanCopy);
  m_drag->adds = isNew;
  return true;
}

bool CZR_VyrnToolUI_Arrow::OnDoubleClick(const ToolEvent& event) {
  const CZR_VyrnObjectGroupText* const text = ZR_FindTextAt(m_mat, event.doc);
  const CZR_VyrnObject* front = FindObject(event.doc);
  const auto isOther = [&] { return front && front != text && !ZR_Contains(*front, *text); };
  // A selected panel is found before the text that lies on it: look again with nothing selected.
  if (text && isOther()) {
    GetPage()->GetSelection().Clear();
    front = FindObject(event.doc);
  }
  if (!text || isOther()) {
    if (front && ZR_IsFromFile(*front)) SelectPart(event.doc);
    return false;  // the press may begin a drag
  }
  m_mat.GetWorkspace().SelectTool(ZR_GetTextTool(text->GetTextKind()));
  CZR_VyrnToolUI& tool = *m_mat.GetCurrentTool();
  return tool.OnDoubleClick(event) || tool.OnMouseDown(event);
}

void CZR_VyrnToolUI_Arrow::SelectPart(Point inches) {
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  selection.Clear();  // FindPart prefers what is selected, here the whole design
  CZR_VyrnObject* part = FindPart(inches);
  if (part && ZR_IsFromFile(*part)) {
    const auto& members = part->GetChildren();
    const auto isThere = [&](const ObjectPtr& member) { return ZR_IsPickedAt(*member, inches, GetReach()); };
    const auto front = std::ranges::find_if(members.rbegin(), members.rend(), isThere);
    if (front != members.rend()) part = front->get();
  }
  if (part) selection.Add(*part);
}

void CZR_VyrnToolUI_Arrow::OnRightMouseDown(const ToolEvent& event) {
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  CZR_VyrnObject* const object = FindObject(event.doc);
  if (!object || selection.ContainsOrInside(*object)) return;
  selection.Clear();
  selection.Add(*object);
}

bool CZR_VyrnToolUI_Arrow::PressGrip(const ToolEvent& event) {
  const std::optional<GripHit> hit = FindGrip(event.view);
  if (!hit) return false;
  if (hit->isRing) m_mat.SetGripMode(GripMode::Rotate);
  const GripAction action = ZR_GetGripAction(hit->grip, m_mat.GetGripMode());
  const SnapSides* const sides = std::get_if<SnapSides>(&action);
  const Point size = GetPage()->GetSelection().GetSize();
  // A vertical line cannot be made wider, nor a horizontal one higher.
  if (sides && ((*sides == SnapSides::Right && size.x == 0) || (*sides == SnapSides::Bottom && size.y == 0)))
    return true;
  const auto* const axes = std::get_if<MoveAxes>(&action);
  const bool movesFreely = axes && *axes == MoveAxes::Both;
  BeginDrag(event, action, movesFreely);
  return true;
}

void CZR_VyrnToolUI_Arrow::BeginDrag(const ToolEvent& event, const GripAction& action, bool canCopy) {
  CZR_VyrnPage& page = *GetPage();
  const CZR_VyrnSelection& selection = page.GetSelection();
  CZR_VyrnSnapGuides& guides = page.GetSnapGuides();
  if (ZR_Settings<ViewSettings>().snap_obj)
    guides.BuildFromPage(page, true);  // without what is dragged
  else
    guides.Clear();
  CZR_DoubleRect box = selection.GetBoundsInches();
  if (!ZR_IsFinite(box)) box = ZR_BoxBetween(event.doc, event.doc);  // none of the objects has a place
  m_drag.emplace(Drag{.action = action,
                      .canCopy = canCopy,
                      .press = event.view,
                      .tracking = {box, guides, GetOptions(selection, m_mat.GetGeometry())},
                      .outline = {},
                      .picture = std::make_unique<DragPicture>(selection.GetObjects()),
                      .areQuicklyDrawn = AreQuicklyDrawn(selection.GetObjects())});
  if (std::holds_alternative<Turning>(action)) m_drag->outline = GetHull(selection.GetObjects());
  m_mat.BeginTracking(DragKind::Selection, event.doc);
}

bool CZR_VyrnToolUI_Arrow::OnMouseDragged(const ToolEvent& event) {
  if (!GetPage()) return false;
  if (m_drag)
    Transform(event);
  else if (m_mat.GetDrag().GetKind() == DragKind::RubberBand)
    StretchRubberBand(event);
  else
    Hover(event);
  return true;
}

void CZR_VyrnToolUI_Arrow::Transform(const ToolEvent& event) {
  CZR_VyrnDragState& drag = m_mat.GetDrag();
  if (!m_drag->step && event.view == m_drag->press) return;
  drag.current = event.doc;
  const Point travel = event.doc - drag.start;
  const unsigned modifiers = GetModifiers(event);
  const TransformTracking& tracking = m_drag->tracking;
  if (const auto* axes = std::get_if<MoveAxes>(&m_drag->action)) {
    m_drag->step = tracking.TrackMove(*axes, travel, modifiers);
  } else if (const auto* sides = std::get_if<SnapSides>(&m_drag->action)) {
    m_drag->step = tracking.TrackResize(*sides, travel, modifiers);
  } else {
    // The press is kept as a place in the view, where angles are the same as on the mat.
    const Point center = m_mat.GetGeometry().DocToView(tracking.GetBox().Center());
    m_drag->step = tracking.TrackRotate(std::get<Turning>(m_drag->action), m_drag->press - center, event.view - center,
                                        modifiers, m_drag->outline);
  }
  ShowStep(modifiers);
  m_mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Hidden);
  m_mat.ShowDraggedOnRulers(m_drag->step->box);
  m_mat.m_OnDrag.Fire(m_drag->step->box);
  ShowNumbers(*m_drag->step);
}

// What follows the pointer changes when the user presses or releases Alt, and when painting takes too long.
void CZR_VyrnToolUI_Arrow::ShowStep(unsigned modifiers) {
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  constexpr double kTooLong = 0.1;  // seconds
  if (m_drag->shown != Shown::Outlines && m_mat.GetPaintTime() > kTooLong) m_drag->areQuicklyDrawn = false;
  const Shown objects = m_drag->canCopy && modifiers & kOption ? Shown::Copies : Shown::Objects;
  const Shown wanted = m_drag->areQuicklyDrawn ? objects : Shown::Outlines;
  if (m_drag->shown != wanted) {
    PutBack();
    if (wanted == Shown::Objects) selection.SaveTransformState();
    m_drag->shown = wanted;
  }
  if (wanted == Shown::Objects) ZR_ShowTransformed(selection, *m_drag->step);
  if (wanted == Shown::Copies) ShowCopies();
}

void CZR_VyrnToolUI_Arrow::ShowCopies() {
  ObjectPtr copies = ZR_NewContainer(ObjectKind::Folder);
  const auto selected = GetPage()->GetSelection().GetObjects();
  std::vector<const CZR_VyrnObject*> sources(selected.begin(), selected.end());
  std::ranges::sort(sources, {}, &CZR_VyrnObject::GetTreeOrder);
  for (const CZR_VyrnObject* object : sources)
    copies->AddChild(ZR_CopyAsSeen(*object))->Transform(m_drag->step->change, TransformFlags::Store);
  m_mat.ClearOverlayObjects();
  m_mat.AddOverlayObject(std::move(copies), OverlayList::Top);
}

// Takes away copies that follow the pointer, or puts the objects themselves back to where the drag has begun.
void CZR_VyrnToolUI_Arrow::PutBack() {
  const Shown shown = m_drag ? std::exchange(m_drag->shown, Shown::Outlines) : Shown::Outlines;
  if (shown == Shown::Copies) m_mat.ClearOverlayObjects();
  if (shown != Shown::Objects || !GetPage()) return;
  GetPage()->GetSelection().RestoreTransformState();
  GetPage()->GetSelection().EndTransform();
}

void CZR_VyrnToolUI_Arrow::ShowNumbers(const TrackedStep& step) const {
  using enum CZR_VyrnControlMatUI::Changing;
  // The user reads clockwise degrees, from 0 to 360.
  if (step.angle) return m_mat.ShowNumbers(step.box, Angle, *step.angle > 0 ? 360 - *step.angle : 0 - *step.angle);
  m_mat.ShowNumbers(step.box, std::holds_alternative<MoveAxes>(m_drag->action) ? Place : Size);
}

void CZR_VyrnToolUI_Arrow::StretchRubberBand(const ToolEvent& event) {
  CZR_VyrnDragState& drag = m_mat.GetDrag();
  if (m_mat.IsSpaceDown()) drag.start = drag.start + event.doc - drag.current;  // moves the band, its size stays
  drag.current = event.doc;
  m_mat.RedrawOverlay();
}

void CZR_VyrnToolUI_Arrow::SelectInRubberBand(unsigned modifiers) {
  const CZR_VyrnDragState& drag = m_mat.GetDrag();
  if (drag.start == drag.current) return;
  GetPage()->GetSelection().Clear();
  GetPage()->SelectObjectsInArea(GetPage()->GetSelection(), ZR_BoxBetween(drag.start, drag.current),
                                 modifiers & kShift ? PickFlags::Touching : PickFlags::None);
}

void CZR_VyrnToolUI_Arrow::Hover(const ToolEvent& event) {
  const std::optional<GripHit> grip = FindGrip(event.view);
  const GripMode mode = grip && grip->isRing ? GripMode::Rotate : m_mat.GetGripMode();
  m_mat.SetToolTip(grip ? CZR_String(ZR_GetUndoText(ZR_GetGripAction(grip->grip, mode))) : "");
  if (grip && m_mat.GetGripMode() != GripMode::Basic) {
    const Grip& row = kGrips[grip->grip];
    return m_mat.ShowCursor(grip->isRing ? row.ringCursor : row.cursor);
  }
  const CZR_VyrnObject* const object = grip ? nullptr : FindObject(event.doc);
  m_mat.ShowCursor(object ? MatCursor::ArrowDrag : MatCursor::Arrow);
  const std::int64_t hovered = object ? object->GetId() : -1;
  if (hovered == m_hovered) return;
  m_hovered = hovered;
  m_mat.RedrawOverlay();
}

void CZR_VyrnToolUI_Arrow::OnMouseLeave() {
  m_hovered = -1;
  m_mat.SetToolTip("");
}

bool CZR_VyrnToolUI_Arrow::OnMouseUp(const ToolEvent& event) {
  if (!GetPage()) return true;
  const unsigned modifiers = GetModifiers(event);
  if (m_mat.GetDrag().current != event.doc) OnMouseDragged(event);
  if (m_mat.GetDrag().GetKind() == DragKind::RubberBand) {
    SelectInRubberBand(modifiers);
  } else if (m_drag && m_drag->step) {
    PutBack();
    const bool copies = m_drag->canCopy && modifiers & kOption;
    ZR_TransformSelection(*m_mat.GetWorkspace().GetDocument(), *m_drag->step,
                          copies ? Text::kDuplicate : ZR_GetUndoText(m_drag->action),
                          copies ? Transformed::Copies : Transformed::Selection);
  } else if (m_drag && !m_drag->adds) {
    ClickSelected(event);
  }
  EndDrag();
  Hover(event);
  return true;
}

// A click on one of several selected objects selects it alone, unless a grip lies there. With Shift it takes the object
// out of the selection, even below a grip.
void CZR_VyrnToolUI_Arrow::ClickSelected(const ToolEvent& event) {
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  CZR_VyrnObject* const object = FindObject(event.doc);
  if (!object) return;
  if (event.modifiers & kShift) return selection.Add(*object, CZR_VyrnSelection::Adding::Toggle);
  if (selection.GetObjects().size() < 2 || FindGrip(event.view)) return;
  selection.Clear();
  selection.Add(*object);
}

void CZR_VyrnToolUI_Arrow::EndDrag() {
  PutBack();
  m_drag.reset();
  m_mat.EndTracking(false);
  m_mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Grips);
  if (m_mat.GetGripMode() == GripMode::Rotate) m_mat.SetGripMode(GripMode::Scale);
}

bool CZR_VyrnToolUI_Arrow::Cancel() {
  if (GetPage() && m_mat.GetDrag().GetKind() == DragKind::RubberBand) SelectInRubberBand(0);
  EndDrag();
  return true;
}

// Tab, with nothing selected, selects the object in front.
static void SelectNext(CZR_VyrnPage& page, int direction) {
  CZR_VyrnObject* const next = page.SelectNextObject(direction);
  if (next && page.GetSelection().IsEmpty()) page.GetSelection().Add(*next);
}

bool CZR_VyrnToolUI_Arrow::OnKeyDown(const KeyEvent& event) {
  CZR_VyrnPage* const page = GetPage();
  if (!page) return false;
  if (const std::optional<Point> direction = ZR_GetArrowDirection(event.key))
    ZR_NudgeSelection(page->GetDocument(), *direction * ZR_GetArrowStep(page->GetDocument()));
  else if (event.key == Key::Tab)
    SelectNext(*page, event.modifiers & kShift ? -1 : 1);
  else
    return CZR_VyrnToolUI::OnKeyDown(event);
  return true;
}

void CZR_VyrnToolUI_Arrow::DrawOverlay(CZR_DrawContext& context) const {
  CZR_VyrnPage* const page = GetPage();
  if (!page) return;
  const MatGeometry& geometry = m_mat.GetGeometry();
  const CZR_VyrnDragState& drag = m_mat.GetDrag();
  if (m_drag && m_drag->step) {
    const TrackedStep& step = *m_drag->step;
    if (m_drag->shown == Shown::Outlines) m_drag->picture->Draw(context, geometry, step.change);
    if (!step.angle) ZR_DrawSelectionFrame(context, geometry, ZR_GetSelectionFrame(geometry, step.box));
    ZR_DrawSnapLines(context, geometry, step.lines, step.box);
  } else if (drag.GetKind() == DragKind::RubberBand) {
    ZR_DrawRubberBand(context, geometry, ZR_BoxBetween(drag.start, drag.current));
  } else if (const CZR_VyrnObject* object = m_drag ? nullptr : page->FindObjectBySerial(m_hovered)) {
    m_hoverPicture.Draw(context, geometry, *object);
  }
}
