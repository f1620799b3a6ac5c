#include "canvas/VyrnControlMatUI.h"

#include <cairo.h>

#include <algorithm>
#include <chrono>

#include "canvas/mat/Makers.h"
#include "canvas/preview/OutputPreview.h"
#include "canvas/render/Overlay.h"
#include "canvas/render/Rulers.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/PreviewSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/Icon.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "ui/Peer.h"
#include "ui/Theme.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

CZR_VyrnControlMatUI::CZR_VyrnControlMatUI(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}
CZR_VyrnControlMatUI::~CZR_VyrnControlMatUI() = default;

void CZR_VyrnControlMatUI::ShowOutputPreview() {
  CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  if (m_preview || !page) return;
  auto preview = std::make_unique<OutputPreview>();
  if (!ZR_RunStoppable([&] { preview->Update(page); })) return;
  preview->LookAgain();  // the tiles still show the page's objects: the next paint draws them anew
  m_preview = std::move(preview);
  Redraw();
  m_OnPreview.Fire(true);
}

void CZR_VyrnControlMatUI::EndPreview() {
  if (!m_preview) return;
  m_preview.reset();
  m_page.LookAgain();
  Redraw();
  m_OnPreview.Fire(false);
}

void CZR_VyrnControlMatUI::FitMat() {
  CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (!document) return;
  const CZR_Rect& view = GetGeometry().GetVisible();
  const long covered = (findCovered ? findCovered() : 0) - GetScreenRect().left - view.left;
  // A library that covers more than two thirds of a small screen lies over the mat: beside it there is no room.
  SetCovered(covered < view.Width() * 2 / 3 ? std::max(covered, 0L) : 0);
  ZoomToFit();
  if (GetGeometry().GetFitZoom() != GetGeometry().GetZoom())
    ZoomToFit();  // the scroll bars have gone, and left more room
  const double zoom = m_fitted[document->GetNumber()] = GetGeometry().GetZoom();
  if (zoom == document->GetZoom()) return;
  document->SetZoom(zoom);
  m_workspace.Changed(Change::Mat);
}

void CZR_VyrnControlMatUI::StepAside() {
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (document && IsFitted(*document)) FitMat();
}

// True until the user zooms: the zoom is still the one that fitted the mat into the view.
bool CZR_VyrnControlMatUI::IsFitted(const CZR_VyrnDocument& document) const {
  const auto fitted = m_fitted.find(document.GetNumber());
  return ZR_Settings<ViewSettings>().auto_scale_mat_to_fit_window && fitted != m_fitted.end() &&
         fitted->second == document.GetZoom();
}

// The mat and all objects. Where one lies more than 100 inches off the mat, or at no finite place, only the mat: scroll
// bars for such a distance would be of no use. "Fit Selection to Window" finds that object.
CZR_DoubleRect CZR_VyrnControlMatUI::GetReach() const {
  constexpr double kFarthest = 100;  // inches
  CZR_DoubleRect reach = GetMatInches();
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  if (!page || page->GetRoot().IsEmpty()) return reach;
  const CZR_DoubleRect drawn = ZR_ScaledBox(page->GetRoot().GetBounds(), 1 / kUnitsPerInch);
  if (ZR_IsFinite(drawn) && ZR_Inset(reach, -kFarthest).Contains(drawn)) reach.Include(drawn);
  return reach;
}

void CZR_VyrnControlMatUI::MakeRoom() {
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (!document || GetReach() == GetMatInches()) return;
  m_fitted.erase(document->GetNumber());  // new scroll bars resize the view: a fitted mat would be fitted again
  ZoomHolding(GetGeometry().GetZoom(), GetGeometry().ViewToDoc({}), {});
}

void CZR_VyrnControlMatUI::OnSize(long, long) {
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  // While the zoom tool zooms, new scroll bars resize the view before the document knows the new zoom.
  const bool isZooming = document && GetGeometry().GetZoom() != document->GetZoom();
  if (document && IsFitted(*document) && !isZooming)
    FitMat();
  else
    UpdateCanvasSize();
  Redraw();
}

void CZR_VyrnControlMatUI::Refresh() {
  m_page.LookAgain();
  CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (!document || document->GetNumber() != m_document) EndPreview();
  if (m_preview) m_preview->LookAgain();
  if (document) {
    const bool isOther = document->GetNumber() != m_document;
    SetMatSize(document->GetMat().GetOrientedMatSize());
    const Point position = document->scrollPosition;
    if (isOther || document->GetZoom() != GetGeometry().GetZoom()) SetZoom(document->GetZoom());
    if (isOther) ScrollTo(static_cast<long>(position.x), static_cast<long>(position.y));
    // A mat that fills the view is fitted again when the view or the mat has got another size.
    if (IsFitted(*document) && (isOther || document->GetZoom() != GetGeometry().GetFitZoom())) FitMat();
  }
  m_document = document ? document->GetNumber() : 0;
  TellSelection();
  if (CZR_VyrnToolUI* const tool = GetCurrentTool()) tool->OnRefresh();
  Redraw();
}

void CZR_VyrnControlMatUI::AddOverlayObject(ObjectPtr object, OverlayList list) {
  if (object) m_page.AddOverlay(std::move(object), list);
  Redraw();
}

void CZR_VyrnControlMatUI::ClearOverlayObjects() {
  m_page.ClearOverlays();
  Redraw();
}

MatScene CZR_VyrnControlMatUI::MakeScene(const CZR_VyrnDocument& document) const {
  const ViewSettings& settings = ZR_Settings<ViewSettings>();
  const DocumentMat& mat = document.GetMat();
  const Unit unit = ZR_GetDisplayUnit(document);
  const double gridStep = ZR_GetLength(&ViewSettings::user_grid_hdistance, unit);
  MatScene scene{.style = ZR_GetMatStyle(ZR_UserCutters().GetCurrent(), settings.minorGridGrey, settings.majorGridGrey),
                 .geometry = GetGeometry(),
                 .orientation = mat.GetOrientation(),
                 .unit = unit,
                 .usableArea = mat.GetUsableArea(),
                 .materialSize = mat.GetMaterialSize(),
                 .gridStep = settings.show_grid && !m_preview ? gridStep : 0,
                 .gridParts = settings.user_grid_hsubdivisions,
                 .circles = settings.show_mat_cake_circles && !m_preview,
                 .isPreview = IsPreviewing()};
  scene.geometry.SetVisible({});  // the scene is the same wherever the view is scrolled
  const Rgb dark = ZR_GetTheme().recess;
  if (ZR_IsDarkDesktop()) scene.style.background = CZR_Color(dark.red, dark.green, dark.blue).GetPacked();
  if (m_preview ? ZR_Settings<PreviewSettings>().show_preview_print_margins : document.GetCutPlan().showsPrintMargins)
    scene.printArea = PrintArea::On(document);
  const CZR_VyrnPage* const page = document.GetCurrentPage();
  if (page && settings.use_mat_bg_color) scene.style.area = page->GetColor().GetPacked();
  return scene;
}

void CZR_VyrnControlMatUI::UpdateTiles(const CZR_VyrnDocument& document) {
  MatScene scene = MakeScene(document);
  const double opacity = std::clamp(double(ZR_Settings<ViewSettings>().workspace_alpha_fill) / 100, 0.0, 1.0);
  const bool closedOnly = ZR_Settings<ViewSettings>().fill_closed_only;
  if (m_page.SetLook(opacity, closedOnly, scene.style.area) || scene != m_scene) m_tiles.Clear();
  m_scene = std::move(scene);
  if (m_preview) {
    if (m_preview->Update(m_workspace.GetCurrentPage())) m_tiles.Clear();
    return;
  }
  if (!m_page.Update(document.GetCurrentPage(), ZR_Settings<ViewSettings>().outlines_only)) return;
  const double zoom = m_scene.geometry.GetZoom();
  const Point origin = m_scene.geometry.GetMatOrigin();
  std::vector<CZR_DoubleRect> changes = m_page.GetChanges();
  for (CZR_DoubleRect& box : changes)  // antialiased edges reach a point further
    box = {box.left * zoom + origin.x - 1, box.top * zoom + origin.y - 1, box.right * zoom + origin.x + 1,
           box.bottom * zoom + origin.y + 1};
  m_tiles.Invalidate(changes);
}

void CZR_VyrnControlMatUI::DrawTile(CZR_DrawContext& context, const CZR_DoubleRect& part) const {
  ZR_DrawStyledMat(context, m_scene, part);
  const double zoom = m_scene.geometry.GetZoom();
  const auto [x, y] = m_scene.geometry.GetMatOrigin();
  context.Translate(x, y);
  context.Scale(zoom, zoom);
  context.SetScale(zoom);
  const CZR_DoubleRect area{(part.left - x - 1) / zoom, (part.top - y - 1) / zoom, (part.right - x + 1) / zoom,
                            (part.bottom - y + 1) / zoom};
  if (m_preview)
    m_preview->Draw(context, area);
  else
    m_page.Draw(context, area);
}

void CZR_VyrnControlMatUI::FillWithBareMat(CZR_DrawContext& context) const {
  const auto [x, y] = GetGeometry().GetScrollPosition();
  // Along an antialiased edge the objects below would shine through.
  cairo_set_antialias(context.GetCairo(), CAIRO_ANTIALIAS_NONE);
  context.BeginClip();
  cairo_set_antialias(context.GetCairo(), CAIRO_ANTIALIAS_DEFAULT);
  context.Translate(-x, -y);
  ZR_DrawStyledMat(context, m_scene, GetGeometry().GetVisible());
  context.EndClip();
}

void CZR_VyrnControlMatUI::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (!document) return context.FillAll(ZR_GetTheme().recess);
  const auto start = std::chrono::steady_clock::now();
  const Point scrolled = GetGeometry().GetScrollPosition();
  if (document->GetNumber() == m_document) document->scrollPosition = scrolled;

  context.Save();
  context.Translate(scrolled.x, scrolled.y);
  const CZR_DoubleRect part{static_cast<double>(dirty.left) - scrolled.x, static_cast<double>(dirty.top) - scrolled.y,
                            static_cast<double>(dirty.right) - scrolled.x,
                            static_cast<double>(dirty.bottom) - scrolled.y};
  const std::size_t before = m_page.CountObjects();
  UpdateTiles(*document);
  // A page with so many objects takes seconds to draw. Each paint draws only a few tiles, so that the window stays
  // responsive in between; a paint that has just listed the objects, which takes long, too, draws none.
  constexpr std::size_t kMany = 200'000, kTilesAtOnce = 8;
  const bool hasMany = !m_preview && m_page.CountObjects() > kMany;
  if (hasMany) context.FillAll(m_scene.style.background);
  const std::size_t most = !hasMany ? SIZE_MAX : m_page.CountObjects() == before ? kTilesAtOnce : 0;
  const auto draw = [this](CZR_DrawContext& tile, const CZR_DoubleRect& area) { DrawTile(tile, area); };
  if (!m_tiles.Paint(context, part, scrolled, draw, most)) Redraw();
  DrawOverlays(context);
  context.Restore();
  m_paintTime = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void CZR_VyrnControlMatUI::DrawGrips(CZR_DrawContext& context, const CZR_DoubleRect& frame) const {
  if (ZR_GetGripStyle(m_gripMode) == GripStyle::Squares) return ZR_DrawGrips(context, frame);
  static const std::array<CZR_Icon, kGripCount> icons = [] {
    std::array<CZR_Icon, kGripCount> all;
    for (std::size_t i = 0; i < all.size(); ++i) all[i].LoadFromFile(kGrips[i].icon);
    return all;
  }();
  ZR_DrawGrips(context, frame, icons);
}

void CZR_VyrnControlMatUI::DrawOverlays(CZR_DrawContext& context) const {
  const MatGeometry& geometry = GetGeometry();
  const CZR_VyrnPage* const page = m_preview ? nullptr : m_workspace.GetCurrentPage();
  if (page && page->GetDocument().GetCutPlan().showsMarks)
    m_marks.Draw(context, geometry, *m_workspace.GetCurrentPage());
  if (page && page->showGuides) ZR_DrawGuides(context, geometry, page->GetSnapGuides());
  if (page && m_selectionLook != SelectionLook::Hidden && page->GetSelection().CountObjects() > 0) {
    const CZR_DoubleRect frame = ZR_GetSelectionFrame(geometry, page->GetSelection().GetBoundsInches());
    ZR_DrawSelectionFrame(context, geometry, frame);
    if (m_selectionLook == SelectionLook::Grips) DrawGrips(context, frame);
  }
  if (const CZR_VyrnToolUI* const tool = GetCurrentTool(); tool && (!m_preview || ZR_OnlyLooks(m_tools))) {
    context.Save();
    tool->DrawOverlay(context);
    context.Restore();
  }
  if (!m_numbers.empty()) ZR_DrawPointerLabel(context, geometry, m_pointer, m_numbers);
  m_caret.Draw(context, geometry);
  if (!ZR_Settings<ViewSettings>().show_rulers) return;
  const auto [width, height] = geometry.GetWholeSize();
  ZR_DrawRulers(context, {.view = {double(geometry.GetVisible().Width()), double(geometry.GetVisible().Height())},
                          .origin = geometry.DocToView({}),
                          .mat = {double(width), double(height)},
                          .zoom = geometry.GetZoom(),
                          .unit = m_scene.unit,
                          .guides = page ? &page->GetSnapGuides() : nullptr,
                          .pointer = m_pointer,
                          .dragged = m_dragged});
}

// Shapes of the library are placed where they fall; files are opened.
bool CZR_VyrnControlMatUI::OnDrop(const DropEvent& event) {
  if (event.type == kLibraryDragType)
    return m_workspace.DropLibraryItems(ZR_AsText(event.data), GetGeometry().ViewToDoc(event.at));
  m_workspace.OpenFiles(event.files);
  if (event.type != "image/png") return !event.files.empty();
  static int number = 0;  // a picture dropped from a browser has no file: each gets one until the program ends
  const CZR_Path picture = CZR_Path().SetInTemporaryFolder(ZR_FormatText("drop%d.png", ++number));
  return picture.WriteWholeFile(ZR_AsText(event.data)) && m_workspace.OpenFile(picture);
}
