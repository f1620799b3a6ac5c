// Asks for fonts to replace those that a project names, but this machine does not have.
#pragma once

class CZR_VyrnDocument;

// Asks for each missing font, until the user wants no more questions. True: some were replaced.
bool ZR_AskForMissingFonts(CZR_VyrnDocument& document);
