// Owns an object of a page. Headers that only hand an object on or keep it need no more; to look into
// one, include VyrnObject.h.
#pragma once

#include <memory>

class CZR_VyrnObject;

struct DropObject {
  DropObject() = default;
  template <class T>
  DropObject(std::default_delete<T>) {}  // takes what std::make_unique gives

  void operator()(CZR_VyrnObject* object) const;
};
using ObjectPtr = std::unique_ptr<CZR_VyrnObject, DropObject>;
