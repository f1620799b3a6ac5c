// The attributes that every object element begins with.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WriteObjectAttributes(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadObjectAttributes(CZR_VyrnObject& object, FieldReader& fields, CZR_VyrnVyrpState& state);
