// The languages that the program may speak: their folders in res/, and the commands that choose them.
#pragma once

#include <string_view>

#include "core/Code.h"

// By the codes of the settings, "DE". False: its folder is missing, and the language stays. Codes that no language has
// mean English.
bool SelectLanguageBundle(std::string_view code);

bool ZR_HasLanguage(Code command);  // the language's folder is there
bool ZR_IsLanguage(Code command);   // the one that was chosen
void ZR_SetLanguage(Code command);  // for the next start, which the user is told
