// The formats that are one function from a file's bytes to objects. Null: the importer's report says why.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

ObjectPtr ZR_ReadPlt(std::string_view file, CZR_VyrnObjectImporter& importer);
ObjectPtr ZR_ReadFcm(std::string_view file, CZR_VyrnObjectImporter& importer);
ObjectPtr ZR_ReadGsd(std::string_view file, CZR_VyrnObjectImporter& importer);
ObjectPtr ZR_ReadWpc(std::string_view file, CZR_VyrnObjectImporter& importer);

// A scrapbook project: its pictures lie in a folder beside it.
ObjectPtr ZR_ReadMds(const CZR_Path& file, ImportFlags flags, CZR_VyrnObjectImporter& importer);
