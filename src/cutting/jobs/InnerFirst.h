// Which of several groups is cut first, when they may share a sheet.
#pragma once

#include <algorithm>

#include "cutting/jobs/CutGroups.h"

// The places of the groups, in their order but for this: what lies on a piece is done before that is cut out, as it may
// come loose.
std::vector<std::size_t> ZR_OrderInnerFirst(const std::vector<CutObjects>& groups);

template <class Group, class ListObjects>
void ZR_PutInnerFirst(std::vector<Group>& groups, ListObjects listObjects) {
  if (groups.size() < 2) return;
  std::vector<CutObjects> objects;
  std::ranges::transform(groups, std::back_inserter(objects), listObjects);
  std::vector<Group> before = std::exchange(groups, {});
  for (const std::size_t i : ZR_OrderInnerFirst(objects)) groups.push_back(std::move(before[i]));
}
