// Which objects take part in a job, and how much there is of them.
#pragma once

#include <cstddef>
#include <vector>

class CZR_VyrnObject;

bool ZR_IsPrintable(const CZR_VyrnObject& object);
bool ZR_HasVisibleStroke(const CZR_VyrnObject& object);
bool ZR_HasVisibleFill(const CZR_VyrnObject& object);

// These add to the list. A group adds its members, but a clipping one is printed as a whole.
void ZR_CollectCuttable(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectPrintable(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectStroked(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectFilled(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectVisibleImages(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list);
void ZR_CollectVisibleObjects(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list, bool withImages = true);

struct OutlineSize {
  std::size_t paths = 0, points = 0, segments = 0;
};
OutlineSize ZR_CountOutline(const CZR_VyrnObject& object, bool recursive);  // of what stands for it
std::size_t ZR_CountRenderAnchors(const CZR_VyrnObject& object);            // as drawn
