// A folder of a page: each layer is one. It has no matrix; what is done to it is done to what it contains.
#pragma once

#include "document/objects/VyrnObjectGroup.h"

class CZR_VyrnObjectGroupFolder : public CZR_VyrnObjectGroup_Base {
 public:
  CZR_VyrnObjectGroupFolder() : CZR_VyrnObjectGroup_Base(ObjectKind::Folder) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectGroupFolder>(); }

  ObjectPtr ConvertToGroup();  // gives a plain group with all that the folder contained
  void RemoveEmptySubfolders();
  void Flatten();  // dissolves the folders in it, and puts their objects at its end
};
