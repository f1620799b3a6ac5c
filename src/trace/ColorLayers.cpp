#include "trace/ColorLayers.h"

#include <ranges>

#include "core/threads/Job.h"
#include "document/objects/VyrnObjectGroup.h"
#include "draw/Image.h"
#include "trace/TracedShape.h"
#include "trace/core/Boundaries.h"

// Whether a colour may be that of white paper that was scanned or photographed.
static bool IsPaper(const ZR_RGBA& color) {
  constexpr int kDarkest = 225;
  return std::min({color.red, color.green, color.blue}) >= kDarkest;
}

// The number of the background's colour, which is the palette's last one. -1: there is none to remove.
static int FindBackground(const CZR_Image& indices, int count, const CZR_VyrnTraceSettings& settings) {
  const bool hasPaper =
      settings.m_bRemoveBackground && !indices.HasAlpha() && count > 0 && IsPaper(indices.GetPalette()[count - 1]);
  return hasPaper ? count - 1 : -1;
}

ObjectPtr ZR_TraceColorLayers(const CZR_Image& indices, const CZR_Rect& crop, const CZR_VyrnTraceSettings& settings,
                              CZR_VyrnProgress* progress) {
  const std::vector<ZR_RGBA>& palette = indices.GetPalette();
  const int count = int(std::min(palette.size(), settings.m_abColorEnabled.size()));
  const int background = FindBackground(indices, count, settings);
  const TraceOptions options = settings.GetOptions();
  BitPlane darker(crop.Width(), crop.Height());
  std::vector<ObjectPtr> layers;
  for (int index = 0; index < count; ++index) {
    if (!settings.m_abColorEnabled[index]) continue;
    if (progress) progress->SetProgress(index, count);
    BitPlane ink = settings.m_bStackColors ? darker : BitPlane(crop.Width(), crop.Height());
    ZR_AddInkOfIndex(ink, indices, index, crop);
    // Paper goes, but for what the artwork covers. Where there is no artwork, it is all that was asked for, and stays.
    if (index == background && !layers.empty()) {
      const std::optional<BitPlane> artwork = ZR_Silhouette(darker, options, progress);
      if (!artwork) return nullptr;
      ink.KeepInkOf(*artwork);
    }
    ObjectPtr layer = ZR_TraceShape(ink, options, progress);
    if (progress && progress->IsCancelled()) return nullptr;
    darker.AddInkOf(ink);
    if (!layer) continue;
    ZR_ColorTraced(*layer, CZR_Color(palette[index].ToPacked()));
    layers.push_back(std::move(layer));
  }
  if (layers.empty()) return nullptr;

  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  for (ObjectPtr& layer : std::views::reverse(layers)) {
    layer->SetName(std::to_string(group->GetChildren().size() + 1));
    group->AddChild(std::move(layer));
  }
  return group;
}
