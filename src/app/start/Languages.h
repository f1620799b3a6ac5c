// The languages that the program may speak: their folders in res/, and the commands that choose them.
#pragma once

#include <string_view>

#include "core/Code.h"

// The code is that of the settings, such as "DE"; one that no language has means English. False: the language's folder
// is missing, and the language stays as it was.
bool SelectLanguageBundle(std::string_view code);

bool ZR_HasLanguage(Code command);  // the language's folder is there
bool ZR_IsLanguage(Code command);   // it is the language of the settings
void ZR_SetLanguage(Code command);  // from the next start on, which the user is told
