// Effects of objects, and objects that carry a text along their outline.
#pragma once

#include "document/objects/Attributes.h"

class CZR_VyrnObject;

EffectLook ZR_GetEffectLook(const CZR_VyrnObject& object);  // of the object's own effect; None: it shows no result
CZR_VyrnObject* ZR_GetEffectThatFollows(CZR_VyrnObject& object,
                                        AttributeId attribute);  // null: it has no effect that takes the attribute
void ZR_RemoveEffects(CZR_VyrnObject& object, RenderFlags which = RenderFlags::All);  // also those of objects below it
bool ZR_HasEffects(const CZR_VyrnObject& object);  // also true if an object below it has some

struct TextAndPath {
  CZR_VyrnObject* text = nullptr;
  CZR_VyrnObject* path = nullptr;
};
TextAndPath ZR_GetTextAndPath(const CZR_VyrnObject& group);  // null both: the group is not a text on a path
// While an object carries a text, it is neither cut nor printed, and takes no effects.
bool ZR_CarriesText(const CZR_VyrnObject& object);
bool ZR_CanServeAsTextPath(const CZR_VyrnObject& object);  // its outline is a single path
