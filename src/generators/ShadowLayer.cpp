#include "generators/ShadowLayer.h"

#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"
#include "output/ThickLines.h"

void ShadowLayerSettings::TakeColorsFrom(const CZR_Color& fill) {
  const ZR_RGBA own((fill.GetPacked() & 0xFFFFFF) == 0 ? 0x808080 : fill.GetPacked());
  start = CZR_Color(own.red * 3 / 4, own.green * 3 / 4, own.blue * 3 / 4);
  end = CZR_Color(own.red / 10, own.green / 10, own.blue / 10);
}

bool ZR_HasShadowLayer(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* const parent = object.GetParent();
  const std::size_t index = parent ? parent->IndexOfChild(object).value_or(0) : 0;
  return index > 0 && parent->GetChildren()[index - 1]->GetName().value == kShadowLayerName;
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
                              .framePhotos = true,
                              .thickLine = kThickLine};
  std::vector<ObjectPtr> layers;
  for (ObjectPtr next = source.Run(params); next;) {
    const CZR_Color color = ColorOf(layers.size(), settings);
    CZR_VyrnObject* const layer = layers.emplace_back(std::move(next)).get();
    if (settings.blackout) ZR_RemoveInnerPaths(*layer);  // a C that grows until it closes has got a new hole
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
