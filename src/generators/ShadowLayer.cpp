#include "generators/ShadowLayer.h"

#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"
#include "pathops/OverlapClusters.h"

void ShadowLayerSettings::TakeColorsFrom(const CZR_Color& fill) {
  const ZR_RGBA own((fill.GetRGBValue() & 0xFFFFFF) == 0 ? 0x808080 : fill.GetRGBValue());
  start = CZR_Color(own.red * 3 / 4, own.green * 3 / 4, own.blue * 3 / 4);
  end = CZR_Color(own.red / 10, own.green / 10, own.blue / 10);
}

static CZR_Color ColorOf(std::size_t layer, const ShadowLayerSettings& settings) {
  if (layer == 0) return settings.start;
  const Rgb from = settings.start.GetRGB(), to = settings.end.GetRGB();
  const double part = double(layer) / double(settings.count);
  return {std::lerp(from.red, to.red, part), std::lerp(from.green, to.green, part),
          std::lerp(from.blue, to.blue, part)};
}

ObjectPtr ZR_BuildShadowLayer(CZR_VyrnObjectUtilsOffset& source, const ShadowLayerSettings& settings, bool simplify) {
  CZR_VyrnOffsetParams params{.join = settings.join,
                              .distance = settings.size * (settings.inset ? -kUnitsPerInch : kUnitsPerInch),
                              .miterLimit = std::max(settings.miterLimit, 0.0),
                              .simplify = simplify,
                              .dropInner = settings.blackout,
                              .skipLocked = true,
                              .skipHidden = true,
                              .framePhotos = true};
  std::vector<ObjectPtr> layers;
  for (ObjectPtr next = source.Run(params); next;) {
    const CZR_Color color = ColorOf(layers.size(), settings);
    CZR_VyrnObject* const layer = layers.emplace_back(std::move(next)).get();
    if (settings.blackout) ZR_RemoveInnerPaths(*layer);
    layer->SetFillColor(color);
    layer->SetStrokeColor(color);
    if (settings.outlineOnly) layer->SetFillType(FillType::None);
    params.distance *= settings.variance;
    if (std::ssize(layers) < settings.count) next = ZR_Offset({&layer, 1}, params);
  }
  if (layers.size() < 2) return layers.empty() ? nullptr : std::move(layers.front());
  if (!settings.inset) std::ranges::reverse(layers);
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->AddChildren(std::move(layers));
  return group;
}

// Beside other shapes, pictures get no outline; insets of shapes that adjoin are one. Many objects are a pattern.
static bool AreOutlinedTogether(ObjectSpan objects, const ShadowLayerSettings& settings) {
  constexpr std::size_t kMostByThemselves = 200;
  bool hasPicture = false;
  for (const CZR_VyrnObject* const object : objects)
    object->Walk([&](const CZR_VyrnObject& each) { hasPicture |= each.GetKind() == ObjectKind::Image; });
  return objects.size() < 2 || objects.size() > kMostByThemselves || settings.inset || hasPicture;
}

ObjectPtr ZR_BuildShadowLayers(ObjectSpan objects, const ShadowLayerSettings& settings) {
  const auto build = [&settings](ObjectSpan those) {
    CZR_VyrnObjectUtilsOffset source(those);
    return ZR_BuildShadowLayer(source, settings, true);
  };
  const ObjectList members = ZR_OpenFolders(objects);
  if (AreOutlinedTogether(members, settings)) return build(objects);
  std::vector<ObjectPtr> layers;
  ObjectList outlined, largest;
  for (CZR_VyrnObject* const member : members) {
    ObjectPtr layer = build({&member, 1});
    if (!layer) continue;
    outlined.push_back(member);
    largest.push_back(layer->IsGroup() ? layer->GetChild(0) : layer.get());
    layers.push_back(std::move(layer));
  }
  std::vector<ObjectPtr> separate;
  for (const std::vector<std::size_t>& cluster : ZR_FindOverlapClusters(largest, kMeetingGap)) {
    ObjectList those;
    for (const std::size_t i : cluster) those.push_back(outlined[i]);
    separate.push_back(those.size() > 1 ? build(those) : std::move(layers[cluster[0]]));
  }
  if (separate.size() < 2) return separate.empty() ? nullptr : std::move(separate.front());
  ObjectPtr folder = ZR_NewContainer(ObjectKind::Folder);  // a frame drawn around one of them selects it
  folder->AddChildren(std::move(separate));
  return folder;
}
