// What is built from an object and stands for it: rhinestones, a lattice, a line fill, piercing; and a pattern that
// fills it. Each kind has its settings class, which builds its own result.
#pragma once

#include <cstdint>
#include <memory>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

enum class AttributeId : std::uint8_t;

// Objects share settings, so nobody edits them in place.
class EffectSettings {
 public:
  virtual ~EffectSettings() = default;
  virtual EffectLook GetLook() const { return EffectLook::None; }  // None: a pattern fill
  virtual bool Equals(const EffectSettings& other) const = 0;      // false for another kind
  // A detached object in the coordinates of the page; null when nothing can be built.
  virtual ObjectPtr Build(CZR_VyrnObject& source) const = 0;
  // As a share of the limit: a file that asks for more than 1 loses the effect.
  virtual double GetWork(const CZR_VyrnObject&) const { return 0; }

  // These follow from the look.
  bool BecomesOutline() const;                // the result can take the place of the outline, and is never dashed
  bool Follows(AttributeId attribute) const;  // the result takes a new value as well
  bool IsAmong(RenderFlags results) const;
};
