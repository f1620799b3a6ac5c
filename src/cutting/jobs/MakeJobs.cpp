#include "cutting/jobs/MakeJobs.h"

#include <map>
#include <unordered_set>

#include "core/color/ColorName.h"
#include "cutting/jobs/InnerFirst.h"
#include "cutting/models/VyrnPenManager.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"

namespace {

using Job = CZR_VyrnCutJob;
using Jobs = std::vector<Job>;
using Settings = CZR_VyrnCutterSettings;

bool IsDrawn(const CZR_VyrnObject* object) { return object->GetCutDrawType().value == CutDrawType::Draw; }
bool IsCut(const CZR_VyrnObject* object) {  // or scored
  using enum CutDrawType;
  const CutDrawType type = object->GetCutDrawType().value;
  return type != Draw && type != Creasing && type != None && type != Mixed;
}

bool IsForAllColors(const CZR_VyrnObject* object) { return ZR_IsForAllColors(*object); }

template <class Test>
CutObjects Extract(CutObjects& objects, Test test) {
  const auto taken = std::ranges::stable_partition(objects, std::not_fn(test));
  CutObjects extracted(taken.begin(), taken.end());
  objects.erase(taken.begin(), taken.end());
  return extracted;
}

void Append(CutObjects& to, const CutObjects& more) { to.insert(to.end(), more.begin(), more.end()); }

std::vector<CutObjects> ListObjects(const Jobs& jobs) {
  std::vector<CutObjects> lists;
  std::ranges::transform(jobs, std::back_inserter(lists), &Job::objects);
  return lists;
}

void RemoveEmptyJobs(Jobs& jobs) {
  std::erase_if(jobs, [](const Job& job) { return job.objects.empty(); });
}

bool IsMixed(const Settings& settings) { return HasAny(settings.GetTraits().flags2, ModelFlags2::MixedJobs); }

// True: a pen is put into the holder first, and then the blade.
bool ChangesTool(const Settings& settings, long slot) {
  const Settings::Tool& tool = settings.GetTool(slot);
  return tool.drawsFirst && !tool.Draws() && !IsMixed(settings);
}

// Makes the job of one tool. It gets the objects that are set for the tool's holder and pass the test.
template <class Test>
Job MakeToolJob(const Job& like, const CutObjects& objects, const Settings& settings, const Settings::Tool& tool,
                Test takes) {
  Job job = like;
  job.tool = tool.slot;
  job.tools.fill(tool);
  job.draws = tool.Draws();
  std::ranges::copy_if(objects, std::back_inserter(job.objects), [&](const CZR_VyrnObject* object) {
    return takes(object) && settings.ToSlot(object->GetTool().value) == tool.slot;
  });
  return job;
}

// Adds a job for each tool. A blade takes nothing that is drawn, and a pen nothing that is cut, unless it takes all
// lines.
void AddToolJobs(const Job& like, const CutObjects& objects, const Settings& settings, Jobs& jobs) {
  // Pens that the user changes for a blade come before all blades, as a piece cannot be drawn on once it is cut out.
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) {
    if (ChangesTool(settings, slot))
      jobs.push_back(MakeToolJob(like, objects, settings, settings.GetTool(slot, ToolKind::Draw), IsDrawn));
  }
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) {
    const Settings::Tool& tool = settings.GetTool(slot);
    const bool takesAll = tool.takesAllLines || (IsMixed(settings) && !tool.Draws());
    jobs.push_back(MakeToolJob(like, objects, settings, tool, [&](const CZR_VyrnObject* object) {
      return takesAll || !(tool.Draws() ? IsCut(object) : IsDrawn(object));
    }));
  }
}

// Leaves weeding lines in only one of the jobs for a sheet, so that they are cut once: in the last one that has other
// objects, too.
void WeedOnce(std::span<Job> jobs) {
  const Job* weeds = nullptr;
  for (const Job& job : jobs) {
    const auto weeding = std::ranges::count_if(job.objects, IsForAllColors);
    if (weeding > 0 && (!weeds || weeding < std::ssize(job.objects))) weeds = &job;
  }
  for (Job& job : jobs) {
    if (&job != weeds) std::erase_if(job.objects, IsForAllColors);
  }
}

// Adds a job for each material. `color`: the objects of the color that the jobs are for; null: all objects.
void AddMaterialJobs(const Job& like, const CutObjects* color, const CUT_MATERIAL_PRESET_GROUPS& materials,
                     const Settings& settings, Jobs& jobs) {
  const std::size_t first = jobs.size();
  std::unordered_set<const CZR_VyrnObject*> among;
  if (color) among.insert(color->begin(), color->end());
  for (const CUT_MATERIAL_PRESET_GROUP& group : materials.groups) {
    if (!group.selected) continue;
    const Settings::Tool usual = settings.GetToolWith(group.tool, group.preset);
    const Settings::Tool tool = group.lastTool.empty() ? usual : settings.ParseTool(group.lastTool, usual);
    Job& job = jobs.emplace_back(like);
    job.name += (color ? "_" : "") + (group.preset.name.empty() ? "< Default >" : group.preset.name);
    job.isMaterialJob = true;
    job.tool = tool.slot;
    job.tools = {tool, tool};
    job.draws = group.preset.type == ToolKind::Draw;
    for (const auto& [object, selected] : group.entries) {
      if (selected && (!color || among.contains(object))) job.objects.push_back(object);
    }
  }
  // A color is one sheet, whatever its materials. Without colors, each material is a sheet, and is weeded.
  if (color) WeedOnce(std::span(jobs).subspan(first));
}

// A black gradient and plain black are two films. Their names differ, so that the user can tell them apart when loading
// them, and so can their files.
CZR_String NameFilm(const CUT_COLOR_GROUP& group) {
  if (!group.gradient || group.gradient->GetStops().empty()) return " Color " + ZR_NameColor(group.color.GetPacked());
  return " Gradient from " + ZR_NameColor(group.gradient->GetStops()[0].m_color.GetPacked());
}

// Makes the jobs for each color that is cut, or for all colors at once: one for each material, or for each tool.
Jobs MakeFirstJobs(const CUT_COLOR_GROUPS& colors, const CUT_MATERIAL_PRESET_GROUPS& materials,
                   const Settings& settings, const JobOptions& options) {
  Jobs jobs;
  const auto add = [&](const Job& like, const CutObjects* color) {
    if (options.byMaterial) return AddMaterialJobs(like, color, materials, settings, jobs);
    AddToolJobs(like, color ? *color : colors.CollectSelectedObjects(), settings, jobs);
  };
  if (!options.byColor) add({}, nullptr);
  for (std::size_t i = 0; options.byColor && i < colors.groups.size(); ++i) {
    const CUT_COLOR_GROUP& group = colors.groups[i];
    if (!group.selected) continue;
    add({.name = NameFilm(group), .isColorJob = true, .colorGroup = i, .color = group.color}, &group.objects);
  }
  RemoveEmptyJobs(jobs);
  return jobs;
}

// Moves all that is cut into one job. Each layer keeps the values of its own preset there.
void GatherCuts(Jobs& jobs, bool pensFirst) {
  Job* first = nullptr;
  for (Job& job : jobs) {
    const CutObjects cut = Extract(job.objects, IsCut);
    if (!first && !cut.empty()) first = &job;
    if (!first) continue;
    Append(first->objects, cut);
    if (first == &job || !job.isMaterialJob) continue;
    for (const CZR_VyrnObject* const object : cut) {
      if (IsForAllColors(object)) continue;  // each layer has it
      object->Walk([&](const CZR_VyrnObject& each) { first->ownTools.emplace(each.GetTreeOrder(), job.tools[0]); });
    }
  }
  if (first && pensFirst) std::rotate(first, first + 1, std::to_address(jobs.end()));  // the cuts come last
  RemoveEmptyJobs(jobs);
}

PenPtr PenOf(const CZR_VyrnObject& object) {
  const PenPtr own = object.GetStrokeType().value == StrokeType::Pen ? object.GetStrokePen().value : nullptr;
  return own ? own : ZR_PenManager().FindNearestPen(object.GetStrokeColor().value);
}

// Makes a job for each pen, in front of the other jobs. They have the values for drawing, even if the holder was set
// for cutting: a pen has a force of its own, and no blade to turn.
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
      Job& penJob = byPen.try_emplace(pen ? pen->id : 0, like).first->second;
      penJob.pen = pen;
      penJob.objects.push_back(object);
    }
    for (auto& [id, penJob] : byPen) all.push_back(std::move(penJob));
  }
  RemoveEmptyJobs(jobs);
  std::ranges::move(jobs, std::back_inserter(all));
  jobs = std::move(all);
}

// Gives the key of a color's own values. They belong to the preset that other colors are cut with, since with another
// preset the color may need none. Adjusting that preset's values does not change the key, and neither does a computer
// that lacks the preset.
PlanKey KeyOf(const CZR_VyrnCutter& cutter, const Settings::Tool& usual) {
  const CZR_String& preset = usual.adjustedPreset.empty() ? usual.materialPreset : usual.adjustedPreset;
  return {cutter.GetPlanKey(), usual.slot, preset};
}

void TakeToolsOfColors(const CUT_COLOR_GROUPS& colors, const CZR_VyrnCutter& cutter, Jobs& jobs) {
  for (Job& job : jobs) {
    if (!job.isColorJob || job.isMaterialJob) continue;
    job.tools.fill(ZR_FindTool(colors.groups[job.colorGroup], cutter, job.tools[0]));
  }
}

Job Merge(Job first, Job second) {
  Append(first.objects, second.objects);
  first.tools[1] = second.tools[1];
  first.ownTools.merge(second.ownTools);
  first.hasTwoTools = true;
  first.draws = first.draws && second.draws;
  if (second.pen) first.pen = second.pen;
  return first;
}

// Orders the jobs of two holders on one sheet. Those of the second holder begin at `seconds`. Each holder's jobs keep
// their order. Two jobs become one, which needs no stop, unless this would cut out a piece on which something is still
// to be done, or the user must put a pen into both holders.
void Weave(Jobs& sheet, std::size_t seconds, bool merges, Jobs& woven) {
  std::optional<CutOutPieces> pieces;  // found only when they are needed
  // Whether a job must wait for one of those between `from` and `to`: it cuts where that one still has to draw.
  const auto waits = [&](std::size_t job, std::size_t from, std::size_t to) {
    for (; from < to; ++from) {
      if (!pieces) pieces.emplace(ListObjects(sheet));
      if ((sheet[from].draws && !sheet[job].draws) || pieces->HasOn(job, from)) return true;
    }
    return false;
  };
  std::size_t first = 0, second = seconds;
  while (first < seconds && second < sheet.size()) {
    const bool mayMerge = merges && !(sheet[first].pen && sheet[second].pen);
    if (mayMerge && !waits(first, second + 1, sheet.size()) && !waits(second, first + 1, seconds)) {
      woven.push_back(Merge(std::move(sheet[first++]), std::move(sheet[second++])));
    } else {
      const bool isSecondNext = waits(first, second, sheet.size()) && !waits(second, first, seconds);
      woven.push_back(std::move(sheet[isSecondNext ? second++ : first++]));
    }
  }
  std::move(sheet.begin() + std::ptrdiff_t(first), sheet.begin() + std::ptrdiff_t(seconds), std::back_inserter(woven));
  std::move(sheet.begin() + std::ptrdiff_t(second), sheet.end(), std::back_inserter(woven));
}

// Whether the cutter changes between its holders by itself. Plain HPGL has no command for it, and neither have KOV's
// cutters: there the user does it, between the jobs.
bool ChangesHolders(const CZR_VyrnCutter& cutter) {
  return cutter.GetSupport() != Support::PlainHpgl && cutter.GetTraits().device != DeviceKind::Kov;
}

// Orders the jobs of two holders sheet by sheet. Each color has a sheet of its own.
Jobs ShareSheets(Jobs firsts, Jobs seconds, bool merges) {
  std::map<std::size_t, std::pair<Jobs, std::size_t>> sheets;
  for (Job& job : firsts) sheets[job.colorGroup].first.push_back(std::move(job));
  for (auto& [color, sheet] : sheets) sheet.second = sheet.first.size();
  for (Job& job : seconds) sheets[job.colorGroup].first.push_back(std::move(job));
  Jobs all;
  for (auto& [color, sheet] : sheets) Weave(sheet.first, sheet.second, merges, all);
  return all;
}

}  // namespace

Settings::Tool ZR_FindTool(const CUT_COLOR_GROUP& color, const CZR_VyrnCutter& cutter, const Settings::Tool& usual) {
  const auto own = color.tools.find(KeyOf(cutter, usual));
  return own == color.tools.end() ? usual : cutter.GetSettings().ParseTool(own->second, usual);
}

void ZR_GiveTool(CUT_COLOR_GROUP& color, const CZR_VyrnCutter& cutter, const Settings::Tool& tool) {
  const Settings::Tool& usual = cutter.GetSettings().GetTool(tool.slot, tool.holder);
  if (tool == usual) {
    color.tools.erase(KeyOf(cutter, usual));
    return;
  }
  color.tools[KeyOf(cutter, usual)] = Settings::DescribeTool(tool);
}

Jobs ZR_MakeJobs(const CUT_COLOR_GROUPS& colors, const CUT_MATERIAL_PRESET_GROUPS& materials,
                 const CZR_VyrnCutter& cutter, const JobOptions& options) {
  const Settings& settings = cutter.GetSettings();
  Jobs jobs, seconds;  // of the first holder, and of the second one
  for (Job& job : MakeFirstJobs(colors, materials, settings, options)) {
    (job.tool == 1 ? seconds : jobs).push_back(std::move(job));
  }
  const bool gathers = !options.byColor && options.gathersCuts && settings.GetTraits().gathersCuts;
  for (Jobs* const ofHolder : {&jobs, &seconds}) {
    const bool takesPens = ofHolder == &jobs || settings.GetTraits().secondHolderTakesPens;
    if (gathers) GatherCuts(*ofHolder, options.pensFirst);
    if (settings.separatePens && takesPens) SeparatePens(*ofHolder, settings);
    TakeToolsOfColors(colors, cutter, *ofHolder);
  }
  jobs = ShareSheets(std::move(jobs), std::move(seconds), ChangesHolders(cutter));
  // Weeding lines, and the marks by which films are laid, were in every group: so a job may have them several times.
  for (Job& job : jobs) {
    std::unordered_set<const CZR_VyrnObject*> seen(job.objects.size());
    std::erase_if(job.objects, [&seen](const CZR_VyrnObject* object) { return !seen.insert(object).second; });
    std::ranges::stable_sort(job.objects, {}, &CZR_VyrnObject::GetTreeOrder);
  }
  return jobs;
}

// Pens that are put in just for one job are asked for even before the first job.
void ZR_FindStops(Jobs& jobs, const CZR_VyrnCutter& cutter) {
  const Settings& settings = cutter.GetSettings();
  std::map<long, ToolKind> inHolders;
  const Job* last = nullptr;
  for (Job& job : jobs) {
    for (const auto& tool : std::span(job.tools).first(job.hasTwoTools ? 2 : 1)) {
      const auto before = inHolders.insert({tool.slot, tool.holder}).first;
      job.waitsForUser |= std::exchange(before->second, tool.holder) != tool.holder;
      job.waitsForUser |= tool.Draws() && !job.isMaterialJob && ChangesTool(settings, tool.slot);
    }
    job.waitsForUser |= !ChangesHolders(cutter) && last && last->tool != job.tool;
    last = &job;
  }
}
