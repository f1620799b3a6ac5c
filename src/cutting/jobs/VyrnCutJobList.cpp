#include "cutting/jobs/VyrnCutJobList.h"

#include <unordered_set>

#include "core/Expects.h"
#include "core/files/FreeName.h"
#include "cutting/jobs/PlacedBox.h"
#include "cutting/jobs/RunOn.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "output/PrintedPieces.h"
#include "pathops/Crop.h"

namespace Text {
constexpr TextId kLeaveOut{31212}, kBurntWeeding{31223}, kUnticked{31225}, kOtherValues{31240}, kAsLastTime{31241};
}

namespace {

constexpr OutputFilter kCut = OutputFilter::NoImages | OutputFilter::NoOnlyPrinted;
constexpr std::string_view kBurntWeeding = "burnt weeding";  // a doubt
constexpr double kRounding = 0.01;                           // units: what lies on the edge of the reach is in it

// Asking also settles what objects work out on demand, before a worker reads them.
std::vector<CutPath> PathsOf(std::span<const CZR_VyrnObject* const> objects) {
  std::vector<CutPath> paths;
  for (const CZR_VyrnObject* const object : objects) {
    object->Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
  }
  return paths;
}

bool HasNothingToCut(const CZR_VyrnObject* object) { return PathsOf({&object, 1}).empty(); }

// Of a printed sheet, what is selected on its page.
void SelectAlike(CZR_VyrnPage& page, CZR_VyrnPage& copy) {
  copy.GetRoot().Walk([&page](CZR_VyrnObject& object) {
    const CZR_VyrnObject* const its = page.FindObjectBySerial(object.GetId());
    object.SetSelected(its && its->IsSelected());
  });
}

// Not of the outlines: stones reach beyond them.
CZR_DoubleRect BoundsOf(const std::vector<CutPath>& paths) {
  return ZR_UniteBoxes(paths, [](const CutPath& each) { return each.path->GetCurveBounds(); });
}

// The outlines of those objects that others stand for by now.
void KeepOpened(const CutObjects& before, CZR_VyrnCutJob& job) {
  const std::unordered_set<const CZR_VyrnObject*> still(job.objects.begin(), job.objects.end());
  for (const CZR_VyrnObject* const object : before) {
    if (still.contains(object)) continue;
    for (const CutPath& each : PathsOf({&object, 1})) {
      if (each.path->IsClosed()) job.opened.push_back(each.path->Flatten({.step = 5}));
    }
  }
}

// A laser weeds nothing. Lines without any design are meant, though.
std::optional<Remedied> JudgeBurntWeeding(CutObjects objects, const DoubtAnswers& answers) {
  const auto design = std::ranges::partition(objects, [](const CZR_VyrnObject* each) { return ZR_IsWeeding(*each); });
  if (design.empty() || design.begin() == objects.begin()) return std::nullopt;
  objects.erase(design.begin(), design.end());
  const Doubt doubt{kBurntWeeding.data(), CZR_String(Text::kBurntWeeding), Text::kLeaveOut, ZR_NameObjects(objects)};
  return Remedied{doubt, ZR_TakesRemedy(answers, doubt)};
}

bool LeavesOutAllWeeding(const std::optional<Remedied>& weeding) {
  return weeding && weeding->isDone && weeding->doubt.name == kBurntWeeding;
}

// In CutPlan::materials.
CZR_String NameLayer(const CZR_VyrnCutter& cutter, long tool, const CZR_VyrnCutMaterialPreset& preset) {
  return ZR_FormatText("%s/%d/%s", cutter.GetPlanKey(), cutter.GetSettings().ToSlot(tool), preset.name);
}

bool IsUsers(const CZR_VyrnCutMaterialPreset& preset, const CZR_VyrnCutterSettings& settings) {
  const CZR_VyrnCutMaterialPreset* const its = settings.GetMaterialPresets().FindPreset(preset);
  return its && !its->locked && !its->custom && !preset.HasOwnValues();
}

struct Span {
  double from, to;
  double Length() const { return to - from; }
};

double MoveOnto(Span mat, Span held) {
  return std::max(std::min(std::floor(mat.to - held.to + kRounding), 0.), std::ceil(mat.from - held.from - kRounding));
}

// No model tells how far it reaches. A usual mat is its own, and so is one that the design has outgrown and that has no
// room for two tiles. Of a larger one, laid out for a whole banner, it surely reaches as much as the longest tile.
double MoveIntoReach(Span mat, Span held, double usualMat, double designLength, double longestTile, double origin) {
  const bool isOwn = mat.Length() <= usualMat || (designLength > mat.Length() && mat.Length() < 2 * longestTile);
  const bool isSplit = held.Length() < designLength - kRounding;
  const double room = isOwn ? mat.Length() : std::min(longestTile, mat.Length());
  const bool countsBack = origin > mat.from + kUnitsPerInch;
  const Span reach =
      countsBack ? Span{std::min(origin, mat.to) - room, std::min(origin, mat.to)} : Span{mat.from, mat.from + room};
  if (!isSplit || held.Length() > room + kRounding) return MoveOnto(mat, held);
  if (held.from >= reach.from - kRounding && held.to <= reach.to + kRounding) return 0;
  return countsBack ? std::floor(reach.to - held.to + kRounding) : std::ceil(reach.from - held.from - kRounding);
}

}  // namespace

const CZR_VyrnCutterSettingsToolData& CZR_VyrnCutJob::GetToolFor(const CZR_VyrnObject& object) const {
  const auto own = ownTools.find(object.GetTreeOrder());
  return own != ownTools.end() ? own->second : tools[hasTwoTools && object.GetTool().value == 1];
}

void CZR_VyrnCutJobList::PrepareFromDocument(CZR_VyrnPage& page) {
  // Who stops this must not cut what was prepared before: its objects go.
  colorGroups.SetObjects({}, true);
  materialGroups.SetObjects({}, true);
  m_source = &page;
  m_page = m_printed && m_printed->page ? m_printed->page.get() : &page;
  const DocumentMat& mat = page.GetDocument().GetMat();
  copies.SetMedia(mat.GetOrientedMatSize());
  m_jobs.clear();
  m_asSeen = {};
  m_once = {};

  m_page->NumberObjects();
  if (m_page != m_source) SelectAlike(page, *m_page);
  m_reach = ZR_ScaledBox(ZR_GetOrientedUsableArea(mat), kUnitsPerInch);
  m_ways = GetWays();
  m_prepared.Reset();
  m_prepared.AddCuttableObjects(m_page);
  m_prepared.Process({.area = ZR_GetOrientedUsableArea(mat),
                      .smoothWelded = true,
                      .crop = !m_splitsIntoTiles,
                      .joinLetters = plan.asSeen});
  CutObjects objects;
  m_beyond.clear();
  m_prepared.CollectPaths(objects, kCut);
  m_prepared.CollectBeyond(m_beyond, kCut);
  for (CutObjects* const list : {&objects, &m_beyond}) std::erase_if(*list, HasNothingToCut);
  m_made.clear();
  if (m_printed || plan.isPrinted) ZR_KeepPrinted(*m_page, objects, m_made, plan.outerIsSheet);
  m_weeding = ZR_LeaveOutStrayWeeding(objects, m_made, plan.answers);
  // Unless the user has another order.
  const bool innerFirst = plan.order.innerFirst && plan.order.sort < CZR_VyrnCutOrderOptions::BackToFront;
  materialGroups.SetObjects(objects, innerFirst, plan.layers);
  colorGroups.SetObjects(std::move(objects), innerFirst, plan.colors);
  m_unticked.reset();
  if (m_printed) TickPrinted();
}

// What is not ticked may have been left out of another job than this sheet, so the user is asked. All of it surely was.
void CZR_VyrnCutJobList::TickPrinted() {
  const bool byMaterial = plan.jobs.byMaterial, byColor = plan.jobs.byColor || !byMaterial;
  const CutObjects ofColors = colorGroups.CollectSelectedObjects();
  std::unordered_set<const CZR_VyrnObject*> ticked(ofColors.begin(), ofColors.end()), all;
  CutObjects left;
  for (const CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    for (const auto& [object, selected] : group.entries) {
      const bool isTicked = (!byMaterial || (group.selected && selected)) && (!byColor || ticked.contains(object));
      if (all.insert(object).second && !isTicked) left.push_back(object);
    }
  }
  if (!left.empty() && left.size() < all.size()) {
    const Doubt doubt{"unticked", ZR_FormatText(CZR_String(Text::kUnticked), left.size()), Text::kLeaveOut,
                      ZR_NameObjects(left)};
    m_unticked = {doubt, ZR_TakesRemedy(plan.answers, doubt)};
  }
  if (m_unticked && m_unticked->isDone) return;
  for (CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) group.SetSelected(true);
  for (CUT_COLOR_GROUP& group : colorGroups.groups) group.selected = true;
}

void CZR_VyrnCutJobList::SetPrinted(std::shared_ptr<const PrintedSheet> sheet) {
  if (sheet == m_printed || !m_page) return;
  KeepChoices();
  m_printed = std::move(sheet);
  PrepareFromDocument(*m_source);
}

// Nobody has chosen what is on a printed sheet, but with which tools it is cut.
void CZR_VyrnCutJobList::KeepChoices() {
  plan.colors = colorGroups.Describe(plan.colors, !m_printed);
  if (!m_printed) plan.layers = materialGroups.Describe(plan.layers);
}

void CZR_VyrnCutJobList::KeepToolsOfLayers(const CZR_VyrnCutter& cutter, const CZR_VyrnCutterSettings& settings) {
  for (const CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    if (!m_options.byMaterial || !group.selected || !IsUsers(group.preset, settings)) continue;
    plan.materials[NameLayer(cutter, group.tool, group.preset)] =
        group.lastTool.empty() ? settings.DescribeTool(settings.GetToolWith(group.tool, group.preset)) : group.lastTool;
  }
}

void CZR_VyrnCutJobList::ForgetToolsOfLayers(const CZR_VyrnCutter& cutter, const CZR_VyrnCutMaterialPreset& preset) {
  for (long slot = 0; slot < cutter.GetSettings().GetToolCount(); ++slot)
    plan.materials.erase(NameLayer(cutter, slot, preset));
}

CZR_String CZR_VyrnCutJobList::NamePresetsNotHere(const CZR_VyrnCutter& cutter) const {
  CZR_String names;
  for (const CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    const bool isCut = m_options.byMaterial && group.selected && !group.isImageGroup;
    const bool hasValues = !group.lastTool.empty() || group.preset.HasOwnValues() ||
                           cutter.GetSettings().GetMaterialPresets().FindPreset(group.preset);
    if (isCut && !hasValues) names += (names.empty() ? "" : ", ") + group.preset.name;
  }
  return names;
}

void CZR_VyrnCutJobList::TakeToolsOfLayers(const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  std::vector<CUT_MATERIAL_PRESET_GROUP*> unlike;
  CZR_String names, values;
  for (CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    const auto last = plan.materials.find(NameLayer(cutter, group.tool, group.preset));
    group.lastTool = last == plan.materials.end() ? CZR_String() : last->second;
    if (group.lastTool.empty() || !group.selected || !IsUsers(group.preset, settings)) continue;
    const CZR_VyrnCutterSettingsToolData tool = settings.GetToolWith(group.tool, group.preset);
    const CZR_String now = settings.DescribeTool(tool);
    if (now == settings.DescribeTool(settings.ParseTool(group.lastTool, tool))) continue;
    unlike.push_back(&group);
    names += (names.empty() ? "" : ", ") + group.preset.name;
    values += now + group.lastTool;
  }
  if (unlike.empty()) return;
  const Doubt doubt{"layers", ZR_FormatText(CZR_String(Text::kOtherValues), names), Text::kAsLastTime,
                    std::to_string(std::hash<std::string>()(values))};
  m_layers = {doubt, ZR_TakesRemedy(plan.answers, doubt)};
  for (CUT_MATERIAL_PRESET_GROUP* const group : unlike)
    if (!m_layers->isDone) group->lastTool.clear();
}

bool CZR_VyrnCutJobList::SetSplitsIntoTiles(bool splits) {
  if (std::exchange(m_splitsIntoTiles, splits) == splits || !m_page) return false;
  const CZR_VyrnObject* const all = &m_page->GetRoot();
  if (m_reach.Contains(BoundsOf(PathsOf({&all, 1})))) return false;
  KeepChoices();
  PrepareFromDocument(*m_source);
  return true;
}

CutObjects CZR_VyrnCutJobList::FindBeyond(const CZR_VyrnCutter& cutter) const {
  CutObjects objects = m_beyond;
  std::erase_if(objects, [&](const CZR_VyrnObject* object) {
    return !colorGroups.IsSelected(*object) || !IsWanted(*object, cutter);
  });
  return objects;
}

CutObjects CZR_VyrnCutJobList::FindCutOpen(const CZR_VyrnCutter& cutter) const {
  CutObjects objects = colorGroups.CollectSelectedObjects();
  std::erase_if(objects, [&](const CZR_VyrnObject* object) {
    return !m_prepared.IsCropped(object) || !IsWanted(*object, cutter);
  });
  return objects;
}

CutObjects CZR_VyrnCutJobList::FindNotCut(const CZR_VyrnCutter& cutter) const {
  CutObjects objects;
  if (cutter.GetBrand().IsLaser()) return objects;  // its jobs have others
  std::unordered_set<const CZR_VyrnObject*> taken;
  for (const CZR_VyrnCutJob& job : m_whole.empty() ? m_jobs : m_whole)
    taken.insert(job.objects.begin(), job.objects.end());
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    std::ranges::copy_if(color.objects, std::back_inserter(objects), [&](const CZR_VyrnObject* object) {
      return !m_asSeen.Had(object) && !m_once.Had(object) && taken.insert(object).second;
    });
  }
  return objects;
}

// Of a single tool, the user sees what it leaves to the next run; materials are ticked one by one.
CutObjects CZR_VyrnCutJobList::FindLeftOut(const CZR_VyrnCutter& cutter) const {
  if (cutter.GetSettings().GetToolCount() < 2 ||
      std::ranges::any_of(m_whole.empty() ? m_jobs : m_whole, &CZR_VyrnCutJob::isMaterialJob))
    return {};
  CutObjects objects = FindNotCut(cutter);
  std::erase_if(objects, [&](const CZR_VyrnObject* object) {
    return !colorGroups.IsSelected(*object) || !IsWanted(*object, cutter);
  });
  return objects;
}

std::size_t CZR_VyrnCutJobList::BuildJobs(const JobOptions& options, const CZR_VyrnCutter& cutter) {
  ZR_EXPECTS(m_source);
  m_jobs.clear();
  m_layers.reset();
  m_options = options;
  FindCutterReach(cutter);
  if (cutter.GetBrand().IsLaser()) {
    BuildEngraveJob(cutter);
  } else if (colorGroups.GetSelectedCount() > 0) {
    if (options.byMaterial) TakeToolsOfLayers(cutter);
    m_jobs = ZR_MakeJobs(colorGroups, materialGroups, cutter, options);
  }
  Finish(cutter);
  const auto isJoined = [&](const CZR_VyrnObject* object) {
    const bool isCut = !cutter.GetBrand().IsLaser() || object->GetStrokeType().value != StrokeType::None;
    return isCut && (m_prepared.IsJoined(object) || m_strokes.IsJoined(object));
  };
  m_joinsLetters = std::ranges::any_of(
      m_jobs, [&](const CZR_VyrnCutJob& job) { return std::ranges::any_of(job.objects, isJoined); });
  CutShapesAsSeen(cutter);
  CutLinesOnce(cutter);
  LetCutsRunOn(cutter);
  return m_jobs.size();
}

std::vector<Doubt> CZR_VyrnCutJobList::GetRemedied() const {
  std::vector<Doubt> doubts;
  for (const std::optional<Remedied>* const each : {&m_unticked, &m_weeding, &m_layers}) {
    if (*each) doubts.push_back((*each)->doubt);
  }
  return doubts;
}

bool CZR_VyrnCutJobList::TakeAnswers(const CZR_VyrnCutter& cutter) {
  const auto isChanged = [this](const std::optional<Remedied>& each) {
    return each && ZR_TakesRemedy(plan.answers, each->doubt) != each->isDone;
  };
  const std::optional<Remedied>* const all[] = {&m_unticked, &m_weeding, &m_layers};
  if (GetWays() == m_ways && std::ranges::none_of(all, [&](const auto* each) { return isChanged(*each); }))
    return false;
  KeepChoices();
  PrepareFromDocument(*m_source);
  BuildJobs(m_options, cutter);
  return true;
}

// A laser goes by strokes.
void CZR_VyrnCutJobList::CutShapesAsSeen(const CZR_VyrnCutter& cutter) {
  m_asSeen.Begin();
  if (!plan.asSeen || cutter.GetBrand().IsLaser()) return;
  CutObjects all;
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    all.insert(all.end(), color.objects.begin(), color.objects.end());
  }
  if (all != m_onSheets) m_asSeen = {}, m_once = {}, m_onSheets = std::move(all);
  const auto find = [this](const CutObjects& objects, const auto& groupOf, double) {
    const std::unordered_set<const CZR_VyrnObject*> its(objects.begin(), objects.end());
    CutObjects others = m_onSheets;
    std::erase_if(others, [&its](const CZR_VyrnObject* object) { return its.contains(object); });
    return ZR_FindSeenShapes(objects, groupOf, others,
                             [this](const CZR_VyrnObject& object) { return m_prepared.IsLetter(object); });
  };
  for (CZR_VyrnCutJob& job : m_jobs) {
    const CutObjects before = job.objects;
    m_asSeen.Apply(job, false, 0, find);
    KeepOpened(before, job);
  }
}

void CZR_VyrnCutJobList::CutLinesOnce(const CZR_VyrnCutter& cutter) {
  const double step = std::max(kOneLine, kUnitsPerInch / double(std::max(cutter.GetSettings().stepsPerInch.x, 1L)));
  m_once.Begin();
  m_stonesLeftOut = 0;
  m_shapes.clear();
  std::unordered_set<const CZR_VyrnObject*> met;  // several jobs may have it
  for (const CZR_VyrnCutJob& job : m_jobs) {
    std::ranges::copy_if(job.objects, std::back_inserter(m_shapes),
                         [&met](const CZR_VyrnObject* object) { return met.insert(object).second; });
  }
  if (!plan.asSeen) return;
  const auto find = [](const CutObjects& objects, const auto& groupOf, double distance) {
    return ZR_FindLinesOnOthers(objects, groupOf, distance, Sharing::AlsoInPart);
  };
  for (CZR_VyrnCutJob& job : m_jobs) {
    const CutObjects before = job.objects;
    m_stonesLeftOut += m_once.Apply(job, cutter.GetBrand().IsLaser(), step, find).stones;
    KeepOpened(before, job);
  }
}

void CZR_VyrnCutJobList::LetCutsRunOn(const CZR_VyrnCutter& cutter) {
  if (cutter.GetBrand().IsLaser()) return;
  const auto isRest = [this](const CZR_VyrnObject* object) { return m_asSeen.Has(object) || m_once.Has(object); };
  for (CZR_VyrnCutJob& job : m_jobs)
    std::ranges::move(ZR_LetCutsRunOn(job, cutter.GetSettings(), isRest), std::back_inserter(m_runOn));
}

bool CZR_VyrnCutJobList::TakesSelectionOnly(const CZR_VyrnCutter& cutter) const {
  return onlySelected && HasAny(cutter.GetTraits().flags, ModelFlags::CutSelectionBox);
}

bool CZR_VyrnCutJobList::IsWanted(const CZR_VyrnObject& object, const CZR_VyrnCutter& cutter) const {
  if (cutter.GetBrand().IsLaser() && LeavesOutAllWeeding(m_weeding) && ZR_IsWeeding(object)) return false;
  return object.IsSelected() || !TakesSelectionOnly(cutter);
}

// A laser needs no stop between its pens. What it fills must stay closed where it leaves the mat.
void CZR_VyrnCutJobList::BuildEngraveJob(const CZR_VyrnCutter& cutter) {
  if (!m_page) return;
  CZR_VyrnCutJob& job = m_jobs.emplace_back();
  m_once = {};  // its objects are made anew
  // It cuts strokes, and none is seen along the edge of a clip: a portrait would fall out of its plate.
  m_strokes.Reset();
  m_strokes.AddCuttableObjects(m_page);
  m_strokes.Process({.area = ZR_GetOrientedUsableArea(m_page->GetDocument().GetMat()),
                     .smoothWelded = true,
                     .crop = !m_splitsIntoTiles,
                     .joinLetters = plan.asSeen,
                     .clipped = ClippedAs::Strokes});
  m_strokes.CollectPaths(job.objects, kCut);
  std::erase_if(job.objects, HasNothingToCut);
  m_weedingStrokes.clear();
  CutObjects wanted = job.objects;
  if (TakesSelectionOnly(cutter))
    std::erase_if(wanted, [](const CZR_VyrnObject* object) { return !object->IsSelected(); });
  m_weeding = JudgeBurntWeeding(std::move(wanted), plan.answers);
  if (!m_weeding) m_weeding = ZR_LeaveOutStrayWeeding(job.objects, m_weedingStrokes, plan.answers);
  m_uncropped.Reset();
  m_uncropped.AddCuttableObjectsAndImages(m_page);
  m_uncropped.Process({.smoothWelded = true, .crop = false, .clipped = ClippedAs::Pixels});
  const auto paint = [this](CZR_VyrnCutJob& its, OutputFilter filter, const std::optional<Remedied>& weeding) {
    m_uncropped.CollectPathsAndImages(its.painted, OutputFilter::NoImages | filter);
    if (!LeavesOutAllWeeding(weeding)) return;
    for (CutObjects* const list : {&its.objects, &its.painted})
      std::erase_if(*list, [](const auto* each) { return ZR_IsWeeding(*each); });
  };
  if (TakesSelectionOnly(cutter)) {
    const auto sheet = std::make_shared<CZR_VyrnCutJob>(job);
    paint(*sheet, OutputFilter::None, JudgeBurntWeeding(job.objects, plan.answers));
    job.sheet = sheet;
  }
  paint(job, job.sheet ? OutputFilter::OnlySelected : OutputFilter::None, m_weeding);
  for (CutObjects* const list : {&job.objects, &job.painted})
    std::ranges::stable_sort(*list, {}, &CZR_VyrnObject::GetTreeOrder);
}

void CZR_VyrnCutJobList::BuildSingleJob(const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettingsToolData& tool = cutter.GetSettings().GetTool(0);
  m_jobs = {{.objects = colorGroups.CollectSelectedObjects(), .tools = {tool, tool}}};
  Finish(cutter);
}

void CZR_VyrnCutJobList::Finish(const CZR_VyrnCutter& cutter) {
  CutObjects all = colorGroups.CollectSelectedObjects();
  const auto isLeftOut = [&](const CZR_VyrnObject* object) { return !IsWanted(*object, cutter); };
  std::erase_if(all, isLeftOut);
  for (CZR_VyrnCutJob& job : m_jobs) {
    std::erase_if(job.objects, isLeftOut);
    if (job.isMaterialJob) all.insert(all.end(), job.objects.begin(), job.objects.end());  // ticked in another list
  }
  std::erase_if(m_jobs, [](const CZR_VyrnCutJob& job) { return job.objects.empty() && job.painted.empty(); });
  m_whole.clear();
  m_pieces.clear();
  m_runOn.clear();
  m_bounds = m_wholeBounds = m_sheetBounds = BoundsOf(PathsOf(all));
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    if (const auto paths = PathsOf(color.objects); !paths.empty()) m_sheetBounds.Include(BoundsOf(paths));
  }
  if (m_splitsIntoTiles) m_bounds = m_reach.Overlaps(m_bounds) ? ZR_Intersect(m_bounds, m_reach) : m_reach;
  copies.SetDesignSize(Point{m_bounds.Width(), m_bounds.Height()} * (1 / kUnitsPerInch));
}

void CZR_VyrnCutJobList::KeepMirror(const CZR_VyrnCutter& cutter) {
  plan.KeepMirror({m_source->GetNumber(), cutter.GetPlanKey(), plan.mirror});
}

// Cutters that come with a mat show it as their maker's; the mats of others only stand for the material.
static bool FeedsMat(const CZR_VyrnCutter& cutter) {
  const MatLook look = cutter.GetBrand().mat.look;
  const bool hasOwn = look != MatLook::Grey && look != MatLook::GreyWithoutArrow && look != MatLook::Nalbrook;
  return hasOwn && (cutter.GetSettings().useMat || !HasAny(cutter.GetTraits().flags2, ModelFlags2::MatBox));
}

// A laser's mat is its bed, and a Brother knows its own.
void CZR_VyrnCutJobList::FindCutterReach(const CZR_VyrnCutter& cutter) {
  m_cutter.reset();
  if (!m_page || cutter.GetBrand().IsLaser() || cutter.GetTraits().device == DeviceKind::Brother) return;
  const DocumentMat& mat = m_page->GetDocument().GetMat();
  const CutFrame frame = cutter.MakeFrame(mat);
  const Point origin = frame.FlipFromDevice({});
  m_cutter = {mat.GetOrientation() == DocumentMat::Horizontal,
              FeedsMat(cutter),
              {origin.x / frame.stepsPerInch.x * kUnitsPerInch, origin.y / frame.stepsPerInch.y * kUnitsPerInch}};
}

// The least that brings what the tile holds onto the mat, in whole units; of one that is too large, its top left
// corner. What is not ticked counts, too: it may be cut later, and has to fit. One that lies beside the carriage, or
// beyond the cutter's own mat, begins at its origin. A single tile is the page as it lies.
Point CZR_VyrnCutJobList::GetShift(const CZR_VyrnTilingData& tiling, const CZR_Rect& tile) const {
  constexpr double kUsualWidth = 12.1 * kUnitsPerInch, kUsualLength = 24.1 * kUnitsPerInch;
  if (tiling.tiles.size() < 2) return {};
  const CZR_DoubleRect held = ZR_Intersect<CZR_DoubleRect>(m_sheetBounds, tile);
  const Span matX{m_reach.left, m_reach.right}, matY{m_reach.top, m_reach.bottom};
  const Span x{held.left, held.right}, y{held.top, held.bottom};
  Point shift{MoveOnto(matX, x), MoveOnto(matY, y)};
  if (!m_cutter) return shift;
  const auto& [runsAlongY, feedsMat, origin] = *m_cutter;
  CZR_Point<long> longest;
  for (const CZR_VyrnTilingData_Tile& each : tiling.tiles) {
    const CZR_Rect area = tiling.GetCutRect(each);
    longest = {std::max(longest.x, area.Width()), std::max(longest.y, area.Height())};
  }
  const double usualX = runsAlongY ? kUsualLength : kUsualWidth, usualY = runsAlongY ? kUsualWidth : kUsualLength;
  if (feedsMat || !runsAlongY)
    shift.x = MoveIntoReach(matX, x, usualX, m_sheetBounds.Width(), double(longest.x), origin.x);
  if (feedsMat || runsAlongY)
    shift.y = MoveIntoReach(matY, y, usualY, m_sheetBounds.Height(), double(longest.y), origin.y);
  return shift;
}

std::optional<std::size_t> CZR_VyrnCutJobList::FindTileOutOfReach(const CZR_VyrnTilingData& tiling) const {
  for (std::size_t i = 0; m_splitsIntoTiles && i < tiling.tiles.size(); ++i) {
    const CZR_Rect tile = tiling.GetCutRect(tiling.tiles[i]);
    if (!tiling.tiles[i].active || !m_wholeBounds.Overlaps(tile)) continue;
    const CZR_DoubleRect held = ZR_MovedBox(ZR_Intersect<CZR_DoubleRect>(m_wholeBounds, tile), GetShift(tiling, tile));
    if (!ZR_Inset(m_reach, -kRounding).Contains(held)) return i;
  }
  return std::nullopt;
}

CZR_VyrnCutJob CZR_VyrnCutJobList::CropToTile(const CZR_VyrnCutJob& job, const CZR_Rect& tile, Point shift) {
  const CZR_DoubleRect area = tile, reach = ZR_MovedBox(ZR_Inset(m_reach, -kRounding), shift * -1);
  const auto x = long(shift.x), y = long(shift.y);
  CZR_VyrnCutJob cropped = job;
  cropped.tile = {tile.left + x, tile.top + y, tile.right + x, tile.bottom + y};
  cropped.tileShift = shift;
  cropped.objects.clear();
  for (std::vector<Point>& outline : cropped.opened) {
    for (Point& at : outline) at = at + shift;
  }
  std::erase_if(cropped.painted, [&](const CZR_VyrnObject* object) { return !area.Overlaps(object->GetBounds()); });
  bool hasDesign = false;
  for (CZR_VyrnObject* const object : job.objects) {
    const std::vector<CutPath> paths = PathsOf({&object, 1});
    const CZR_DoubleRect box = BoundsOf(paths);
    // The pieces of a printed sheet are never taken apart: nothing is cut between them.
    const bool isArea =
        !m_isPrinted && std::ranges::all_of(paths, [](const CutPath& each) { return each.path->IsClosed(); });
    if (area.Contains(box) && reach.Contains(box) && shift == Point{}) {
      cropped.objects.push_back(object);
      hasDesign = hasDesign || !ZR_IsForAllColors(*object);
      continue;
    }
    ObjectPtr piece = area.Overlaps(box) ? ZR_Crop(*object, area, isArea) : nullptr;
    if (piece && !reach.Contains(piece->GetBounds())) piece = ZR_Crop(*piece, reach, false);
    if (!piece) continue;
    if (shift != Point{}) piece->Transform(CZR_Matrix::Translation(shift.x, shift.y), TransformFlags::Store);
    piece->Walk([object](CZR_VyrnObject& each) { each.SetTreeOrder(object->GetTreeOrder()); });
    if (HasNothingToCut(piece.get())) continue;
    cropped.objects.push_back(m_pieces.emplace_back(std::move(piece)).get());
    hasDesign = hasDesign || !ZR_IsForAllColors(*object);
  }
  // Weeding lines and marks around nothing only cost material.
  if (!hasDesign && !std::ranges::all_of(job.objects, [](const auto* each) { return ZR_IsForAllColors(*each); }))
    cropped.objects.clear();
  return cropped;
}

void CZR_VyrnCutJobList::BuildJobsForPage(const CZR_VyrnPage& page, bool isPrinted) {
  const CZR_VyrnTilingData& tiling = page.tiling;
  const bool isSplit = !m_whole.empty();
  if (!m_splitsIntoTiles || tiling.tiles.empty() || (isSplit && m_isPrinted == isPrinted)) return;
  if (!isSplit) m_whole = std::move(m_jobs);
  m_isPrinted = isPrinted;
  m_jobs.clear();
  m_pieces.clear();
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    if (!tiling.tiles[i].active) continue;
    const CZR_Rect tile = isPrinted ? tiling.tiles[i].area : tiling.GetCutRect(tiling.tiles[i]);
    for (const CZR_VyrnCutJob& job : m_whole) {
      CZR_VyrnCutJob cropped = CropToTile(job, tile, isPrinted ? Point{} : GetShift(tiling, tile));
      cropped.name += ZR_FormatText(" Tile %d", i + 1);
      if (!cropped.objects.empty() || !cropped.painted.empty()) m_jobs.push_back(std::move(cropped));
    }
  }
}

std::size_t CZR_VyrnCutJobList::CountJobStops() const {
  std::size_t stops = 0;
  const CZR_VyrnCutJob* lastColor = nullptr;
  for (const CZR_VyrnCutJob& job : m_jobs) {
    stops += !job.isColorJob || job.tile || job.waitsForUser || !lastColor || lastColor->colorGroup != job.colorGroup;
    if (job.isColorJob) lastColor = &job;
  }
  return stops;
}

// The jobs of one colour, such as its pens and its cut, lie on one sheet.
CZR_DoubleRect CZR_VyrnCutJobList::GetJobBounds(const CZR_VyrnCutJob& job) const {
  if (job.isColorJob) {
    CutObjects sheet;
    for (const CZR_VyrnCutJob& each : m_jobs) {
      if (each.SharesSheet(job)) sheet.insert(sheet.end(), each.objects.begin(), each.objects.end());
    }
    return BoundsOf(PathsOf(sheet));
  }
  if (!job.tile) return m_bounds;
  return ZR_Intersect(ZR_Intersect<CZR_DoubleRect>(ZR_MovedBox(m_wholeBounds, job.tileShift), *job.tile), m_reach);
}

CZR_DoubleRect CZR_VyrnCutJobList::GetSheetBounds(const CZR_VyrnCutJob& job) const {
  if (!job.tile) return m_sheetBounds;
  return ZR_Intersect(ZR_Intersect<CZR_DoubleRect>(ZR_MovedBox(m_sheetBounds, job.tileShift), *job.tile), m_reach);
}

CZR_DoubleRect ZR_GetPlacedBox(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutJob& job, CutMode mode) {
  if (mode != CutMode::Wysiwyg) return jobs.GetJobBounds(job);
  return jobs.GetJobBounds({.tile = job.tile, .tileShift = job.tileShift});
}

Point ZR_GetMirrorMiddle(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter) {
  const CutMode mode = cutter.GetSettings().cutMode;
  const bool isAlone = mode != CutMode::Wysiwyg || jobs.copies.isOn;
  return (isAlone ? ZR_GetPlacedBox(jobs, job, mode) : jobs.GetSheetBounds(job)).Center();
}

CZR_Path CZR_VyrnCutJobList::GetJobFile(std::size_t index, const CZR_Path& path) const {
  if (m_jobs.size() < 2) return path;
  const CZR_String extension = path.GetExtension();
  return CZR_Path(path).ReplaceFilename(ZR_FormatText("%s_J%d%s%s%s", path.GetStem(), index + 1,
                                                      ZR_AsFileName(m_jobs[index].name), extension.empty() ? "" : ".",
                                                      extension));
}
