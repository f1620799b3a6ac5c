// A group. Its attributes are those of its members, and what is done to it is done to them.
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
  // The box of a print-and-cut group is that of its last contour.
  const CZR_DoubleRect& GetBounds() const override;
};
