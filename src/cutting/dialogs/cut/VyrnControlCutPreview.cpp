#include "cutting/dialogs/cut/VyrnControlCutPreview.h"

#include <cmath>

#include "canvas/MatGeometry.h"
#include "canvas/render/Rulers.h"
#include "cutting/devices/Placement.h"
#include "cutting/dialogs/cut/MachineDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "ui/Theme.h"
#include "workspace/DisplayUnit.h"

namespace {

constexpr Code kZoomIn = "bZmi"_code, kZoomOut = "bZmo"_code, kZoomToJob = "bZms"_code, kZoomToMaterial = "bZmf"_code;

constexpr double kRuler = MatGeometry::kRulerSize, kAround = kRuler + 2 * 20;  // with the margins
constexpr double kZoomStep = 0.1, kMostZoom = 40, kLeastDrag = 5;
constexpr long kMostCopiesDrawn = 20000;

CZR_DoubleRect BoundsOf(const JobLook& look) {
  CutObjects all = look.knife;
  all.insert(all.end(), look.pen.begin(), look.pen.end());
  return ZR_UniteBoxes(all, &CZR_VyrnObject::GetBounds);
}

}  // namespace

JobOnMedia JobOnMedia::Find(const CZR_VyrnCutter& cutter, const DocumentMat& mat, const CZR_DoubleRect& onPage,
                            const CopyGrid& copies, CutMirror mirror, Point mirrorMiddle, CutMode mode) {
  const CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  const CutFrame frame = cutter.MakeFrame(mat);
  const auto toPage = [&frame](Steps way) {
    const Point steps = frame.FlipFromDevice({double(way.x), double(way.y)}) - frame.FlipFromDevice({});
    return Point{steps.x / frame.stepsPerInch.x, steps.y / frame.stepsPerInch.y} * kUnitsPerInch;
  };
  // An eclips starts from where the user has put its head: the preview shows the job where it lies on the page.
  if (settings.GetTraits().IsEclips()) mode = CutMode::Wysiwyg;
  const Placement placement = ZR_PlaceJob(onPage, frame, settings.GetTraits(), mode, mat, copies);
  JobOnMedia job{.media = copies.isOn ? copies.media : mat.GetOrientedMatSize(),
                 .columns = placement.columns,
                 .rows = placement.rows,
                 .columnStep = toPage(placement.columnStep),
                 .rowStep = toPage(placement.rowStep)};

  // The placement counts from the cutter's origin on the mat. Copies may be cut from material of another size, where
  // that corner lies elsewhere, and the job with it. The user may also have moved the origin to the middle.
  const Point onMat = mat.GetCutterOriginOnMat(settings.GetTraits().originCorner);
  const Point onMedia =
      mode == CutMode::Center ? job.media * 0.5 : Point{onMat.x > 0 ? job.media.x : 0, onMat.y > 0 ? job.media.y : 0};
  const Point shift = (onMedia - onMat) * kUnitsPerInch + toPage(placement.offset);

  const Point flip{mirror.x ? -1. : 1, mirror.y ? -1. : 1};
  job.first = CZR_Matrix::Affine(flip.x, 0, 0, flip.y, shift.x + mirrorMiddle.x * (1 - flip.x),
                                 shift.y + mirrorMiddle.y * (1 - flip.y));
  job.bounds = ZR_MapBox(job.first, onPage);
  return job;
}

CZR_VyrnControlCutPreview::CZR_VyrnControlCutPreview(const CZR_VyrnCutter& cutter, const CZR_VyrnDocument& document,
                                                     Unit unit)
    : m_cutter(cutter), m_document(document), m_unit(unit), m_job{.media = document.GetMat().GetOrientedMatSize()} {}

void CZR_VyrnControlCutPreview::SetData(CZR_VyrnControlCutPreviewData data) {
  Redraw();  // the mat may go in by its other side
  m_data = std::move(data);
  Place();
}

void CZR_VyrnControlCutPreview::Mark(CutObjects doubtful) {
  m_data.look.doubtful = std::move(doubtful);
  Redraw();
}

void CZR_VyrnControlCutPreview::SetPickMode(bool picks) {
  m_picks = picks;
  Place();
}

void CZR_VyrnControlCutPreview::Place() {
  const CZR_DoubleRect bounds = m_data.bounds ? *m_data.bounds : BoundsOf(m_data.look);
  const Point center = ViewToMedia(GetMiddle());
  const CutMode mode = m_picks ? CutMode::Wysiwyg : m_data.mode;  // the user picks a place on the page
  const JobOnMedia before =
      std::exchange(m_job, JobOnMedia::Find(m_cutter, m_document.GetMat(), bounds, m_data.copies, m_data.mirror,
                                            m_data.mirrorMiddle.value_or(bounds.Center()), mode));
  m_job.first.Translate(m_data.offset.x, m_data.offset.y);
  m_job.bounds = ZR_MovedBox(m_job.bounds, m_data.offset);
  if (std::exchange(m_model, m_cutter.GetModelIndex()) != m_model || m_job.media != before.media) {
    Begin();
  } else if (m_job != before) {
    if (m_isAsBegun)
      Begin();
    else
      ZoomTo(m_zoom, center);
  }
}

// Begins with all of the mat in view, but on a roll with the job: a sticker would be a dot on a roll of 1300 mm.
void CZR_VyrnControlCutPreview::Begin() {
  m_isAsBegun = true;
  m_showsAllOfMedia = !m_cutter.GetTraits().feedsRoll || m_picks || m_data.look.IsEmpty();
  if (m_showsAllOfMedia) return ZoomToFit({0, 0, m_job.media.x, m_job.media.y});
  if (m_data.sheet) return ZoomToFit(*m_data.sheet);
  CZR_DoubleRect all = m_job.bounds;
  all.Include(ZR_MovedBox(all, m_job.columnStep * double(m_job.columns - 1) + m_job.rowStep * double(m_job.rows - 1)));
  ZoomToFit(ZR_ScaledBox(all, 1 / kUnitsPerInch));
}

CZR_DoubleRect CZR_VyrnControlCutPreview::GetContent() const {
  CZR_DoubleRect all{0, 0, m_job.media.x, m_job.media.y};
  if (!m_showsAllOfMedia && !m_data.look.IsEmpty()) all.Include(ZR_ScaledBox(m_job.bounds, 1 / kUnitsPerInch));
  return all;
}

// Puts the middle of the content into the middle of what the rulers leave free.
Point CZR_VyrnControlCutPreview::GetOrigin() const {
  const CZR_DoubleRect view = GetClientRect();
  const Point origin =
      Point{kRuler + view.Width(), kRuler + view.Height()} * 0.5 - GetContent().Center() * (kUnitsPerInch * m_zoom);
  return {std::round(origin.x), std::round(origin.y)};
}

Point CZR_VyrnControlCutPreview::MediaToView(Point inches) const {
  return GetOrigin() + inches * (kUnitsPerInch * m_zoom);
}
Point CZR_VyrnControlCutPreview::ViewToMedia(Point view) const {
  return (view - GetOrigin()) * (1 / (kUnitsPerInch * m_zoom));
}

bool CZR_VyrnControlCutPreview::OnZoomCommand(Code command) {
  constexpr Code kZooms[] = {kZoomIn, kZoomOut, kZoomToJob, kZoomToMaterial};
  if (!std::ranges::count(kZooms, command)) return false;
  const Point center = ViewToMedia(GetMiddle());
  m_isAsBegun = false;
  m_showsAllOfMedia = command == kZoomToMaterial;  // then the zooms below need no scroll bars
  if (command == kZoomIn) {
    ZoomTo(m_zoom + kZoomStep, center);
  } else if (command == kZoomOut) {
    const double least = std::min(m_zoom, kZoomStep);  // a large mat may be shown smaller than one step already
    ZoomTo(std::max(m_zoom - kZoomStep, least), center);
  } else if (command == kZoomToJob && !m_data.look.IsEmpty()) {
    ZoomToFit(ZR_ScaledBox(m_job.bounds, 1 / kUnitsPerInch));
  } else {
    ZoomToFit({0, 0, m_job.media.x, m_job.media.y});
  }
  return true;
}

// The middle of what is seen beside the rulers.
Point CZR_VyrnControlCutPreview::GetMiddle() const {
  const CZR_DoubleRect visible = GetVisibleRect();
  return visible.Center() + Point{kRuler, kRuler} * 0.5;
}

void CZR_VyrnControlCutPreview::ZoomToFit(const CZR_DoubleRect& inches) {
  constexpr double kSmallest = 0.05;
  if (m_showsAllOfMedia) SetContentSize(0, 0);  // without scroll bars there is more room
  const CZR_DoubleRect visible = GetVisibleRect();
  const double zoom = std::min((visible.Width() - kAround) / std::max(inches.Width(), kSmallest),
                               (visible.Height() - kAround) / std::max(inches.Height(), kSmallest));
  ZoomTo(std::max(zoom / kUnitsPerInch, 1e-3), inches.Center());
}

void CZR_VyrnControlCutPreview::ZoomTo(double zoom, Point center) {
  m_zoom = std::min(zoom, kMostZoom);
  const CZR_DoubleRect all = ZR_ScaledBox(GetContent(), kUnitsPerInch * m_zoom);
  if (m_showsAllOfMedia)
    SetContentSize(0, 0);
  else
    SetContentSize(long(all.Width() + kAround), long(all.Height() + kAround));
  const Point way = MediaToView(center) - GetMiddle();
  ScrollTo(GetVisibleRect().left + std::lround(way.x), GetVisibleRect().top + std::lround(way.y));
  Redraw();
}

// Scroll bars that come or go with a zoom also change the size.
void CZR_VyrnControlCutPreview::OnSize(long, long) {
  if (std::exchange(m_followsSize, true)) return;
  if (m_isAsBegun) Begin();
  if (m_showsAllOfMedia) ZoomToFit({0, 0, m_job.media.x, m_job.media.y});
  m_followsSize = false;
}

void CZR_VyrnControlCutPreview::OnMouseDown(const MouseEvent& event) {
  if (m_picks) return m_OnPick.Fire(ViewToMedia(event.at));
  m_grabbed = event.at;
  m_isPanning = false;
}

// What was grabbed stays under the pointer.
void CZR_VyrnControlCutPreview::OnMouseMove(const MouseEvent& event) {
  if (!m_grabbed) return;
  const Point way = *m_grabbed - event.at;
  m_isPanning = m_isPanning || std::abs(way.x) > kLeastDrag || std::abs(way.y) > kLeastDrag;
  if (m_isPanning) ScrollTo(GetVisibleRect().left + std::lround(way.x), GetVisibleRect().top + std::lround(way.y));
}

void CZR_VyrnControlCutPreview::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const Point origin = GetOrigin();
  const double inch = kUnitsPerInch * m_zoom;
  const bool isVertical = m_document.GetMat().GetOrientation() == DocumentMat::Vertical;
  const Theme theme = ZR_GetTheme();
  context.FillRect(dirty, theme.recess);
  context.Save();
  context.Translate(origin.x, origin.y);
  context.Scale(inch, inch);
  ZR_DrawMachine(context, m_cutter, m_job.media, isVertical, inch);
  context.FillRect({0, 0, m_job.media.x, m_job.media.y}, 0xFFFFFF);
  context.Restore();
  if (m_data.sheet) DrawSheet(context, *m_data.sheet);
  DrawCopies(context, dirty);
  if (const auto reach = FindReach()) HatchBeyond(context, *reach, dirty);

  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(ZR_BoxBetween(origin, MediaToView(m_job.media)), -0.5), theme.line);

  const CZR_DoubleRect visible = GetVisibleRect();
  context.Save();
  context.Translate(visible.left, visible.top);
  ZR_DrawRulers(context, {.view = {visible.Width(), visible.Height()},
                          .origin = origin - Point{visible.left, visible.top},
                          .mat = m_job.media,
                          .zoom = m_zoom,
                          .unit = m_unit});
  context.Restore();
}

// Draws the paper's edges, and its size in the lower right corner.
void CZR_VyrnControlCutPreview::DrawSheet(CZR_DrawContext& context, const CZR_DoubleRect& inches) const {
  const Point first = MediaToView({inches.left, inches.top}), last = MediaToView({inches.right, inches.bottom});
  const CZR_DoubleRect paper{std::round(first.x), std::round(first.y), std::round(last.x), std::round(last.y)};
  const Theme theme = ZR_GetTheme();
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(paper, 0.5), 0x777777);
  context.SelectFont({.size = 11, .face = theme.font.face});
  context.SetGray(0x77);
  context.DrawTextAligned(ZR_SaySize(inches.Width(), inches.Height(), m_unit),
                          {paper.left, paper.bottom - 18, paper.right - 5, paper.bottom - 5}, TextAlign::Right);
}

void CZR_VyrnControlCutPreview::HatchBeyond(CZR_DrawContext& context, const CZR_DoubleRect& reach,
                                            const CZR_DoubleRect& dirty) const {
  constexpr double kPitch = 8;
  const CZR_DoubleRect media = ZR_BoxBetween(GetOrigin(), MediaToView(m_job.media));
  context.Save();
  context.ClipRect(media.left, media.top, media.Width(), media.Height());
  context.SetFillRule(1);  // within the material, that leaves out what is reached
  context.AddRectangle(media);
  context.AddRectangle(ZR_MovedBox(ZR_ScaledBox(reach, m_zoom), GetOrigin()));
  context.Clip();
  for (double at = std::floor((dirty.left + dirty.top) / kPitch) * kPitch; at < dirty.right + dirty.bottom;
       at += kPitch) {
    context.MoveTo(at - dirty.top, dirty.top);
    context.LineTo(at - dirty.bottom, dirty.bottom);
  }
  context.SetLineWidth(1);
  context.SetColor(0x777777);
  context.Stroke();
  context.Restore();
}

// Copies that are small in the view are drawn once, into a picture.
void CZR_VyrnControlCutPreview::DrawCopies(CZR_DrawContext& context, const CZR_DoubleRect& dirty) const {
  const long count = std::min(m_job.columns * m_job.rows, kMostCopiesDrawn);
  const Point first = GetOrigin();
  const CZR_DoubleRect box = ZR_Inset(ZR_ScaledBox(m_job.bounds, m_zoom), -2);
  CZR_DrawContext picture;
  const bool isKept =
      count > 4 && box.Width() * box.Height() < dirty.Width() * dirty.Height() &&
      picture.CreateSurface(long(box.Width()) + 1, long(box.Height()) + 1, SurfaceKind::Argb, context.GetDeviceScale());
  if (isKept) DrawCopy(picture, {-box.left, -box.top}, picture.GetRect());
  for (long copy = 0; copy < count; ++copy) {
    const Point step = m_job.columnStep * double(copy % m_job.columns) + m_job.rowStep * double(copy / m_job.columns);
    const Point origin = first + step * m_zoom;
    // A single job may draw beyond its bounds, as an engraving does with its extra cut.
    if (count > 1 && !ZR_MovedBox(box, origin).Overlaps(dirty)) continue;
    if (isKept)
      picture.DrawTo(context, std::round(origin.x + box.left), std::round(origin.y + box.top));
    else
      DrawCopy(context, origin, dirty);
  }
}

void CZR_VyrnControlCutPreview::DrawCopy(CZR_DrawContext& context, Point origin, const CZR_DoubleRect& dirty) const {
  const CZR_Matrix toView =
      CZR_Matrix::Multiply(m_job.first, CZR_Matrix::Affine(m_zoom, 0, 0, m_zoom, origin.x, origin.y));
  const CZR_Matrix toPage = toView.GetInverse();
  const Point corner = toPage.TransformPoint({dirty.left - 2, dirty.top - 2});
  CZR_DoubleRect seen{corner.x, corner.y, corner.x, corner.y};
  seen.Include(toPage.TransformPoint({dirty.right + 2, dirty.bottom + 2}));
  context.Save();
  context.Transform(toView);
  context.SetScale(m_zoom);
  DrawJob(context, seen);
  context.SetScale(1);
  context.Restore();
}
