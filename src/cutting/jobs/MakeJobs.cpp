#include "cutting/jobs/MakeJobs.h"

#include <map>
#include <unordered_set>

#include "cutting/models/VyrnPenManager.h"
#include "document/objects/VyrnObject.h"

namespace {

using Job = CZR_VyrnCutJob;
using Jobs = std::vector<Job>;
using Settings = CZR_VyrnCutterSettings;

bool IsDrawn(const CZR_VyrnObject* object) { return object->GetCutDrawType().value == CutDrawType::Draw; }
bool IsCut(const CZR_VyrnObject* object) {
  return !IsDrawn(object) && object->GetCutDrawType().value <= CutDrawType::FlexCutKov;
}

template <class Test>
CutObjects Extract(CutObjects& objects, Test test) {
  const auto taken = std::ranges::stable_partition(objects, std::not_fn(test));
  CutObjects extracted(taken.begin(), taken.end());
  objects.erase(taken.begin(), taken.end());
  return extracted;
}

void Append(CutObjects& to, const CutObjects& more) { to.insert(to.end(), more.begin(), more.end()); }
void RemoveEmptyJobs(Jobs& jobs) {
  std::erase_if(jobs, [](const Job& job) { return job.objects.empty(); });
}

// With what each tool is set for: a blade takes nothing that is drawn, a pen nothing that is cut.
void AddToolJobs(const Job& like, const CutObjects& objects, const Settings& settings, Jobs& jobs) {
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) {
    const Settings::Tool& tool = settings.GetTool(slot);
    Job& job = jobs.emplace_back(like);
    job.tool = slot;
    job.tools = {tool, tool};
    job.draws = tool.Draws();
    std::ranges::copy_if(objects, std::back_inserter(job.objects), [&](const CZR_VyrnObject* object) {
      const bool fits = tool.takesAllLines || !(tool.Draws() ? IsCut(object) : IsDrawn(object));
      return fits && settings.ToSlot(object->GetTool().value) == slot;
    });
  }
}

// Among: null for all objects.
void AddMaterialJobs(const Job& like, const std::unordered_set<const CZR_VyrnObject*>* among,
                     const CUT_MATERIAL_PRESET_GROUPS& materials, const Settings& settings, Jobs& jobs) {
  for (const CUT_MATERIAL_PRESET_GROUP& group : materials.groups) {
    if (!group.selected) continue;
    const Settings::Tool tool = settings.GetToolWith(group.tool, group.preset);
    Job& job = jobs.emplace_back(like);
    job.name += (among ? "_" : "") + (group.preset.name.empty() ? "< Default >" : group.preset.name);
    job.isMaterialJob = true;
    job.tool = tool.slot;
    job.tools = {tool, tool};
    job.draws = group.preset.type == ToolKind::Draw;
    for (const auto& [object, selected] : group.entries) {
      if (selected && (!among || among->contains(object))) job.objects.push_back(object);
    }
  }
}

Jobs MakeFirstJobs(const CUT_COLOR_GROUPS& colors, const CUT_MATERIAL_PRESET_GROUPS& materials,
                   const Settings& settings, const JobOptions& options) {
  Jobs jobs;
  if (!options.byColor && options.byMaterial) AddMaterialJobs({}, nullptr, materials, settings, jobs);
  if (!options.byColor && !options.byMaterial) AddToolJobs({}, colors.CollectSelectedObjects(), settings, jobs);
  for (std::size_t i = 0; options.byColor && i < colors.groups.size(); ++i) {
    const CUT_COLOR_GROUP& group = colors.groups[i];
    if (!group.selected) continue;
    const ZR_RGBA rgb(group.color.GetRGBValue());
    const Job like{.name = ZR_FormatText(" Color #%02X%02X%02X", rgb.red, rgb.green, rgb.blue),
                   .isColorJob = true,
                   .colorGroup = i,
                   .color = group.color};
    if (options.byMaterial) {
      const std::unordered_set<const CZR_VyrnObject*> among(group.objects.begin(), group.objects.end());
      AddMaterialJobs(like, &among, materials, settings, jobs);
    } else {
      AddToolJobs(like, group.objects, settings, jobs);
    }
  }
  RemoveEmptyJobs(jobs);
  return jobs;
}

void GatherCuts(Jobs& jobs, bool pensFirst) {
  Job* first = nullptr;
  for (Job& job : jobs) {
    const CutObjects cut = Extract(job.objects, IsCut);
    if (!first && !cut.empty()) first = &job;
    if (first) Append(first->objects, cut);
  }
  if (first && pensFirst) std::rotate(first, first + 1, std::to_address(jobs.end()));
  RemoveEmptyJobs(jobs);
}

PenPtr PenOf(const CZR_VyrnObject& object) {
  const PenPtr own = object.GetStrokeType().value == StrokeType::Pen ? object.GetStrokePen().value : nullptr;
  return own ? own : ZR_PenManager().FindNearestPen(object.GetStrokeColor().value);
}

// In front of the others. Whatever the holder was set for, a pen draws: with a force of its own, and no blade to turn.
void SeparatePens(Jobs& jobs, const Settings& settings) {
  Jobs all;
  for (Job& job : jobs) {
    const CutObjects drawn = Extract(job.objects, IsDrawn);
    Job like = job;
    like.objects.clear();
    if (!job.isMaterialJob) like.tools.fill(settings.GetTool(job.tool, CZR_VyrnCutMaterialPreset::Draw));
    like.draws = true;
    std::map<std::int64_t, Job> byPen;
    for (CZR_VyrnObject* const object : drawn) {
      const PenPtr pen = PenOf(*object);
      Job& its = byPen.try_emplace(pen ? pen->id : 0, like).first->second;
      its.pen = pen;
      its.objects.push_back(object);
    }
    for (auto& [id, its] : byPen) all.push_back(std::move(its));
  }
  RemoveEmptyJobs(jobs);
  std::ranges::move(jobs, std::back_inserter(all));
  jobs = std::move(all);
}

// Both tools work without a stop between them: on one colour, else job by job.
void MergeToolPairs(Jobs& firsts, Jobs& seconds, bool byColor) {
  for (std::size_t i = 0; i < firsts.size(); ++i) {
    Job& first = firsts[i];
    const auto isPartner = [&](const Job& job) {
      return !job.objects.empty() && (!byColor || job.colorGroup == first.colorGroup);
    };
    const auto second = std::ranges::find_if(seconds, isPartner);
    if (second == seconds.end()) continue;
    Append(first.objects, std::exchange(second->objects, {}));
    first.tools[1] = second->tools[1];
    first.hasTwoTools = true;
    if (!byColor && second->pen) first.pen = second->pen;
  }
  RemoveEmptyJobs(seconds);
}

}  // namespace

Jobs ZR_MakeJobs(const CUT_COLOR_GROUPS& colors, const CUT_MATERIAL_PRESET_GROUPS& materials,
                 const CZR_VyrnCutter& cutter, const JobOptions& options) {
  const Settings& settings = cutter.GetSettings();
  Jobs jobs, seconds;
  for (Job& job : MakeFirstJobs(colors, materials, settings, options)) {
    (job.tool == 1 ? seconds : jobs).push_back(std::move(job));
  }
  if (!options.byColor && options.gathersCuts && settings.GetTraits().gathersCuts) {
    GatherCuts(jobs, options.pensFirst);
    GatherCuts(seconds, options.pensFirst);
  }
  if (settings.separatePens) {
    SeparatePens(jobs, settings);
    if (settings.GetTraits().secondHolderTakesPens) SeparatePens(seconds, settings);
  }
  // Plain HPGL cannot change holders: the user must, between the jobs.
  if (cutter.GetSupport() != Support::PlainHpgl) MergeToolPairs(jobs, seconds, options.byColor);
  // Nothing is drawn on pieces that have been cut out.
  const auto cutting = std::ranges::stable_partition(seconds, &Job::draws);
  jobs.insert(jobs.begin(), std::move_iterator(seconds.begin()), std::move_iterator(cutting.begin()));
  std::ranges::move(cutting, std::back_inserter(jobs));

  for (Job& job : jobs) {  // keys come once from each group
    std::unordered_set<const CZR_VyrnObject*> seen(job.objects.size());
    std::erase_if(job.objects, [&seen](const CZR_VyrnObject* object) { return !seen.insert(object).second; });
    std::ranges::stable_sort(job.objects, {}, &CZR_VyrnObject::GetTreeOrder);
  }
  std::ranges::stable_sort(jobs, {}, &Job::colorGroup);
  return jobs;
}
