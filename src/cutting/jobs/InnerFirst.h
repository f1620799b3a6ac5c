// Which of several groups is cut first, when they may share a sheet.
#pragma once

#include <map>

#include "cutting/jobs/CutGroups.h"

bool ZR_CutsOut(const CZR_VyrnObject& object);  // it has an outline that is cut through

// Pairs of groups, of which one cuts out pieces on which the other has something.
class CutOutPieces {
 public:
  using Pair = std::pair<std::size_t, std::size_t>;  // of an outer group and an inner one, by their places

  explicit CutOutPieces(const std::vector<CutObjects>& groups, bool areFilms = false);

  // Each group may cut out pieces on which the other has something: then the larger piece counts.
  bool HasOn(std::size_t outer, std::size_t inner) const { return SizeOf({outer, inner}) > SizeOf({inner, outer}); }
  std::vector<Pair> ListPairs() const;  // all with `HasOn`

 private:
  double SizeOf(Pair pair) const {
    const auto found = m_largest.find(pair);
    return found == m_largest.end() ? 0 : found->second;
  }

  std::map<Pair, double> m_largest{};  // areas
};

// Gives the places of groups in their present order, but each comes after those that it waits for. In a ring, the first
// one does not wait. Each pair is a group and one that it waits for.
std::vector<std::size_t> ZR_PutAfter(std::size_t count, const std::vector<CutOutPieces::Pair>& pairs);

// Gives the places of the groups in the order in which they are to be cut. It is their present order, but what lies on
// a piece is done before that piece is cut out, as it may come loose then.
// With `areFilms`, and if several groups have areas, these are films, which are laid on each other from the first to
// the last. Then only what is drawn or scored comes before its piece: what is cut is a piece of its own, which is laid
// on the one behind it.
std::vector<std::size_t> ZR_OrderInnerFirst(const std::vector<CutObjects>& groups, bool areFilms = false);

template <class Group, class ListObjects>
void ZR_PutInnerFirst(std::vector<Group>& groups, ListObjects listObjects, bool areFilms = false) {
  if (groups.size() < 2) return;
  std::vector<CutObjects> objects;
  std::ranges::transform(groups, std::back_inserter(objects), listObjects);
  std::vector<Group> before = std::exchange(groups, {});
  for (const std::size_t i : ZR_OrderInnerFirst(objects, areFilms)) groups.push_back(std::move(before[i]));
}
