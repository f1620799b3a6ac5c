// A text on a path: a group of the text and the path that it runs along, in either order. See ZR_GetTextAndPath.
#pragma once

#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObjectGroup.h"

class CZR_VyrnObjectGroupPath : public CZR_VyrnObjectGroup {
 public:
  CZR_VyrnObjectGroupPath() : CZR_VyrnObjectGroup(ObjectKind::GroupPath) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectGroupPath>(); }

 private:
  void OnMemberMoved() override {
    if (CZR_VyrnObject* const text = ZR_GetTextAndPath(*this).text) text->LayoutOnPath();
  }
};
