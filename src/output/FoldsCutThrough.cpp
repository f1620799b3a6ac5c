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

constexpr double kNearEdge = 4, kOnEdge = 1;  // units: a millimetre, as lines are drawn by hand, and a quarter

// A line's color, and what makes it a layer of the Cut window or of a drawing for cutters.
struct Look {
  unsigned color;
  std::int64_t tool;
  CZR_String preset;
  std::string_view foldInk;  // see CutLines.h
  bool operator==(const Look&) const = default;
};

struct Line {
  const CZR_VyrnObject* object;
  std::vector<CutPath> paths;
  Look look;
  std::pair<bool, double> order;  // whether it is open, and its negative size: large closed ones come first
  bool mayCutInTwo;               // it is open, and straight between its corners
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
  bool Holds(Point at, double beyond) const { return ZR_PolygonContains(polygon, at) || IsNear(at, beyond); }
};

std::vector<CutPath> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths = ZR_ListCutPaths(std::array{&object});
  std::erase_if(paths, [](const CutPath& cut) { return !ZR_IsFinite(cut.path->GetCurveBounds()); });
  return paths;
}

bool IsOpen(const CutPath& cut) { return !cut.path->IsClosed(); }

// Whether an object is a line without a fill, dashes or holes along it. The pen gives its open lines a fill that is not
// seen, and does not count.
bool IsPlainLine(const CZR_VyrnObject& object, const std::vector<CutPath>& paths) {
  const bool isFilled = object.GetOwn(Attributes::FillsOpen) || !std::ranges::all_of(paths, IsOpen);
  return (object.GetOwn(Attributes::FillType) == FillType::None || !isFilled) && ZR_IsPlainKind(object) &&
         object.GetKind() != ObjectKind::Dash && !ZR_GetDashes(object) && !ZR_IsWeeding(object) && !paths.empty() &&
         std::ranges::none_of(paths, [](const CutPath& cut) { return cut.path->pierce; });
}

Look LookOf(const CZR_VyrnObject& object) {
  const bool hasStroke = object.GetOwn(Attributes::StrokeType) != StrokeType::None;
  const CZR_Color& color = hasStroke ? object.GetOwn(Attributes::StrokeColor) : object.GetOwn(Attributes::FillColor);
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  return {color.GetPacked(), object.GetTool().value, preset ? preset->name : CZR_String(), ZR_GetFoldInk(object)};
}

// Gives the ends of an open line, and the corners between them, from which it runs straight to the next one. Empty: it
// is curved or closed.
Polygon CornersOf(const CZR_VyrnPath& line) {
  constexpr double kStraight = 1.001;       // how much longer it may be than the way between its ends
  constexpr std::size_t kMostNodes = 1000;  // a line that goes to and fro more often is no fold, but shades something
  if (line.IsClosed()) return {};
  const Point from = line.GetFirstPoint()->position, to = line.GetLastPoint()->position;
  if (line.GetLength() < kStraight * ZR_Distance(from, to)) return {from, to};
  if (line.GetPointCount() > kMostNodes) return {};
  Polygon nodes;
  for (const CZR_VyrnPathPoint* const node : line.GetPoints()) {
    if (!node->IsAnchor()) return {};
    nodes.push_back(node->position);
  }
  return ZR_ReducePolyline(nodes, kOnEdge);  // a node on a straight side is no corner
}

std::vector<Line> FindLines(std::span<CZR_VyrnObject* const> objects, const NameBlade& nameBlade) {
  std::vector<Line> lines;
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<CutPath> paths = PathsOf(*object);
    if (ZR_HasThickLine(*object) || !IsPlainLine(*object, paths) || nameBlade(*object).empty()) continue;
    const CZR_DoubleRect box = object->GetBounds();
    const bool isOpen = std::ranges::all_of(paths, IsOpen);
    const bool mayCutInTwo =
        std::ranges::none_of(paths, [](const CutPath& cut) { return CornersOf(*cut.path).empty(); });
    lines.push_back({object, std::move(paths), LookOf(*object), {isOpen, -box.Width() * box.Height()}, mayCutInTwo});
  }
  std::ranges::stable_sort(lines, {}, &Line::order);
  return lines;
}

// Gives the corners of a line, points between them, and the middles of these: all corners of a box's folds lie on its
// edge, and only what is between them does not.
Polygon SamplePoints(const CZR_VyrnPath& line) {
  constexpr double kParts = 8;
  Polygon points = line.Flatten({.step = std::max(line.GetLength() / kParts, 1.), .splitLines = true});
  for (std::size_t i = points.size(); i-- > 1;) points.push_back((points[i - 1] + points[i]) * 0.5);
  return points;
}

// The closed outlines of the objects that a blade cuts.
class Edges {
 public:
  Edges(std::span<CZR_VyrnObject* const> objects, const NameBlade& nameBlade) {
    std::vector<CZR_DoubleRect> boxes;
    for (const CZR_VyrnObject* const object : objects) {
      if (ZR_IsWeeding(*object) || nameBlade(*object).empty()) continue;
      for (const CutPath& cut : PathsOf(*object)) {
        if (!cut.path->IsClosed()) continue;
        m_edges.push_back({object, cut.path, cut.path->Flatten({}), LookOf(*object)});
        boxes.push_back(cut.path->GetCurveBounds());
      }
    }
    m_tree.emplace(boxes);
  }

  // Notes which outlines the ends of a line touch that looks like them.
  void Divide(const Line& line) {
    for (const CutPath& cut : line.paths) {
      if (cut.path->IsClosed()) continue;
      const Polygon points = cut.path->Flatten({});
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
    const Polygon points = SamplePoints(line);
    std::vector<const Edge*> near;
    for (const std::size_t i : m_tree->FindOverlapping(line.GetCurveBounds())) near.push_back(&m_edges[i]);
    std::ranges::sort(near, {}, &Edge::GetSize);
    const auto around = std::ranges::find_if(near, [&](const Edge* edge) {
      const auto isIn = [edge](Point at) { return edge->Holds(at, kNearEdge); };
      return edge->path != &line && !edge->isFold && std::ranges::all_of(points, isIn);
    });
    if (around == near.end()) return nullptr;
    const auto onEdge = std::ranges::count_if(points, [&](Point at) { return (*around)->IsNear(at, kOnEdge); });
    const bool runsAlong = onEdge == std::ssize(points), touches = onEdge >= 2;
    const auto own = std::ranges::find(near, &line, &Edge::path);  // a closed line is an edge itself
    const bool isWindow = own != near.end() && !touches && !(*own)->isDivided;
    return runsAlong || isWindow || LiesOnFill(**around) ? nullptr : *around;
  }

  // Gives the piece that each part of a line between two corners would cut in two: the pen tool joins folds that meet.
  const Edge* FindCutInTwo(const Polygon& corners, const CZR_VyrnObject& object) const {
    const Edge* found = nullptr;
    for (std::size_t i = 1; i < corners.size(); ++i) {
      found = FindCutInTwo(corners[i - 1], corners[i], object);
      if (!found) break;
    }
    return found;
  }

  // Gives the piece that a straight line would cut in two. The line may have been drawn by hand, and end a little
  // beside the edge. Null: there is no such piece, or a shape in front hides the line.
  const Edge* FindCutInTwo(Point from, Point to, const CZR_VyrnObject& object) const {
    const double length = ZR_Distance(from, to), beside = std::max(kNearEdge, length / 20);
    const Edge* found = nullptr;
    for (const std::size_t i : m_tree->FindOverlapping(ZR_BoxAround(ZR_MidPoint(from, to), kOnEdge))) {
      const Edge& edge = m_edges[i];
      const CZR_DoubleRect& box = edge.path->GetCurveBounds();
      if (length < std::min(box.Width(), box.Height()) / 10) continue;  // it cuts off a corner, at most
      const bool isInFront = edge.IsFilled() && edge.object->GetTreeOrder() > object.GetTreeOrder();
      if (isInFront && edge.Holds(from, beside) && edge.Holds(to, beside)) return nullptr;
      if (isInFront) continue;
      const auto isInside = [&](double part) {
        const Point at = ZR_Lerp(from, to, part);
        return ZR_PolygonContains(edge.polygon, at) && !edge.IsNear(at, kOnEdge);
      };
      if (!edge.isFold && edge.IsNear(from, beside) && edge.IsNear(to, beside) &&
          std::ranges::all_of(std::array{0.25, 0.5, 0.75}, isInside))
        found = &edge;  // of several, any will do: the line would cut each of them in two
    }
    return found && !LiesOnFill(*found) ? found : nullptr;
  }

 private:
  // Whether an outline is part of a picture: it lies on a larger shape that is filled.
  bool LiesOnFill(const Edge& edge) const {
    return std::ranges::any_of(m_tree->FindOverlapping(edge.path->GetCurveBounds()), [&](std::size_t i) {
      const Edge& other = m_edges[i];
      return other.GetSize() > edge.GetSize() && other.IsFilled() &&
             std::ranges::all_of(edge.polygon, [&other](Point at) { return other.Holds(at, kOnEdge); });
    });
  }

  std::vector<Edge> m_edges{};
  std::optional<BoxTree> m_tree{};
};

enum class Judgement { NoFold, LikeEdge, Fold };  // LikeEdge: a fold, unless it is meant to be cut through

// A fold is a line of which each path cuts a piece in two, or lies in an outline that looks unlike it. `areAlike`: all
// lines look the same, so none does the latter.
Judgement Judge(const Line& line, const Edges& edges, const NameBlade& nameBlade, bool areAlike) {
  const CZR_VyrnObject& object = *line.object;
  // Only mere lines are folds within an outline: an arc that the pen has filled may be the smile in a face.
  const bool mayLieWithin = !areAlike && object.GetOwn(Attributes::FillType) == FillType::None;
  Judgement judgement = Judgement::Fold;
  for (const CutPath& cut : line.paths) {
    const Edge* edge = line.mayCutInTwo ? edges.FindCutInTwo(CornersOf(*cut.path), object) : nullptr;
    if (edge && !edge->IsFilled() && edge->look == line.look) judgement = Judgement::LikeEdge;
    if (!edge && mayLieWithin) {
      edge = edges.FindAround(*cut.path);
      // On a filled shape, the line is part of a picture.
      if (edge && (edge->IsFilled() || edge->look == line.look)) return Judgement::NoFold;
    }
    const auto isCutLike = [&](const CZR_VyrnObject& other) {
      return ZR_GetPlainCut(object.GetCutDrawType().value) == ZR_GetPlainCut(other.GetCutDrawType().value) &&
             nameBlade(object) == nameBlade(other);
    };
    if (!edge || !isCutLike(*edge->object)) return Judgement::NoFold;
  }
  return judgement;
}

}  // namespace

Folds ZR_PerforateFolds(std::span<CZR_VyrnObject* const> objects, const NameBlade& nameBlade, bool alsoLikeEdge) {
  Folds folds;
  const std::vector<Line> lines = FindLines(objects, nameBlade);
  const bool areAlike = std::ranges::all_of(lines, [&lines](const Line& line) { return line.look == lines[0].look; });
  if (areAlike && std::ranges::none_of(lines, &Line::mayCutInTwo)) return folds;  // as in most drawings
  Edges edges(objects, nameBlade);
  for (const Line& line : lines) {
    if (!areAlike) edges.Divide(line);  // only FindAround asks for that, which is for lines that differ
  }
  const auto perforate = [&](const Line& line) {
    const DashPtr firstDashes = ZR_GetStrokeManager().GetAt(1);  // 0 is the solid line
    ObjectPtr dashes = ZR_BuildDashes(*line.object, firstDashes.get());
    if (!dashes) return;
    edges.TakeAsFold(line);
    ZR_TakePlaceOf(*line.object, *dashes);
    folds.dashed[line.object] = std::move(dashes);
  };
  std::vector<const Line*> likeEdge;
  // Closed lines come first: once they are folds, they are no edge for the lines in them.
  for (const Line& line : lines) {
    const Judgement judgement = Judge(line, edges, nameBlade, areAlike);
    if (judgement == Judgement::Fold) perforate(line);
    if (judgement == Judgement::LikeEdge) likeEdge.push_back(&line);
  }
  if (!folds.dashed.empty()) return folds;
  if (!alsoLikeEdge) folds.likeEdge = likeEdge.size();
  for (const Line* const line : likeEdge) {
    if (alsoLikeEdge) perforate(*line);
  }
  return folds;
}
