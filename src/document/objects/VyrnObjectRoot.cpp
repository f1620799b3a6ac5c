#include "document/objects/VyrnObjectRoot.h"

CZR_VyrnObject* CZR_VyrnObjectRoot::FindDescendantById(std::int64_t id) {
  CZR_VyrnObject* found = nullptr;
  Walk([&](CZR_VyrnObject& object) {
    if (!found && !object.IsRoot() && object.GetId() == id) found = &object;
    return !found;
  });
  return found;
}
