// The elements of rhinestones, lattices and line fills, and of stones that stand by themselves.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WriteRhinestone(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadRhinestone(CZR_VyrnObject& object, CZR_XmlElement element, Format format);

void ZR_WriteLattice(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadLattice(CZR_VyrnObject& object, CZR_XmlElement element, Format format);

void ZR_WriteLineFill(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadLineFill(CZR_VyrnObject& object, CZR_XmlElement element, Format format);

// What "shape_rhinestone" has beyond other shapes. In files its "rhinestone" is the object's own, and builds nothing;
// undo, where it may have an effect as well, has those settings among its attributes.
void ZR_WriteShapeRhinestone(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadShapeRhinestone(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state);
