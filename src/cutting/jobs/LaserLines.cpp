#include "cutting/jobs/LaserLines.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"

// A laser weeds nothing. Lines without any design are meant, though.
static bool HasWeedingAndMore(const CutObjects& objects, bool onlySelected) {
  const auto hasSuch = [&](bool isWeeding) {
    return std::ranges::any_of(objects, [&](const CZR_VyrnObject* each) {
      return ZR_IsWeeding(*each) == isWeeding && (each->IsSelected() || !onlySelected);
    });
  };
  return hasSuch(true) && hasSuch(false);
}

// It cuts strokes, and none is seen along the edge of a clip: a portrait would fall out of its plate.
LaserLines::LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops)
    : strokes(page, plan, {.crops = crops, .byStrokes = true}), isOfSelection(onlySelected), isCropped(crops) {
  job.objects = strokes.GetObjects();
  leavesOutWeeding = plan.asSeen && HasWeedingAndMore(job.objects, onlySelected);
  m_uncropped.AddCuttableObjectsAndImages(&page);
  m_uncropped.Process({.smoothWelded = true, .crop = false, .clipped = ClippedAs::Pixels});
  if (onlySelected) {
    const auto sheet = std::make_shared<CZR_VyrnCutJob>(job);
    Paint(*sheet, OutputFilter::None, plan.asSeen && HasWeedingAndMore(job.objects, false));
    job.sheet = sheet;
  }
  Paint(job, onlySelected ? OutputFilter::OnlySelected : OutputFilter::None, leavesOutWeeding);
  for (CutObjects* const list : {&job.objects, &job.painted})
    std::ranges::stable_sort(*list, {}, &CZR_VyrnObject::GetTreeOrder);
}

void LaserLines::Paint(CZR_VyrnCutJob& its, OutputFilter filter, bool withoutWeeding) const {
  m_uncropped.CollectPathsAndImages(its.painted, OutputFilter::NoImages | filter);
  if (!withoutWeeding) return;
  for (CutObjects* const list : {&its.objects, &its.painted})
    std::erase_if(*list, [](const auto* each) { return ZR_IsWeeding(*each); });
}
