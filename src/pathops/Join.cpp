#include "pathops/Join.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "document/objects/VyrnObject.h"
#include "document/selection/VyrnNodeSelection.h"
#include "geometry/Lines.h"

namespace {

constexpr double kMeeting = 0.8, kLeastLoop = 1;  // the ends of less meet anyway
constexpr std::size_t kNone = std::numeric_limits<std::size_t>::max();

void AppendNodes(const CZR_VyrnPath& source, bool reversed, bool skipFirst, bool skipLast, CZR_VyrnPath& target) {
  const auto nodes = source.GetPoints();
  for (std::size_t i = skipFirst; i + skipLast < nodes.size(); ++i) {
    const CZR_VyrnPathPoint& node = *nodes[reversed ? nodes.size() - 1 - i : i];
    target.AddPoint(node.position, node.GetKind(), node.GetNodeType());
  }
}

// Sub-paths are linked, and copied once at the end. The ends of sub-path i have the numbers 2 i and 2 i + 1.
class Joiner {
 public:
  explicit Joiner(ObjectSpan leaves) : m_leaves(leaves), m_objectsLeft(leaves.size()) {
    m_chains.reserve(leaves.size());
    m_ends.reserve(2 * leaves.size());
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
    FindNeighbours();
  }

  void Join() {
    for (bool joined = true; joined && m_objectsLeft > 1;) {
      joined = false;
      for (std::size_t chain = 0; chain < m_chains.size(); ++chain) {
        for (std::size_t next = 0; m_chains[chain].state == State::Open && (next = FindNext(chain, next)) != kNone;) {
          Take(chain, next);
          joined = true;
        }
      }
    }
  }

  void Apply() const {
    Replacements changes;
    auto chain = m_chains.begin();
    for (std::size_t owner = 0; owner < m_leaves.size(); ++owner) {
      const auto from = chain;
      chain = std::find_if(from, m_chains.end(), [owner](const Chain& each) { return each.owner != owner; });
      CZR_VyrnObject& object = *m_leaves[owner];
      const auto paths = object.GetPathList().GetPaths();
      const bool isDot = paths.size() == 1 && paths[0]->GetPointCount() < 2;
      if (isDot || (m_pathsLeft[owner] == 0 && !paths.empty())) {
        changes.Replace(object, nullptr);
      } else if (std::any_of(from, chain, [](const Chain& each) { return each.hasChanged; })) {
        changes.SetOutline(object, BuildOutline(object, &*from));
      }
    }
    changes.Apply();
  }

 private:
  enum class State { Open, Closed, Taken };
  struct Chain {  // a sub-path with all that it has taken
    const CZR_VyrnPath* path;
    std::size_t owner, head, tail;
    State state = State::Open;
    bool hasChanged = false;
  };
  struct End {
    Point at;
    std::size_t chain;  // of which it is an end; kNone: it is linked
    std::size_t link = kNone;
    bool isDropped = false;  // the node that it is linked to stands for both
  };
  struct Placed {
    double column, y;
    std::size_t end;
    friend auto operator<=>(const Placed&, const Placed&) = default;
  };

  static bool IsJoinable(const CZR_VyrnPath& path) { return !path.IsClosed() && path.GetPointCount() > 1; }
  bool Meet(std::size_t a, std::size_t b) const { return ZR_IsNear(m_ends[a].at, m_ends[b].at, kMeeting); }

  // Ends lie in columns, and in these from the top: for each, where to start looking in its own and the two beside it.
  void FindNeighbours() {
    m_placed.reserve(m_ends.size());
    for (std::size_t end = 0; end < m_ends.size(); ++end) {
      m_placed.push_back({std::floor(m_ends[end].at.x / kMeeting), m_ends[end].at.y, end});
    }
    std::ranges::sort(m_placed);
    m_starts.resize(m_ends.size());
    std::array<std::size_t, 3> starts{};
    for (const Placed& placed : m_placed) {
      for (int side = 0; side < 3; ++side) {
        const Placed least{placed.column + side - 1, placed.y - kMeeting, 0};
        while (starts[side] < m_placed.size() && m_placed[starts[side]] < least) ++starts[side];
      }
      m_starts[placed.end] = starts;
    }
  }

  // The first other chain, from that one on, that meets this one.
  std::size_t FindNext(std::size_t chain, std::size_t from) const {
    std::size_t first = kNone;
    for (const std::size_t end : {m_chains[chain].head, m_chains[chain].tail}) {
      const Point at = m_ends[end].at;
      for (int side = 0; side < 3; ++side) {
        const Placed most{std::floor(at.x / kMeeting) + side - 1, at.y + kMeeting, kNone};
        for (std::size_t i = m_starts[end][side]; i < m_placed.size() && m_placed[i] < most; ++i) {
          const std::size_t other = m_ends[m_placed[i].end].chain;
          if (other >= from && other < first && other != chain && Meet(end, m_placed[i].end)) first = other;
        }
      }
    }
    return first;
  }

  void Take(std::size_t index, std::size_t takenIndex) {
    Chain &chain = m_chains[index], &taken = m_chains[takenIndex];
    const auto link = [&](std::size_t& own, std::size_t dropped, std::size_t far) {
      if (!Meet(own, dropped)) return false;
      m_ends[own].link = dropped, m_ends[dropped].link = own;
      m_ends[own].chain = m_ends[dropped].chain = kNone;
      m_ends[dropped].isDropped = true;
      m_ends[own = far].chain = index;
      return true;
    };
    if (!link(chain.tail, taken.head, taken.tail) && !link(chain.head, taken.tail, taken.head)) {
      if (!link(chain.tail, taken.tail, taken.head)) {
        link(chain.head, taken.head, taken.tail);
      } else if (Meet(chain.head, chain.tail)) {
        chain.state = State::Closed;
        m_ends[chain.head].chain = m_ends[chain.tail].chain = kNone;
      }
    }
    taken.state = State::Taken;
    chain.hasChanged = taken.hasChanged = true;
    if (--m_pathsLeft[taken.owner] == 0) --m_objectsLeft;
  }

  static bool IsLoop(const CZR_VyrnPath& path) {
    const CZR_DoubleRect& box = path.GetCurveBounds();
    return std::min(box.Width(), box.Height()) > kLeastLoop &&
           ZR_IsNear(path.GetFirstPoint()->position, path.GetLastPoint()->position, kMeeting);
  }

  std::unique_ptr<CZR_VyrnPath> BuildPath(const Chain& chain) const {
    auto path = std::make_unique<CZR_VyrnPath>();
    for (std::size_t end = chain.head; end != kNone; end = m_ends[end ^ 1].link) {
      AppendNodes(*m_chains[end / 2].path, end & 1, m_ends[end].isDropped, m_ends[end ^ 1].isDropped, *path);
    }
    if (chain.state == State::Closed || (chain.hasChanged && IsLoop(*path))) path->Close();
    return path;
  }

  // `chain`: that of its first open sub-path.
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
  std::vector<std::size_t> m_pathsLeft;  // of each
  std::size_t m_objectsLeft;
  std::vector<Chain> m_chains;
  std::vector<End> m_ends;
  std::vector<Placed> m_placed;
  std::vector<std::array<std::size_t, 3>> m_starts;
};

}  // namespace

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
