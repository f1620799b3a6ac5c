// The element "pattern_fill". Files hold its picture, undo names the picture's working file.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WritePatternFill(const CZR_VyrnObject& object, FieldWriter& fields);
// False: it has no picture, or numbers that make no sense; the object gets no pattern.
bool ZR_ReadPatternFill(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state);
