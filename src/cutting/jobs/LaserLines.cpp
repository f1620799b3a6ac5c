#include "cutting/jobs/LaserLines.h"

#include <unordered_set>

#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "output/LinesOnOthers.h"
#include "output/ThickLines.h"

// Whether there are weeding lines, and others, too. Then a laser leaves the weeding lines out. If there are no others,
// the user wants them.
static bool HasWeedingAndMore(const CutObjects& objects, bool onlySelected) {
  const auto hasSuch = [&](bool isWeeding) {
    return std::ranges::any_of(objects, [&](const CZR_VyrnObject* each) {
      return ZR_IsWeeding(*each) == isWeeding && (each->IsSelected() || !onlySelected);
    });
  };
  return hasSuch(true) && hasSuch(false);
}

static bool IsDrawn(const CZR_VyrnObject& object) { return object.GetCutDrawType().value == CutDrawType::Draw; }

// Finds the lines to be cut (`job.objects`) and all that is to be engraved (`job.painted`).
// With onlySelected, the caller still has to leave out of `job.objects` what is not selected, as for all cutters.
// A laser cuts strokes, and the edge of a clip has none: if it were cut, a portrait would fall out of its plate.
LaserLines::LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops)
    : m_cut(ZR_GetLaserCut(plan)),
      m_isOfSelection(onlySelected),
      m_isCropped(crops),
      m_engravesThickLines(ZR_CutsStripes(plan)),
      m_strokes(page, plan, {.crops = crops, .byStrokes = !CutsEdges()}) {
  job.objects = m_strokes.GetObjects();
  leavesOutWeeding = plan.asSeen && HasWeedingAndMore(job.objects, onlySelected);
  m_uncropped.AddCuttableObjectsAndImages(&page);
  m_uncropped.Process({.smoothWelded = true, .crop = false, .clipped = ClippedAs::Pixels});
  if (onlySelected) {  // it is mirrored with the whole page, whose job is kept for that
    const auto sheet = std::make_shared<CZR_VyrnCutJob>(job);
    Paint(*sheet, OutputFilter::None, plan.asSeen && HasWeedingAndMore(job.objects, false));
    job.sheet = sheet;
  }
  Paint(job, onlySelected ? OutputFilter::OnlySelected : OutputFilter::None, leavesOutWeeding);
  FindThickLines();
  if (m_cut) TakePen();
  for (CutObjects* const list : {&job.objects, &job.painted})
    std::ranges::stable_sort(*list, {}, &CZR_VyrnObject::GetTreeOrder);
}

bool LaserLines::IsOf(const CutPlan& plan, bool onlySelected, bool crops) const {
  return m_isOfSelection == onlySelected && m_isCropped == crops && m_cut == ZR_GetLaserCut(plan) &&
         m_engravesThickLines == ZR_CutsStripes(plan);
}

void LaserLines::Paint(CZR_VyrnCutJob& of, OutputFilter filter, bool withoutWeeding) const {
  m_uncropped.CollectPathsAndImages(of.painted, OutputFilter::NoImages | filter);
  if (!withoutWeeding) return;
  for (CutObjects* const list : {&of.objects, &of.painted})
    std::erase_if(*list, [](const auto* each) { return ZR_IsWeeding(*each); });
}

// Moves thick lines from what is cut to what is engraved, if the user wants that. Lines around an area are engraved
// with the area already.
void LaserLines::FindThickLines() {
  const CutObjects thick = ZR_FindThickLines(job.objects);
  job.thickLines = thick.size() + m_strokes.CountStripes();
  if (!m_engravesThickLines || CutsEdges()) return;
  std::erase_if(job.objects, [&thick](const CZR_VyrnObject* each) { return std::ranges::count(thick, each) > 0; });
  for (const CZR_VyrnObject* const line : thick) {
    if (line->GetFillType().value != FillType::None || (m_isOfSelection && !line->IsSelected())) continue;
    ObjectPtr drawn = ZR_CutWithout(*line, {});
    drawn->SetCutDrawType(CutDrawType::Draw);
    job.painted.push_back(drawn.get());
    m_made.push_back(std::move(drawn));
  }
}

// Gives the pen that cuts to all lines to be cut, and with CutsEdges also to the edges of areas. Texts stay engraved if
// there are other shapes; without any, it is a stencil, and its letters are cut.
void LaserLines::TakePen() {
  constexpr unsigned kWhite = 0xFFFFFF;  // burns nothing
  const bool hasShapes = std::ranges::any_of(job.objects, [this](const auto* each) {
    return ZR_HasVisibleFill(*each) && !m_strokes.IsLetter(*each) && (each->IsSelected() || !m_isOfSelection);
  });
  std::unordered_set<std::int64_t> areas;
  CutObjects cut;
  for (CZR_VyrnObject* const each : job.objects) {
    const bool isLine = each->GetStrokeType().value != StrokeType::None &&
                        (each->GetStrokeColor().value.GetPacked() & kWhite) != kWhite;
    const bool isArea = CutsEdges() && ZR_HasVisibleFill(*each) && !(hasShapes && m_strokes.IsLetter(*each));
    const bool isCut = (isLine || isArea) && !IsDrawn(*each);
    if (isArea && isCut) areas.insert(each->GetTreeOrder());
    ObjectPtr copy = isCut ? ZR_CutWithout(*each, {}) : nullptr;  // with all of its paths
    if (copy) {
      copy->SetStrokeType(StrokeType::Color);
      copy->SetStrokeColor(CZR_Color(m_cut->color));
      cut.push_back(copy.get());
      m_made.push_back(std::move(copy));
    } else if (!CutsEdges()) {  // else it is not cut; what is engraved is in job.painted
      cut.push_back(each);      // keeps its own pen
    }
  }
  job.objects = std::move(cut);
  // Areas whose edges are cut are no longer engraved.
  std::erase_if(job.painted, [&areas](const CZR_VyrnObject* each) {
    return each->GetKind() != ObjectKind::Image && areas.contains(each->GetTreeOrder());
  });
}
