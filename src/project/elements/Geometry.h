// An object's matrix and its outline.
//
// In files, offsets are added to the coordinates, so that other programs cannot simply take the outlines. They are
// computed from two keys that the file has beside them.
#pragma once

#include "geometry/Matrix.h"
#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WriteMatrixElement(std::string_view name, const CZR_Matrix& matrix, FieldWriter& fields);
CZR_Matrix ZR_ReadMatrixElement(CZR_XmlElement element, CZR_Matrix matrix, Format format);  // for cells that it lacks
void ZR_WriteTransform(const CZR_VyrnObject& object, FieldWriter& fields);
void ZR_ReadTransform(CZR_VyrnObject& object, CZR_XmlElement element, Format format);

void ZR_WritePathList(const CZR_VyrnObject& object, FieldWriter& fields);
// False: a path was damaged; what could be read is there.
bool ZR_ReadPathList(CZR_VyrnObject& object, CZR_XmlElement element, Format format);
