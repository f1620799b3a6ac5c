#include "cutting/jobs/VyrnCutJobList.h"

#include <unordered_set>

#include "core/Expects.h"
#include "core/files/FreeName.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/CutLook.h"

namespace {

// Selects the same objects in the copy that was printed as on its page.
void SelectAlike(CZR_VyrnPage& page, CZR_VyrnPage& copy) {
  copy.GetRoot().Walk([&page](CZR_VyrnObject& object) {
    const CZR_VyrnObject* const original = page.FindObjectBySerial(object.GetId());
    object.SetSelected(original && original->IsSelected());
  });
}

PlanKey KeyOf(const CUT_MATERIAL_PRESET_GROUP& layer, const CZR_VyrnCutter& cutter) {
  return {cutter.GetPlanKey(), cutter.GetSettings().ToSlot(layer.tool), layer.preset.name};
}

// Whether the user has made the preset on this computer, so that others lack it.
bool IsUsers(const CZR_VyrnCutMaterialPreset& preset, const CZR_VyrnCutterSettings& settings) {
  const CZR_VyrnCutMaterialPreset* const listed = settings.GetMaterialPresets().FindPreset(preset);
  return listed && !listed->locked && !listed->custom && !preset.HasOwnValues();
}

bool IsEmpty(const CZR_VyrnCutJob& job) { return job.objects.empty() && job.painted.empty(); }

// Gives how far cuts run on at their ends, in units. Cutters without a setting for it lengthen closed outlines by
// themselves, but no open lines: these get the usual length.
double OvercutOf(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job, const CZR_VyrnCutterSettings& settings) {
  constexpr double kUsual = 0.04 * kUnitsPerInch;
  const CZR_VyrnCutterSettingsToolData& tool = job.GetToolFor(object);
  const bool isCut = ZR_GetPlainCut(object.GetOwn(Attributes::CutDrawType)) == CutDrawType::Cut;
  if (!isCut || tool.Draws() || object.GetKind() == ObjectKind::Dash) return 0;
  if (!HasAny(settings.GetTraits().flags, ModelFlags::OvercutBox)) return kUsual;
  return std::max(tool.overcut, 0.) / double(std::max(settings.stepsPerInch.x, 1L)) * kUnitsPerInch;
}

// Sorts the objects of other colors by when their films are laid: before the film of this job, or on it. Films are laid
// in the order in which they are cut. A color that is not ticked comes on no film, and counts as laid before. If the
// colors of lines decide, there is only one sheet.
void FindOtherFilms(const CZR_VyrnCutJob& job, const CUT_COLOR_GROUPS& colors, bool byStroke, CutFilm& film) {
  const std::unordered_set<const CZR_VyrnObject*> own(job.objects.begin(), job.objects.end());
  const bool areFilms = !byStroke && (job.isColorJob || !job.isMaterialJob);
  for (std::size_t i = 0; i < colors.groups.size(); ++i) {
    const CUT_COLOR_GROUP& color = colors.groups[i];
    const bool isLaid = areFilms && (!color.selected || (job.isColorJob && i < job.colorGroup));
    const bool isLater = areFilms && color.selected && job.isColorJob && i > job.colorGroup;
    CutObjects& where = isLaid ? film.laid : isLater ? film.later : film.others;
    std::ranges::copy_if(color.objects, std::back_inserter(where), [&](auto* object) { return !own.contains(object); });
  }
}

}  // namespace

const CZR_VyrnCutterSettingsToolData& CZR_VyrnCutJob::GetToolFor(const CZR_VyrnObject& object) const {
  const auto own = ownTools.find(object.GetTreeOrder());
  return own != ownTools.end() ? own->second : tools[hasTwoTools && object.GetTool().value == 1];
}

CZR_String CZR_VyrnCutJob::NameToolFor(const CZR_VyrnObject& object) const {
  const CZR_VyrnCutterSettingsToolData& taken = GetToolFor(object);
  for (const std::size_t i : {0, 1}) {
    if (&taken == &tools[i]) return std::to_string(i + 1);
  }
  return CZR_VyrnCutterSettings::DescribeTool(taken);
}

CZR_VyrnPage& CZR_VyrnCutJobList::GetPage() const {
  return m_printed && m_printed->page ? *m_printed->page : *m_source;
}

void CZR_VyrnCutJobList::PrepareFromDocument(CZR_VyrnPage& page) {
  // If the user cancels, nothing may be left to cut.
  colorGroups = {};
  materialGroups = {};
  m_jobs.clear();
  m_built = {};
  m_known.clear();
  m_knownDrawn.clear();
  m_laser.reset();
  m_sheet.reset();
  m_source = &page;

  CZR_VyrnPage& cut = GetPage();  // for a printed sheet, the copy that was kept when it was printed
  if (&cut != &page) SelectAlike(page, cut);
  CutSheet sheet(cut, plan, {.isPrinted = m_printed != nullptr, .crops = !m_splitsIntoTiles});
  materialGroups = {sheet.GetObjects(), plan};
  colorGroups = {sheet.GetObjects(), plan, AreFilms()};
  m_sheet.emplace(std::move(sheet));
  if (m_printed) TickPrinted();
}

// Objects that are not ticked are left out of a printed sheet, too. But if none of them is ticked, the ticks were made
// for another job, and all objects are cut.
void CZR_VyrnCutJobList::TickPrinted() {
  const bool byMaterial = plan.jobs.byMaterial, byColor = plan.jobs.byColor || !byMaterial;
  const CutObjects ofColors = colorGroups.CollectSelectedObjects();
  const std::unordered_set<const CZR_VyrnObject*> ticked(ofColors.begin(), ofColors.end());
  for (const CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    for (const auto& [object, selected] : group.entries) {
      if ((!byMaterial || (group.selected && selected)) && (!byColor || ticked.contains(object))) return;
    }
  }
  for (CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) group.SetSelected(true);
  for (CUT_COLOR_GROUP& group : colorGroups.groups) group.selected = true;
}

void CZR_VyrnCutJobList::GroupByStroke(bool byStroke) {
  if (!m_sheet || std::exchange(plan.byStroke, byStroke) == byStroke) return;
  plan.colors.clear();
  colorGroups = {m_sheet->GetObjects(), plan, AreFilms()};
}

void CZR_VyrnCutJobList::SetPrinted(std::shared_ptr<const PrintedSheet> sheet) {
  if (sheet == m_printed || !m_source) return;
  KeepChoices();
  m_printed = std::move(sheet);
  PrepareFromDocument(*m_source);
}

// On a printed sheet, the user has chosen the tools, but not what is ticked.
void CZR_VyrnCutJobList::KeepChoices() {
  plan.colors = colorGroups.Describe(plan.colors, !m_printed);
  if (!m_printed) plan.layers = materialGroups.Describe(plan.layers);
}

void CZR_VyrnCutJobList::KeepToolsOfLayers(const CZR_VyrnCutter& cutter, const CZR_VyrnCutterSettings& settings) {
  for (const CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    if (!m_built.options.byMaterial || !group.selected || !IsUsers(group.preset, settings)) continue;
    plan.materials[KeyOf(group, cutter)] = settings.DescribeTool(settings.GetToolWith(group.tool, group.preset));
  }
}

CZR_String CZR_VyrnCutJobList::NamePresetsNotHere(const CZR_VyrnCutter& cutter) const {
  CZR_String names;
  for (const CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    const bool isCut = m_built.options.byMaterial && group.selected && !group.isImageGroup;
    const bool hasValues = !group.lastTool.empty() || group.preset.HasOwnValues() ||
                           cutter.GetSettings().GetMaterialPresets().FindPreset(group.preset);
    if (isCut && !hasValues) names += (names.empty() ? "" : ", ") + group.preset.name;
  }
  return names;
}

void CZR_VyrnCutJobList::TakeToolsOfLayers(const CZR_VyrnCutter& cutter) {
  for (CUT_MATERIAL_PRESET_GROUP& group : materialGroups.groups) {
    const auto last = plan.materials.find(KeyOf(group, cutter));
    const bool isHere = cutter.GetSettings().GetMaterialPresets().FindPreset(group.preset);
    group.lastTool = isHere || last == plan.materials.end() ? CZR_String() : last->second;
  }
}

bool CZR_VyrnCutJobList::SetSplitsIntoTiles(bool splits) {
  if (std::exchange(m_splitsIntoTiles, splits) == splits || !m_sheet) return false;
  const CZR_VyrnObject* const all = &GetPage().GetRoot();
  if (m_sheet->GetReach().Contains(ZR_BoundsOfPaths(ZR_ListCutPaths({&all, 1})))) return false;
  KeepChoices();
  PrepareFromDocument(*m_source);
  return true;
}

CutObjects CZR_VyrnCutJobList::FindBeyond(const CZR_VyrnCutter& cutter) const {
  CutObjects objects = m_sheet ? m_sheet->GetBeyond() : CutObjects();
  std::erase_if(objects, [&](const CZR_VyrnObject* object) {
    return !colorGroups.IsSelected(*object) || !IsWanted(*object, cutter);
  });
  return objects;
}

CutObjects CZR_VyrnCutJobList::FindWanted(const CZR_VyrnCutter& cutter) const {
  CutObjects objects = colorGroups.CollectSelectedObjects();
  std::erase_if(objects, [&](const CZR_VyrnObject* object) { return !IsWanted(*object, cutter); });
  return objects;
}

CutObjects CZR_VyrnCutJobList::FindCutOpen(const CZR_VyrnCutter& cutter) const {
  CutObjects objects = FindWanted(cutter);
  std::erase_if(objects, [this](const CZR_VyrnObject* object) { return !m_sheet->Crosses(object); });
  return objects;
}

CutObjects CZR_VyrnCutJobList::FindNotCut(const CZR_VyrnCutter& cutter) const {
  CutObjects objects;
  if (cutter.GetBrand().IsLaser()) return objects;  // a laser's jobs have objects of their own
  std::unordered_set<const CZR_VyrnObject*> taken;
  for (const CZR_VyrnCutJob& job : m_built.jobs) taken.insert(job.objects.begin(), job.objects.end());
  const auto isReplaced = [this](const CZR_VyrnObject* object) {
    return std::ranges::any_of(m_built.films, [object](const auto& each) { return each->Had(object); });
  };
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    std::ranges::copy_if(color.objects, std::back_inserter(objects), [&](const CZR_VyrnObject* object) {
      return !isReplaced(object) && taken.insert(object).second;
    });
  }
  return objects;
}

std::size_t CZR_VyrnCutJobList::BuildJobs(const JobOptions& options, const CZR_VyrnCutter& cutter) {
  ZR_EXPECTS(m_source);
  colorGroups.SetFilms(options.byColor);
  return m_sheet ? Finish({.options = options, .jobs = MakeJobs(options, cutter)}, cutter) : 0;
}

void CZR_VyrnCutJobList::BuildSingleJob(const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettingsToolData& tool = cutter.GetSettings().GetTool(0);
  if (m_sheet) Finish({.jobs = {{.objects = colorGroups.CollectSelectedObjects(), .tools = {tool, tool}}}}, cutter);
}

std::size_t CZR_VyrnCutJobList::Finish(Built built, const CZR_VyrnCutter& cutter) {
  LeaveOutUnwanted(built.jobs, cutter);
  Measure(built, cutter);  // comes first, as films are cropped to the reach
  CutFilms(built, cutter);
  std::erase_if(built.jobs, IsEmpty);  // of a pen, say, whose lines are all hidden
  if (!cutter.GetBrand().IsLaser()) ZR_FindStops(built.jobs, cutter);
  built.laser = m_laser;
  m_built = std::move(built);
  m_jobs = m_built.jobs;
  return m_jobs.size();
}

std::vector<CZR_VyrnCutJob> CZR_VyrnCutJobList::MakeJobs(const JobOptions& options, const CZR_VyrnCutter& cutter) {
  if (!cutter.GetBrand().IsLaser()) {
    m_laser.reset();
    if (colorGroups.GetSelectedCount() == 0) return {};
    if (options.byMaterial) TakeToolsOfLayers(cutter);
    return ZR_MakeJobs(colorGroups, materialGroups, cutter, options);
  }
  const bool ofSelection = TakesSelectionOnly(cutter), crops = !m_splitsIntoTiles;
  if (!m_laser || !m_laser->IsOf(plan, ofSelection, crops)) {
    m_known.clear();  // the known films go by objects that are deleted here
    m_laser = std::make_shared<const LaserLines>(GetPage(), plan, ofSelection, crops);
  }
  return {m_laser->job};
}

bool CZR_VyrnCutJobList::TakeAnswers(const CZR_VyrnCutter& cutter) {
  if (m_sheet && m_sheet->IsOf(plan)) return false;
  const JobOptions options = m_built.options;
  KeepChoices();
  PrepareFromDocument(*m_source);
  BuildJobs(options, cutter);
  return true;
}

std::size_t CZR_VyrnCutJobList::Count(std::size_t (CutResult::*count)() const) const {
  std::size_t all = 0;
  for (const auto& each : m_built.films) all += ((*each).*count)();
  return all;
}

// Gives what is cut of a film: the result that is known already, if nothing has changed that decides it.
std::shared_ptr<const CutResult> CZR_VyrnCutJobList::CutFilmOnce(const CutFilm& film) {
  FilmKey key{film.oneLine, film.onlyOutside, {}, film.drawn, film.others, film.laid, film.later};
  for (const CZR_VyrnObject* const object : film.objects)
    key.objects.push_back({object, film.numberOf(*object), film.overcutOf ? film.overcutOf(*object) : 0});
  std::shared_ptr<const CutResult>& result = m_known[std::move(key)];
  if (!result) result = std::make_shared<const CutResult>(film);
  return result;
}

// Finds what is seen of all that pens draw, in whatever jobs: it is on one sheet. What has no tick hides lines, too;
// with "Selection only", what is not selected does not. Shapes that look like one are one piece only within a job, as
// the user may leave out any other.
std::shared_ptr<const SeenShapes> CZR_VyrnCutJobList::SeeDrawnOnce(std::span<const CZR_VyrnCutJob> jobs,
                                                                   const CZR_VyrnCutter& cutter) {
  std::unordered_map<const CZR_VyrnObject*, std::size_t> jobOf;
  for (std::size_t i = 0; i < jobs.size(); ++i) {
    for (const CZR_VyrnObject* const object : jobs[i].objects)
      if (ZR_IsDrawn(*object)) jobOf.emplace(object, i);
  }
  if (jobOf.empty()) return nullptr;
  AlikeCuts alike([&](const CZR_VyrnObject& object) {
    const std::size_t job = jobOf.at(&object);
    return std::to_string(job) + " " + jobs[job].NameToolFor(object);
  });
  const auto numberOf = [&](const CZR_VyrnObject& object) {
    return jobOf.contains(&object) ? alike.NumberOf(object) : kLeftOut;
  };
  CutObjects drawn;
  std::vector<FilmKey::Object> key;
  for (CZR_VyrnObject* const object : m_sheet->GetObjects()) {
    if (!ZR_IsDrawn(*object) || !IsWanted(*object, cutter)) continue;
    drawn.push_back(object);
    key.push_back({object, numberOf(*object), 0});
  }
  std::shared_ptr<const SeenShapes>& seen = m_knownDrawn[key];
  if (!seen) {
    const auto isLetter = [this](const CZR_VyrnObject& object) { return m_sheet->IsLetter(object); };
    seen = std::make_shared<const SeenShapes>(
        ZR_FindSeenShapes(drawn, numberOf, {}, isLetter, {}, {}, m_sheet->GetDrawnTogether()));
  }
  return seen;
}

// Works out what is cut of each job.
void CZR_VyrnCutJobList::CutFilms(Built& built, const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  const bool isLaser = cutter.GetBrand().IsLaser(), byStrokes = isLaser && !(m_laser && m_laser->CutsEdges());
  if (!isLaser && plan.asSeen) built.drawn = SeeDrawnOnce(built.jobs, cutter);
  std::unordered_set<const CZR_VyrnObject*> met;  // several jobs may have it
  for (CZR_VyrnCutJob& job : built.jobs) {
    AlikeCuts alike([&job](const CZR_VyrnObject& object) { return job.NameToolFor(object); }, isLaser);
    CutFilm film{.objects = job.objects,
                 .numberOf = [&](const CZR_VyrnObject& object) { return alike.NumberOf(object); },
                 .isLetter = [this](const CZR_VyrnObject& object) { return m_sheet->IsLetter(object); },
                 .together = m_sheet->GetDrawnTogether(),
                 .asSeen = plan.asSeen,
                 .isPrinted = plan.isPrinted || m_printed,
                 .perforatesFolds = ZR_PerforatesFolds(plan),
                 .drawingOf = [this](const CZR_VyrnObject& object) { return m_sheet->FindDrawing(object); },
                 .oneLine = std::max(kOneLine, kUnitsPerInch / double(std::max(settings.stepsPerInch.x, 1L))),
                 .byStrokes = byStrokes};
    if (!isLaser) {
      film.overcutOf = [&](const CZR_VyrnObject& object) { return OvercutOf(object, job, settings); };
      // By the blade, folds are found among cuts. A pen has none.
      film.nameBlade = [&job](const CZR_VyrnObject& object) {
        return job.GetToolFor(object).Draws() ? CZR_String() : job.NameToolFor(object);
      };
    }
    // Tiles end at the reach later, once they were moved. What goes by strokes has ended there already.
    if (!byStrokes && !m_splitsIntoTiles) film.reach = built.reach.mat;
    // Films that are laid on each other need all of their edges.
    const bool isOneSheet = !job.isColorJob || colorGroups.GetSelectedCount() < 2;
    if (!isLaser && film.asSeen && !film.isPrinted && isOneSheet) film.onlyOutside = ZR_CutsOnlyOutside(plan);
    if (!isLaser && film.onlyOutside != true) FindOtherFilms(job, colorGroups, plan.byStroke, film);
    const auto isDrawn = [](const CZR_VyrnObject* object) { return ZR_IsDrawn(*object); };
    if (std::ranges::any_of(job.objects, isDrawn)) film.drawn = built.drawn;
    const std::shared_ptr<const CutResult> result = CutFilmOnce(film);
    std::ranges::copy_if(result->GetShapes(), std::back_inserter(built.shapes),
                         [&met](const CZR_VyrnObject* object) { return met.insert(object).second; });
    job.objects = result->GetObjects();
    job.opened = result->GetOpened();
    built.films.push_back(result);
  }
}

bool CZR_VyrnCutJobList::TakesSelectionOnly(const CZR_VyrnCutter& cutter) const {
  return onlySelected && HasAny(cutter.GetTraits().flags, ModelFlags::CutSelectionBox);
}

bool CZR_VyrnCutJobList::IsWanted(const CZR_VyrnObject& object, const CZR_VyrnCutter& cutter) const {
  if (m_laser && m_laser->leavesOutWeeding && ZR_IsWeeding(object)) return false;
  return object.IsSelected() || !TakesSelectionOnly(cutter);
}

void CZR_VyrnCutJobList::LeaveOutUnwanted(std::vector<CZR_VyrnCutJob>& jobs, const CZR_VyrnCutter& cutter) const {
  for (CZR_VyrnCutJob& job : jobs)
    std::erase_if(job.objects, [&](const CZR_VyrnObject* object) { return !IsWanted(*object, cutter); });
  std::erase_if(jobs, IsEmpty);
}

void CZR_VyrnCutJobList::Measure(Built& built, const CZR_VyrnCutter& cutter) const {
  CutObjects all = FindWanted(cutter);
  for (const CZR_VyrnCutJob& job : built.jobs) {  // layers are ticked in another list
    if (job.isMaterialJob) all.insert(all.end(), job.objects.begin(), job.objects.end());
  }
  CutReach& reach = built.reach;
  reach.mat = m_sheet->GetReach();
  reach.carriage = ZR_FindCarriage(cutter, m_source->GetDocument().GetMat());
  built.bounds = reach.design = reach.sheet = ZR_BoundsOfPaths(ZR_ListCutPaths(all));
  for (const CUT_COLOR_GROUP& color : colorGroups.groups) {
    if (const auto paths = ZR_ListCutPaths(color.objects); !paths.empty()) reach.sheet.Include(ZR_BoundsOfPaths(paths));
  }
  // A box beyond the reach holds nothing that is cut. The whole mat stands for it, so that all boxes lie on the mat.
  const auto inReach = [&reach](const CZR_DoubleRect& box) {
    return reach.mat.Overlaps(box) ? ZR_Intersect(box, reach.mat) : reach.mat;
  };
  built.bounds = inReach(built.bounds);
  if (!m_splitsIntoTiles) {
    reach.design = built.bounds;
    reach.sheet = inReach(reach.sheet);
  }
}

void CZR_VyrnCutJobList::KeepMirror(const CZR_VyrnCutter& cutter) {
  plan.mirrors[{cutter.GetPlanKey(), m_source->GetNumber()}] = plan.mirror;
}

std::optional<std::size_t> CZR_VyrnCutJobList::FindTileOutOfReach(const CZR_VyrnTilingData& tiling) const {
  return m_splitsIntoTiles ? m_built.reach.FindTileBeyond(tiling) : std::nullopt;
}

void CZR_VyrnCutJobList::BuildJobsForPage(const CZR_VyrnPage& page, bool isPrinted) {
  if (!m_splitsIntoTiles || page.tiling.tiles.empty()) return;
  TileJobs tiles = ZR_SplitIntoTiles(m_built.jobs, page.tiling, m_built.reach, isPrinted);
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

std::optional<CZR_Color> CZR_VyrnCutJobList::GetFilm(const CZR_VyrnCutJob& job) const {
  const bool isFilm = job.isColorJob && AreFilms() && colorGroups.groups[job.colorGroup].kind == CUT_COLOR_GROUP::Solid;
  return isFilm ? std::optional(job.color) : std::nullopt;
}

CopyGrid CZR_VyrnCutJobList::GetCopies() const {
  const Point design = Point{m_built.bounds.Width(), m_built.bounds.Height()} * (1 / kUnitsPerInch);
  CopyGrid copies(plan.copies.value_or(PlannedCopies()), design, m_source->GetDocument().GetMat().GetOrientedMatSize());
  copies.isOn = copies.isOn && offersCopies && !m_printed;
  return copies;
}

CutMode CZR_VyrnCutJobList::GetCutMode(const CZR_VyrnCutter& cutter) const {
  return cutter.GetSettings().GetCutMode(plan.inTiles || plan.isPrinted || m_printed);
}

// Gives the part of a box that is cut with the job's tile, at the place where the tile is cut.
CZR_DoubleRect CZR_VyrnCutJobList::OnTileOf(const CZR_VyrnCutJob& job, const CZR_DoubleRect& box) const {
  const CZR_DoubleRect there = ZR_MovedBox(box, job.tileShift);
  return ZR_Intersect(ZR_Intersect<CZR_DoubleRect>(there, *job.tile), m_built.reach.mat);
}

CZR_DoubleRect CZR_VyrnCutJobList::GetPlacedBox(const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter) const {
  const auto isOther = [&job](const CZR_VyrnCutJob& each) { return each.colorGroup != job.colorGroup; };
  const bool isAlone = job.isColorJob && (job.tile || std::ranges::none_of(m_jobs, isOther));
  if (!isAlone || GetCutMode(cutter) == CutMode::Wysiwyg)
    return job.tile ? OnTileOf(job, m_built.reach.design) : m_built.bounds;
  CutObjects sheet;  // with the colour's other jobs, such as its pens
  for (const CZR_VyrnCutJob& each : m_jobs) {
    if (each.SharesSheet(job)) sheet.insert(sheet.end(), each.objects.begin(), each.objects.end());
  }
  return ZR_BoundsOfPaths(ZR_ListCutPaths(sheet));
}

Point CZR_VyrnCutJobList::GetMirrorMiddle(const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter) const {
  if (GetCutMode(cutter) != CutMode::Wysiwyg || GetCopies().isOn) return GetPlacedBox(job, cutter).Center();
  return (job.tile ? OnTileOf(job, m_built.reach.sheet) : m_built.reach.sheet).Center();
}

CZR_Path CZR_VyrnCutJobList::GetJobFile(std::size_t index, const CZR_Path& path) const {
  if (m_jobs.size() < 2) return path;
  const CZR_String extension = path.GetExtension();
  // The file may go onto a stick for the cutter, on which a name like "< Custom Cut Preset >" is not possible.
  CZR_String job = ZR_AsFileName(m_jobs[index].name);
  for (const char* const each : {"< ", " >", "<", ">", ":", "\"", "|", "?", "*", "\\"}) job.ReplaceAll(each, "");
  return CZR_Path(path).ReplaceFilename(
      ZR_FormatText("%s_J%d%s%s%s", path.GetStem(), index + 1, job, extension.empty() ? "" : ".", extension));
}
