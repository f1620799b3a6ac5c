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
#include "geometry/Polyline.h"
#include "output/CutLines.h"
#include "output/CutResult.h"
#include "output/ThickLines.h"
#include "pathops/Crop.h"
#include "pathops/PlainShapes.h"

namespace {

using Polygon = std::vector<Point>;
using NameBlade = std::function<CZR_String(const CZR_VyrnObject&)>;

constexpr double kOff = 4, kOnEdge = 1;  // units: a millimetre, and a quarter

// A line's color, and what makes it a layer of the Cut window or of a drawing for cutters.
using Look = std::tuple<unsigned, std::int64_t, CZR_String, std::string_view>;

struct Line {
  const CZR_VyrnObject* object;
  std::vector<CutPath> paths;
  Look look;
  std::pair<bool, double> rank;  // closed ones first, the outermost of them
  bool mayCutInTwo;              // it is straight and open
};

struct Edge {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
  Polygon polygon;
  Look look;
  bool isFold = false, isDivided = false;  // isDivided: a line like it ends on it

  double GetSize() const { return path->GetCurveBounds().Width() * path->GetCurveBounds().Height(); }
  bool IsFilled() const { return ZR_HasVisibleFill(*object); }
  bool IsNear(Point at, double distance) const { return ZR_IsOnRing(polygon, at, distance); }
  bool Holds(Point at, double distance) const { return ZR_PolygonContains(polygon, at) || IsNear(at, distance); }
};

std::vector<CutPath> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths = ZR_ListCutPaths(std::array{&object});
  std::erase_if(paths, [](const CutPath& each) { return !ZR_IsFinite(each.path->GetCurveBounds()); });
  return paths;
}

bool IsOpen(const CutPath& each) { return !each.path->IsClosed(); }

// The pen gives its lines a fill that is not seen.
bool IsPlainLine(const CZR_VyrnObject& object, const std::vector<CutPath>& paths) {
  const bool isFilled = object.GetOwn(Attributes::FillsOpen) || !std::ranges::all_of(paths, IsOpen);
  return (object.GetOwn(Attributes::FillType) == FillType::None || !isFilled) && ZR_IsPlainKind(object) &&
         object.GetKind() != ObjectKind::Dash && !ZR_GetDashes(object) && !ZR_IsWeeding(object) && !paths.empty() &&
         std::ranges::none_of(paths, [](const CutPath& each) { return each.path->pierce; });
}

Look LookOf(const CZR_VyrnObject& object) {
  const bool hasStroke = object.GetOwn(Attributes::StrokeType) != StrokeType::None;
  const CZR_Color& color = hasStroke ? object.GetOwn(Attributes::StrokeColor) : object.GetOwn(Attributes::FillColor);
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  return {color.GetPacked(), object.GetTool().value, preset ? preset->name : CZR_String(), ZR_GetFoldInk(object)};
}

bool IsStraight(const CutPath& each) {
  constexpr double kStraight = 1.001;  // its length, of the way between its ends
  const CZR_VyrnPath& path = *each.path;
  return !path.IsClosed() &&
         path.GetLength() < kStraight * ZR_Distance(path.GetFirstPoint()->position, path.GetLastPoint()->position);
}

std::vector<Line> FindLines(std::span<CZR_VyrnObject* const> objects, const NameBlade& nameBlade) {
  std::vector<Line> lines;
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<CutPath> paths = PathsOf(*object);
    if (ZR_HasThickLine(*object) || !IsPlainLine(*object, paths) || nameBlade(*object).empty()) continue;
    const CZR_DoubleRect box = object->GetBounds();
    const bool isOpen = std::ranges::all_of(paths, IsOpen);
    const bool mayCutInTwo = std::ranges::all_of(paths, IsStraight);
    lines.push_back({object, std::move(paths), LookOf(*object), {isOpen, -box.Width() * box.Height()}, mayCutInTwo});
  }
  std::ranges::stable_sort(lines, {}, &Line::rank);
  return lines;
}

class Edges {
 public:
  Edges(std::span<CZR_VyrnObject* const> objects, const NameBlade& nameBlade) {
    std::vector<CZR_DoubleRect> boxes;
    for (const CZR_VyrnObject* const object : objects) {
      if (ZR_IsWeeding(*object) || nameBlade(*object).empty()) continue;
      for (const CutPath& each : PathsOf(*object)) {
        if (!each.path->IsClosed()) continue;
        m_edges.push_back({object, each.path, each.path->Flatten({}), LookOf(*object)});
        boxes.push_back(each.path->GetCurveBounds());
      }
    }
    m_tree.emplace(boxes);
  }

  void Divide(const Line& line) {
    for (const CutPath& each : line.paths) {
      if (each.path->IsClosed()) continue;
      const Polygon points = each.path->Flatten({});
      for (const Point end : {points.front(), points.back()}) {
        for (const std::size_t i : m_tree->FindOverlapping(ZR_BoxAround(end, kOnEdge)))
          m_edges[i].isDivided |= m_edges[i].look == line.look && m_edges[i].IsNear(end, kOnEdge);
      }
    }
  }

  void TakeAsFold(const Line& line) {
    for (Edge& edge : m_edges) edge.isFold |= edge.object == line.object;
  }

  // Gives the innermost outline around a line. The line may end a little before the outline, or beyond it. Outlines
  // that are folds themselves do not count. Null: there is none, or the line runs along it.
  // A closed line is a window, and has none, unless it touches the edge, as the folds around a panel do at their
  // corners, or another fold ends on it.
  const Edge* FindAround(const CZR_VyrnPath& line) const {
    constexpr double kParts = 8;
    Polygon points = line.Flatten({.step = std::max(line.GetLength() / kParts, 1.), .splitLines = true});
    for (std::size_t i = points.size(); i-- > 1;)  // a box's folds have all their corners on its edge
      points.push_back((points[i - 1] + points[i]) * 0.5);
    std::vector<const Edge*> near;
    for (const std::size_t i : m_tree->FindOverlapping(line.GetCurveBounds())) near.push_back(&m_edges[i]);
    std::ranges::sort(near, {}, &Edge::GetSize);
    const auto own = std::ranges::find(near, &line, &Edge::path);
    const auto around = std::ranges::find_if(near, [&](const Edge* edge) {
      const auto isIn = [edge](Point at) { return edge->Holds(at, kOff); };
      return edge->path != &line && !edge->isFold && std::ranges::all_of(points, isIn);
    });
    if (around == near.end()) return nullptr;
    const auto onEdge = std::ranges::count_if(points, [&](Point at) { return (*around)->IsNear(at, kOnEdge); });
    const bool isWindow = own != near.end() && onEdge < 2 && !(*own)->isDivided;
    return onEdge == std::ssize(points) || isWindow || LiesOnFill(**around) ? nullptr : *around;
  }

  // Gives the piece that a straight line would cut in two. The line may have been drawn by hand, and end a little
  // beside the edge. Null: there is no such piece, or a shape in front hides the line.
  const Edge* FindCutInTwo(const CZR_VyrnPath& line, const CZR_VyrnObject& its) const {
    const Point from = line.GetFirstPoint()->position, to = line.GetLastPoint()->position;
    const double length = line.GetLength(), off = std::max(kOff, length / 20);
    const Edge* found = nullptr;
    for (const std::size_t i : m_tree->FindOverlapping(ZR_BoxAround(ZR_MidPoint(from, to), kOnEdge))) {
      const Edge& edge = m_edges[i];
      const CZR_DoubleRect& box = edge.path->GetCurveBounds();
      if (length < std::min(box.Width(), box.Height()) / 10) continue;  // a corner, at most
      if (edge.IsFilled() && edge.object->GetTreeOrder() > its.GetTreeOrder()) {
        if (edge.Holds(from, off) && edge.Holds(to, off)) return nullptr;
        continue;
      }
      const auto isInside = [&](double part) {
        const Point at = ZR_Lerp(from, to, part);
        return ZR_PolygonContains(edge.polygon, at) && !edge.IsNear(at, kOnEdge);
      };
      if (!edge.isFold && edge.IsNear(from, off) && edge.IsNear(to, off) &&
          std::ranges::all_of(std::array{0.25, 0.5, 0.75}, isInside))
        found = &edge;
    }
    return found && !LiesOnFill(*found) ? found : nullptr;
  }

 private:
  bool LiesOnFill(const Edge& its) const {
    return std::ranges::any_of(m_tree->FindOverlapping(its.path->GetCurveBounds()), [&](std::size_t i) {
      const Edge& other = m_edges[i];
      return other.GetSize() > its.GetSize() && other.IsFilled() &&
             std::ranges::all_of(its.polygon, [&other](Point at) { return other.Holds(at, kOnEdge); });
    });
  }

  std::vector<Edge> m_edges{};
  std::optional<BoxTree> m_tree{};
};

}  // namespace

Folds ZR_PerforateFolds(std::span<CZR_VyrnObject* const> objects, const NameBlade& nameBlade, bool alsoLikeEdge) {
  Folds folds;
  const std::vector<Line> lines = FindLines(objects, nameBlade);
  const bool areAlike = std::ranges::all_of(lines, [&lines](const Line& line) { return line.look == lines[0].look; });
  if (areAlike && std::ranges::none_of(lines, &Line::mayCutInTwo)) return folds;  // as in most drawings
  Edges edges(objects, nameBlade);
  for (const Line& line : lines) {
    if (!areAlike) edges.Divide(line);
  }
  const auto isCutLike = [&nameBlade](const CZR_VyrnObject& line, const CZR_VyrnObject& edge) {
    return ZR_GetPlainCut(line.GetCutDrawType().value) == ZR_GetPlainCut(edge.GetCutDrawType().value) &&
           nameBlade(line) == nameBlade(edge);
  };
  std::vector<const Line*> likeEdge;
  const auto take = [&](const Line& line) {
    const DashPtr firstDashes = ZR_GetStrokeManager().GetAt(1);  // 0 is the solid line
    ObjectPtr dashes = ZR_BuildDashes(*line.object, firstDashes.get());
    if (!dashes) return;
    edges.TakeAsFold(line);
    ZR_TakePlaceOf(*line.object, *dashes);
    folds.dashed[line.object] = std::move(dashes);
  };
  // Closed lines come first: once they are folds, they are no edge for the lines in them.
  for (const Line& line : lines) {
    const bool isBare = line.object->GetOwn(Attributes::FillType) == FillType::None;  // a smile from the pen is not
    bool looksLikeEdge = false;
    // Each of its paths must cut a piece in two, or lie in an outline that looks unlike it.
    const bool isFold = std::ranges::all_of(line.paths, [&](const CutPath& each) {
      const Edge* edge = line.mayCutInTwo ? edges.FindCutInTwo(*each.path, *line.object) : nullptr;
      looksLikeEdge |= edge && !edge->IsFilled() && edge->look == line.look;
      if (!edge && !areAlike && isBare) {
        edge = edges.FindAround(*each.path);
        if (edge && (edge->IsFilled() || edge->look == line.look)) return false;
      }
      return edge && isCutLike(*line.object, *edge->object);
    });
    if (isFold && looksLikeEdge)
      likeEdge.push_back(&line);
    else if (isFold)
      take(line);
  }
  if (!folds.dashed.empty()) return folds;
  if (alsoLikeEdge)
    std::ranges::for_each(likeEdge, [&take](const Line* line) { take(*line); });
  else
    folds.likeEdge = likeEdge.size();
  return folds;
}
