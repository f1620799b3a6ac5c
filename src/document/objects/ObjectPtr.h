// An object of a page, for headers that only hand it on or keep it: whoever looks into one includes VyrnObject.h.
#pragma once

#include <memory>

class CZR_VyrnObject;

struct DropObject {
  DropObject() = default;
  template <class T>
  DropObject(std::default_delete<T>) {}  // as std::make_unique has it

  void operator()(CZR_VyrnObject* object) const;
};
using ObjectPtr = std::unique_ptr<CZR_VyrnObject, DropObject>;
