// A page: its attributes, guide lines, canvas, tiles, selection and objects.
#pragma once

#include "document/VyrnPage.h"
#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WritePage(const CZR_VyrnPage& page, FieldWriter& fields);
// Into a page that is still empty, and need not be in its document yet.
void ZR_ReadPage(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state);
