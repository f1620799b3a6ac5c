// All kinds of files that the model reads and writes.
#pragma once

// Fills ZR_Importers and ZR_Exporters, when the program starts. Tests may call it again and again.
void ZR_AddFileFormats();
