// Objects and what is below them: an element each, with a list of objects in those that hold some.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WriteObject(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_WriteChildren(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_WriteObjectRecords(const CZR_VyrnObject& object, FieldWriter& fields);  // effects, fills, its preset
// Null: the object is of an unknown kind, and has no outline. Afterwards the caller adds the object to its tree, and
// calls UpdateTransform and BuildResults there.
ObjectPtr ZR_ReadObject(CZR_XmlElement element, CZR_VyrnVyrpState& state);
void ZR_ReadObjects(CZR_VyrnObject& parent, CZR_XmlElement list, CZR_VyrnVyrpState& state);
