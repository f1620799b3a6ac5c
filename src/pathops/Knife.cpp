#include "pathops/Knife.h"

#include <algorithm>
#include <numeric>

#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokePattern.h"
#include "geometry/PageUnits.h"
#include "geometry/Segments.h"
#include "pathops/Booleans.h"
#include "pathops/PlainShapes.h"

namespace {

constexpr double kOnLine = 1e-6;

struct Crossing {
  std::size_t segment;  // the segment that starts at the crossing
  bool toRight;
};

class Knife {
 public:
  Knife(Point from, Point to) : m_upper(from), m_lower(to) {
    if (to.y < from.y || (to.y == from.y && to.x > from.x)) std::swap(m_upper, m_lower);
  }

  // Adds the parts of a path to the lists of the left and the right side. False: the path is not crossed, and lies
  // whole in one of them.
  bool Cut(const CZR_VyrnPath& path, CZR_VyrnPathList& left, CZR_VyrnPathList& right) const {
    OutlineSegments all = Split(path);
    std::vector<Crossing> crossings = FindCrossings(all, path.IsClosed());
    // A closed path is crossed once if the cut ends within it: that divides nothing.
    if (crossings.size() < (path.IsClosed() ? 2 : 1)) {
      AddWhole(path, left, right);
      return false;
    }
    if (path.IsClosed()) {
      const std::size_t first = crossings.front().segment;
      std::rotate(all.begin(), all.begin() + long(first), all.end());
      for (Crossing& crossing : crossings) crossing.segment -= first;
    } else {
      // An open path begins on the other side than the one that its first crossing leads to.
      crossings.insert(crossings.begin(), {0, !crossings.front().toRight});
    }
    for (std::size_t i = 0; i < crossings.size(); ++i) {
      const std::size_t from = crossings[i].segment,
                        to = i + 1 < crossings.size() ? crossings[i + 1].segment : all.size();
      (crossings[i].toRight ? right : left).AddPath(ZR_MakePath({&all[from], to - from}));
    }
    return true;
  }

  void AddWhole(const CZR_VyrnPath& path, CZR_VyrnPathList& left, CZR_VyrnPathList& right) const {
    if (path.GetPointCount() > 0) (IsRight(path.GetFirstPoint()->position) ? right : left).AddPath(path.Clone());
  }

  OutlineSegments Split(const CZR_VyrnPath& path) const {
    return ZR_SplitAtLine(ZR_GetSegments(path), m_upper, m_lower);
  }

  // Crossings are where the path changes sides. A path that only touches the cut, or runs along it, has none.
  std::vector<Crossing> FindCrossings(const OutlineSegments& all, bool closed) const {
    // The side from which the path comes: that of a closed one's last segment beside the line.
    int before = 0;
    for (auto segment = all.rbegin(); closed && before == 0 && segment != all.rend(); ++segment) {
      before = SideOf(segment->curve.Reversed());
    }
    std::vector<Crossing> crossings;
    for (std::size_t i = 0; i < all.size(); ++i) {
      const CZR_CubicBezier& curve = all[i].curve;
      const int after = SideOf(curve);
      if (after == 0) continue;
      if (after == -before && ZR_DistanceToSegment(curve.start, m_upper, m_lower) < kOnLine) {
        crossings.push_back({i, after > 0});
      }
      before = SideOf(curve.Reversed());
    }
    return crossings;
  }

  Point GetStart() const { return m_upper; }
  double PlaceOf(Point at) const { return ZR_Dot(at - m_upper, m_lower - m_upper); }  // grows from the start on

 private:
  // The side of the endless line that a point is on: 1 right, -1 left, 0 on the line.
  int SideOf(Point at) const {
    const double away = ZR_Cross(at - m_upper, m_lower - m_upper) / ZR_Distance(m_upper, m_lower);
    return (away > kOnLine) - (away < -kOnLine);
  }

  // The side to which a curve leaves its start.
  int SideOf(const CZR_CubicBezier& curve) const {
    for (const double t : {0.001, 0.03, 0.5, 1.}) {
      if (const int side = SideOf(curve.PointAt(t))) return side;
    }
    return 0;
  }

  // Beyond its ends, the cut goes on straight up and down.
  bool IsRight(Point at) const {
    if (m_upper.y == m_lower.y) return at.y > m_upper.y && at.x >= m_lower.x && at.x <= m_upper.x;
    if (at.y < m_upper.y) return at.x > m_upper.x;
    return at.y > m_lower.y ? at.x > m_lower.x : SideOf(at) > 0;
  }

  Point m_upper, m_lower;  // the ends of the cut; of a level cut, the right one is the upper
};

// Cuts the area that closed outlines fill. It is divided where the cut leads through it from edge to edge: there, each
// side is closed along the cut.
class AreaCut {
 public:
  explicit AreaCut(const Knife& knife) : m_knife(knife) {}

  void Add(const CZR_VyrnPath& path) {
    Ring& ring = m_rings.emplace_back(&path, m_knife.Split(path));
    for (const auto [segment, toRight] : m_knife.FindCrossings(ring.segments, true)) {
      m_gates.push_back({m_rings.size() - 1, segment, toRight, ring.segments[segment].curve.start});
    }
  }

  // Adds both sides of the area to their lists. Gives the number of outlines that are divided.
  std::size_t Run(CZR_VyrnPathList& left, CZR_VyrnPathList& right) {
    PairGates();
    LinkGates();
    for (std::size_t gate = 0; gate < m_gates.size(); ++gate) {
      for (const bool onRight : {false, true}) {
        if (!m_gates[gate].isDone[onRight]) (onRight ? right : left).AddPath(Follow(gate, onRight));
      }
    }
    std::size_t divided = 0;
    for (const Ring& ring : m_rings) {
      if (ring.isDivided)
        ++divided;
      else
        m_knife.AddWhole(*ring.path, left, right);
    }
    return divided;
  }

 private:
  struct Ring {
    const CZR_VyrnPath* path;
    OutlineSegments segments;
    bool isDivided = false;
  };
  struct Gate {  // where an outline crosses the cut
    std::size_t ring, segment;
    bool toRight;
    Point at;
    // Numbers of gates: at the other end of the cut, and the next ones along the outline.
    std::size_t across = 0, next = 0, previous = 0;
    bool isDone[2] = {};  // the left side, the right side
  };

  // Keeps the gates between which the cut runs within the area.
  void PairGates() {
    const auto holdsStart = [this](const Ring& ring) {
      return ZR_PolygonContains(ring.path->Flatten({.step = 1, .apart = 0}), m_knife.GetStart());
    };
    std::ranges::stable_sort(m_gates, {}, [this](const Gate& gate) { return m_knife.PlaceOf(gate.at); });
    bool isInside = !m_gates.empty() && std::ranges::count_if(m_rings, holdsStart) % 2 == 1;
    std::vector<Gate> pairs;
    for (std::size_t i = 0; i < m_gates.size(); ++i) {
      isInside = !isInside;
      if (!isInside || i + 1 == m_gates.size()) continue;
      pairs.insert(pairs.end(), {m_gates[i], m_gates[i + 1]});
      pairs.end()[-2].across = pairs.size() - 1;
      pairs.end()[-1].across = pairs.size() - 2;
    }
    m_gates = std::move(pairs);
  }

  void LinkGates() {
    std::vector<std::size_t> order(m_gates.size());
    std::iota(order.begin(), order.end(), 0);
    const auto place = [this](std::size_t gate) { return std::pair(m_gates[gate].ring, m_gates[gate].segment); };
    std::ranges::sort(order, {}, place);
    for (std::size_t i = 0, first = 0; i < order.size(); ++i) {
      const bool isLast = i + 1 == order.size() || m_gates[order[i + 1]].ring != m_gates[order[i]].ring;
      const std::size_t next = order[isLast ? first : i + 1];
      m_gates[order[i]].next = next;
      m_gates[next].previous = order[i];
      m_rings[m_gates[next].ring].isDivided = true;
      if (isLast) first = i + 1;
    }
  }

  // The segments of an outline from one gate to the next.
  void AddBetween(const Gate& from, const Gate& to, bool reversed, OutlineSegments& out) const {
    const OutlineSegments& all = m_rings[from.ring].segments;
    OutlineSegments between;
    std::size_t i = from.segment;
    do {
      between.push_back(all[i]);
      i = (i + 1) % all.size();
    } while (i != to.segment);
    if (reversed) ZR_Reverse(between);
    std::ranges::move(between, std::back_inserter(out));
  }

  // The border of the part on one side of a gate: it runs in turns along an outline and along the cut.
  std::unique_ptr<CZR_VyrnPath> Follow(std::size_t gate, bool onRight) {
    OutlineSegments border;
    while (!m_gates[gate].isDone[onRight]) {
      Gate& from = m_gates[gate];
      from.isDone[onRight] = true;
      // An outline is followed forwards on the side to which it crosses the cut, and backwards on the other one.
      const bool forwards = from.toRight == onRight;
      Gate& to = m_gates[forwards ? from.next : from.previous];
      if (forwards)
        AddBetween(from, to, false, border);
      else
        AddBetween(to, from, true, border);
      // It may have passed an end of the cut, and come back on its other side.
      onRight = forwards ? !to.toRight : to.toRight;
      to.isDone[onRight] = true;
      gate = to.across;
      border.push_back(ZR_LineSegment(to.at, m_gates[gate].at));
    }
    auto path = ZR_MakePath(border);
    path->Close();
    return path;
  }

  const Knife& m_knife;
  std::vector<Ring> m_rings;
  std::vector<Gate> m_gates;
};

// Whether a shape is cut with a blade, and so falls into closed pieces. Dashed lines and drawn ones are only divided.
bool FallsApart(const CZR_VyrnObject& leaf) {
  const DashPtr& dashes = leaf.GetOwn(Attributes::DashPattern);
  const CutDrawType type = leaf.GetCutDrawType().value;
  return (!dashes || dashes->IsSolid()) &&
         (type == CutDrawType::Cut || type == CutDrawType::PrintCutCut || type == CutDrawType::PrintCutPrint ||
          type == CutDrawType::ColorLayerKeyCut);
}

struct Cut {
  Point from, to;
  std::size_t crossed = 0;  // sub-paths

  // Gives the folder of the two halves; null when the object stays as it is.
  ObjectPtr Divide(const CZR_VyrnObject& object) {
    if (!object.IsVisible() || object.IsLocked() || object.GetKind() == ObjectKind::Image) return nullptr;
    if (const CZR_VyrnObject* text = ZR_TextOf(object))
      return DivideMembers(*ZR_ConvertText(*text, ObjectKind::Folder));
    if (object.IsGroup()) return DivideMembers(object);
    KnifeSides sides = ZR_KnifeSides(object, from, to);
    if (sides.crossed == 0) return nullptr;
    crossed += sides.crossed;
    ObjectPtr folder = ZR_NewContainerFor(object, ObjectKind::Folder);
    folder->SetOwn(Attributes::Library, {});  // a traced picture would still be picked as one
    if (sides.left) folder->AddChild(std::move(sides.left));
    if (sides.right) folder->AddChild(std::move(sides.right));
    return folder;
  }

  // The member that clips a group stays whole, and clips the pieces.
  ObjectPtr DivideMembers(const CZR_VyrnObject& group) {
    const std::size_t before = crossed;
    const std::size_t shown = ZR_GetShownMembers(group).size();
    std::vector<ObjectPtr> members;
    for (const ObjectPtr& child : group.GetChildren())
      members.push_back(members.size() < shown ? Divide(*child) : nullptr);
    if (crossed == before) return nullptr;
    for (std::size_t i = 0; i < members.size(); ++i) {
      if (!members[i]) members[i] = ZR_CopyAsSeen(*group.GetChild(i));
    }
    ObjectPtr all = ZR_NewContainerFor(group, ZR_IsClipping(group) ? ObjectKind::Group : ObjectKind::Folder);
    all->AddChildren(std::move(members));
    return all;
  }
};

}  // namespace

KnifeSides ZR_KnifeSides(const CZR_VyrnObject& leaf, Point from, Point to) {
  const double length = ZR_Distance(from, to);
  if (!(length > 0) || !std::isfinite(length) || !ZR_IsInReach(leaf.GetRenderPathList(RenderFlags::All))) return {};
  const bool fallsApart = FallsApart(leaf);
  ObjectPtr whole = fallsApart ? ZR_ForEvenOdd(leaf) : nullptr;
  if (!whole) ZR_AddOutline(leaf, *(whole = ZR_NewShape()), kOutlineOfRemains);
  KnifeSides sides{ZR_NewShape(), ZR_NewShape()};
  const Knife knife(from, to);
  AreaCut area(knife);
  CZR_VyrnPathList &left = sides.left->GetPathList(), &right = sides.right->GetPathList();
  for (const auto& path : whole->GetPathList().GetPaths()) {
    if (fallsApart && path->IsClosed()) {
      area.Add(*path);
    } else {
      sides.crossed += knife.Cut(*path, left, right);
    }
  }
  sides.crossed += area.Run(left, right);
  for (ObjectPtr* side : {&sides.left, &sides.right}) {
    ZR_MergeDataIds(**side, leaf);
    ZR_CopyLook(leaf, **side, kLookOfRemains);
    ZR_CopyFillingTo(*whole, **side, RenderFlags::None);
    if ((*side)->GetPathList().GetPaths().empty()) side->reset();
  }
  return sides;
}

std::size_t ZR_KnifeCut(ObjectSpan objects, Point from, Point to) {
  Cut cut{from * kUnitsPerInch, to * kUnitsPerInch};
  Replacements changes;
  for (CZR_VyrnObject* object : ZR_OpenFolders(objects)) {
    if (ObjectPtr folder = cut.Divide(*object)) changes.Replace(*object, std::move(folder));
  }
  changes.Apply();
  return cut.crossed;
}
