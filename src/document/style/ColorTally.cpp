#include "document/style/ColorTally.h"

#include <algorithm>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"

void ZR_CountObjectColors(const CZR_VyrnObject& object, ColorTally& tally) {
  object.Walk([&tally](const CZR_VyrnObject& one) {
    if (one.IsGroup() || !one.GetChildren().empty()) return;
    if (one.GetFillType().value == FillType::Color) ++tally[one.GetFillColor().value.GetPacked()];
  });
}

std::vector<CZR_Color> ZR_ListColors(const CZR_VyrnDocument& document) {
  ColorTally tally;
  for (const auto& page : document.GetPages()) {
    ZR_CountObjectColors(page->GetRoot(), tally);
    page->GetRoot().Walk([&tally](const CZR_VyrnObject& one) {
      if (one.IsGroup() || !one.GetChildren().empty() || one.GetStrokeType().value == StrokeType::None) return;
      ++tally[one.GetStrokeColor().value.GetPacked()];
    });
  }
  using Count = std::pair<unsigned, std::int64_t>;
  std::vector<Count> counts(tally.begin(), tally.end());
  std::ranges::stable_sort(counts, std::greater(), &Count::second);
  std::vector<CZR_Color> colors;
  for (const auto& [packed, count] : counts) colors.emplace_back(packed);
  return colors;
}
