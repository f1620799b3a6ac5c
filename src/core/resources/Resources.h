// What comes with the program, in res/: files, dialogs and numbered texts, in the user's language, else English.
//
// Texts are lines of <language>.lproj/*.txt, a file a theme, sorted by number:
//     3034 The file %s cannot be opened.\nIs it in use?
// "\n" is a new line, "\\" a backslash; arguments are printf's ("%2$s" where another order reads better); a line
// without a number is a comment.
#pragma once

#include <string_view>

#include "core/files/Path.h"

bool ZR_SetLanguageBundle(const CZR_Path& folder);  // "de.lproj", with its texts and dialogs; false: left as it was
void ZR_ReleaseLanguageBundle();                    // English again
bool ZR_SetResourceBundle(const CZR_Path& folder);  // instead of res/, and in English; false: left as it was

// The layout of a dialog, by the name of its controller; false, and the path unchanged, when there is none.
bool ZR_FindNib(std::string_view name, CZR_Path& path);

CZR_String ZR_LoadString(TextId id);  // its digits when no language has it

// Files of texts that cannot be read, or hold none, in English and the chosen language; a folder without any.
CZR_PathList ZR_FindDamagedTexts();

// For the texts of layouts, which have no numbers: what the language has for the line that says the same in English.
CZR_String ZR_TranslateText(std::string_view english);
