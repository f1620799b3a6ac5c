#include "output/OnPrint.h"

#include <map>
#include <unordered_map>

#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"

namespace {

// Within rounding.
bool IsSameBox(const CZR_DoubleRect& a, const CZR_DoubleRect& b) {
  const auto isNear = [](double one, double other) { return std::abs(one - other) < 0.01; };
  return isNear(a.left, b.left) && isNear(a.top, b.top) && isNear(a.right, b.right) && isNear(a.bottom, b.bottom);
}

struct Contour {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
  std::vector<Point> polygon{};  // made when something lies in its box
};

// The closed lines of some objects.
class Contours {
 public:
  template <class Test>
  Contours(const std::vector<CZR_VyrnObject*>& objects, Test test) {
    for (const CZR_VyrnObject* const object : objects) {
      if (!test(*object)) continue;
      std::vector<CutPath> paths;
      object->GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutPrint
          ? object->GetRenderPathList(RenderFlags::All).AddPathsTo(paths, false)
          : ZR_CollectCutPaths(*object, paths);
      for (const CutPath& each : paths) {
        if (!each.path->IsClosed() || !ZR_IsFinite(each.path->GetCurveBounds())) continue;
        m_contours.push_back({object, each.path});
        m_boxes.push_back(each.path->GetCurveBounds());
      }
    }
    m_tree.emplace(m_boxes);
  }

  bool IsEmpty() const { return m_contours.empty(); }

  // Those that go around all of the object.
  std::vector<const Contour*> FindAround(const CZR_VyrnObject& object) {
    std::vector<CutPath> paths;
    ZR_CollectCutPaths(object, paths);
    std::vector<const Contour*> around;
    for (const std::size_t place : m_tree->FindOverlapping(object.GetBounds())) {
      if (std::ranges::all_of(paths, [&](const CutPath& each) { return Holds(place, *each.path); }))
        around.push_back(&m_contours[place]);
    }
    return around;
  }
  bool HasOneAlong(const CZR_VyrnObject& object) const {
    return std::ranges::any_of(m_tree->FindOverlapping(object.GetBounds()),
                               [&](std::size_t place) { return IsSameBox(m_boxes[place], object.GetBounds()); });
  }

 private:
  bool Holds(std::size_t place, const CZR_VyrnPath& path) {
    if (!m_boxes[place].Contains(path.GetCurveBounds())) return false;
    Contour& contour = m_contours[place];
    if (contour.polygon.empty()) contour.polygon = contour.path->Flatten({.step = 2});
    return ZR_PolygonContains(contour.polygon, path.Flatten({.step = 5}));
  }

  std::vector<Contour> m_contours;
  std::vector<CZR_DoubleRect> m_boxes;
  std::optional<BoxTree> m_tree;
};

// Not in a hole of the print, nor hidden by it, nor along its edge: that is where it is cut out.
bool LiesOn(Contours& prints, const CZR_VyrnObject& object) {
  if (prints.HasOneAlong(object)) return false;
  std::map<const CZR_VyrnObject*, int> around;
  for (const Contour* const contour : prints.FindAround(object)) ++around[contour->object];
  return std::ranges::any_of(around, [&object](const auto& each) {
    const auto& [print, count] = each;
    return count % 2 == 1 && (print->GetTreeOrder() < object.GetTreeOrder() || !ZR_HasVisibleFill(*print));
  });
}

// Neither itself nor a copy of it counts.
bool LiesInside(Contours& cuts, const CZR_VyrnObject& object) {
  return std::ranges::any_of(cuts.FindAround(object), [&object](const Contour* contour) {
    return !IsSameBox(contour->path->GetCurveBounds(), object.GetBounds());
  });
}

// Who has given it a preset, or another tool, means it to be cut, as the inner lines of a sheet of stickers are. So
// does who has given it no look: there is nothing to print.
bool IsPlain(const CZR_VyrnObject& object) {
  return object.GetCutDrawType().value == CutDrawType::Cut && !object.GetCutPreset().value &&
         object.GetTool().value == 0 && (ZR_HasVisibleFill(object) || ZR_HasVisibleStroke(object));
}

bool IsCutAroundPrint(const CZR_VyrnObject& object) {
  return object.GetCutDrawType().value == CutDrawType::PrintCutCut;
}

bool IsCut(const CZR_VyrnObject& object) {
  return object.GetCutDrawType().value == CutDrawType::Cut || IsCutAroundPrint(object);
}

// The places of letters, with those of their texts.
std::unordered_map<std::int64_t, std::int64_t> FindTexts(const CZR_VyrnPage& page) {
  std::unordered_map<std::int64_t, std::int64_t> texts;
  page.GetRoot().Walk([&texts](const CZR_VyrnObject& object) {
    if (!object.IsText()) return true;
    object.Walk([&](const CZR_VyrnObject& each) { texts[each.GetTreeOrder()] = object.GetTreeOrder(); });
    return false;
  });
  return texts;
}

}  // namespace

OnPrint ZR_FindOnPrint(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects,
                       const std::vector<CZR_VyrnObject*>& printed,
                       const std::unordered_set<std::int64_t>& aroundPictures) {
  OnPrint found;
  Contours aroundPrint(objects, [&aroundPictures](const CZR_VyrnObject& object) {
    return IsCutAroundPrint(object) || aroundPictures.contains(object.GetTreeOrder());
  });
  Contours prints(printed, [](const CZR_VyrnObject&) { return true; });
  if (aroundPrint.IsEmpty() && prints.IsEmpty()) return found;
  Contours cuts(objects, [&prints](const CZR_VyrnObject& object) { return !prints.IsEmpty() && IsCut(object); });
  const std::unordered_map<std::int64_t, std::int64_t> texts = FindTexts(page);
  const auto placeOf = [&texts](const CZR_VyrnObject& object) {
    const auto text = texts.find(object.GetTreeOrder());
    return text == texts.end() ? object.GetTreeOrder() : text->second;
  };
  std::vector<const CZR_VyrnObject*> plain;
  for (const CZR_VyrnObject* const object : objects) {
    if (!IsPlain(*object) || !ZR_IsFinite(object->GetBounds())) continue;
    plain.push_back(object);
    if (found.places.contains(placeOf(*object))) continue;
    const bool isInside = aroundPictures.contains(object->GetTreeOrder()) ? LiesInside(aroundPrint, *object)
                                                                          : !aroundPrint.FindAround(*object).empty();
    if (isInside || (LiesOn(prints, *object) && LiesInside(cuts, *object))) found.places.insert(placeOf(*object));
  }
  std::ranges::copy_if(plain, std::back_inserter(found.objects),
                       [&](const CZR_VyrnObject* object) { return found.places.contains(placeOf(*object)); });
  return found;
}

OnPrint ZR_FindLabelsInCuts(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects) {
  OnPrint found;
  const std::unordered_map<std::int64_t, std::int64_t> texts = FindTexts(page);
  const CZR_DoubleRect all = ZR_UniteBoxes(objects, [](const CZR_VyrnObject* each) { return each->GetBounds(); });
  Contours cuts(objects,
                [&](const CZR_VyrnObject& object) { return IsCut(object) && !texts.contains(object.GetTreeOrder()); });
  std::unordered_set<const CZR_VyrnObject*> labels;
  const auto isAroundAll = [&all](const Contour* each) { return IsSameBox(each->object->GetBounds(), all); };
  const auto isEdge = [&](const Contour* each) { return isAroundAll(each) && !labels.contains(each->object); };
  const auto isOnLabel = [&labels](const CZR_VyrnObject& object, const Contour& around) {
    const CZR_VyrnObject& label = *around.object;
    return &label != &object && !IsSameBox(around.path->GetCurveBounds(), object.GetBounds()) &&
           (labels.contains(&label) || (ZR_HasVisibleFill(label) && label.GetTreeOrder() < object.GetTreeOrder()));
  };
  for (const bool areTexts : {true, false}) {
    for (const CZR_VyrnObject* const object : objects) {
      const auto text = texts.find(object->GetTreeOrder());
      const bool isPicture = IsCutAroundPrint(*object) && !object->GetCutPreset().value;
      const bool isDrawn = IsPlain(*object) && (areTexts || ZR_HasVisibleFill(*object));
      if ((text != texts.end()) != areTexts || !(isDrawn || isPicture) || !ZR_IsFinite(object->GetBounds())) continue;
      std::vector<const Contour*> around = cuts.FindAround(*object);
      if (!areTexts || !std::ranges::all_of(around, isAroundAll)) std::erase_if(around, isEdge);
      if (areTexts) {
        for (const Contour* const each : around) labels.insert(each->object);
      }
      if (std::ranges::none_of(around, [&](const Contour* each) { return isOnLabel(*object, *each); })) continue;
      found.objects.push_back(object);
      found.places.insert(areTexts ? text->second : object->GetTreeOrder());
    }
  }
  return found;
}
