#include "pathops/OverlapClusters.h"

#include <numeric>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "pathops/Inputs.h"

namespace {

struct Edge {
  Point from, to;
  CZR_DoubleRect box;  // a little larger
};

bool Meet(const Edge& a, const Edge& b, double reach) {
  const auto isNear = [reach](Point at, const Edge& edge) {
    return ZR_DistanceToSegment(at, edge.from, edge.to) < reach;
  };
  return a.box.Overlaps(b.box) && (ZR_SegmentsTouch(a.from, a.to, b.from, b.to) || isNear(a.from, b) ||
                                   isNear(a.to, b) || isNear(b.from, a) || isNear(b.to, a));
}

class Outline {
 public:
  Outline(const CZR_VyrnObject& object, double reach) : m_object(&object), m_reach(reach) {}
  const CZR_VyrnPathList& GetPaths() const { return m_object->GetRenderPathList(RenderFlags::All); }
  const CZR_DoubleRect& GetBox() const { return GetPaths().GetCurveBounds(); }

  bool Meets(Outline& other) {
    Flatten();
    other.Flatten();
    if (HasStartIn(other) || other.HasStartIn(*this)) return true;
    const std::vector<Edge> mine = GetEdgesIn(other.GetBox());
    std::vector<CZR_DoubleRect> boxes;
    for (const Edge& edge : mine) boxes.push_back(edge.box);
    const BoxTree tree(boxes);
    return std::ranges::any_of(other.GetEdgesIn(GetBox()), [&, reach = m_reach](const Edge& a) {
      return std::ranges::any_of(tree.FindOverlapping(a.box), [&](std::size_t i) { return Meet(a, mine[i], reach); });
    });
  }

 private:
  void Flatten() {
    if (!m_polygons.empty()) return;
    std::vector<CutPath> paths;
    GetPaths().AddPathsTo(paths, ZR_IsBlackout(*m_object, RenderFlags::All));
    for (const CutPath& each : paths) m_polygons.push_back(each.path->Flatten({.step = 2, .apart = 0}));
  }

  bool Contains(Point at) const {
    const auto holds = [at](const std::vector<Point>& polygon) { return ZR_PolygonContains(polygon, at); };
    return GetBox().Contains(at) && std::ranges::count_if(m_polygons, holds) % 2 == 1;
  }

  bool HasStartIn(const Outline& other) const {
    return std::ranges::any_of(m_polygons, [&](const auto& each) { return !each.empty() && other.Contains(each[0]); });
  }

  std::vector<Edge> GetEdgesIn(const CZR_DoubleRect& area) const {
    std::vector<Edge> edges;
    for (const std::vector<Point>& polygon : m_polygons) {
      for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Point from = polygon[i], to = polygon[(i + 1) % polygon.size()];
        const CZR_DoubleRect box = ZR_Inset(ZR_BoxBetween(from, to), -m_reach);
        if (box.Overlaps(area)) edges.push_back({from, to, box});
      }
    }
    return edges;
  }

  const CZR_VyrnObject* m_object;
  double m_reach;
  std::vector<std::vector<Point>> m_polygons;  // made when another letter's box meets this one's
};

}  // namespace

bool ZR_AreAlikeLetters(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  const auto looksOf = [](const CZR_VyrnObject& letter) {
    return std::tuple(letter.GetParent(), letter.GetFillColor().value, letter.GetStrokeColor().value,
                      letter.GetCutDrawType().value, letter.GetTool().value);
  };
  // A saved text has a preset for each letter.
  const CutPresetPtr first = a.GetCutPreset().value, second = b.GetCutPreset().value;
  return looksOf(a) == looksOf(b) && (first == second || (first && second && first->IsSame(*second)));
}

std::vector<std::vector<std::size_t>> ZR_FindOverlapClusters(std::span<CZR_VyrnObject* const> objects, double reach,
                                                             AlikeTest areAlike) {
  constexpr CZR_DoubleRect kNowhere{1e99, 1e99, -1e99, -1e99};
  // For each object an earlier one of its set, or itself; by way of these, `firstOf` finds the first of the set.
  std::vector<std::size_t> earlier(objects.size());
  std::iota(earlier.begin(), earlier.end(), 0);
  const auto firstOf = [&earlier](std::size_t i) {
    while (earlier[i] != i) {
      earlier[i] = earlier[earlier[i]];  // the next search is shorter
      i = earlier[i];
    }
    return i;
  };
  std::vector<Outline> outlines;
  std::vector<CZR_DoubleRect> boxes;
  for (const CZR_VyrnObject* object : objects) {
    const CZR_DoubleRect box = ZR_Inset(outlines.emplace_back(*object, reach).GetBox(), -reach);
    // What is too far out cannot be united, and could have outlines without end.
    boxes.push_back(ZR_IsFinite(box) && ZR_IsInReach(outlines.back().GetPaths()) ? box : kNowhere);
  }
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < objects.size(); ++i) {
    for (const std::size_t k : tree.FindOverlapping(boxes[i])) {
      const auto [first, second] = std::minmax({firstOf(i), firstOf(k)});
      if (first == second || (areAlike && !areAlike(*objects[i], *objects[k]))) continue;
      if (outlines[i].Meets(outlines[k])) earlier[second] = first;
    }
  }
  std::vector<std::vector<std::size_t>> clusters(objects.size());
  for (std::size_t i = 0; i < objects.size(); ++i) clusters[firstOf(i)].push_back(i);
  std::erase_if(clusters, [](const auto& cluster) { return cluster.empty(); });
  return clusters;
}
