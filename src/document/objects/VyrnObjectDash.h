// The dashes of another object's outline, each as a sub-path, where the mat shows them.
#pragma once

#include "document/objects/VyrnObjectShape.h"

// Gives the dashes of what is shown for the object; null: it is solid, as stones and lattices always are.
const CZR_VyrnStrokePattern* ZR_GetDashes(const CZR_VyrnObject& object);

class CZR_VyrnObjectDash : public CZR_VyrnObjectShape {
 public:
  CZR_VyrnObjectDash() : CZR_VyrnObjectShape(ObjectKind::Dash) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectDash>(); }

  // Takes the source's look and what the cutter does with it; its own stroke is solid. False: there is no pattern.
  bool SetSource(const CZR_VyrnObject& source, const CZR_VyrnStrokePattern* pattern);
  bool SetSource(const CZR_VyrnObject& source) { return SetSource(source, ZR_GetDashes(source)); }
};
