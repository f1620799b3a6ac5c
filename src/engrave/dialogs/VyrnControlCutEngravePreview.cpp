#include "engrave/dialogs/VyrnControlCutEngravePreview.h"

#include <cmath>

#include "cutting/jobs/VyrnCutPathSorter.h"
#include "document/objects/VyrnObject.h"
#include "engrave/LaserJob.h"
#include "engrave/VyrnEngraveRaster.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

using Preview = CZR_VyrnControlCutEngravePreview;

namespace {

constexpr double kMostPixels = 16e6, kLongestSide = 32767;

// The values that change the picture. Clusters change only an inverted one, which burns the ground all over them.
CZR_VyrnEngravePreset GetLook(const CZR_VyrnEngravePreset& preset) {
  CZR_VyrnEngravePreset look{.markMode = preset.markMode,
                             .mirror = preset.mirror,
                             .invert = preset.invert,
                             .scalingX = preset.scalingX,
                             .scalingY = preset.scalingY,
                             .position = preset.position,
                             .posX = preset.posX,
                             .posY = preset.posY,
                             .useOriginal = preset.useOriginal,
                             .borderCheck = preset.borderCheck,
                             .borderHorizontalMargin = preset.borderHorizontalMargin,
                             .borderVerticalMargin = preset.borderVerticalMargin,
                             .vectorFunction = preset.vectorFunction,
                             .clusterCheck = preset.clusterCheck && preset.invert,
                             .clusterDist = preset.clusterDist,
                             .rotary = preset.rotary,
                             .contrast = preset.contrast,
                             .halftone = preset.halftone,
                             .ditherMatrix = preset.ditherMatrix,
                             .ditherPattern = preset.ditherPattern,
                             .errorDiffusionType = preset.errorDiffusionType,
                             .pitch = preset.pitch};
  for (std::size_t i = 0; i < look.pens.size(); ++i) {
    const CZR_VyrnEngravePen& pen = preset.pens[i];
    look.pens[i] = {.color = pen.color, .rasterEnabled = pen.rasterEnabled, .vectorEnabled = pen.vectorEnabled};
  }
  return look;
}

}  // namespace

void Preview::SetJob(const CZR_VyrnCutJob& job, const CZR_VyrnCutOrderOptions& order) {
  m_order = order;
  m_engraving.reset();
  m_cutJob = job;
  m_all = job.painted;
  m_all.insert(m_all.end(), job.objects.begin(), job.objects.end());
  SetData({.look = {.knife = m_all}});
}

void Preview::RenderEngraveImage(const CZR_VyrnEngravePreset& preset) {
  const CZR_VyrnEngravePreset look = GetLook(preset);
  if (m_engraving && m_engraving->preset == look) return FindExtraCut(preset);
  const Point field = ZR_GetEngraveField(m_shownMat);
  const auto dpi = long(std::min(
      {kUnitsPerInch, std::sqrt(kMostPixels / (field.x * field.y)), kLongestSide / std::max(field.x, field.y)}));
  m_engraving.emplace(m_cutJob, m_shownMat, look, CZR_Point<long>{dpi, dpi});
  RenderRaster();
  FindExtraCut(preset);
  MoveJob();
}

// Finds the line that "option D" adds to the last path. Which path is last depends on the pens' power, too.
void Preview::FindExtraCut(const CZR_VyrnEngravePreset& preset) {
  const auto before = std::exchange(m_extraCut, std::nullopt);
  if (std::ranges::any_of(preset.pens, &CZR_VyrnEngravePen::optionD)) {
    const std::vector<const CZR_VyrnObject*>& lines = m_engraving->vectorObjects;
    const std::vector<OrderedPath> paths = CZR_VyrnCutPathSorter(m_shownMat, m_laser, ZR_FindScoredLines(lines, preset))
                                               .Sort(lines, m_order, m_engraving->opened);
    if (const CZR_VyrnPathPoint* const last = paths.empty() ? nullptr : paths.back().path.path->GetLastPoint()) {
      const std::size_t pen = preset.pens.FindNearestPen(paths.back().object->GetStrokeColor().value.GetPacked());
      const Point from = last->position;
      const Steps way = ZR_GetExtraCut(preset.pens[pen]);
      const CZR_Matrix& toField = m_engraving->toField;
      const Point end =
          toField.TransformPoint(from) + Point{double(way.x), double(way.y)} * (1 / LaserHead::kStepsPerInch);
      if (preset.pens[pen].optionD) m_extraCut = {pen, from, toField.GetInverse().TransformPoint(end)};
    }
  }
  if (before || m_extraCut) Redraw();
}

// Shows the job where it is burnt. A job that starts where the head is stays at its place on the mat: nobody knows
// where that is.
void Preview::MoveJob() {
  const CZR_Matrix toPage = ZR_TurnPageToField(m_shownMat).GetInverse();
  const Point inches = m_engraving->preset.useOriginal ? m_engraving->GetOffset() : Point();
  SetData({.look = {.knife = m_all}, .offset = toPage.TransformPoint(inches) - toPage.TransformPoint({})});
  Redraw();
}

// A job that begins where the head waits may lie anywhere on the mat, and a round piece turns as far as needed.
std::optional<CZR_DoubleRect> Preview::FindReach() const {
  if (!m_engraving) return {};
  const CZR_VyrnEngravePreset& preset = m_engraving->preset;
  if (preset.position == EngravePosition::Center && !preset.useOriginal) return {};
  const Point bed = m_laser.GetModel().engraver->GetBed();
  const double length = preset.rotary ? m_engraving->field.y : bed.y;
  return ZR_MapBox(ZR_TurnPageToField(m_shownMat).GetInverse(), {0, 0, bed.x, length});
}

void Preview::RenderRaster() {
  std::vector<CZR_VyrnEngraveRasterPass> passes = ZR_BuildEngraveRaster(*m_engraving);
  m_ink.ReleaseSurface();
  if (passes.empty()) return;
  CZR_DoubleRect all = passes.front().GetAreas().front();
  for (const CZR_VyrnEngraveRasterPass& pass : passes) {
    for (const CZR_Rect& area : pass.GetAreas()) all.Include(area);
  }
  m_area = {long(all.left), long(all.top), long(all.right), long(all.bottom)};
  if (!m_ink.CreateSurface(m_area.Width(), m_area.Height(), SurfaceKind::Mask)) return;

  const CZR_VyrnEngravePreset& preset = m_engraving->preset;
  // The rows of an inverted stamp come inverted.
  const std::uint8_t toInk = preset.markMode == MarkMode::Stamp && preset.invert ? 0 : 255;
  m_ink.Flush();
  for (CZR_VyrnEngraveRasterPass& pass : passes) {
    pass.Render();
    for (const CZR_Rect& area : pass.GetAreas()) {
      Bytes greys(std::size_t(area.Width()));
      for (long y = area.top; y < area.bottom; ++y) {
        pass.ReadRow(y, area.left, greys);
        std::uint8_t* ink = m_ink.GetPixelData() + (y - m_area.top) * m_ink.GetStride() + area.left - m_area.left;
        for (const std::uint8_t grey : greys) *ink++ |= grey ^ toInk;
      }
    }
  }
  m_ink.MarkDirty();
}

void Preview::DrawJob(CZR_DrawContext& context, const CZR_DoubleRect&) const {
  if (!m_engraving) return;
  context.Save();
  context.Transform(ZR_TurnPageToField(m_shownMat).GetInverse());
  if (m_ink.HasSurface()) {
    context.Save();
    context.Scale(1 / double(m_engraving->dpi.x), 1 / double(m_engraving->dpi.y));
    m_ink.DrawTo(context, double(m_area.left), double(m_area.top));
    context.Restore();
  }
  context.Transform(m_engraving->toField);
  const CZR_VyrnEngravePenPalette& pens = m_engraving->preset.pens;
  const auto findPen = [&pens](const CZR_VyrnObject* line) {
    return pens.FindNearestPen(line->GetStrokeColor().value.GetPacked());
  };
  const auto draw = [&context](const CZR_VyrnObject& line, const CZR_Color& color, double points) {
    using enum DrawFlags;
    const double scale = context.GetScale();
    context.SetScale(scale / points);  // a hairline is as wide as 1 / scale
    // Transparent lines are shown, too.
    line.Draw(context, CutPreview | Members | CallerStroke | Hairline, {.stroke = &color});
    context.SetScale(scale);
  };
  for (const CZR_VyrnObject* const line : m_engraving->vectorObjects) {
    draw(*line, CZR_Color(StandardColor::White), 3);  // or black lines would be lost on what is engraved
    draw(*line, CZR_Color(pens[findPen(line)].color), 1);
  }
  if (m_extraCut) {
    context.SetColor(CZR_Color(pens[m_extraCut->pen].color));
    context.SetLineWidth(1 / context.GetScale());
    context.MoveTo(m_extraCut->from.x, m_extraCut->from.y);
    context.LineTo(m_extraCut->to.x, m_extraCut->to.y);
    context.Stroke();
  }
  context.Restore();
}
