#include "pathops/SeenShapes.h"

#include <map>
#include <numeric>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "pathops/Booleans.h"
#include "pathops/ClipperBridge.h"
#include "pathops/Crop.h"

namespace {

constexpr double kSeam = 0.1;  // units: edges that lie so near are one
constexpr double kLeast = 1;   // units: shorter stretches neither open nor make a line
constexpr double kSliver = 0.5 * kClipperScale * kClipperScale;  // an area in steps

bool IsClosedArea(const CZR_VyrnObject& object) {
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
  return outline.HasDrawablePath() && ZR_IsInReach(outline) &&
         std::ranges::all_of(outline.GetPaths(), [fillsOpen = object.GetOwn(Attributes::FillsOpen)](const auto& path) {
           return (fillsOpen || path->IsClosed()) && !path->pierce;
         });
}

// Also as a lattice. Stones are holes.
bool HasPlainArea(const CZR_VyrnObject& object) {
  const EffectPtr& effect = object.GetOwn(Attributes::Effect);
  return !effect || effect->GetLook() == EffectLook::Areas;
}

bool IsFilledShape(const CZR_VyrnObject& object) {
  return !object.IsGroup() && object.GetKind() != ObjectKind::Image && object.GetKind() != ObjectKind::Dash &&
         object.GetOwn(Attributes::CutDrawType) == CutDrawType::Cut && ZR_HasVisibleFill(object) &&
         object.GetOwn(Attributes::Compositing) == Compositing::Normal && HasPlainArea(object) &&
         !ZR_IsWeeding(object) && IsClosedArea(object);
}

// It hides what lies behind it.
bool IsOpaque(const CZR_VyrnObject& shape) {
  return shape.GetOwn(Attributes::FillType) == FillType::Color && shape.GetOwn(Attributes::FillAlpha) == 1;
}

// Its edge is a line of the drawing that is seen on any ground. The thin one that each new shape has is none, whatever
// colour the shape gets.
bool HasLineOfItsOwn(const CZR_VyrnObject& shape) {
  constexpr double kThin = 1;
  return ZR_HasVisibleStroke(shape) && shape.GetOwn(Attributes::StrokeWidth) > kThin &&
         (shape.GetOwn(Attributes::StrokeType) != StrokeType::Color ||
          shape.GetOwn(Attributes::StrokeColor) != shape.GetOwn(Attributes::FillColor));
}

// They are joined before, or the user does not want it.
bool AreOfOneText(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  return a.GetKind() == ObjectKind::Glyph && b.GetKind() == ObjectKind::Glyph && a.GetParent() == b.GetParent();
}

double LengthOf(const IntPolygon& line) {
  double length = 0;
  for (std::size_t i = 1; i < line.size(); ++i)
    length += std::hypot(double(line[i].X - line[i - 1].X), double(line[i].Y - line[i - 1].Y));
  return length / kClipperScale;
}

struct Shape {
  Shape(CZR_VyrnObject& its, std::size_t number)
      : object(&its),
        group(number),
        isOpaque(IsOpaque(its)),
        box(its.GetRenderPathList(RenderFlags::All).GetCurveBounds()) {}

  std::optional<unsigned> GetColor() const {  // none: it shows through, or has several
    return isOpaque ? std::optional(object->GetOwn(Attributes::FillColor).GetRGBValue()) : std::nullopt;
  }
  const CZR_VyrnPathList& GetOutline() const { return object->GetRenderPathList(RenderFlags::All); }

  // Before it is asked for its area, and for what lies at its edge.
  void Read() {
    std::optional<IntFigure> figure = ClipperBridge::Read(*object, {.read = RenderFlags::All});
    std::optional<IntPolygons> clean = figure ? ClipperBridge::Unite({&figure->closed, 1}) : std::nullopt;
    if (clean) area = std::move(*clean);
    std::vector<CZR_DoubleRect> edges;
    for (const IntPolygon& polygon : area) {
      for (std::size_t i = 0; i < polygon.size(); ++i) {
        const ClipperLib::IntPoint &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        edges.push_back(ZR_BoxBetween(Point{double(from.X), double(from.Y)} * (1 / kClipperScale),
                                      Point{double(to.X), double(to.Y)} * (1 / kClipperScale)));
      }
    }
    m_edges.emplace(edges);
  }
  bool HasEdgeIn(const CZR_DoubleRect& units) const { return !m_edges->FindOverlapping(units).empty(); }

  CZR_VyrnObject* object;
  std::size_t group;
  bool isOpaque;
  CZR_DoubleRect box;
  IntPolygons area{};

 private:
  std::optional<BoxTree> m_edges{};
};

// With those of its group that each one's box meets.
class Heap {
 public:
  explicit Heap(std::vector<Shape> shapes) : m_shapes(std::move(shapes)), m_near(m_shapes.size()) {
    std::ranges::stable_sort(m_shapes, {}, [](const Shape& shape) { return shape.object->GetTreeOrder(); });
    std::vector<CZR_DoubleRect> boxes;
    for (const Shape& shape : m_shapes) boxes.push_back(ZR_Inset(shape.box, -kSeam));
    const BoxTree tree(boxes);
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      ZR_StopIfAsked();
      m_near[i] = tree.FindOverlapping(boxes[i]);
      std::erase_if(m_near[i], [&](std::size_t k) { return k == i || m_shapes[k].group != m_shapes[i].group; });
      std::ranges::sort(m_near[i]);
      if (!m_near[i].empty()) m_shapes[i].Read();
    });
  }

  const std::vector<Shape>& GetShapes() const { return m_shapes; }
  std::vector<std::vector<std::size_t>> FindUnions() const;
  std::optional<ObjectPtr> PartSeenOf(std::size_t lower) const;  // none: all

 private:
  enum class Meeting { Beside, Across, Within };  // of areas whose boxes meet; the last also if they are apart
  static Meeting Meet(const Shape& a, const Shape& b);
  bool CanBeOne(const std::vector<std::size_t>& cluster) const;

  std::vector<Shape> m_shapes;  // from the back
  std::vector<std::vector<std::size_t>> m_near;
};

Heap::Meeting Heap::Meet(const Shape& a, const Shape& b) {
  if (!a.HasEdgeIn(ZR_Inset(b.box, -kSeam)) || !b.HasEdgeIn(ZR_Inset(a.box, -kSeam))) return Meeting::Within;
  const auto common = ClipperBridge::Clip(a.area, b.area, BoolOp::Intersection, ClipperBridge::Filled::EvenOdd);
  const double shared = common ? ClipperBridge::AreaOf(*common) : 0;
  const double smaller = std::min(ClipperBridge::AreaOf(a.area), ClipperBridge::AreaOf(b.area));
  if (shared < kSliver) return Meeting::Beside;
  if (shared >= smaller - kSliver) return Meeting::Within;
  const auto thick =
      ClipperBridge::Grow({*common}, {.distance = -kSeam / 2 * kClipperScale});  // long edges are rounded
  return thick && !thick->closed.empty() ? Meeting::Across : Meeting::Beside;
}

// It takes the place of its lowest member: what lies between them must not come to lie over the others.
bool Heap::CanBeOne(const std::vector<std::size_t>& cluster) const {
  return std::ranges::all_of(cluster, [&](std::size_t member) {
    return std::ranges::all_of(m_near[member], [&](std::size_t other) {
      return other < cluster.front() || other > member || m_shapes[other].GetColor() == m_shapes[member].GetColor();
    });
  });
}

// Of one colour, without lines that would be seen on it.
std::vector<std::vector<std::size_t>> Heap::FindUnions() const {
  std::vector<std::size_t> leader(m_shapes.size());
  std::iota(leader.begin(), leader.end(), 0);
  const auto find = [&leader](std::size_t i) {
    while (leader[i] != i) i = leader[i] = leader[leader[i]];
    return i;
  };
  for (std::size_t i = 0; i < m_shapes.size(); ++i) {
    ZR_StopIfAsked();
    if (m_near[i].empty() || !m_shapes[i].isOpaque || HasLineOfItsOwn(*m_shapes[i].object)) continue;
    for (const std::size_t k : m_near[i]) {
      if (k > i && m_shapes[k].GetColor() == m_shapes[i].GetColor() && find(k) != find(i) &&
          !HasLineOfItsOwn(*m_shapes[k].object) && !AreOfOneText(*m_shapes[i].object, *m_shapes[k].object) &&
          Meet(m_shapes[i], m_shapes[k]) == Meeting::Across)
        leader[find(k)] = find(i);
    }
  }
  std::map<std::size_t, std::vector<std::size_t>> clusters;
  for (std::size_t i = 0; i < m_shapes.size(); ++i) clusters[find(i)].push_back(i);
  std::vector<std::vector<std::size_t>> unions;
  for (auto& [first, cluster] : clusters) {
    if (cluster.size() > 1 && CanBeOne(cluster)) unions.push_back(std::move(cluster));
  }
  return unions;
}

std::optional<ObjectPtr> Heap::PartSeenOf(std::size_t lower) const {
  const Shape& shape = m_shapes[lower];
  std::vector<IntPolygons> above;
  for (const std::size_t k : m_near[lower]) {
    const Shape& upper = m_shapes[k];
    if (k < lower || !upper.isOpaque || !shape.HasEdgeIn(ZR_Inset(upper.box, -kSeam))) continue;
    const bool hidesIt = upper.GetColor() != shape.GetColor() ||
                         (!AreOfOneText(*upper.object, *shape.object) && Meet(shape, upper) != Meeting::Within);
    if (hidesIt) above.push_back(upper.area);
  }
  if (above.empty()) return std::nullopt;
  const std::optional<IntPolygons> united = ClipperBridge::Unite(above);
  const auto covered = united ? ClipperBridge::Grow({*united}, {.distance = kSeam * kClipperScale}) : std::nullopt;
  if (!covered) return std::nullopt;
  ObjectPtr rest = ZR_NewShape();
  IntFigure parts;
  bool isHidden = false;
  for (const auto& path : shape.GetOutline().GetPaths()) {
    CZR_VyrnPathList round;
    round.AddPathCopy(*path);
    const std::optional<IntFigure> whole = ClipperBridge::Read(round);
    auto seen = whole ? ClipperBridge::Combine(*whole, *covered, BoolOp::LinesDifference) : std::nullopt;
    if (!seen) return std::nullopt;
    double length = 0;
    for (const IntPolygon& part : seen->open) length += LengthOf(part);
    if (length > path->GetLength() - kLeast) {
      round.MovePathsTo(rest->GetPathList());
      continue;
    }
    isHidden = true;
    std::erase_if(seen->open, [](const IntPolygon& part) { return LengthOf(part) < kLeast; });
    std::ranges::move(seen->open, std::back_inserter(parts.open));
  }
  if (!isHidden) return std::nullopt;
  if (const ObjectPtr lines = ClipperBridge::NewShape(std::move(parts), true, {}))
    lines->GetPathList().MovePathsTo(rest->GetPathList());
  return rest->GetPathList().GetPaths().empty() ? nullptr : std::move(rest);
}

}  // namespace

SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf) {
  SeenShapes seen;
  std::vector<Shape> shapes;
  for (CZR_VyrnObject* const object : objects) {
    if (IsFilledShape(*object)) shapes.emplace_back(*object, groupOf(*object));
  }
  std::optional<Heap> heap(std::move(shapes));
  std::unordered_map<const CZR_VyrnObject*, const CZR_VyrnObject*> lowest;  // of unions
  for (const std::vector<std::size_t>& cluster : heap->FindUnions()) {
    std::vector<CZR_VyrnObject*> members;
    for (const std::size_t i : cluster) members.push_back(heap->GetShapes()[i].object);
    ObjectPtr united = ZR_Unite(members, true, RenderFlags::All);
    if (!united) continue;
    ZR_TakePlaceOf(*members.front(), *united);
    lowest[united.get()] = members.front();
    for (CZR_VyrnObject* const member : members) seen.instead[member] = nullptr;
    seen.instead[members.front()] = std::move(united);
  }
  if (!lowest.empty()) {
    std::vector<Shape> left;
    for (const Shape& shape : heap->GetShapes()) {
      const auto its = seen.instead.find(shape.object);
      if (its == seen.instead.end() || its->second)
        left.emplace_back(its == seen.instead.end() ? *shape.object : *its->second, shape.group);
    }
    heap.emplace(std::move(left));
  }
  const std::span<const Shape> all = heap->GetShapes();
  std::vector<std::optional<ObjectPtr>> parts(all.size());
  ZR_RunInParallel(all.size(), [&](std::size_t i) { parts[i] = heap->PartSeenOf(i); });
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (!parts[i]) continue;
    if (*parts[i]) ZR_TakePlaceOf(*all[i].object, **parts[i]);
    const auto unions = lowest.find(all[i].object);
    seen.instead[unions == lowest.end() ? all[i].object : unions->second] = std::move(*parts[i]);
  }
  return seen;
}
