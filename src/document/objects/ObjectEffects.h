// What is built from an object, and stands for it; and texts that run along an object.
#pragma once

#include "document/objects/Attributes.h"

class CZR_VyrnObject;

EffectLook ZR_GetEffectLook(const CZR_VyrnObject& object);  // of what an effect has made of it
CZR_VyrnObject* ZR_GetEffectThatFollows(CZR_VyrnObject& object,
                                        AttributeId attribute);  // null: it does not, or there is none
void ZR_RemoveEffects(CZR_VyrnObject& object, RenderFlags which = RenderFlags::All);  // also below it
bool ZR_HasEffects(const CZR_VyrnObject& object);                                     // it or anything below it

struct TextAndPath {
  CZR_VyrnObject* text = nullptr;
  CZR_VyrnObject* path = nullptr;
};
TextAndPath ZR_GetTextAndPath(const CZR_VyrnObject& group);  // of a text on a path and that path, else null
// Meanwhile it is neither cut nor printed, and takes no effects.
bool ZR_CarriesText(const CZR_VyrnObject& object);
bool ZR_CanServeAsTextPath(const CZR_VyrnObject& object);  // its outline is a single path
