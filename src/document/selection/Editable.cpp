/*
 * Filters a list of objects down to those that tools work on. ZR_GetNodeObjects builds on
 * ZR_GetEditable, so both pass over hidden and locked objects.
 */
#include "document/selection/Editable.h"

#include <algorithm>

#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObject.h"

std::vector<CZR_VyrnObject*> ZR_GetEditable(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CZR_VyrnObject*> editable;
  for (CZR_VyrnObject* object : objects) {
    object->Walk([&editable](CZR_VyrnObject& each) {
      // False ends the walk here, so nothing inside a hidden or locked group is listed.
      if (!each.IsVisible() || each.IsLocked()) return false;
      if (each.IsContainer() || each.IsRoot()) return true;
      editable.push_back(&each);
      return false;
    });
  }
  return editable;
}

std::vector<CZR_VyrnObject*> ZR_GetNodeObjects(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CZR_VyrnObject*> shapes = ZR_GetEditable(objects);
  for (CZR_VyrnObject*& shape : shapes) {
    if (CZR_VyrnObject* const path = ZR_GetTextAndPath(*shape).path) shape = path;
  }
  // This comes after the swap: a text whose path took its place stays, one without a path goes.
  std::erase_if(shapes, [](const CZR_VyrnObject* shape) { return shape->GetKind() != ObjectKind::Shape; });
  return shapes;
}

bool ZR_KeepProportions(std::span<CZR_VyrnObject* const> objects) {
  return std::ranges::any_of(objects, [](const CZR_VyrnObject* each) { return each->GetKeepAspectRatio().value; });
}
