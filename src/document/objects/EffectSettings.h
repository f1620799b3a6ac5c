// Effects: results that are built from an object and shown in its place, such as rhinestones, a lattice, a line fill or
// piercing; and patterns that fill it. Each kind has a settings class, which builds its result.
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
  virtual EffectLook GetLook() const { return EffectLook::None; }  // None: it is a pattern fill
  virtual bool Equals(const EffectSettings& other) const = 0;      // false if the other one is of another kind
  // Gives a detached object in page coordinates; null: nothing can be built.
  virtual ObjectPtr Build(CZR_VyrnObject& source) const = 0;
  // The work of building, as a share of the limit. An object from a file whose effect would take more than 1 loses it.
  virtual double GetWork(const CZR_VyrnObject&) const { return 0; }

  // These follow from the look.
  bool BecomesOutline() const;                // true: the result can replace the object's outline, and is never dashed
  bool Follows(AttributeId attribute) const;  // true: a new value of the object's attribute also goes to the result
  bool IsAmong(RenderFlags results) const;    // true: these ask for the result of such an effect
};
