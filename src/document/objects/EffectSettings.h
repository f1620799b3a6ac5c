// What is built from an object and stands for it: rhinestones, a lattice, a line fill, piercing; and a pattern that
// fills it. Each kind has its settings class, which builds its own result.
#pragma once

#include <memory>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnObject;

// Objects share settings, so nobody edits them in place.
class EffectSettings {
 public:
  virtual ~EffectSettings() = default;
  virtual EffectSet GetKind() const { return EffectSet::None; }  // None: a pattern fill
  virtual bool Equals(const EffectSettings& other) const = 0;    // false for another kind
  // A detached object in the coordinates of the page; null when nothing can be built.
  virtual ObjectPtr Build(CZR_VyrnObject& source) const = 0;
};
