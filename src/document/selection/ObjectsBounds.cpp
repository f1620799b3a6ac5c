/*
 * Unites the boxes of all objects that are not empty, starting from the first such box, not from
 * zero.
 */
#include "document/selection/ObjectsBounds.h"

#include "document/objects/VyrnObject.h"

std::optional<CZR_DoubleRect> GetObjectsBounds(std::span<const CZR_VyrnObject* const> objects) {
  std::optional<CZR_DoubleRect> all;
  for (const CZR_VyrnObject* const object : objects) {
    if (object->IsEmpty()) continue;
    if (!all) all = object->GetBounds();
    all->Include(object->GetBounds());
  }
  return all;
}
