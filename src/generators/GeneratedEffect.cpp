#include "generators/GeneratedEffect.h"

#include "document/objects/Copies.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Inputs.h"

namespace {

constexpr double kMostWorkOfPage = 8;
// Where copies of outlines have their corner, in units. At the origin itself, nodes would lie at round numbers, where
// the last digit of a sum decides how it is rounded, and so whether a bar or a line meets the outline.
constexpr Point kOffGrid{0.00137, 0.00119};

bool TakesEffects(const CZR_VyrnObject& object) {
  return !object.IsGroup() && object.GetKind() != ObjectKind::Image && !ZR_CarriesText(object);
}

}  // namespace

ObjectPtr GeneratedEffect::Build(CZR_VyrnObject& source) const {
  const bool isTooMuch = !(GetWork(source) <= 1);
  if (isTooMuch || !ZR_IsInReach(source.GetRenderPathList(RenderFlags::Style))) return nullptr;
  const Point origin = Point{source.GetBounds().left, source.GetBounds().top} - kOffGrid;
  const ObjectPtr outline = ZR_NewShape();
  ZR_VisitDrawnPaths(
      source, [&](const CZR_VyrnPath& path) { outline->GetPathList().AddPath(path.Clone(PathPositions::Current)); });
  if (outline->GetPathCount() == 0) return nullptr;
  outline->Transform(CZR_Matrix::Translation(-origin.x, -origin.y), TransformFlags::Store);
  ObjectPtr result = BuildOn(*outline, source);
  if (!result || result->GetPathCount() == 0) return nullptr;
  result->Transform(CZR_Matrix::Translation(origin.x, origin.y), TransformFlags::Store);
  ZR_CopyLookTo(source, *result, CopyFlags::Stroke | CopyFlags::Fill);
  result->SetCutDrawType(source.GetCutDrawType().value);
  ZR_MergeDataIds(*result, source);
  return result;
}

bool ZR_CanTakeEffects(std::span<CZR_VyrnObject* const> objects) {
  return std::ranges::any_of(ZR_GetLeaves(objects), [](const CZR_VyrnObject* leaf) { return TakesEffects(*leaf); });
}

double ZR_GetEffectWork(std::span<CZR_VyrnObject* const> objects, const GeneratedEffect& effect) {
  double work = 0;
  for (const CZR_VyrnObject* leaf : ZR_GetLeaves(objects)) work += TakesEffects(*leaf) ? effect.GetWork(*leaf) : 0;
  return work;
}

void ZR_GiveEffect(std::span<CZR_VyrnObject* const> objects, const GeneratedEffectPtr& effect) {
  for (CZR_VyrnObject* leaf : ZR_GetLeaves(objects)) {
    if (!TakesEffects(*leaf)) continue;
    effect->PrepareOwner(*leaf);
    leaf->SetEffect(effect);
  }
}

int ZR_AdmitEffects(CZR_VyrnObject& root) {
  int refused = 0;
  double total = 0;
  root.Walk([&](CZR_VyrnObject& object) {
    const EffectPtr effect = object.GetOwn(Attributes::Effect);
    if (!effect) return;
    const auto* const generated = dynamic_cast<const GeneratedEffect*>(effect.get());
    if (!TakesEffects(object)) {
      if (generated) object.SetOwn(Attributes::Effect, nullptr);  // a text's letters have effects of their own
      return;
    }
    const double work = effect->GetWork(object);
    if (work <= 1 && total + work <= kMostWorkOfPage) {
      total += work;
      if (generated) generated->PrepareOwner(object);  // others may have saved the file with what the effect removes
    } else {
      object.SetOwn(Attributes::Effect, nullptr);
      ++refused;
    }
  });
  return refused;
}
