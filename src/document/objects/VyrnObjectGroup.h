// Groups: their members answer for them and take what is done to them.
#pragma once

#include "document/objects/VyrnObject.h"

class CZR_VyrnObjectGroup_Base : public CZR_VyrnObject {
 public:
  explicit CZR_VyrnObjectGroup_Base(ObjectKind kind) : CZR_VyrnObject(kind) {}
  bool IsGroup() const override { return true; }
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;
};

class CZR_VyrnObjectGroup : public CZR_VyrnObjectGroup_Base {
 public:
  explicit CZR_VyrnObjectGroup(ObjectKind kind = ObjectKind::Group) : CZR_VyrnObjectGroup_Base(kind) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectGroup>(); }
  // A print-and-cut group is as large as its last contour.
  const CZR_DoubleRect& GetBounds() const override;
};
