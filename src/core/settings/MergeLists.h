// A list that several programs change, each in a copy of its own, before one of them writes it.
#pragma once

#include <algorithm>
#include <vector>

// What we have taken away goes, what we have added comes; the order is ours when nobody else has changed anything.
template <class Item>
std::vector<Item> ZR_MergeLists(const std::vector<Item>& before, const std::vector<Item>& ours,
                                std::vector<Item> theirs) {
  const auto has = [](const std::vector<Item>& items, const Item& item) {
    return std::ranges::find(items, item) != items.end();
  };
  if (theirs == before) return ours;
  std::erase_if(theirs, [&](const Item& item) { return has(before, item) && !has(ours, item); });
  for (const Item& item : ours) {
    if (!has(before, item) && !has(theirs, item)) theirs.push_back(item);
  }
  return theirs;
}
