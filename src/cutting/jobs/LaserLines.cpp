#include "cutting/jobs/LaserLines.h"

#include "cutting/jobs/TileJobs.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/verbs/Arrange.h"

namespace Text {
constexpr TextId kLeaveOut{31212}, kBurntWeeding{31223};
}

constexpr std::string_view kBurntWeeding = "burnt weeding";  // a doubt

// A laser weeds nothing. Lines without any design are meant, though.
static std::optional<Remedied> JudgeBurntWeeding(CutObjects objects, const DoubtAnswers& answers) {
  const auto design = std::ranges::partition(objects, [](const CZR_VyrnObject* each) { return ZR_IsWeeding(*each); });
  if (design.empty() || design.begin() == objects.begin()) return std::nullopt;
  objects.erase(design.begin(), design.end());
  const Doubt doubt{kBurntWeeding.data(), CZR_String(Text::kBurntWeeding), Text::kLeaveOut, ZR_NameObjects(objects)};
  return Remedied{doubt, ZR_TakesRemedy(answers, doubt)};
}

bool LaserLines::LeavesOutAllWeeding() const {
  return weeding && weeding->isDone && weeding->doubt.name == kBurntWeeding;
}

// What it fills must stay closed where it leaves the mat. It cuts strokes, and none is seen along the edge of a clip: a
// portrait would fall out of its plate.
LaserLines::LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops) {
  strokes.AddCuttableObjects(&page);
  strokes.Process({.area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat()),
                   .smoothWelded = true,
                   .crop = crops,
                   .joinLetters = plan.asSeen,
                   .clipped = ClippedAs::Strokes});
  strokes.CollectPaths(job.objects, OutputFilter::NoImages | OutputFilter::NoOnlyPrinted);
  std::erase_if(job.objects, [](const CZR_VyrnObject* each) { return ZR_ListCutPaths({&each, 1}).empty(); });
  CutObjects wanted = job.objects;
  if (onlySelected) std::erase_if(wanted, [](const CZR_VyrnObject* object) { return !object->IsSelected(); });
  weeding = JudgeBurntWeeding(std::move(wanted), plan.answers);
  if (!weeding) weeding = ZR_LeaveOutStrayWeeding(job.objects, m_weedingLeft, plan.answers);
  m_uncropped.AddCuttableObjectsAndImages(&page);
  m_uncropped.Process({.smoothWelded = true, .crop = false, .clipped = ClippedAs::Pixels});
  if (onlySelected) {
    const auto sheet = std::make_shared<CZR_VyrnCutJob>(job);
    const std::optional<Remedied> all = JudgeBurntWeeding(job.objects, plan.answers);
    Paint(*sheet, OutputFilter::None, all && all->isDone);
    job.sheet = sheet;
  }
  Paint(job, onlySelected ? OutputFilter::OnlySelected : OutputFilter::None, LeavesOutAllWeeding());
  for (CutObjects* const list : {&job.objects, &job.painted})
    std::ranges::stable_sort(*list, {}, &CZR_VyrnObject::GetTreeOrder);
}

void LaserLines::Paint(CZR_VyrnCutJob& its, OutputFilter filter, bool withoutWeeding) const {
  m_uncropped.CollectPathsAndImages(its.painted, OutputFilter::NoImages | filter);
  if (!withoutWeeding) return;
  for (CutObjects* const list : {&its.objects, &its.painted})
    std::erase_if(*list, [](const auto* each) { return ZR_IsWeeding(*each); });
}
