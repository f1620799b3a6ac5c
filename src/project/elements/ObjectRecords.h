// Records that an object may have, each an element of its own.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WritePierce(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadPierce(CZR_VyrnObject& object, CZR_XmlElement element, Format format);

void ZR_WriteGradientFill(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadGradientFill(CZR_VyrnObject& object, CZR_XmlElement element, Format format);

void ZR_WriteCutPreset(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadCutPreset(CZR_VyrnObject& object, CZR_XmlElement element, Format format);
// Only the attributes, for presets in the cut plan.
void ZR_PresetFields(FieldWriter& fields, const CZR_VyrnCutMaterialPreset& preset);
void ZR_PresetFields(FieldReader& fields, CZR_VyrnCutMaterialPreset& preset);
