// Asks how a page is exported as a picture, and remembers the answers.
#pragma once

#include "output/VyrnImageExportOptions.h"

CZR_VyrnImageExportOptions ZR_GetExportOptions();  // as the user chose them last
void ZR_KeepExportOptions(const CZR_VyrnImageExportOptions& options);
void ZR_AddExportQuestions();  // adds these windows to the rows in ZR_Exporters
