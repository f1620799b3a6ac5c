#include "document/style/ColorTally.h"

#include "document/objects/VyrnObject.h"

void ZR_CountObjectColors(const CZR_VyrnObject& object, ColorTally& tally) {
  object.Walk([&tally](const CZR_VyrnObject& one) {
    if (one.IsGroup() || !one.GetChildren().empty()) return;
    if (one.GetFillType().value == FillType::Color) ++tally[one.GetFillColor().value.GetRGBValue()];
  });
}
