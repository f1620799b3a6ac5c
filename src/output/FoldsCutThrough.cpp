#include "output/FoldsCutThrough.h"

#include <algorithm>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/style/VyrnStrokeManager.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/CutLines.h"
#include "output/LinesOnOthers.h"
#include "pathops/Crop.h"
#include "pathops/PlainShapes.h"

namespace {

using Polygon = std::vector<Point>;

struct Edge {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
  CZR_DoubleRect box;
  Polygon polygon;

  double GetSize() const { return box.Width() * box.Height(); }
  bool IsNear(Point at, double distance) const {
    Point from = polygon.back();
    return std::ranges::any_of(
        polygon, [&](Point to) { return ZR_DistanceToSegment(at, std::exchange(from, to), to) < distance; });
  }
};

std::vector<CutPath> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths;
  ZR_CollectCutPaths(object, paths);
  std::erase_if(paths, [](const CutPath& each) { return !ZR_IsFinite(each.path->GetCurveBounds()); });
  return paths;
}

bool IsPlainLine(const CZR_VyrnObject& object, const std::vector<CutPath>& paths) {
  return object.GetOwn(Attributes::FillType) == FillType::None && ZR_IsPlainKind(object) &&
         object.GetKind() != ObjectKind::Dash && !ZR_GetDashes(object) && !ZR_IsWeeding(object) && !paths.empty() &&
         std::ranges::none_of(paths, [](const CutPath& each) { return each.path->pierce; });
}

// Its color, and what makes a layer of the Cut window or of a drawing for cutters.
std::tuple<unsigned, std::int64_t, CZR_String, std::string_view> LookOf(const CZR_VyrnObject& object) {
  const bool hasStroke = object.GetOwn(Attributes::StrokeType) != StrokeType::None;
  const CZR_Color& color = hasStroke ? object.GetOwn(Attributes::StrokeColor) : object.GetOwn(Attributes::FillColor);
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  return {color.GetPacked(), object.GetTool().value, preset ? preset->name : CZR_String(), ZR_GetFoldInk(object)};
}

// The innermost outline around all of it, which may end a little before that or behind it. Null: there is none, or the
// line runs along it. A closed line is a window unless it comes to the edge: folds around a panel do at its corners.
const Edge* FindEdgeAround(const CZR_VyrnPath& line, const std::vector<Edge>& edges, const BoxTree& tree) {
  constexpr double kParts = 8, kOff = 4, kOnEdge = 1;  // the last two in units: a millimetre, and a quarter
  const Polygon points = line.Flatten({.step = std::max(line.GetLength() / kParts, 1.), .splitLines = true});
  std::vector<std::size_t> near = tree.FindOverlapping(line.GetCurveBounds());
  std::erase_if(near, [&](std::size_t i) { return edges[i].path == &line; });
  std::ranges::sort(near, {}, [&edges](std::size_t i) { return edges[i].GetSize(); });
  const auto found = std::ranges::find_if(near, [&](std::size_t i) {
    return std::ranges::all_of(
        points, [&](Point at) { return ZR_PolygonContains(edges[i].polygon, at) || edges[i].IsNear(at, kOff); });
  });
  if (found == near.end()) return nullptr;
  const Edge& edge = edges[*found];
  const auto onEdge = std::ranges::count_if(points, [&edge](Point at) { return edge.IsNear(at, kOnEdge); });
  return onEdge == std::ssize(points) || (line.IsClosed() && onEdge < 2) ? nullptr : &edge;
}

}  // namespace

std::unordered_map<const CZR_VyrnObject*, ObjectPtr> ZR_PerforateFolds(
    std::span<CZR_VyrnObject* const> objects, const std::function<CZR_String(const CZR_VyrnObject&)>& nameBlade) {
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> dashed;
  std::vector<std::pair<const CZR_VyrnObject*, std::vector<CutPath>>> lines;
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<CutPath> paths = PathsOf(*object);
    if (IsPlainLine(*object, paths) && !nameBlade(*object).empty()) lines.emplace_back(object, std::move(paths));
  }
  const auto isLikeFirst = [&lines](const auto& line) { return LookOf(*line.first) == LookOf(*lines[0].first); };
  if (std::ranges::all_of(lines, isLikeFirst)) return dashed;  // as in most drawings
  std::vector<Edge> edges;
  std::vector<CZR_DoubleRect> boxes;
  for (const CZR_VyrnObject* const object : objects) {
    if (ZR_IsWeeding(*object) || nameBlade(*object).empty()) continue;
    for (const CutPath& each : PathsOf(*object)) {
      if (!each.path->IsClosed()) continue;
      edges.push_back({object, each.path, each.path->GetCurveBounds(), each.path->Flatten({})});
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
      return edge && !ZR_HasVisibleFill(*edge->object) && LookOf(*edge->object) != LookOf(*line) &&
             isCutLike(*line, *edge->object);
    });
    ObjectPtr dashes = isFold ? ZR_BuildDashes(*line, ZR_GetStrokeManager().GetAt(1).get()) : nullptr;
    if (!dashes) continue;
    ZR_TakePlaceOf(*line, *dashes);
    dashed[line] = std::move(dashes);
  }
  return dashed;
}
