// What stands in a project before its data: notes, help, and what another program says of it.
#pragma once

#include "document/VyrnDocument.h"
#include "document/cut/VyrnSpoolData.h"
#include "project/elements/Fields.h"

void ZR_WriteProjectNotes(const CZR_VyrnProjectHelp& help, FieldWriter& fields);
void ZR_ReadProjectNotes(CZR_VyrnProjectHelp& help, CZR_XmlElement element, Format format);

void ZR_WriteProjectHelp(const CZR_VyrnProjectHelp& help, FieldWriter& fields);
void ZR_ReadProjectHelp(CZR_VyrnProjectHelp& help, CZR_XmlElement element);

// Writes the name and the file that a recovered document had when the program was killed.
void ZR_WriteOrigin(const CZR_VyrnDocument& document, FieldWriter& fields);
void ZR_ReadOrigin(CZR_VyrnDocument& document, CZR_XmlElement element);

// For projects that one program sends to another one, to be cut at once.
void ZR_WriteSpoolData(const CZR_VyrnSpoolData& spool, FieldWriter& fields);
bool ZR_ReadSpoolData(CZR_VyrnSpoolData& spool, CZR_XmlElement element);  // false: it is not whole
