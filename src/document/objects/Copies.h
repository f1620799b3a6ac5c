// Copies of many objects, and what of its look an object hands on to its duplicate.
#pragma once

#include <span>
#include <vector>

#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"

// As if each were told to Duplicate, one after the other; thousands of shapes are copied on all cores.
std::vector<ObjectPtr> ZR_DuplicateAll(std::span<const CZR_VyrnObject* const> objects, DuplicateFlags what,
                                       CopyFlags properties = CopyFlags::All);

void ZR_CopyLookTo(const CZR_VyrnObject& object, CZR_VyrnObject& target, CopyFlags flags);  // without the dashes
void ZR_CopyStyleTo(const CZR_VyrnObject& object, CZR_VyrnObject& target);  // paints, dashes, and what the cutter does
void ZR_CopyToolAndPresetTo(const CZR_VyrnObject& object, CZR_VyrnObject& target);
// A shape with a copy of the outline; of a group, a group of them.
ObjectPtr ZR_CreateOutlineObject(const CZR_VyrnObject& object, RenderFlags flags, bool withImages = true);

// Objects that several threads have made get their ids in this order, which steps of the history write as one run.
void ZR_SortIds(std::span<ObjectPtr* const> objects);

template <class T>
bool ZR_IsDuplicated(const Attribute<T>& attribute, CopyFlags properties) {
  if (attribute.id == AttributeId::RotationCenter) return false;  // a place on the page, from which duplicates move
  return attribute.copied == CopyFlags::None || HasAny(attribute.copied, properties | CopyFlags::Always);
}
