#include "output/CutResult.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/LineEnds.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "output/FoldsCutThrough.h"
#include "output/Outside.h"
#include "output/Shading.h"
#include "output/StrayWeeding.h"
#include "output/ThickLines.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"

std::vector<CutPath> ZR_ListCutPaths(std::span<const CZR_VyrnObject* const> objects) {
  std::vector<CutPath> paths;
  for (const CZR_VyrnObject* const object : objects) {
    object->Walk([&paths](const CZR_VyrnObject& part) { ZR_CollectCutPaths(part, paths); });
  }
  return paths;
}

bool ZR_HoldsPoint(const CZR_VyrnObject& shape, Point units) {
  const CZR_DoubleRect& box = shape.GetBounds();
  const auto isAround = [&](const CutPath& cut) {
    const bool isFilled = cut.path->IsClosed() || shape.GetOwn(Attributes::FillsOpen);
    return isFilled && ZR_PolygonContains(cut.path->Flatten({.step = 2}), units);
  };
  if (!ZR_IsFinite(box) || !box.Contains(units)) return false;
  // By the even-odd rule: a point within two outlines lies in a hole.
  return std::ranges::count_if(ZR_ListCutPaths(std::array{&shape}), isAround) % 2 == 1;
}

CZR_DoubleRect ZR_BoundsOfPaths(const std::vector<CutPath>& paths) {
  return ZR_UniteBoxes(paths, [](const CutPath& cut) { return cut.path->GetCurveBounds(); });
}

std::size_t AlikeCuts::NumberOf(const CZR_VyrnObject& object) {
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  const auto same = std::ranges::find_if(m_presets, [&preset](const CutPresetPtr& known) {
    return known == preset || (known && preset && known->IsSame(*preset));
  });
  const std::size_t presetNumber = std::size_t(same - m_presets.begin());
  if (same == m_presets.end()) m_presets.push_back(preset);
  const Doing doing{.tool = m_nameTool(object),
                    .type = ZR_GetPlainCut(object.GetCutDrawType().value),
                    .preset = presetNumber,
                    .strokeColor = m_byStrokes ? object.GetStrokeColor().value.GetPacked() : 0,
                    .hasStroke = m_byStrokes && object.GetStrokeType().value != StrokeType::None,
                    .isDash = object.GetKind() == ObjectKind::Dash};
  return m_numbers.try_emplace(doing, m_numbers.size()).first->second;
}

bool CutSheet::IsOf(const CutPlan& plan) const {
  const auto getChoices = [](const CutPlan& from) {
    return std::tuple(from.asSeen, from.isPrinted, from.outerIsSheet, ZR_PerforatesFolds(from), ZR_CutsStripes(from),
                      ZR_PrintsHoles(from), ZR_CutsPrintedFolds(from), ZR_CutsPrintedLines(from), ZR_JoinsParts(from));
  };
  return getChoices(plan) == getChoices(m_plan);
}

CutSheet::CutSheet(const CZR_VyrnPage& page, const CutPlan& plan, const Wish& wish) : m_plan(plan) {
  // Objects that are made of others are told by the tree order that they take over. It is not saved, so the page counts
  // as unchanged.
  const_cast<CZR_VyrnPage&>(page).NumberObjects();
  const CZR_DoubleRect area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat());
  m_reach = ZR_ScaledBox(area, kUnitsPerInch);
  const bool isPrinted = plan.isPrinted || wish.isPrinted;
  m_prepared.AddCuttableObjects(&page);
  m_prepared.Process({.area = area,
                      .smoothWelded = true,
                      .crop = wish.crops && wish.byStrokes,
                      .stripes = ZR_CutsStripes(plan) && !wish.byStrokes && !isPrinted,
                      .joinLetters = plan.asSeen,
                      .clipped = wish.byStrokes ? ClippedAs::Strokes : ClippedAs::Pieces});
  constexpr OutputFilter kCut = OutputFilter::NoImages | OutputFilter::NoOnlyPrinted;
  m_prepared.CollectPaths(m_objects, kCut);
  std::erase_if(m_objects, [](const CZR_VyrnObject* object) { return ZR_ListCutPaths({&object, 1}).empty(); });
  if (plan.asSeen && !wish.byStrokes) ZR_LeaveOutCoveredEnds(m_objects, m_made);
  if (wish.crops && !wish.byStrokes) LeaveOutBeyond();
  if (isPrinted)
    m_printed = ZR_KeepPrinted(page, m_objects, m_made,
                               {.outerIsSheet = plan.outerIsSheet,
                                .printsHoles = ZR_PrintsHoles(plan),
                                .cutsFolds = ZR_CutsPrintedFolds(plan),
                                .cutsOwnLines = ZR_CutsPrintedLines(plan),
                                .joinsParts = ZR_JoinsParts(plan)});
  else if (plan.asSeen)
    FindDrawings(page);
  if (plan.asSeen) ZR_LeaveOutStrayWeeding(m_objects, m_made);
}

// Finds the drawings that came from files. Parts that the user, or the knife, has put into a folder of its own belong
// to none.
void CutSheet::FindDrawings(const CZR_VyrnPage& page) {
  page.GetRoot().Walk([this](const CZR_VyrnObject& object) {
    const CZR_VyrnObject* const folder = ZR_GetFolderAncestor(object);
    if (folder && ZR_IsFromFile(*folder)) m_drawings[object.GetTreeOrder()] = folder;
  });
}

DrawnTogether CutSheet::GetDrawnTogether() const {
  const auto drawingOf = [this](const CZR_VyrnObject& object) {
    const auto drawing = m_drawings.find(object.GetTreeOrder());
    return drawing == m_drawings.end() ? nullptr : drawing->second;
  };
  return {drawingOf, ZR_JoinsParts(m_plan)};
}

const CZR_VyrnObject* CutSheet::FindDrawing(const CZR_VyrnObject& object) const {
  const auto drawing = m_drawings.find(object.GetTreeOrder() / 2 * 2);  // a stripe has the odd number after its line's
  return drawing == m_drawings.end() ? nullptr : drawing->second;
}

void CutSheet::LeaveOutBeyond() {
  for (CZR_VyrnObject*& object : m_objects) {
    const std::optional<ObjectPtr> part = ZR_CropIfBeyond(*object, m_reach);
    if (part) m_crossing.insert(object);
    if (part && !*part) m_beyond.push_back(std::exchange(object, nullptr));
  }
  std::erase(m_objects, nullptr);
}

CutFilm CutSheet::MakeFilm() const {
  const auto nameTool = [](const CZR_VyrnObject& object) { return CZR_String(std::to_string(object.GetTool().value)); };
  const auto alike = std::make_shared<AlikeCuts>(nameTool);
  const bool onlyOutside = ZR_CutsOnlyOutside(m_plan) && m_plan.asSeen && !m_plan.isPrinted && !m_plan.jobs.byColor;
  return {.objects = m_objects,
          .numberOf = [alike](const CZR_VyrnObject& object) { return alike->NumberOf(object); },
          .nameBlade = nameTool,
          .isLetter = [this](const CZR_VyrnObject& object) { return IsLetter(object); },
          .together = GetDrawnTogether(),
          .reach = m_reach,
          .asSeen = m_plan.asSeen,
          .isPrinted = m_plan.isPrinted,
          .perforatesFolds = ZR_PerforatesFolds(m_plan),
          .onlyOutside = onlyOutside ? std::optional(true) : std::nullopt,
          .drawingOf = [this](const CZR_VyrnObject& object) { return FindDrawing(object); }};
}

// Gives those of the objects that a blade cuts.
static std::vector<CZR_VyrnObject*> ListCut(std::vector<CZR_VyrnObject*> objects, const CutFilm& film) {
  std::erase_if(objects, [&film](const CZR_VyrnObject* object) { return film.nameBlade(*object).empty(); });
  return objects;
}

CutResult::CutResult(const CutFilm& film) : m_objects(film.objects), m_shapes(film.objects) {
  if (film.onlyOutside == true) {
    Replace(ZR_FindShading(m_objects));
    LeaveOutInside(Outside(film.numberOf, film.drawingOf).Join(ListCut(m_objects, film)));
  }
  if (film.nameBlade) PerforateFolds(film);
  if (film.asSeen) CutAsSeen(film);
  if (film.onlyOutside == false)
    m_hasInside = Outside(film.numberOf, film.drawingOf).HasInside(ListCut(m_shapes, film));
  if (film.reach) Crop(*film.reach);
  if (film.overcutOf && !m_made.empty()) RunOn(film);
}

void CutResult::LeaveOutInside(Instead instead) {
  m_hasInside |= !instead.empty();
  Replace(std::move(instead));
}

void CutResult::PerforateFolds(const CutFilm& film) {
  // Lines on a printed piece are cut only if the user has asked for it. The piece would fall in two, so they are
  // perforated even if they look like its edge.
  Folds folds = ZR_PerforateFolds(m_objects, film.nameBlade, film.perforatesFolds.value_or(film.isPrinted));
  m_folds = folds.dashed.size() + folds.likeEdge;
  if (film.onlyOutside == true) {
    std::vector<CZR_VyrnObject*> others = ListCut(m_objects, film);
    std::erase_if(others, [&folds](const CZR_VyrnObject* object) { return folds.dashed.contains(object); });
    LeaveOutInside(Outside(film.numberOf, film.drawingOf).EndLines(others));
  }
  const bool hasUserSaidNo = film.perforatesFolds == false;
  if (!hasUserSaidNo) {
    m_foldsInDashes = folds.dashed.size();
    Replace(std::move(folds.dashed));
  }
  m_shapes = m_objects;
}

void CutResult::CutAsSeen(const CutFilm& film) {
  if (!film.byStrokes && !film.isPrinted) Replace(ZR_FindShading(m_objects));
  if (!film.byStrokes) {
    ObjectList here = m_objects;
    if (film.drawn) std::erase_if(here, [](const CZR_VyrnObject* object) { return ZR_IsDrawn(*object); });
    SeenShapes seen =
        ZR_FindSeenShapes(here, film.numberOf, film.others, film.isLetter, film.laid, film.later, film.together);
    m_touching = seen.touching;
    m_endsAt = std::move(seen.endsAt);
    Replace(std::move(seen.instead));
    if (film.drawn) Replace(std::shared_ptr<const Instead>(film.drawn, &film.drawn->instead));
  }
  m_shapes = m_objects;
  LinesOnOthers once = ZR_FindLinesOnOthers(m_objects, film.numberOf, film.oneLine,
                                            film.canBeMoved ? Sharing::Wholly : Sharing::AlsoInPart);
  m_stonesLeftOut = once.stones;
  Replace(std::move(once.instead));
}

// An outline that goes on beyond the edge stays open there.
void CutResult::Crop(const CZR_DoubleRect& reach) {
  for (CZR_VyrnObject*& object : m_objects) {
    std::optional<ObjectPtr> part = ZR_CropIfBeyond(*object, reach);
    if (!part) continue;
    m_had.insert(object);
    if (*part) ZR_TakePlaceOf(*object, **part);
    if (m_made.contains(object)) m_made.insert(part->get());
    object = m_owned.emplace_back(std::move(*part)).get();
  }
  std::erase(m_objects, nullptr);
}

// Has other objects cut in place of some, or nothing if there is none for them.
void CutResult::Replace(std::shared_ptr<const Instead> instead) {
  for (CZR_VyrnObject*& object : m_objects) {
    const auto other = instead->find(object);
    if (other == instead->end()) continue;
    m_had.insert(object);
    for (const CutPath& cut : ZR_ListCutPaths({&object, 1})) {
      constexpr double kMostPoints = 2e4;  // of a damaged drawing's outline, which may be miles long
      if (!cut.path->IsClosed()) continue;
      m_opened.push_back(cut.path->Flatten({.step = std::max(cut.path->GetLength() / kMostPoints, 5.)}));
    }
    object = other->second.get();
    if (object) m_made.insert(object);
  }
  std::erase(m_objects, nullptr);
  m_instead.push_back(std::move(instead));
}

// Lengthens cuts that end on another one, since that has the rest of the outline or hides it. A drag knife would leave
// the corner there uncut. They run on along the other cut, as far as closed outlines are cut past their start, so that
// no piece is cut into.
void CutResult::RunOn(const CutFilm& film) {
  std::map<std::size_t, std::vector<std::size_t>> alike;  // places in m_objects, by what is done with the objects
  for (std::size_t i = 0; i < m_objects.size(); ++i) alike[film.numberOf(*m_objects[i])].push_back(i);
  for (const auto& [number, objects] : alike) {
    std::vector<EndingLine> lines;  // of all these objects, one after another
    for (const std::size_t i : objects) {
      // What was made here may end on another cut; all else ends where it was drawn.
      const double overcut = m_made.contains(m_objects[i]) ? film.overcutOf(*m_objects[i]) : 0;
      for (const CutPath& cut : ZR_ListCutPaths(std::array{m_objects[i]})) lines.push_back({cut.path, overcut});
    }
    // For each of the lines the one that runs on; null: it stays as it is.
    std::vector<std::unique_ptr<CZR_VyrnPath>> longer = ZR_RunOnAlongOthers(lines, kOneLine);
    std::size_t firstOfObject = 0;
    for (const std::size_t i : objects) {
      const std::vector<CutPath> had = ZR_ListCutPaths(std::array{m_objects[i]});
      const auto longerOnes = std::span(longer).subspan(firstOfObject, had.size());
      firstOfObject += had.size();
      if (std::ranges::all_of(longerOnes, [](const auto& path) { return !path; })) continue;
      ObjectPtr& with = m_owned.emplace_back(ZR_NewShape());
      for (std::size_t k = 0; k < had.size(); ++k)
        with->GetPathList().AddPath(longerOnes[k] ? std::move(longerOnes[k]) : had[k].path->Clone());
      ZR_TakePlaceOf(*m_objects[i], *with);
      m_objects[i] = with.get();
    }
  }
}
