/*
 * Lets the user shape a frame by its handles, to crop the page or to distort the selection.
 * Hovering and pressing mark the active handle, and a drag then moves the sides or corners that
 * belong to it. The crop frame outlives its drag and waits for Return. A distortion is applied at
 * the end of every drag that has moved the corners, and its run is kept so that the next drag can
 * replace it. OnRefresh drops the run once the page or the selection no longer matches what the
 * run has recorded.
 */
#include "tools/HandleTool.h"

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ToolSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "document/undo/UndoManager.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "pathops/Crop.h"
#include "pathops/PlainShapes.h"
#include "ui/Arrows.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kDistort{4087};
}  // namespace Text

namespace {

ObjectList GetDistortable(const CZR_VyrnSelection& selection) {
  ObjectList objects = ZR_GetEditable(ZR_WithWholeTexts(selection.GetObjects()));
  // Images are left out; if nothing else is selected, the list is empty and no shaping begins.
  std::erase_if(objects, [](const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Image; });
  return objects;
}

// A shape with pierced holes is not converted: the holes are an effect, which is laid anew along the distorted outline.
ObjectList ConvertUnlessPierced(const ObjectList& objects) {
  ObjectList plain, pierced;
  for (CZR_VyrnObject* const object : objects) {
    const bool isPierced = ZR_GetEffectLook(*object) == EffectLook::Holes && !object->GetStyleObject();
    (isPierced ? pierced : plain).push_back(object);
  }
  ObjectList converted = ZR_ConvertToPaths(plain);
  converted.insert(converted.end(), pierced.begin(), pierced.end());
  return converted;
}

struct Clipping {
  std::int64_t group, clip;
};

// Notes each clipped group with its clip, which is the group's last child. Ids are kept instead of
// pointers, since the crop may remove or replace the objects before DeleteUnclipped looks them up.
std::vector<Clipping> FindClippings(ObjectSpan objects) {
  std::vector<Clipping> found;
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([&found](const CZR_VyrnObject& part) {
      const CZR_VyrnObject* const clip = ZR_IsClipping(part) ? part.GetChildren().back().get() : nullptr;
      if (clip && !ZR_TextOf(*clip))
        found.push_back({part.GetId(), clip->GetId()});  // a text that is cropped becomes a new object
    });
  }
  return found;
}

// A crop frame that lies beside a group's clip removes the clip. The group's other members go, too: without the clip
// they would come into sight.
void DeleteUnclipped(CZR_VyrnPage& page, std::span<const Clipping> clippings) {
  for (const Clipping& clipping : clippings) {
    CZR_VyrnObject* const group = page.FindObjectBySerial(clipping.group);
    // Skips a group that is gone or empty, or whose last child is still the noted clip.
    if (!group || group->GetChildren().empty() || group->GetChildren().back()->GetId() == clipping.clip) continue;
    Replacements changes;
    for (CZR_VyrnObject* member : ZR_GetEditable({&group, 1})) changes.Replace(*member, nullptr);
    changes.Apply();
  }
}

Quadrilateral Moved(Quadrilateral corners, Point by) {
  for (Point& corner : corners) corner = corner + by;
  return corners;
}

}  // namespace

void HandleTool::OnHover(const ToolEvent& event) {
  const std::vector<Point> handles = GetHandles();
  const auto found = std::ranges::find_if(handles, [&](Point at) {
    // Compares in view coordinates, so a handle is equally easy to hit at any zoom.
    return ZR_BoxAround(GetGeometry().DocToView(at), m_handles.size / 2).Contains(event.view);
  });
  // Shifted by one, as 0 means none: the first handle is 1.
  const int active = found == handles.end() ? 0 : int(found - handles.begin()) + 1;
  if (std::exchange(m_handles.active, active) != active) m_mat.RedrawOverlay();
}

std::vector<Point> CZR_VyrnToolUI_Crop::GetHandles() const {
  if (!m_frame) return {};
  const std::array<Point, 8> places = ZR_GetHandlePlaces(*m_frame);
  return {places.begin(), places.end()};
}

// With a frame in place, a press beside it and its handles begins no drag, so the frame stays.
// Without one, a press anywhere starts a new frame.
bool CZR_VyrnToolUI_Crop::OnPress(const ToolEvent& event) {
  OnHover(event);
  m_pressed = m_frame;
  return !m_frame || m_handles.active || m_frame->Contains(event.doc);
}

void CZR_VyrnToolUI_Crop::OnDrag(const ToolEvent& event) {
  constexpr double kClick = 5;  // points
  // For each handle, the sides that follow the pointer. The first row is a drag of the whole frame.
  constexpr CZR_DoubleRect kFollow[] = {{1, 1, 1, 1}, {1, 1, 0, 0}, {0, 1, 0, 0}, {0, 1, 1, 0}, {0, 0, 1, 0},
                                        {0, 0, 1, 1}, {0, 0, 0, 1}, {1, 0, 0, 1}, {1, 0, 0, 0}};
  DragTool::OnDrag(event);
  const auto [x, y] = event.doc - GetDrag().start;
  if (m_pressed) {
    // Handle 3 has the row 0, 1, 1, 0: a drag by x = 2, y = 1 moves the top by 1 and the right
    // side by 2. The offsets are added to the frame as it was at the press, not to the last one,
    // so they don't add up from move to move.
    const CZR_DoubleRect &from = *m_pressed, &follows = kFollow[m_handles.active];
    m_frame = ZR_BoxBetween({from.left + follows.left * x, from.top + follows.top * y},
                            {from.right + follows.right * x, from.bottom + follows.bottom * y});
  } else if (m_frame || std::max(std::abs(x), std::abs(y)) * GetGeometry().GetPointsPerInch() > kClick) {
    // A new frame appears once the pointer has travelled more than 5 points on the screen. At 100
    // points per inch, 0.04 inches gives 4 and makes none, 0.06 gives 6 and does. From then on the
    // frame follows even a shorter travel.
    m_frame = GetBand();
  }
}

// Drops the frame even when no drag is going on, and reports the key as used in either case.
bool CZR_VyrnToolUI_Crop::Cancel() {
  DragTool::Cancel();
  m_frame.reset();
  m_mat.RedrawOverlay();
  return true;
}

bool CZR_VyrnToolUI_Crop::OnKeyDown(const KeyEvent& event) {
  if (event.key != Key::Return) return HandleTool::OnKeyDown(event);
  // The frame is taken away before the crop, so it is gone afterwards whether or not there was a
  // page to crop.
  if (const auto frame = std::exchange(m_frame, std::nullopt); frame && GetPage()) Crop(*GetPage(), *frame);
  m_mat.RedrawOverlay();
  return true;
}

void CZR_VyrnToolUI_Crop::Crop(CZR_VyrnPage& page, const CZR_DoubleRect& frame) const {
  CZR_VyrnObject* const root = &page.GetRoot();
  const ObjectList objects = ZR_Settings<ToolSettings>().crop_selection
                                 ? ZR_WithWholeTexts(page.GetSelection().GetObjects())
                                 : ObjectList{root};
  // Must come before the crop, while the groups still have their clips. The object list, too, is
  // filled before the selection is cleared.
  const std::vector<Clipping> clippings = FindClippings(objects);
  ZR_RunEdit(page.GetDocument(), CZR_String(Text::kCutObjects), [&] {
    page.GetSelection().Clear();
    ZR_Chop(ZR_GetEditable(objects), frame);
    DeleteUnclipped(page, clippings);
    return true;
  });
}

void CZR_VyrnToolUI_Crop::DrawOverlay(CZR_DrawContext& context) const {
  if (m_frame) ZR_DrawCropFrame(context, GetGeometry(), *m_frame, m_handles);
}

// Maps the original box, in units, onto corners given in inches, hence the scaling. An empty
// result means that the corners allow no perspective over the whole of `reach`; callers use this
// as their test of validity.
std::optional<CZR_Matrix> CZR_VyrnToolUI_Distort::Run::GetMap(const Quadrilateral& inches) const {
  return ZR_MapBoxOnto(
      box, {inches[0] * kUnitsPerInch, inches[1] * kUnitsPerInch, inches[2] * kUnitsPerInch, inches[3] * kUnitsPerInch},
      reach);
}

std::vector<Point> CZR_VyrnToolUI_Distort::GetHandles() const {
  const CZR_VyrnSelection& selection = GetPage()->GetSelection();
  if (selection.CountObjects() == 0) return {};
  // After a distortion the handles stay on the run's corners and don't jump to the box around the
  // new shapes. During a drag the dragged corners take precedence.
  Quadrilateral corners = m_run ? m_run->corners : ZR_CornersOf(selection.GetBoundsInches());
  if (m_dragged) corners = *m_dragged;
  return {corners.begin(), corners.end()};
}

CZR_VyrnObject* CZR_VyrnToolUI_Distort::FindObject(Point inches) const {
  constexpr double kReach = 5;  // points
  // Divided by the zoom to keep the reach the same on the screen: at zoom 2 it is 2.5.
  return GetPage()->FindObjectAtPoint(inches, kReach / GetGeometry().GetZoom());
}

void CZR_VyrnToolUI_Distort::Deactivate() {
  m_run.reset();
  OnMouseLeave();
}

void CZR_VyrnToolUI_Distort::OnMouseLeave() {
  HandleTool::OnMouseLeave();
  m_hovered = -1;
}

void CZR_VyrnToolUI_Distort::OnRefresh() {
  const CZR_VyrnPage* const page = GetPage();
  m_mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Hidden);
  if (!m_run) return;
  // Any change from elsewhere, such as an undo, alters the stamp; the run's corners would then no
  // longer fit the objects.
  const bool goesOn =
      page && page->GetRoot().GetChangeStamp() == m_run->stamp && page->GetSelection().GetSerials() == m_run->selected;
  if (goesOn) return;
  // Ends the drag before the run goes, since OnDrag reads m_run while m_dragged is set.
  if (m_dragged) Interrupt();
  m_run.reset();
}

void CZR_VyrnToolUI_Distort::OnHover(const ToolEvent& event) {
  HandleTool::OnHover(event);
  // A handle wins over an object below it.
  const CZR_VyrnObject* const object = m_handles.active ? nullptr : FindObject(event.doc);
  m_mat.ShowCursor(object ? MatCursor::ArrowDrag : MatCursor::Arrow);
  const std::int64_t hovered = object ? object->GetId() : -1;
  if (std::exchange(m_hovered, hovered) != hovered) m_mat.RedrawOverlay();
}

bool CZR_VyrnToolUI_Distort::OnPress(const ToolEvent& event) {
  // Ends an outdated run first, as BeginShaping would go on with it.
  OnRefresh();
  HandleTool::OnHover(event);
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  CZR_VyrnObject* const object = FindObject(event.doc);
  if (m_handles.active || (object && selection.ContainsOrInside(*object))) return BeginShaping();
  m_run.reset();
  if (!object || !IsHeld(kShift)) selection.Clear();
  if (object) selection.Add(*object);
  // A press on an unselected object just selects it. A press on empty ground begins a drag without
  // m_dragged, which draws a selection band.
  return !object;
}

// False: nothing of the selection can be distorted.
bool CZR_VyrnToolUI_Distort::BeginShaping() {
  // A run that still holds is continued, with its original box and outlines, so that a second drag
  // doesn't distort the result of the first.
  if (!m_run) {
    const CZR_VyrnSelection& selection = GetPage()->GetSelection();
    Run run{.box = selection.GetBounds(),
            .reach = selection.GetBounds(),
            .corners = ZR_CornersOf(selection.GetBoundsInches()),
            .outlines = ZR_CopyShapes(GetDistortable(selection), {.alwaysGroup = true}),
            .selected = selection.GetSerials(),
            .stamp = GetPage()->GetRoot().GetChangeStamp()};
    if (!run.outlines) return false;
    // The outlines may extend beyond the selection's box, and the map must hold for them as well.
    run.reach.Include(run.outlines->GetVisualBounds());
    if (!run.GetMap(run.corners)) return false;  // the selection is flat, as one straight line
    m_run = std::move(run);
  }
  m_dragged = m_run->corners;
  m_hovered = -1;
  return true;
}

// The corner stops where the four corners would no longer be convex: no perspective looks like that.
void CZR_VyrnToolUI_Distort::MoveCorner(Point to) {
  // Halves the way between a valid and an invalid corner: 24 times shrinks a gap of 10 inches to
  // less than a millionth of an inch.
  constexpr int kHalvings = 24;
  Point& corner = (*m_dragged)[std::size_t(m_handles.active - 1)];
  // `good` starts at the corner's last valid place and stays valid throughout; the pointer's place
  // is tried first.
  Point good = std::exchange(corner, to);
  if (m_run->GetMap(*m_dragged)) return;
  for (int i = 0; i < kHalvings; ++i) {
    corner = ZR_MidPoint(good, to);
    if (m_run->GetMap(*m_dragged))
      good = corner;
    else
      to = corner;
  }
  // The last place tried may have failed.
  corner = good;
}

void CZR_VyrnToolUI_Distort::OnDrag(const ToolEvent& event) {
  // While the space bar moves the start along with the pointer, the travel below stays the same
  // and the corners rest.
  StretchBand(event);
  if (!m_dragged) return;
  const Point travel = event.doc - GetDrag().start;
  if (m_handles.active)
    MoveCorner(m_run->corners[std::size_t(m_handles.active - 1)] + travel);
  else
    m_dragged = Moved(m_run->corners, travel);
  // The map leads from the original box to the present corners, not from the last move, so the
  // outlines are mapped without CommitAfter.
  if (const std::optional<CZR_Matrix> map = m_run->GetMap(*m_dragged))
    m_run->outlines->MapPoints([&](Point at) { return ZR_PerspectiveMapPoint(*map, at); }, TransformFlags::None);
}

void CZR_VyrnToolUI_Distort::Apply(CZR_VyrnPage& page) {
  // Without dragged corners this was a selection band. Corners that are back where they started
  // change nothing.
  if (!m_dragged)
    page.SelectObjectsInArea(page.GetSelection(), GetBand(), IsHeld(kShift) ? PickFlags::Touching : PickFlags::None);
  else if (*m_dragged != m_run->corners)
    Distort(page);
}

void CZR_VyrnToolUI_Distort::OnEnd() { m_dragged.reset(); }

// Distorts the outlines of the objects. What has none that can be changed, as a text, becomes shapes, and these are
// selected in its place.
static void DistortObjects(CZR_VyrnPage& page, const ObjectList& objects, const CZR_Matrix& map) {
  const ObjectList converted = ConvertUnlessPierced(objects);
  for (CZR_VyrnObject* object : converted)
    if (!page.GetSelection().ContainsOrInside(*object)) page.GetSelection().Add(*object);
  // Lists the parts to change only after the conversion, which may have put new shapes in place of
  // the objects.
  const ObjectList shapes = ZR_GetEditable(converted);
  const auto mapPoint = [&map](Point at) { return ZR_PerspectiveMapPoint(map, at); };
  ZR_EditOutlines(page.GetDocument(), Text::kDistort, shapes, [&] {
    for (CZR_VyrnObject* shape : shapes) shape->MapPoints(mapPoint, TransformFlags::CommitAfter);
  });
}

// Undoes the run's last step and distorts the same objects anew: a row of drags stays one step. If the user stops that,
// the last step is done again.
void CZR_VyrnToolUI_Distort::Distort(CZR_VyrnPage& page) {
  Run run = *std::exchange(m_run, std::nullopt);  // OnRefresh would end it when the edit below changes the page
  run.corners = *m_dragged;
  const std::optional<CZR_Matrix> map = run.GetMap(run.corners);
  CZR_UndoManager_Vyrn& history = page.GetDocument().GetUndoManager();
  if (!map) return;
  // Undoes only if the newest step is the run's own, so that no other edit is taken back. On this
  // and the other early returns m_run stays empty, and the next press starts a new run.
  if (run.step && (history.GetUndoAction() != run.step || !history.Undo())) return;

  CZR_VyrnSelection& selection = page.GetSelection();
  // Read after the undo, when the selection holds the undistorted objects again.
  const ObjectList objects = GetDistortable(selection);
  // Taken after the undo, which would otherwise count as a change.
  const std::uint64_t before = ZR_LastChange();
  const JobEnd end = ZR_RunEdit(page.GetDocument(), CZR_String(Text::kDistort), [&] {
    DistortObjects(page, objects, *map);
    return true;
  });
  if (end != JobEnd::Done && run.step) history.Redo();
  const bool hasChanged = ZR_LastChange() != before;
  if (end != JobEnd::Done || !hasChanged) return;
  // Recorded after the edit: with the old stamp or selection, OnRefresh would take the run's own
  // change for a foreign one and end the run.
  run.step = history.GetUndoAction();
  run.selected = selection.GetSerials();
  run.stamp = page.GetRoot().GetChangeStamp();
  m_run = std::move(run);
}

bool CZR_VyrnToolUI_Distort::OnKeyDown(const KeyEvent& event) {
  const std::optional<Point> direction = ZR_GetArrowDirection(event.key);
  if (!direction || !GetPage()) return HandleTool::OnKeyDown(event);
  const Point step = *direction * ZR_GetArrowStep(GetPage()->GetDocument());
  OnRefresh();
  // Before the first distortion an arrow key merely nudges the objects. Later it moves the four
  // corners and distorts anew, so the nudge joins the run's step in the history.
  if (!m_run || !m_run->step) {
    ZR_NudgeSelection(GetPage()->GetDocument(), step);
    return true;
  }
  m_dragged = Moved(m_run->corners, step);
  Distort(*GetPage());
  // No drag has ended here, so m_dragged must be cleared by hand.
  OnEnd();
  return true;
}

void CZR_VyrnToolUI_Distort::DrawOverlay(CZR_DrawContext& context) const {
  CZR_VyrnPage* const page = GetPage();
  if (!page) return;
  if (IsDragging() && !m_dragged) return DrawBand(context);
  // The hovered object is looked up by its id at each drawing, so one that has been deleted is
  // simply not found.
  if (m_dragged && m_run && *m_dragged != m_run->corners)
    ZR_DrawObjectOutline(context, GetGeometry(), *m_run->outlines);
  else if (const CZR_VyrnObject* const hovered = page->FindObjectBySerial(m_hovered))
    m_hoverPicture.Draw(context, GetGeometry(), *hovered);
  // The span needs exactly four points, and GetHandles gives four or none.
  if (const std::vector<Point> corners = GetHandles(); !corners.empty())
    ZR_DrawDistortFrame(context, GetGeometry(), std::span<const Point, 4>(corners), m_handles);
}
