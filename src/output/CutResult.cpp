#include "output/CutResult.h"

#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "pathops/Crop.h"

std::size_t AlikeCuts::NumberOf(const CZR_VyrnObject& object) {
  const bool hasStroke = object.GetStrokeType().value != StrokeType::None;
  const Doing doing{m_nameTool(object), ZR_GetPlainCut(object.GetCutDrawType().value),
                    m_presets.Of(object.GetOwn(Attributes::CutPreset)),
                    m_byStrokes ? object.GetStrokeColor().value.GetRGBValue() << 1 | unsigned(hasStroke) : 0,
                    object.GetKind() == ObjectKind::Dash};
  return m_numbers.try_emplace(doing, m_numbers.size()).first->second;
}

CutResult::CutResult(const CutFilm& film) : m_objects(film.objects), m_shapes(film.objects) {
  if (film.asSeen) CutAsSeen(film);
  if (film.reach) Crop(*film.reach);
}

void CutResult::CutAsSeen(const CutFilm& film) {
  if (!film.byStrokes && !film.canBeMoved)
    m_hidesEdges = Replace(ZR_FindSeenShapes(m_objects, film.numberOf, film.others, film.isLetter).instead);
  m_shapes = m_objects;
  LinesOnOthers once = ZR_FindLinesOnOthers(m_objects, film.numberOf, film.oneLine,
                                            film.canBeMoved ? Sharing::Wholly : Sharing::AlsoInPart);
  m_stonesLeftOut = once.stones;
  m_leavesOutLines = Replace(std::move(once.instead));
}

// An outline that goes on beyond the edge stays open there.
void CutResult::Crop(const CZR_DoubleRect& reach) {
  constexpr double kRounding = 0.01;  // units: what lies on the edge is inside
  for (CZR_VyrnObject*& object : m_objects) {
    if (ZR_Inset(reach, -kRounding).Contains(object->GetRenderPathList(RenderFlags::All).GetCurveBounds())) continue;
    ObjectPtr part = ZR_Crop(*object, reach, false);
    if (part) ZR_TakePlaceOf(*object, *part);
    m_had.insert(object);
    if (part && m_made.contains(object)) m_made.insert(part.get());
    object = part.get();
    if (part) m_owned.push_back(std::move(part));
  }
  std::erase(m_objects, nullptr);
}

bool CutResult::Replace(std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead) {
  for (CZR_VyrnObject*& object : m_objects) {
    const auto its = instead.find(object);
    if (its == instead.end()) continue;
    m_had.insert(object);
    std::vector<CutPath> paths;
    object->Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
    for (const CutPath& each : paths) {
      if (each.path->IsClosed()) m_opened.push_back(each.path->Flatten({.step = 5}));
    }
    object = its->second.get();
    if (object) m_made.insert(object), m_owned.push_back(std::move(its->second));
  }
  std::erase(m_objects, nullptr);
  return !instead.empty();
}
