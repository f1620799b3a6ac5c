#include "generators/stones/Tally.h"

#include "document/objects/VyrnObject.h"
#include "generators/stones/Settings.h"
#include "pathops/ClipWindow.h"

void ZR_TallyStones(const CZR_VyrnObject& root, CZR_VyrnRhinestoneTally& tally) {
  SeenParts seen;
  root.Walk([&](const CZR_VyrnObject& object) {
    const auto* const stones = CZR_VyrnRhinestoneSettings::Of(object.GetOwn(Attributes::Effect));
    if (!object.GetEffectObject() || !stones) return;
    const std::optional<ObjectPtr> part = seen.PartOf(object);
    const CZR_VyrnObject* const cut = part ? part->get() : &object;
    if (!cut) return;
    tally[object.GetOwn(Attributes::FillColor).GetPacked() & 0xFFFFFF][stones->m_dStoneSize] +=
        std::ssize(cut->GetRenderPathList(RenderFlags::All).GetPaths());
  });
}

std::int64_t ZR_CountStones(std::span<CZR_VyrnObject* const> objects) {
  CZR_VyrnRhinestoneTally tally;
  for (const CZR_VyrnObject* object : objects) ZR_TallyStones(*object, tally);
  std::int64_t total = 0;
  for (const auto& sizes : tally | std::views::values)
    for (const std::int64_t count : sizes | std::views::values) total += count;
  return total;
}
