#include "pathops/Join.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/VyrnNodeSelection.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "pathops/ClipWindow.h"

namespace {

constexpr double kMeeting = 0.8, kTouching = 0.02;  // a fifth of a millimetre; what files round away
constexpr std::size_t kNone = std::numeric_limits<std::size_t>::max();

void AppendNodes(const CZR_VyrnPath& source, bool reversed, bool skipFirst, bool skipLast, CZR_VyrnPath& target) {
  const auto nodes = source.GetPoints();
  for (std::size_t i = skipFirst; i + skipLast < nodes.size(); ++i) {
    const CZR_VyrnPathPoint& node = *nodes[reversed ? nodes.size() - 1 - i : i];
    target.AddPoint(node.position, node.GetKind(), node.GetNodeType());
  }
}

// Gives the mean width of the area that the lines run around, one after another. 0: they run there and back on the same
// way.
double WidthOf(std::initializer_list<const CZR_VyrnPath*> lines) {
  std::vector<Point> ring;
  for (const CZR_VyrnPath* line : lines) {
    const auto place = line->GetPoints() | std::views::transform(&CZR_VyrnPathPoint::position);
    const bool isReversed =
        !ring.empty() && ZR_Distance(ring.back(), place.back()) < ZR_Distance(ring.back(), place[0]);
    ring.insert(ring.end(), place.begin(), place.end());
    if (isReversed) std::reverse(ring.end() - std::ssize(place), ring.end());
  }
  double area = 0, length = 0;
  for (std::size_t i = 0; i < ring.size(); ++i) {
    const Point from = ring[i] - ring[0], to = ring[(i + 1) % ring.size()] - ring[0];
    area += ZR_Cross(from, to) / 2;
    length += ZR_Distance(from, to);
  }
  return length > 0 ? 2 * std::abs(area) / length : 0;
}

// Whether two ends that are near are a gap in an outline. The ends of a slit, or of a sharp turn, are as near to each
// other, but so are its sides, and the area between them is narrow.
bool IsOpening(double gap, double width) { return width > std::max(2 * gap, kTouching); }

// Sub-paths are linked, and copied once at the end. The ends of sub-path i have the numbers 2 i and 2 i + 1.
class Joiner {
 public:
  explicit Joiner(ObjectSpan leaves) : m_leaves(leaves), m_objectsLeft(leaves.size()) {
    for (std::size_t owner = 0; owner < leaves.size(); ++owner) {
      const auto paths = leaves[owner]->GetPathList().GetPaths();
      m_pathsLeft.push_back(paths.size());
      for (const auto& path : paths) {
        if (!IsJoinable(*path)) continue;
        const std::size_t chain = m_chains.size();
        m_chains.push_back({path.get(), owner, 2 * chain, 2 * chain + 1});
        for (const auto* node : {path->GetFirstPoint(), path->GetLastPoint()})
          m_ends.push_back({node->position, chain});
      }
    }
    std::vector<CZR_DoubleRect> places;
    for (const End& end : m_ends) places.push_back(ZR_BoxAround(end.at, 0));
    m_places.emplace(places);
  }

  void Join() {
    JoinTouching();
    for (std::size_t end = 0; end < m_ends.size() && m_objectsLeft > 1; ++end) {
      const std::size_t other = FindOnlyNeighbour(end);
      if (other != kNone && FindOnlyNeighbour(other) == end) BridgeGap(end, other);
    }
  }

  void JoinTouching() {
    for (bool joined = true; joined && m_objectsLeft > 1;) {
      joined = false;
      for (std::size_t chain = 0; chain < m_chains.size(); ++chain) {
        std::size_t next = 0;
        while (m_chains[chain].state == State::Open) {
          next = FindNext(chain, next);
          if (next == kNone) break;
          Take(m_chains[chain], m_chains[next]);
          joined = true;
        }
      }
    }
  }

  bool HasJoined() const { return std::ranges::any_of(m_chains, &Chain::hasChanged); }

  // Deletes objects of which nothing is left, and gives the others that have changed their new outlines.
  void Apply() const {
    Replacements changes;
    auto next = m_chains.begin();  // chains are listed object by object
    for (std::size_t owner = 0; owner < m_leaves.size(); ++owner) {
      const auto first = next;
      next = std::find_if(first, m_chains.end(), [owner](const Chain& chain) { return chain.owner != owner; });
      CZR_VyrnObject& object = *m_leaves[owner];
      const auto paths = object.GetPathList().GetPaths();
      const bool isDot = paths.size() == 1 && paths[0]->GetPointCount() < 2;
      if (isDot || (m_pathsLeft[owner] == 0 && !paths.empty())) {
        changes.Replace(object, nullptr);
      } else if (std::any_of(first, next, [](const Chain& chain) { return chain.hasChanged; })) {
        changes.SetOutline(object, BuildOutline(object, &*first));
      }
    }
    changes.Apply();
  }

 private:
  enum class State { Open, Closed, Taken };
  struct Chain {  // a sub-path with all that it has taken
    const CZR_VyrnPath* path;
    std::size_t owner, head, tail;  // the number of its object, and those of its ends
    State state = State::Open;
    bool hasChanged = false;
  };
  struct End {
    Point at;
    std::size_t chain;  // the chain that ends here; kNone: the end is linked
    std::size_t link = kNone;
    bool isDropped = false;  // the node that this one is linked to stands for both
  };
  static bool IsJoinable(const CZR_VyrnPath& path) {
    return !path.IsClosed() && path.GetPointCount() > 1 && ZR_IsFinite(path.GetNodeBounds());
  }
  static std::size_t OtherEndOf(std::size_t end) { return end ^ 1; }  // of the same sub-path
  bool Touch(std::size_t a, std::size_t b) const { return ZR_IsNear(m_ends[a].at, m_ends[b].at, kTouching); }

  std::vector<std::size_t> FindNear(std::size_t end) const {  // itself, too
    return m_places->FindOverlapping(ZR_BoxAround(m_ends[end].at, kMeeting));
  }

  // The first chain that touches this one, from number `from` on.
  std::size_t FindNext(std::size_t chain, std::size_t from) const {
    std::size_t first = kNone;
    for (const std::size_t end : {m_chains[chain].head, m_chains[chain].tail}) {
      for (const std::size_t near : FindNear(end)) {
        const std::size_t other = m_ends[near].chain;
        if (other >= from && other < first && other != chain && Touch(end, near)) first = other;
      }
    }
    return first;
  }

  // The one end that is near; kNone where there are several, also if these are linked already.
  std::size_t FindOnlyNeighbour(std::size_t end) const {
    std::size_t found = kNone;
    if (m_ends[end].chain == kNone) return kNone;
    for (const std::size_t near : FindNear(end)) {
      if (near == end || !ZR_IsNear(m_ends[end].at, m_ends[near].at, kMeeting)) continue;
      if (found != kNone) return kNone;
      found = near;
    }
    return found;
  }

  std::size_t FarEndOf(std::size_t end) const {
    const Chain& chain = m_chains[m_ends[end].chain];
    return chain.head == end ? chain.tail : chain.head;
  }

  // Joins two ends by a short line; no node moves. Two cuts side by side stay two, however near their ends are.
  void BridgeGap(std::size_t end, std::size_t other) {
    const std::size_t index = m_ends[end].chain, takenIndex = m_ends[other].chain;
    if (index == takenIndex) return;
    const std::size_t far = FarEndOf(other), ownFar = FarEndOf(end);
    if (ZR_IsNear(m_ends[far].at, m_ends[ownFar].at, kMeeting)) {
      const double gap =
          std::max(ZR_Distance(m_ends[end].at, m_ends[other].at), ZR_Distance(m_ends[far].at, m_ends[ownFar].at));
      if (!IsOpening(gap, WidthOf({BuildPath(m_chains[index]).get(), BuildPath(m_chains[takenIndex]).get()}))) return;
    }
    Link(end, other);
  }

  // The chain of the first end takes that of the other one.
  void Link(std::size_t end, std::size_t other) {
    const std::size_t index = m_ends[end].chain, far = FarEndOf(other);
    Chain &chain = m_chains[index], &taken = m_chains[m_ends[other].chain];
    (chain.head == end ? chain.head : chain.tail) = far;
    m_ends[end].link = other, m_ends[other].link = end;
    m_ends[end].chain = m_ends[other].chain = kNone;
    m_ends[far].chain = index;
    taken.state = State::Taken;
    chain.hasChanged = taken.hasChanged = true;
    if (--m_pathsLeft[taken.owner] == 0) --m_objectsLeft;
  }

  void Take(Chain& chain, const Chain& taken) {
    const std::pair<std::size_t, std::size_t> pairs[] = {
        {chain.tail, taken.head}, {chain.head, taken.tail}, {chain.tail, taken.tail}, {chain.head, taken.head}};
    const auto* const pair =
        std::ranges::find_if(pairs, [this](const auto& each) { return Touch(each.first, each.second); });
    m_ends[pair->second].isDropped = true;
    Link(pair->first, pair->second);
    // Only lines that are joined at their last ends close at once. Others may still take a third one that ends there,
    // and are closed by BuildPath if they run around something.
    if (pair != &pairs[2] || !Touch(chain.head, chain.tail)) return;
    chain.state = State::Closed;
    m_ends[chain.head].chain = m_ends[chain.tail].chain = kNone;
  }

  std::unique_ptr<CZR_VyrnPath> BuildPath(const Chain& chain) const {
    auto path = std::make_unique<CZR_VyrnPath>();
    // From sub-path to sub-path: each is entered at one end, and left at its other one, which is linked to the next.
    for (std::size_t entry = chain.head, exit; entry != kNone; entry = m_ends[exit].link) {
      exit = OtherEndOf(entry);
      const bool isReversed = entry > exit;
      AppendNodes(*m_chains[entry / 2].path, isReversed, m_ends[entry].isDropped, m_ends[exit].isDropped, *path);
    }
    if (chain.state == State::Closed) path->Close();
    if (chain.hasChanged) ZR_CloseLoop(*path);
    return path;
  }

  // `chain` is that of the object's first open sub-path.
  ObjectPtr BuildOutline(const CZR_VyrnObject& object, const Chain* chain) const {
    ObjectPtr shape = ZR_NewShape();
    for (const auto& path : object.GetPathList().GetPaths()) {
      const Chain* const own = IsJoinable(*path) ? chain++ : nullptr;
      if (own && own->state == State::Taken) continue;
      shape->GetPathList().AddPath(own ? BuildPath(*own) : path->Clone(PathPositions::Current));
    }
    return shape;
  }

  ObjectSpan m_leaves;
  std::vector<std::size_t> m_pathsLeft;  // of each leaf: the sub-paths that no other has taken
  std::size_t m_objectsLeft;             // with such sub-paths
  std::vector<Chain> m_chains;
  std::vector<End> m_ends;
  std::optional<BoxTree> m_places;  // of the ends
};

// Gives the outermost clipping groups that hold lines.
ObjectList FindClippedLines(ObjectSpan objects) {
  ObjectList groups;
  for (CZR_VyrnObject* const object : objects) {
    CZR_VyrnObject* top = object;
    for (CZR_VyrnObject* above = object; above; above = above->GetParent()) {
      if (ZR_IsClipping(*above)) top = above;
    }
    top->Walk([&groups](CZR_VyrnObject& each) {
      if (!ZR_IsClipping(each)) return true;
      if (std::ranges::find(groups, &each) == groups.end()) groups.push_back(&each);
      return false;
    });
  }
  // Groups are left out if their members would look different afterwards. A stroke around an area, for example, would
  // also run along the edge of the clip.
  const auto looksOtherwise = [](const CZR_VyrnObject* leaf) {
    return ZR_CarriesText(*leaf) || ZR_IsPicture(*leaf) || (ZR_HasVisibleFill(*leaf) && ZR_HasVisibleStroke(*leaf));
  };
  std::erase_if(groups, [&](CZR_VyrnObject* group) {
    const ObjectList leaves = ZR_GetLeaves({&group, 1});
    return std::ranges::any_of(leaves, looksOtherwise) ||
           std::ranges::all_of(leaves, [](const auto* leaf) { return ZR_HasVisibleFill(*leaf); });
  });
  return groups;
}

}  // namespace

ObjectList ZR_TakeSeenLines(ObjectSpan objects) {
  const ObjectList groups = FindClippedLines(objects);
  if (groups.empty()) return {};
  SeenParts seen;
  Replacements changes;
  // All that could be joined: the objects outside of clipping groups as they are, and what is seen of those within.
  ObjectList lines = ZR_GetLeaves(objects);
  std::erase_if(lines, [](const CZR_VyrnObject* leaf) {
    for (; leaf; leaf = leaf->GetParent()) {
      if (ZR_IsClipping(*leaf)) return true;
    }
    return false;
  });
  for (CZR_VyrnObject* group : groups) {
    std::vector<ObjectPtr> parts;
    for (const CZR_VyrnObject* const leaf : ZR_GetLeaves({&group, 1})) {
      std::optional<ObjectPtr> part = seen.PartOf(*leaf, *leaf, ZR_HasVisibleFill(*leaf));
      if (!part) part = ZR_CopyAsSeen(*leaf);
      if (!*part) continue;
      lines.push_back(part->get());
      parts.push_back(std::move(*part));
    }
    changes.Replace(*group, std::move(parts));
  }
  Joiner joiner(lines);  // only to see whether there is anything to join: else the groups stay
  joiner.Join();
  return joiner.HasJoined() ? changes.Apply() : ObjectList();
}

void ZR_CloseLoop(CZR_VyrnPath& path) {
  if (path.IsClosed() || path.GetPointCount() < 3) return;
  const Point first = path.GetFirstPoint()->position, last = path.GetLastPoint()->position;
  if (ZR_IsNear(first, last, kMeeting) && IsOpening(ZR_Distance(first, last), WidthOf({&path}))) path.Close();
}

void ZR_JoinPaths(ObjectSpan objects) {
  ObjectList leaves = ZR_GetLeaves(objects);
  std::erase_if(leaves, [](const CZR_VyrnObject* leaf) {
    const CZR_VyrnObject* const parent = leaf->GetParent();
    return (parent && ZR_TextOf(*parent)) || !ZR_IsInReach(leaf->GetPathList());
  });
  Joiner joiner(leaves);
  joiner.Join();
  joiner.Apply();
}

bool ZR_JoinSelectedNodes(const CZR_VyrnNodeSelection& nodes) {
  if (nodes.GetCount() != 2) return false;
  const CZR_VyrnNodeSelection::Entry kept = nodes.GetEntries()[0], taken = nodes.GetEntries()[1];
  const auto isEnd = [](const CZR_VyrnNodeSelection::Entry& entry) {
    // Nodes of a shadow layer can be selected, too, but that is always built anew from the object's own paths.
    const bool isOwn = entry.path->GetList() == &entry.object->GetPathList();
    return isOwn && !entry.path->IsClosed() && (entry.anchor->IsFirst() || entry.anchor->IsLast());
  };
  if (kept.path == taken.path || !isEnd(kept) || !isEnd(taken)) return false;
  auto joined = std::make_unique<CZR_VyrnPath>();
  const bool inFront = kept.anchor->IsFirst();
  if (inFront) AppendNodes(*taken.path, taken.anchor->IsFirst(), false, false, *joined);
  AppendNodes(*kept.path, false, false, false, *joined);
  if (!inFront) AppendNodes(*taken.path, !taken.anchor->IsFirst(), false, false, *joined);

  Replacements changes;
  const auto rebuild = [&](CZR_VyrnObject& object) {
    ObjectPtr shape = ZR_NewShape();
    CZR_VyrnPathList& paths = shape->GetPathList();
    for (const auto& path : object.GetPathList().GetPaths()) {
      if (path.get() == taken.path) continue;
      paths.AddPath(path.get() == kept.path ? std::move(joined) : path->Clone(PathPositions::Current));
    }
    if (paths.GetPaths().empty()) return changes.Replace(object, nullptr);
    changes.SetOutline(object, std::move(shape));
  };
  rebuild(*kept.object);
  if (taken.object != kept.object) rebuild(*taken.object);
  changes.Apply();
  return true;
}
