// A folder organises a page: each layer is one. It shapes nothing; what is done to it passes to what it holds.
#pragma once

#include "document/objects/VyrnObjectGroup.h"

class CZR_VyrnObjectGroupFolder : public CZR_VyrnObjectGroup_Base {
 public:
  CZR_VyrnObjectGroupFolder() : CZR_VyrnObjectGroup_Base(ObjectKind::Folder) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectGroupFolder>(); }

  ObjectPtr ConvertToGroup();  // a plain group takes all it holds
  void RemoveEmptySubfolders();
  void Flatten();  // no folders in it any more, and their objects at its end
};
