// Copies of many objects, and what of its look an object hands on to its duplicate.
#pragma once

#include <span>
#include <vector>

#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"

// Copies each object as Duplicate does, in their order; thousands of shapes are copied on all cores.
std::vector<ObjectPtr> ZR_DuplicateAll(std::span<const CZR_VyrnObject* const> objects, DuplicateFlags what,
                                       CopyFlags properties = CopyFlags::All);

void ZR_CopyLookTo(const CZR_VyrnObject& object, CZR_VyrnObject& target, CopyFlags flags);  // leaves out the dashes
// Copies paints, dashes, and what the cutter does; of a group also opacity, ends and corners of lines.
void ZR_CopyStyleTo(const CZR_VyrnObject& object, CZR_VyrnObject& target);
void ZR_CopyToolAndPresetTo(const CZR_VyrnObject& object, CZR_VyrnObject& target);
// Gives a shape with a copy of the object's outline, or for a group a group of such shapes.
ObjectPtr ZR_CreateOutlineObject(const CZR_VyrnObject& object, RenderFlags flags, bool withImages = true);

// Gives new objects ids in this order. Threads that made them took ids as they came, and a step of the history is short
// only if neighbours have consecutive ids.
void ZR_SortIds(std::span<ObjectPtr* const> objects);

// What a whole duplicate takes over. An attribute with CopyFlags::None is not part of a look that could be copied to
// another object, so no caller can name it: a duplicate always has it.
template <class T>
bool ZR_IsDuplicated(const Attribute<T>& attribute, CopyFlags properties) {
  if (attribute.id == AttributeId::RotationCenter) return false;  // a place on the page, from which duplicates move
  return attribute.copied == CopyFlags::None || HasAny(attribute.copied, properties | CopyFlags::Always);
}
