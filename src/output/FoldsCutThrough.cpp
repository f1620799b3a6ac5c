#include "output/FoldsCutThrough.h"

#include <algorithm>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/style/VyrnStrokeManager.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/LinesOnOthers.h"
#include "pathops/Crop.h"
#include "pathops/PlainShapes.h"

namespace {

using Polygon = std::vector<Point>;

struct Edge {
  const CZR_VyrnObject* object;
  CZR_DoubleRect box;
  Polygon polygon;

  double GetSize() const { return box.Width() * box.Height(); }
  // Folds often end a little before the edge, or behind it.
  bool IsAround(Point at) const {
    constexpr double kOnEdge = 4;  // units, a millimetre
    if (ZR_PolygonContains(polygon, at)) return true;
    Point from = polygon.back();
    return std::ranges::any_of(
        polygon, [&](Point to) { return ZR_DistanceToSegment(at, std::exchange(from, to), to) < kOnEdge; });
  }
};

std::vector<CutPath> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths;
  ZR_CollectCutPaths(object, paths);
  std::erase_if(paths, [](const CutPath& each) { return !ZR_IsFinite(each.path->GetCurveBounds()); });
  return paths;
}

bool IsOpenLine(const CZR_VyrnObject& object, const std::vector<CutPath>& paths) {
  return object.GetOwn(Attributes::FillType) == FillType::None && ZR_IsPlainKind(object) &&
         object.GetKind() != ObjectKind::Dash && !ZR_GetDashes(object) && !ZR_IsWeeding(object) && !paths.empty() &&
         std::ranges::none_of(paths, [](const CutPath& each) { return each.path->IsClosed() || each.path->pierce; });
}

// Its color, and what makes a layer of the Cut window.
std::tuple<unsigned, std::int64_t, CZR_String> LookOf(const CZR_VyrnObject& object) {
  const bool hasStroke = object.GetOwn(Attributes::StrokeType) != StrokeType::None;
  const CZR_Color& color = hasStroke ? object.GetOwn(Attributes::StrokeColor) : object.GetOwn(Attributes::FillColor);
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  return {color.GetRGBValue(), object.GetTool().value, preset ? preset->name : CZR_String()};
}

// The innermost outline around all of it; null: there is none.
const Edge* FindEdgeAround(const CZR_VyrnPath& line, const std::vector<Edge>& edges, const BoxTree& tree) {
  constexpr double kParts = 8;
  const Polygon points = line.Flatten({.step = std::max(line.GetLength() / kParts, 1.), .splitLines = true});
  std::vector<std::size_t> near = tree.FindOverlapping(line.GetCurveBounds());
  std::ranges::sort(near, {}, [&edges](std::size_t i) { return edges[i].GetSize(); });
  const auto found = std::ranges::find_if(near, [&](std::size_t i) {
    return std::ranges::all_of(points, [&](Point at) { return edges[i].IsAround(at); });
  });
  return found == near.end() ? nullptr : &edges[*found];
}

}  // namespace

std::unordered_map<const CZR_VyrnObject*, ObjectPtr> ZR_PerforateFolds(
    std::span<CZR_VyrnObject* const> objects, const std::function<CZR_String(const CZR_VyrnObject&)>& nameBlade) {
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> dashed;
  std::vector<std::pair<const CZR_VyrnObject*, std::vector<CutPath>>> lines;
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<CutPath> paths = PathsOf(*object);
    if (IsOpenLine(*object, paths) && !nameBlade(*object).empty()) lines.emplace_back(object, std::move(paths));
  }
  if (lines.empty()) return dashed;  // as in most drawings
  std::vector<Edge> edges;
  std::vector<CZR_DoubleRect> boxes;
  for (const CZR_VyrnObject* const object : objects) {
    if (ZR_IsWeeding(*object) || nameBlade(*object).empty()) continue;
    for (const CutPath& each : PathsOf(*object)) {
      if (!each.path->IsClosed()) continue;
      edges.push_back({object, each.path->GetCurveBounds(), each.path->Flatten({})});
      boxes.push_back(edges.back().box);
    }
  }
  const BoxTree tree(boxes);
  const auto isCutLike = [&nameBlade](const CZR_VyrnObject& line, const CZR_VyrnObject& edge) {
    return ZR_GetPlainCut(line.GetCutDrawType().value) == ZR_GetPlainCut(edge.GetCutDrawType().value) &&
           nameBlade(line) == nameBlade(edge);
  };
  for (const auto& [line, paths] : lines) {
    const bool isFold = std::ranges::all_of(paths, [&](const CutPath& each) {
      const Edge* const edge = FindEdgeAround(*each.path, edges, tree);
      return edge && LookOf(*edge->object) != LookOf(*line) && isCutLike(*line, *edge->object);
    });
    ObjectPtr dashes = isFold ? ZR_BuildDashes(*line, ZR_GetStrokeManager().GetAt(1).get()) : nullptr;
    if (!dashes) continue;
    ZR_TakePlaceOf(*line, *dashes);
    dashed[line] = std::move(dashes);
  }
  return dashed;
}
