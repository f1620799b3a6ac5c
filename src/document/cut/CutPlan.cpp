#include "document/cut/CutPlan.h"

#include <algorithm>
#include <string>

CZR_String CutPlan::NameSheet(std::int64_t page, const CZR_String& machine) {
  return machine + "#" + std::to_string(page);
}

const PageMirror* CutPlan::FindMirror(std::int64_t page, const CZR_String& machine) const {
  const auto isIts = [&](const PageMirror& each) { return each.page == page && each.cutter == machine; };
  const auto found = std::ranges::find_if(mirrors, isIts);
  return found == mirrors.end() ? nullptr : &*found;
}

void CutPlan::KeepMirror(const PageMirror& its) {
  constexpr std::size_t kMost = 200;
  std::erase_if(mirrors, [&](const auto& each) { return each.page == its.page && each.cutter == its.cutter; });
  if (mirrors.size() >= kMost) mirrors.erase(mirrors.begin());
  mirrors.push_back(its);
}

bool CutPlan::IsMirroredForOther(std::int64_t page, const CZR_String& machine) const {
  const bool isHeldBack = heldBack == NameSheet(page, machine);
  if (mirror == CutMirror() || isHeldBack || FindMirror(page, machine)) return false;
  return !mirrors.empty() || !materials.contains(machine);
}
