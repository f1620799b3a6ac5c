// The oldest form of a page: its objects lie in layers, and groups name their members by id.
#pragma once

#include "document/VyrnPage.h"
#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WriteLayers(const CZR_VyrnPage& page, FieldWriter& fields);
void ZR_ReadLayers(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state);
void ZR_ReadGroupList(CZR_VyrnPage& page, CZR_XmlElement element, CZR_VyrnVyrpState& state);  // after the layers
