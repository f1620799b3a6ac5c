// What rhinestones, lattices and line fills have in common.
#pragma once

#include "document/objects/Attributes.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/PageUnits.h"

inline constexpr double kLongestSetting = 1000;  // inches
inline constexpr double kWidestAngle = 1e6;      // degrees

// An effect's result is built again whenever its object is loaded, stretched or undone, so the work has a limit. It is
// built from a copy of the outline at the origin, so that it is the same wherever the object lies.
class GeneratedEffect : public EffectSettings {
 public:
  EffectLook GetLook() const override { return EffectLook::Areas; }
  // The work as a share of the limit: above 1 nothing is built. Infinite for settings that make no sense.
  double GetWork(const CZR_VyrnObject& source) const override = 0;
  ObjectPtr Build(CZR_VyrnObject& source) const final;
  virtual void PrepareOwner(CZR_VyrnObject&) const {}  // other changes to an object that gets the effect

 protected:
  // Builds the result from `outline`; its look is set afterwards. `source` is only asked for its kind.
  virtual ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const = 0;
};

template <class Record>
class EffectRecord : public GeneratedEffect {
 public:
  static const Record* Of(const EffectPtr& effect) {  // null: the effect is of another kind
    return dynamic_cast<const Record*>(effect.get());
  }
  bool Equals(const EffectSettings& other) const final {
    const auto* const record = dynamic_cast<const Record*>(&other);
    return record && *record == static_cast<const Record&>(*this);
  }
  bool operator==(const EffectRecord&) const { return true; }  // the records compare their own members
};
using GeneratedEffectPtr = std::shared_ptr<const GeneratedEffect>;

bool ZR_CanTakeEffects(std::span<CZR_VyrnObject* const> objects);  // false: the objects are only pictures
// The work for all shapes and letters in the objects together.
double ZR_GetEffectWork(std::span<CZR_VyrnObject* const> objects, const GeneratedEffect& effect);
void ZR_GiveEffect(std::span<CZR_VyrnObject* const> objects, const GeneratedEffectPtr& effect);
// Checks the effects of objects that were read from a file, before their results are built. Removes those that make no
// sense or are too much work, and gives their number.
int ZR_AdmitEffects(CZR_VyrnObject& root);
