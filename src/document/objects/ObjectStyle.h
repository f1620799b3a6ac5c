// Changes several attributes of an object at once, and handles its data ids.
#pragma once

#include <cstdint>
#include <vector>

#include "document/objects/Attributes.h"

class CZR_VyrnObject;

bool ZR_AreAncestorsVisible(const CZR_VyrnObject& object);  // true: no group or folder above it is hidden
void ZR_ToggleVisible(CZR_VyrnObject& object);
void ZR_ToggleLocked(CZR_VyrnObject& object);
void ZR_ExpandAll(CZR_VyrnObject& object, bool expanded);  // also opens or closes all below it

void ZR_SwapFillAndStroke(CZR_VyrnObject& object);
// False: only objects with ScalesStroke.
void ZR_ScaleStrokeWidth(CZR_VyrnObject& object, double factor, bool all = true);
void ZR_FitGradient(CZR_VyrnObject& object, const GradientPtr& gradient,
                    const CZR_DoubleRect* box);                         // units; null: each object's own box
void ZR_SetGradientLine(CZR_VyrnObject& object, Point from, Point to);  // only changes gradients that are there
void ZR_LayGradient(const CZR_VyrnObject& object,
                    CZR_VyrnGradient& gradient);  // maps the gradient from the page to the object's own coordinates
void ZR_SetCutIfDraw(CZR_VyrnObject& object);     // also for all objects below it
void ZR_SetDraw(CZR_VyrnObject& object);

// Data ids: see DataIds.
bool ZR_HasDataIds(const CZR_VyrnObject& object, DataIds list);  // also true if an object below it has some
void ZR_AddDataId(CZR_VyrnObject& object, std::uint32_t id, bool keepOthers, DataIds list);  // an id of 0 is not added
void ZR_CollectDataIds(const CZR_VyrnObject& object, std::vector<std::uint32_t>& ids, DataIds list, bool recursive);
void ZR_MergeDataIds(CZR_VyrnObject& object, const CZR_VyrnObject& other);  // the lists stay sorted
