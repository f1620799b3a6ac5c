// What rhinestones, lattices and line fills have in common.
#pragma once

#include "document/objects/Attributes.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/PageUnits.h"

inline constexpr double kLongestSetting = 1000;  // inches
inline constexpr double kWidestAngle = 1e6;      // degrees

// A result is built at every load, undo and stretch, so its work has a limit. It is built from a copy of the outline
// that lies at the origin: wherever the object is, it gets the same.
class GeneratedEffect : public EffectSettings {
 public:
  EffectLook GetLook() const override { return EffectLook::Areas; }
  // Above 1 nothing is built. Infinite for settings that make no sense.
  double GetWork(const CZR_VyrnObject& source) const override = 0;
  ObjectPtr Build(CZR_VyrnObject& source) const final;
  virtual void PrepareOwner(CZR_VyrnObject&) const {}  // what else changes in an object that is given the effect

 protected:
  // The result has no look yet. The source is only asked what it is.
  virtual ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const = 0;
};

template <class Record>
class EffectRecord : public GeneratedEffect {
 public:
  static const Record* Of(const EffectPtr& effect) {  // null: it is another one
    return dynamic_cast<const Record*>(effect.get());
  }
  bool Equals(const EffectSettings& other) const final {
    const auto* const record = dynamic_cast<const Record*>(&other);
    return record && *record == static_cast<const Record&>(*this);
  }
  bool operator==(const EffectRecord&) const { return true; }
};
using GeneratedEffectPtr = std::shared_ptr<const GeneratedEffect>;

bool ZR_CanTakeEffects(std::span<CZR_VyrnObject* const> objects);  // false: they are pictures
// Of all shapes and letters in the objects.
double ZR_GetEffectWork(std::span<CZR_VyrnObject* const> objects, const GeneratedEffect& effect);
void ZR_GiveEffect(std::span<CZR_VyrnObject* const> objects, const GeneratedEffectPtr& effect);
// For what was read from a file, before its results are built. Gives the number of effects that were taken away
// because they make no sense, or would be too much work.
int ZR_AdmitEffects(CZR_VyrnObject& root);
