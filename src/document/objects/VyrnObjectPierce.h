// Holes in equal steps along an outline.
#pragma once

#include "document/objects/VyrnObjectShape.h"

class CZR_VyrnPierceSettings;

class CZR_VyrnObjectPierce : public CZR_VyrnObjectShape {
 public:
  CZR_VyrnObjectPierce() : CZR_VyrnObjectShape(ObjectKind::Pierce) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectPierce>(); }
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override;
  bool Build(const CZR_VyrnObject& source, const CZR_VyrnPierceSettings& settings);  // false: the step is 0
};
