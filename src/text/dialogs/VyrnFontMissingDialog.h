// Asks which font shall stand in for one that a project names and this machine lacks.
#pragma once

class CZR_VyrnDocument;

// For each such font, until the user wants no more questions. True: some were replaced.
bool ZR_AskForMissingFonts(CZR_VyrnDocument& document);
