// Collects the objects that take part in a job, and counts nodes and paths.
//
// An object can be cut (CZR_VyrnObject::CanBeCut) if it is visible, has an outline, and is not set to "Print and Cut:
// Print". It can be printed if it is visible, not set to "Print and Cut: Cut", and no key. One that carries a text can
// be neither.
#pragma once

#include <cstddef>
#include <vector>

class CZR_VyrnObject;

bool ZR_IsPrintable(const CZR_VyrnObject& object);
bool ZR_HasVisibleStroke(const CZR_VyrnObject& object);
bool ZR_HasVisibleFill(const CZR_VyrnObject& object);

// These add objects to the list. A group adds its members; for printing, a clipping group is one object.
void ZR_CollectCuttable(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectPrintable(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectStroked(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectFilled(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectVisibleImages(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectVisibleObjects(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list, bool withImages = true);

struct OutlineSize {
  std::size_t paths = 0, points = 0, segments = 0;
};
OutlineSize ZR_CountOutline(const CZR_VyrnObject& object, bool recursive);  // of an effect's result, if there is one
std::size_t ZR_CountRenderAnchors(const CZR_VyrnObject& object);            // as the object is drawn
