#include "cutting/jobs/InnerFirst.h"

#include <set>
#include <unordered_map>

#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Lines.h"

namespace {

// Scored and drawn outlines leave their piece where it is.
bool CutsOut(const CZR_VyrnObject& object) {
  const CutDrawType type = object.GetCutDrawType().value;
  if (type == CutDrawType::Draw || type == CutDrawType::Score || type == CutDrawType::Creasing) return false;
  std::vector<CutPath> paths;
  object.Walk([&paths](const CZR_VyrnObject& each) { each.CollectCutPaths(paths); });
  return std::ranges::any_of(paths, [](const CutPath& each) { return each.path->IsClosed(); });
}

double AreaOf(const CZR_DoubleRect& box) { return box.Width() * box.Height(); }

// Of each two groups, where one cuts out pieces on which the other has something: how large the largest of them is.
struct Pieces {
  std::size_t groups;
  std::unordered_map<std::size_t, double> largest{};

  double& Of(std::size_t outer, std::size_t inner) { return largest[outer * groups + inner]; }
};

// Folds may be longer than their card: what has its middle on a piece belongs to it.
Pieces FindPieces(const std::vector<CutObjects>& groups) {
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
  const BoxTree tree(boxes);
  std::vector<std::optional<bool>> cutsOut(objects.size());
  Pieces pieces{groups.size()};
  for (std::size_t i = 0; i < objects.size(); ++i) {
    const Point middle = boxes[i].Center();
    for (const std::size_t outer : tree.FindOverlapping({middle.x, middle.y, middle.x, middle.y})) {
      const double area = AreaOf(boxes[outer]);
      if (groupOf[outer] == groupOf[i] || area <= AreaOf(boxes[i])) continue;
      double& largest = pieces.Of(groupOf[outer], groupOf[i]);
      if (area <= largest) continue;
      if (!cutsOut[outer]) cutsOut[outer] = CutsOut(*objects[outer]);
      if (*cutsOut[outer]) largest = area;
    }
  }
  return pieces;
}

}  // namespace

std::vector<std::size_t> ZR_OrderInnerFirst(const std::vector<CutObjects>& groups) {
  const Pieces pieces = FindPieces(groups);
  std::vector<std::vector<std::size_t>> releases(groups.size());
  std::vector<std::size_t> waitsFor(groups.size());
  for (const auto& [pair, area] : pieces.largest) {
    const std::size_t outer = pair / groups.size(), inner = pair % groups.size();
    const auto opposite = pieces.largest.find(inner * groups.size() + outer);
    if (area <= (opposite == pieces.largest.end() ? 0 : opposite->second)) continue;  // the larger piece counts
    releases[inner].push_back(outer);
    ++waitsFor[outer];
  }
  std::set<std::size_t> left, ready;
  for (std::size_t i = 0; i < groups.size(); ++i) {
    left.insert(i);
    if (waitsFor[i] == 0) ready.insert(i);
  }
  std::vector<std::size_t> order;
  while (!left.empty()) {
    const std::size_t next =
        *(ready.empty() ? left : ready).begin();  // none is ready: they lie on each other in a ring
    order.push_back(next);
    left.erase(next);
    ready.erase(next);
    for (const std::size_t outer : releases[next]) {
      if (--waitsFor[outer] == 0 && left.contains(outer)) ready.insert(outer);
    }
  }
  return order;
}
