// The settings are read while it is drawn: the main thread, which alone changes them, waits meanwhile.
#include "canvas/preview/OutputPreview.h"

#include "core/settings/groups/PreviewSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "draw/DrawContext.h"
#include "engrave/EngraveJob.h"
#include "engrave/LaserPlan.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "print/PageMarks.h"
#include "ui/Theme.h"
#include "workspace/DisplayUnit.h"

namespace {

bool IsShown(CutDrawType kind) {
  const PreviewSettings& settings = ZR_Settings<PreviewSettings>();
  switch (kind) {
    case CutDrawType::Draw:
      return settings.show_preview_draw;
    case CutDrawType::Score:
      return settings.show_preview_score;
    case CutDrawType::PrintCutCut:
      return settings.show_preview_cut;
    case CutDrawType::PrintCutPrint:
      return settings.show_preview_print;
    case CutDrawType::Cut:
    case CutDrawType::FlexCut:
    case CutDrawType::FlexCutKov:
      return settings.show_preview_cut || settings.show_preview_print;
    default:
      return true;
  }
}

bool IsLeftOut(const CZR_VyrnObject& leaf) { return !IsShown(leaf.GetOwn(Attributes::CutDrawType)); }

// On each side of the rectangle, half an inch away; texts are read from the bottom or from the right.
void DrawDimensions(CZR_DrawContext& context, const CZR_DoubleRect& inches, Unit unit) {
  if (!(inches.Width() > 0 && inches.Height() > 0)) return;
  const double zoom = context.GetScale(), tick = 10 * zoom;
  const CZR_DoubleRect box = ZR_ScaledBox(inches, kUnitsPerInch * zoom);
  for (const bool isWidth : {true, false}) {
    const double half = (isWidth ? box.Width() : box.Height()) / 2;
    const double away = (isWidth ? box.Height() : box.Width()) / 2 + kUnitsPerInch / 2 * zoom;
    const CZR_String text =
        ZR_FormatText("%.2f %s", (isWidth ? inches.Width() : inches.Height()) * ZR_GetUnitInfo(unit).perInch,
                      ZR_GetUnitInfo(unit).name);
    context.Save();
    context.Scale(1 / zoom, 1 / zoom);
    context.Translate(box.Center().x, box.Center().y);
    context.Rotate(isWidth ? 0 : -90);
    context.SetLineWidth(1);
    context.SelectFont({.size = 12});
    for (const double y : {-away, away}) {
      context.MoveTo(-half, y);
      context.LineTo(half, y);
      for (const double x : {-half, half}) context.MoveTo(x, y - tick), context.LineTo(x, y + tick);
      context.SetGray(170);
      context.Stroke();
      context.SetGray(136);
      context.DrawTextAligned(text, {-half, y, half, y < 0 ? y - 6 : y + 16}, TextAlign::Center);
    }
    context.Restore();
  }
}

}  // namespace

bool OutputPreview::Update(CZR_VyrnPage* page) {
  Source source;
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const bool isLaser = cutter && cutter->GetBrand().IsLaser();
  if (page) {
    const CZR_VyrnDocument& document = page->GetDocument();
    source = {page,
              document.GetNumber(),
              page->GetRoot().GetChangeStamp(),
              ZR_GetOrientedUsableArea(document.GetMat()),
              cutter && cutter->GetSettings().CanScore(),
              isLaser ? cutter->GetModel().engraver : nullptr,
              isLaser ? document.GetCutPlan() : CutPlan{.asSeen = document.GetCutPlan().asSeen}};
    if (isLaser) {
      const auto last = source.plan.mirrors.find({cutter->GetPlanKey(), page->GetNumber()});
      if (last != source.plan.mirrors.end()) source.plan.mirror = last->second;
    }
    m_unit = ZR_GetDisplayUnit(document);
  }
  const bool isNew = std::exchange(m_source, source) != source;
  if (!std::exchange(m_looksAgain, false) && !isNew) return false;
  if (isNew) {
    m_originals.clear();
    m_outputs.clear();
    m_engraved.clear();
    m_burntLines.clear();
    m_result.reset();
    m_prepared.Reset();
    m_laserJobs.reset();
    if (page && isLaser) PrepareForLaser(*page, *cutter);
    if (page && !isLaser) Prepare(*page);
  }
  m_marks = page && cutter && ZR_Settings<PreviewSettings>().show_preview_reg_marks ? ZR_BuildPageMarks(*cutter, *page)
                                                                                    : std::nullopt;
  return true;
}

OutputPreview::Item OutputPreview::ItemOf(const CZR_VyrnObject& object) {
  return {&object, ZR_GetPaintedBox(object), object.GetCutDrawType().value};
}

void OutputPreview::PrepareForLaser(CZR_VyrnPage& page, const CZR_VyrnCutter& laser) {
  CZR_VyrnCutJobList& jobs = m_laserJobs.emplace();
  jobs.plan = m_source.plan;
  jobs.PrepareFromDocument(page);
  if (jobs.BuildJobs({}, laser) == 0) return;
  const EngraveJob job(jobs.GetJobs()[0], page.GetDocument().GetMat(), ZR_GetLaserPreset(jobs.plan, laser).values, {});
  for (const CZR_VyrnObject* const object : job.rasterObjects) m_engraved.push_back(ItemOf(*object));
  for (const CZR_VyrnObject* const object : job.vectorObjects) m_burntLines.push_back(ItemOf(*object));
}

void OutputPreview::Prepare(CZR_VyrnPage& page) {
  page.NumberObjects();
  m_prepared.AddCuttableObjects(&page);
  m_prepared.AddPrintableObjects(&page);
  m_prepared.Process(
      {.area = m_source.area, .smoothWelded = true, .cropsLater = true, .joinLetters = m_source.plan.asSeen});
  std::vector<CZR_VyrnObject*> objects;
  m_prepared.CollectPaths(objects);
  AlikeCuts alike([](const CZR_VyrnObject& object) { return std::to_string(object.GetTool().value); });
  m_result.emplace(CutFilm{.objects = objects,
                           .numberOf = [&](const CZR_VyrnObject& object) { return alike.NumberOf(object); },
                           .isLetter = [this](const CZR_VyrnObject& object) { return m_prepared.IsLetter(object); },
                           .reach = ZR_ScaledBox(m_source.area, kUnitsPerInch),
                           .asSeen = m_source.plan.asSeen});
  objects = m_result->GetObjects();
  for (const CZR_VyrnObject* const object : objects) m_outputs.push_back(ItemOf(*object));

  objects.clear();
  ZR_CollectVisibleObjects(page.GetRoot(), objects, false);
  const CZR_DoubleRect usable = ZR_ScaledBox(m_source.area, kUnitsPerInch);
  for (const CZR_VyrnObject* const object : objects) {
    if (object->GetWeld().value || !usable.Contains(object->GetBounds())) m_originals.push_back(ItemOf(*object));
  }
}

void OutputPreview::DrawItem(CZR_DrawContext& context, const CZR_VyrnObject& object) const {
  const PreviewSettings& settings = ZR_Settings<PreviewSettings>();
  DrawFlags flags = DrawFlags::CutPreview | DrawFlags::Members;
  if (!settings.show_preview_pen_colors) flags |= DrawFlags::NoPenUnderlay;
  if (settings.show_preview_nodes) {
    ZR_DrawTree(object, context, DrawFlags::Nodes | DrawFlags::SmallMarkers | DrawFlags::Members, {}, IsLeftOut);
  }
  ZR_DrawTree(object, context, flags, {}, IsLeftOut);
}

void OutputPreview::Draw(CZR_DrawContext& context, const CZR_DoubleRect& area) const {
  constexpr DrawFlags kFaint =
      DrawFlags::OutlineAll | DrawFlags::CallerStroke | DrawFlags::Hairline | DrawFlags::Members;
  const CZR_DoubleRect reach = ZR_Inset(area, -32 / context.GetScale());  // lines and markers are so many points wide
  const auto isSeen = [&](const Item& item) { return item.box.Overlaps(reach) && IsShown(item.kind); };
  const CZR_Color grey(200, 200, 200);
  for (const Item& item : m_originals) {
    if (isSeen(item)) item.object->Draw(context, kFaint, {.stroke = &grey});
  }
  for (const Item& item : m_outputs) {
    if (isSeen(item)) DrawItem(context, *item.object);
  }
  const CZR_Color red(StandardColor::Red);
  for (const Item& item : m_engraved) {
    const DrawFlags parts = item.kind == CutDrawType::Draw ? DrawFlags::Fill | DrawFlags::Stroke : DrawFlags::Fill;
    if (item.box.Overlaps(reach)) item.object->Draw(context, DrawFlags::Members | parts, {});
  }
  for (const Item& item : m_burntLines) {
    if (item.box.Overlaps(reach) && ZR_Settings<PreviewSettings>().show_preview_cut)
      item.object->Draw(context, kFaint | DrawFlags::CutPreview, {.stroke = &red});
  }
  if (!m_marks) return;
  m_marks->Draw(context, false);
  DrawDimensions(context, m_marks->rectangle, m_unit);
}
