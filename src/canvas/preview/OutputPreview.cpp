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
#include "print/PrintedMarks.h"
#include "ui/Theme.h"
#include "workspace/DisplayUnit.h"

namespace {

// Stands in when the user has chosen no cutter: it cuts and draws with a single tool.
const CZR_VyrnCutter& GetPlainCutter() {
  static const ModelTraits traits;
  static const CutterModel model{"", &traits};
  static const CutterBrand brand{
      .company = "", .shortName = "", .ids = {1, 1}, .models = {&model, 1}, .mat = {MatLook::Plain}};
  static const CZR_VyrnCutter cutter(brand);
  return cutter;
}

CZR_String DescribeCutter(const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  CZR_String text = std::to_string(cutter.GetModelIndex()) + cutter.GetCompanyName();
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) text += settings.DescribeTool(settings.GetTool(slot));
  return text;
}

// Draws the rectangle's measures on each side, half an inch away. They are read from the bottom or from the right.
void DrawDimensions(CZR_DrawContext& context, const CZR_DoubleRect& inches, Unit unit) {
  if (!(inches.Width() > 0 && inches.Height() > 0)) return;
  const double zoom = context.GetScale(), tick = 10 * zoom;
  const CZR_DoubleRect box = ZR_ScaledBox(inches, kUnitsPerInch * zoom);
  for (const bool isWidth : {true, false}) {
    const double half = (isWidth ? box.Width() : box.Height()) / 2;
    const double away = (isWidth ? box.Height() : box.Width()) / 2 + kUnitsPerInch / 2 * zoom;
    const CZR_String text = ZR_SayLength(isWidth ? inches.Width() : inches.Height(), unit);
    context.Save();
    context.Scale(1 / zoom, 1 / zoom);
    context.Translate(box.Center().x, box.Center().y);
    context.Rotate(isWidth ? 0 : -90);
    context.SetLineWidth(1);
    context.SelectFont({.size = 12});
    for (const double y : {-away, away}) {
      context.MoveTo(-half, y);
      context.LineTo(half, y);
      for (const double x : {-half, half}) {
        context.MoveTo(x, y - tick);
        context.LineTo(x, y + tick);
      }
      context.SetGray(170);
      context.Stroke();
      context.SetGray(136);  // the text is above the upper line, and below the lower one
      context.DrawTextAligned(text, {-half, y, half, y < 0 ? y - 6 : y + 16}, TextAlign::Center);
    }
    context.Restore();
  }
}

}  // namespace

bool ZR_HasMarksToShow(const CZR_VyrnDocument* document) {
  if (!document) return false;
  const CutPlan& plan = document->GetCutPlan();
  return plan.showsMarks || plan.isPrinted || ZR_GetLastPrint(*document);
}

bool OutputPreview::Update(CZR_VyrnPage* page) {
  Source source;
  const CZR_VyrnCutter* const own = ZR_UserCutters().GetCurrent();
  const CZR_VyrnCutter& cutter = own ? *own : GetPlainCutter();
  if (page) {
    const CZR_VyrnDocument& document = page->GetDocument();
    source = {page,
              document.GetNumber(),
              page->GetRoot().GetChangeStamp(),
              ZR_GetOrientedUsableArea(document.GetMat()),
              document.GetCutPlan(),
              DescribeCutter(cutter)};
    // The page is mirrored as in its last job on this cutter.
    const auto last = source.plan.mirrors.find({cutter.GetPlanKey(), page->GetNumber()});
    if (last != source.plan.mirrors.end()) source.plan.mirror = last->second;
    m_unit = ZR_GetDisplayUnit(document);
  }
  const bool isNew = std::exchange(m_source, source) != source;
  if (!std::exchange(m_looksAgain, false) && !isNew) return false;
  if (isNew) {
    m_look = {};
    m_shown = {};
    m_engraved.clear();
    m_burntLines.clear();
    m_print.clear();
    m_jobs.reset();
    if (page) Prepare(*page, cutter);
  }
  const bool showsMarks = page && own && ZR_Settings<PreviewSettings>().show_preview_reg_marks;
  m_marks = showsMarks && ZR_HasMarksToShow(&page->GetDocument()) ? ZR_BuildPageMarks(*own, *page) : std::nullopt;
  TakeSettings();
  return true;
}

// Builds the jobs as the Cut window does.
void OutputPreview::Prepare(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter) {
  CZR_VyrnCutJobList& jobs = m_jobs.emplace();
  jobs.plan = m_source.plan;
  jobs.PrepareFromDocument(page);
  const bool isLaser = cutter.GetBrand().IsLaser();
  const std::size_t count = jobs.BuildJobs(isLaser ? JobOptions() : jobs.plan.jobs, cutter);
  if (!isLaser) {
    m_look = ZR_FindLook(jobs, cutter);
    ZR_CollectPrintable(page.GetRoot(), m_print);
  } else if (count > 0) {
    const EngraveJob job(jobs.GetJobs()[0], page.GetDocument().GetMat(), ZR_GetLaserPreset(jobs.plan, cutter).values,
                         {});
    m_engraved = job.rasterObjects;
    m_burntLines = job.vectorObjects;
  }
}

void OutputPreview::TakeSettings() {
  const PreviewSettings& settings = ZR_Settings<PreviewSettings>();
  m_shown = m_look;
  m_shown.showsPens = settings.show_preview_pen_colors;
  if (!settings.show_preview_cut) {
    m_shown.pieces.clear();
    m_shown.knife.clear();
    m_shown.doubtful.clear();
  }
  if (!settings.show_preview_draw) m_shown.pen.clear();
  if (settings.show_preview_print) m_shown.print = m_print;
}

void OutputPreview::Draw(CZR_DrawContext& context, const CZR_DoubleRect& area) const {
  constexpr DrawFlags kLine = DrawFlags::OutlineAll | DrawFlags::CallerStroke | DrawFlags::Hairline |
                              DrawFlags::Members | DrawFlags::CutPreview;
  const PreviewSettings& settings = ZR_Settings<PreviewSettings>();
  const CZR_DoubleRect reach = ZR_Inset(area, -32 / context.GetScale());  // lines and markers are so many points wide
  const auto visit = [&reach](const auto& objects, auto draw) {
    for (const CZR_VyrnObject* const object : objects) {
      if (ZR_GetPaintedBox(*object).Overlaps(reach)) draw(*object);
    }
  };
  m_shown.Draw(context, reach);
  if (settings.show_preview_nodes) {
    for (const CutObjects* const lines : {&m_shown.knife, &m_shown.pen}) {
      visit(*lines, [&](const CZR_VyrnObject& object) {
        object.Draw(context, DrawFlags::Nodes | DrawFlags::SmallMarkers | DrawFlags::Members, {});
      });
    }
  }
  // Of an engraved object, the stroke is engraved, too, if it is set to "Draw". Any other is burnt as a line, below.
  visit(m_engraved, [&](const CZR_VyrnObject& object) {
    const bool isDrawn = object.GetCutDrawType().value == CutDrawType::Draw;
    object.Draw(context, DrawFlags::Members | DrawFlags::Fill | (isDrawn ? DrawFlags::Stroke : DrawFlags::None), {});
  });
  const CZR_Color red(StandardColor::Red);
  if (settings.show_preview_cut)
    visit(m_burntLines, [&](const CZR_VyrnObject& object) { object.Draw(context, kLine, {.stroke = &red}); });
  if (!m_marks) return;
  constexpr bool kForPrint = false;  // labels are black, not grey
  m_marks->Draw(context, kForPrint);
  DrawDimensions(context, m_marks->rectangle, m_unit);
}
