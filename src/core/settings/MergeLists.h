// Merges a list of settings that several running programs have changed, each in its own copy,
// when one of them saves it.
#pragma once

#include <algorithm>
#include <vector>

// Items that we have removed go, and items that we have added come. The order is ours if nobody
// else has changed the list.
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
