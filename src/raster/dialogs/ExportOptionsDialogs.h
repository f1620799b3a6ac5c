// The windows that ask how a page is to go out. What is chosen is remembered.
#pragma once

#include "output/VyrnImageExportOptions.h"

CZR_VyrnImageExportOptions ZR_GetExportOptions();  // as the user has chosen last
void ZR_KeepExportOptions(const CZR_VyrnImageExportOptions& options);
void ZR_AddExportQuestions();  // to the rows of ZR_Exporters that are there
