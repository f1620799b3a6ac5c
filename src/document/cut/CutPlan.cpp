#include "document/cut/CutPlan.h"

#include <algorithm>
#include <string>

CZR_String CutPlan::NameSheet(std::int64_t page, const CZR_String& machine) {
  return machine + "#" + std::to_string(page);
}

const CutPlace* CutPlan::FindPlace(std::int64_t page, const CZR_String& machine) const {
  const auto found =
      std::ranges::find_if(places, [&](const CutPlace& each) { return each.page == page && each.cutter == machine; });
  return found == places.end() ? nullptr : &*found;
}

void CutPlan::KeepPlace(const CutPlace& place) {
  constexpr std::size_t kMostPlaces = 200;
  const auto isSameSheet = [&](const CutPlace& each) { return each.page == place.page && each.cutter == place.cutter; };
  const auto its = std::ranges::find_if(places, isSameSheet);
  if (its != places.end()) return void(*its = place);
  if (places.size() >= kMostPlaces) places.erase(places.begin());
  places.push_back(place);
}

bool CutPlan::IsMirroredForOther(std::int64_t page, const CZR_String& machine) const {
  const bool isHeldBack = heldBack == NameSheet(page, machine);
  if (mirror == CutMirror() || isHeldBack || FindPlace(page, machine)) return false;
  return !places.empty() || !materials.contains(machine);
}
