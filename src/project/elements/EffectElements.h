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

// What the element "shape_rhinestone", which stands for finished stones, has beyond other shapes. Its child
// "rhinestone" says in files of what size and colour these stones are. In undo that child is an effect, as in other
// shapes, and the stones' own size and colour are attributes.
void ZR_WriteShapeRhinestone(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadShapeRhinestone(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state);
