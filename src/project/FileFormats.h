// All kinds of files that the model reads and writes.
#pragma once

void ZR_AddFileFormats();  // fills ZR_Importers and ZR_Exporters
