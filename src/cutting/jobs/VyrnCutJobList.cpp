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
constexpr TextId kLeaveOut{31212}, kUnticked{31225};
}

namespace {

constexpr OutputFilter kCut = OutputFilter::NoImages | OutputFilter::NoOnlyPrinted;

bool HasNothingToCut(const CZR_VyrnObject* object) { return ZR_ListCutPaths({&object, 1}).empty(); }

// Of a printed sheet, what is selected on its page.
void SelectAlike(CZR_VyrnPage& page, CZR_VyrnPage& copy) {
  copy.GetRoot().Walk([&page](CZR_VyrnObject& object) {
    const CZR_VyrnObject* const its = page.FindObjectBySerial(object.GetId());
    object.SetSelected(its && its->IsSelected());
  });
}

PlanKey KeyOf(const CZR_VyrnCutter& cutter, long tool, const CZR_VyrnCutMaterialPreset& preset) {
  return {cutter.GetPlanKey(), cutter.GetSettings().ToSlot(tool), preset.name};
}

bool IsUsers(const CZR_VyrnCutMaterialPreset& preset, const CZR_VyrnCutterSettings& settings) {
  const CZR_VyrnCutMaterialPreset* const its = settings.GetMaterialPresets().FindPreset(preset);
  return its && !its->locked && !its->custom && !preset.HasOwnValues();
}

}  // namespace

const CZR_VyrnCutterSettingsToolData& CZR_VyrnCutJob::GetToolFor(const CZR_VyrnObject& object) const {
  const auto own = ownTools.find(object.GetTreeOrder());
  return own != ownTools.end() ? own->second : tools[hasTwoTools && object.GetTool().value == 1];
}

CZR_String CZR_VyrnCutJob::NameToolFor(const CZR_VyrnObject& object) const {
  const CZR_VyrnCutterSettingsToolData& its = GetToolFor(object);
  for (const std::size_t i : {0, 1}) {
    if (&its == &tools[i]) return std::to_string(i + 1);
  }
  return CZR_VyrnCutterSettings::DescribeTool(its);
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
  m_results.clear();
  m_known.clear();

  m_page->NumberObjects();
  if (m_page != m_source) SelectAlike(page, *m_page);
  m_reach.mat = ZR_ScaledBox(ZR_GetOrientedUsableArea(mat), kUnitsPerInch);
  m_ways = GetWays();
  m_prepared.Reset();
  m_prepared.AddCuttableObjects(m_page);
  m_prepared.Process({.area = ZR_GetOrientedUsableArea(mat),
                      .smoothWelded = true,
                      .crop = !m_splitsIntoTiles,
                      .cropsLater = true,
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
    plan.materials[KeyOf(cutter, group.tool, group.preset)] =
        group.lastTool.empty() ? settings.DescribeTool(settings.GetToolWith(group.tool, group.preset)) : group.lastTool;
  }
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
  for (CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    const auto last = plan.materials.find(KeyOf(cutter, group.tool, group.preset));
    const bool isHere = cutter.GetSettings().GetMaterialPresets().FindPreset(group.preset);
    group.lastTool = isHere || last == plan.materials.end() ? CZR_String() : last->second;
  }
}

bool CZR_VyrnCutJobList::SetSplitsIntoTiles(bool splits) {
  if (std::exchange(m_splitsIntoTiles, splits) == splits || !m_page) return false;
  const CZR_VyrnObject* const all = &m_page->GetRoot();
  if (m_reach.mat.Contains(ZR_BoundsOfPaths(ZR_ListCutPaths({&all, 1})))) return false;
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
  const auto isReplaced = [this](const CZR_VyrnObject* object) {
    return std::ranges::any_of(m_results, [object](const auto& each) { return each->Had(object); });
  };
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    std::ranges::copy_if(color.objects, std::back_inserter(objects), [&](const CZR_VyrnObject* object) {
      return !isReplaced(object) && taken.insert(object).second;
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
  m_options = options;
  m_reach.carriage = m_page ? ZR_FindCarriage(cutter, m_page->GetDocument().GetMat()) : std::nullopt;
  m_laser.reset();
  if (cutter.GetBrand().IsLaser() && m_page) {
    m_known.clear();  // its objects are made anew
    m_laser = std::make_shared<const LaserLines>(*m_page, plan, TakesSelectionOnly(cutter), !m_splitsIntoTiles);
    m_weeding = m_laser->weeding;
    m_jobs = {m_laser->job};
  } else if (colorGroups.GetSelectedCount() > 0) {
    if (options.byMaterial) TakeToolsOfLayers(cutter);
    m_jobs = ZR_MakeJobs(colorGroups, materialGroups, cutter, options);
  }
  Finish(cutter);
  const auto isJoined = [&](const CZR_VyrnObject* object) {
    const bool isCut = !cutter.GetBrand().IsLaser() || object->GetStrokeType().value != StrokeType::None;
    return isCut && (m_prepared.IsJoined(object) || (m_laser && m_laser->strokes.IsJoined(object)));
  };
  m_joinsLetters = std::ranges::any_of(
      m_jobs, [&](const CZR_VyrnCutJob& job) { return std::ranges::any_of(job.objects, isJoined); });
  CutAsSeen(cutter);
  LetCutsRunOn(cutter);
  return m_jobs.size();
}

std::vector<Doubt> CZR_VyrnCutJobList::GetRemedied() const {
  std::vector<Doubt> doubts;
  for (const std::optional<Remedied>* const each : {&m_unticked, &m_weeding}) {
    if (*each) doubts.push_back((*each)->doubt);
  }
  return doubts;
}

bool CZR_VyrnCutJobList::TakeAnswers(const CZR_VyrnCutter& cutter) {
  const auto isChanged = [this](const std::optional<Remedied>& each) {
    return each && ZR_TakesRemedy(plan.answers, each->doubt) != each->isDone;
  };
  const std::optional<Remedied>* const all[] = {&m_unticked, &m_weeding};
  if (GetWays() == m_ways && std::ranges::none_of(all, [&](const auto* each) { return isChanged(*each); }))
    return false;
  KeepChoices();
  PrepareFromDocument(*m_source);
  BuildJobs(m_options, cutter);
  return true;
}

bool CZR_VyrnCutJobList::DoesAny(bool (CutResult::*does)() const) const {
  return std::ranges::any_of(m_results, [does](const auto& each) { return ((*each).*does)(); });
}

std::size_t CZR_VyrnCutJobList::CountStonesLeftOut() const {
  std::size_t count = 0;
  for (const auto& each : m_results) count += each->CountStonesLeftOut();
  return count;
}

// Each job lies on a film of its own.
void CZR_VyrnCutJobList::CutAsSeen(const CZR_VyrnCutter& cutter) {
  const bool isLaser = cutter.GetBrand().IsLaser();
  const double step = kUnitsPerInch / double(std::max(cutter.GetSettings().stepsPerInch.x, 1L));
  m_results.clear();
  m_shapes.clear();
  CutObjects all;
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    all.insert(all.end(), color.objects.begin(), color.objects.end());
  }
  std::unordered_set<const CZR_VyrnObject*> met;  // several jobs may have it
  const auto addShapes = [&](const CutObjects& shapes) {
    std::ranges::copy_if(shapes, std::back_inserter(m_shapes),
                         [&met](const CZR_VyrnObject* object) { return met.insert(object).second; });
  };
  for (CZR_VyrnCutJob& job : m_jobs) {
    AlikeCuts alike([&job](const CZR_VyrnObject& object) { return job.NameToolFor(object); }, isLaser);
    CutFilm film{.objects = job.objects,
                 .others = all,
                 .numberOf = [&](const CZR_VyrnObject& object) { return alike.NumberOf(object); },
                 .isLetter = [this](const CZR_VyrnObject& object) { return m_prepared.IsLetter(object); },
                 .asSeen = plan.asSeen,
                 .oneLine = std::max(kOneLine, step),
                 .byStrokes = isLaser};
    if (!m_laser && !m_splitsIntoTiles) film.reach = m_reach.mat;
    const std::unordered_set<const CZR_VyrnObject*> its(job.objects.begin(), job.objects.end());
    std::erase_if(film.others, [&its](const CZR_VyrnObject* object) { return its.contains(object); });
    CutKey key{film.oneLine, {}, film.others};
    for (const CZR_VyrnObject* const object : job.objects)
      std::get<1>(key).emplace_back(object, film.numberOf(*object));
    std::shared_ptr<const CutResult>& result = m_known[std::move(key)];
    if (!result) result = std::make_shared<const CutResult>(film);
    addShapes(result->GetShapes());
    job.objects = result->GetObjects();
    job.opened = result->GetOpened();
    m_results.push_back(result);
  }
}

void CZR_VyrnCutJobList::LetCutsRunOn(const CZR_VyrnCutter& cutter) {
  if (cutter.GetBrand().IsLaser()) return;
  const auto isRest = [this](const CZR_VyrnObject* object) {
    return std::ranges::any_of(m_results, [object](const auto& each) { return each->HasMade(object); });
  };
  for (CZR_VyrnCutJob& job : m_jobs)
    std::ranges::move(ZR_LetCutsRunOn(job, cutter.GetSettings(), isRest), std::back_inserter(m_runOn));
}

bool CZR_VyrnCutJobList::TakesSelectionOnly(const CZR_VyrnCutter& cutter) const {
  return onlySelected && HasAny(cutter.GetTraits().flags, ModelFlags::CutSelectionBox);
}

bool CZR_VyrnCutJobList::IsWanted(const CZR_VyrnObject& object, const CZR_VyrnCutter& cutter) const {
  if (m_laser && m_laser->LeavesOutAllWeeding() && ZR_IsWeeding(object)) return false;
  return object.IsSelected() || !TakesSelectionOnly(cutter);
}

void CZR_VyrnCutJobList::BuildSingleJob(const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettingsToolData& tool = cutter.GetSettings().GetTool(0);
  m_jobs = {{.objects = colorGroups.CollectSelectedObjects(), .tools = {tool, tool}}};
  Finish(cutter);
  CutAsSeen(cutter);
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
  m_bounds = m_reach.design = m_reach.sheet = ZR_BoundsOfPaths(ZR_ListCutPaths(all));
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    if (const auto paths = ZR_ListCutPaths(color.objects); !paths.empty())
      m_reach.sheet.Include(ZR_BoundsOfPaths(paths));
  }
  const auto inReach = [this](const CZR_DoubleRect& box) {
    return m_reach.mat.Overlaps(box) ? ZR_Intersect(box, m_reach.mat) : m_reach.mat;
  };
  m_bounds = inReach(m_bounds);
  if (!m_splitsIntoTiles) m_reach.design = m_bounds, m_reach.sheet = inReach(m_reach.sheet);
  copies.SetDesignSize(Point{m_bounds.Width(), m_bounds.Height()} * (1 / kUnitsPerInch));
}

void CZR_VyrnCutJobList::KeepMirror(const CZR_VyrnCutter& cutter) {
  plan.mirrors[{cutter.GetPlanKey(), m_source->GetNumber()}] = plan.mirror;
}

std::optional<std::size_t> CZR_VyrnCutJobList::FindTileOutOfReach(const CZR_VyrnTilingData& tiling) const {
  return m_splitsIntoTiles ? m_reach.FindTileBeyond(tiling) : std::nullopt;
}

void CZR_VyrnCutJobList::BuildJobsForPage(const CZR_VyrnPage& page, bool isPrinted) {
  const bool isSplit = !m_whole.empty();
  if (!m_splitsIntoTiles || page.tiling.tiles.empty() || (isSplit && m_isPrinted == isPrinted)) return;
  if (!isSplit) m_whole = std::move(m_jobs);
  m_isPrinted = isPrinted;
  TileJobs tiles = ZR_SplitIntoTiles(m_whole, page.tiling, m_reach, isPrinted);
  m_jobs = std::move(tiles.jobs);
  m_pieces = std::move(tiles.pieces);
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
    return ZR_BoundsOfPaths(ZR_ListCutPaths(sheet));
  }
  if (!job.tile) return m_bounds;
  return ZR_Intersect(ZR_Intersect<CZR_DoubleRect>(ZR_MovedBox(m_reach.design, job.tileShift), *job.tile), m_reach.mat);
}

CZR_DoubleRect CZR_VyrnCutJobList::GetSheetBounds(const CZR_VyrnCutJob& job) const {
  if (!job.tile) return m_reach.sheet;
  return ZR_Intersect(ZR_Intersect<CZR_DoubleRect>(ZR_MovedBox(m_reach.sheet, job.tileShift), *job.tile), m_reach.mat);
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
