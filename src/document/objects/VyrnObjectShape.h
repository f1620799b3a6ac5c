// A plain vector object: an outline with the fill and stroke that all objects have.
#pragma once

#include "document/objects/VyrnObject.h"

class CZR_VyrnObjectShape : public CZR_VyrnObject {
 public:
  explicit CZR_VyrnObjectShape(ObjectKind kind = ObjectKind::Shape) : CZR_VyrnObject(kind) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectShape>(); }
};
