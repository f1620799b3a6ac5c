#include "core/color/AlikeColors.h"

#include <algorithm>

#include "core/color/Color.h"

namespace {

constexpr int kUnseen = 5;  // of 255, in each channel

bool LookAlike(ZR_RGBA a, ZR_RGBA b) {
  return std::max({std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue)}) <= kUnseen;
}

// Gives all colors that look like one of them, if nobody tells any two of these apart; else only that one.
std::vector<unsigned> ListAlike(unsigned color, const std::vector<unsigned>& all) {
  constexpr unsigned kBlue = 0x10000;  // the highest part of packed colors, by which they are sorted
  const ZR_RGBA own(color);
  std::vector<unsigned> alike;
  for (auto i = std::ranges::lower_bound(all, color - (kUnseen + 1) * kBlue); i != all.end(); ++i) {
    const ZR_RGBA other(*i);
    if (other.blue > own.blue + kUnseen) break;
    if (!LookAlike(own, other)) continue;
    if (!std::ranges::all_of(alike, [other](unsigned each) { return LookAlike(ZR_RGBA(each), other); })) return {color};
    alike.push_back(*i);
  }
  return alike;
}

}  // namespace

std::map<unsigned, unsigned> ZR_FindAlike(const std::vector<unsigned>& colors) {
  std::vector<unsigned> all = colors;
  std::ranges::sort(all);
  all.erase(std::ranges::unique(all).begin(), all.end());
  std::map<unsigned, unsigned> first;
  std::map<std::vector<unsigned>, unsigned> known;
  for (const unsigned color : colors) {
    if (!first.contains(color)) first[color] = known.try_emplace(ListAlike(color, all), color).first->second;
  }
  return first;
}
