#include "cutting/jobs/InnerFirst.h"

#include <set>

#include "core/threads/Stopping.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Lines.h"
#include "pathops/SeenShapes.h"

namespace {

bool IsCutThrough(const CZR_VyrnObject& object) {
  const CutDrawType type = object.GetCutDrawType().value;
  return type != CutDrawType::Draw && type != CutDrawType::Score && type != CutDrawType::Creasing;
}

bool HasAreas(const CutObjects& group) {
  return std::ranges::any_of(group, [](const CZR_VyrnObject* object) { return ZR_HidesOthers(*object); });
}

double AreaOf(const CZR_DoubleRect& box) { return box.Width() * box.Height(); }

}  // namespace

bool ZR_CutsOut(const CZR_VyrnObject& object) {
  if (!IsCutThrough(object)) return false;
  std::vector<CutPath> paths;
  object.Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
  return std::ranges::any_of(paths, [](const CutPath& each) { return each.path->IsClosed(); });
}

// Notes for each two groups the largest piece that one cuts out and on which the other has something. An object belongs
// to a piece if its middle lies on it: folds may be longer than their card.
CutOutPieces::CutOutPieces(const std::vector<CutObjects>& groups, bool areFilms) {
  std::vector<std::size_t> groupOf;
  std::vector<const CZR_VyrnObject*> objects;
  std::vector<CZR_DoubleRect> boxes;
  for (std::size_t group = 0; group < groups.size(); ++group) {
    for (const CZR_VyrnObject* const object : groups[group]) {
      if (!ZR_IsFinite(object->GetBounds())) continue;
      groupOf.push_back(group);
      objects.push_back(object);
      boxes.push_back(object->GetBounds());
    }
  }
  const bool areLaid = areFilms && std::ranges::count_if(groups, HasAreas) > 1;
  const BoxTree tree(boxes);
  std::vector<std::optional<bool>> cutsOut(objects.size());
  for (std::size_t i = 0; i < objects.size(); ++i) {
    ZR_StopIfAsked();
    // Of copies that lie on one another, only the first one is looked at.
    if (i > 0 && groupOf[i] == groupOf[i - 1] && boxes[i] == boxes[i - 1]) continue;
    if (areLaid && IsCutThrough(*objects[i])) continue;  // a piece of its own, which is laid on the one behind it
    const Point middle = boxes[i].Center();
    for (const std::size_t outer : tree.FindOverlapping({middle.x, middle.y, middle.x, middle.y})) {
      const double area = AreaOf(boxes[outer]);
      if (groupOf[outer] == groupOf[i] || area <= AreaOf(boxes[i])) continue;
      double& largest = m_largest[{groupOf[outer], groupOf[i]}];
      if (area <= largest) continue;
      if (!cutsOut[outer]) cutsOut[outer] = ZR_CutsOut(*objects[outer]);
      if (*cutsOut[outer]) largest = area;
    }
  }
}

std::vector<CutOutPieces::Pair> CutOutPieces::ListPairs() const {
  std::vector<Pair> pairs;
  for (const auto& [pair, area] : m_largest) {
    if (HasOn(pair.first, pair.second)) pairs.push_back(pair);
  }
  return pairs;
}

std::vector<std::size_t> ZR_PutAfter(std::size_t count, const std::vector<CutOutPieces::Pair>& pairs) {
  // Of the groups that wait for none, the first one is next.
  std::vector<std::vector<std::size_t>> releases(count);  // for each group: the groups that wait for it
  std::vector<std::size_t> waitsFor(count);               // for each group: for how many it still waits
  for (const auto& [later, earlier] : pairs) {
    releases[earlier].push_back(later);
    ++waitsFor[later];
  }
  std::set<std::size_t> left, ready;
  for (std::size_t i = 0; i < count; ++i) {
    left.insert(i);
    if (waitsFor[i] == 0) ready.insert(i);
  }
  std::vector<std::size_t> order;
  while (!left.empty()) {
    // If no group is ready, they wait for each other in a ring: the first one that is left breaks it.
    const std::size_t next = *(ready.empty() ? left : ready).begin();
    order.push_back(next);
    left.erase(next);
    ready.erase(next);
    for (const std::size_t later : releases[next]) {
      if (--waitsFor[later] == 0 && left.contains(later)) ready.insert(later);
    }
  }
  return order;
}

std::vector<std::size_t> ZR_OrderInnerFirst(const std::vector<CutObjects>& groups, bool areFilms) {
  return ZR_PutAfter(groups.size(), CutOutPieces(groups, areFilms).ListPairs());
}
