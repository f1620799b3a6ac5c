// The data root of a project: the mat and the pages.
#pragma once

#include "document/VyrnDocument.h"
#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

void ZR_WriteDocumentData(const CZR_VyrnDocument& document, FieldWriter& fields);
// ZR_WriteDocumentData writes these, too; files for the program of version 2 have only them.
void ZR_WriteOrientationAndUnit(const CZR_VyrnDocument& document, FieldWriter& fields);
// The state's format is that of the data root.
void ZR_ReadDocumentData(CZR_VyrnDocument& document, CZR_XmlElement element, CZR_VyrnVyrpState& state);
