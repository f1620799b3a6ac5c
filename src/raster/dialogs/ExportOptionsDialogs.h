// The windows that ask how a page is to go out. What is chosen is remembered: the exporters take it from the settings.
#pragma once

void ZR_AddExportQuestions();  // to the rows of ZR_Exporters that are there
