// What of its look an object hands on to its duplicate.
#pragma once

#include "document/objects/Attributes.h"

template <class T>
bool ZR_IsDuplicated(const Attribute<T>& attribute, CopyFlags properties) {
  if (attribute.id == AttributeId::RotationCenter) return false;  // a place on the page, from which duplicates move
  return attribute.copied == CopyFlags::None || HasAny(attribute.copied, properties | CopyFlags::Always);
}
