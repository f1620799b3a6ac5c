// What changes several attributes at once, and the data ids of an object.
#pragma once

#include <cstdint>
#include <vector>

#include "document/objects/Attributes.h"

class CZR_VyrnObject;

bool ZR_AreAncestorsVisible(const CZR_VyrnObject& object);  // groups and folders count
void ZR_ToggleVisible(CZR_VyrnObject& object);
void ZR_ToggleLocked(CZR_VyrnObject& object);
void ZR_ExpandAll(CZR_VyrnObject& object, bool expanded);  // with all below it

void ZR_SwapFillAndStroke(CZR_VyrnObject& object);
void ZR_ScaleStrokeWidth(CZR_VyrnObject& object, double factor, bool all = true);  // else those with ScalesStroke
void ZR_FitGradient(CZR_VyrnObject& object, const GradientPtr& gradient,
                    const CZR_DoubleRect* box);                         // units; null: each object's own box
void ZR_SetGradientLine(CZR_VyrnObject& object, Point from, Point to);  // of gradients that are there
void ZR_LayGradient(const CZR_VyrnObject& object,
                    CZR_VyrnGradient& gradient);  // from the page to where the object has it
void ZR_SetCutIfDraw(CZR_VyrnObject& object);     // and all below it
void ZR_SetDraw(CZR_VyrnObject& object);

// Data ids
bool ZR_HasDataIds(const CZR_VyrnObject& object, DataIds list);                              // it or anything below it
void ZR_AddDataId(CZR_VyrnObject& object, std::uint32_t id, bool keepOthers, DataIds list);  // 0 is none
void ZR_CollectDataIds(const CZR_VyrnObject& object, std::vector<std::uint32_t>& ids, DataIds list, bool recursive);
void ZR_MergeDataIds(CZR_VyrnObject& object, const CZR_VyrnObject& other);  // both lists, sorted
