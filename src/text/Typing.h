// Typing on a page. Each of these is one edit; false: it has changed nothing.
#pragma once

#include "text/VyrnObjectGroupText.h"

// Control characters and what is never seen are left out; what lies beyond U+FFFF becomes kNoLetter. Null: no letter
// could be made.
TextPtr ZR_MakeText(std::string_view utf8, const LetterStyle& style, TextKind kind);

// In the current style, at the caret of the one selected text. Without one a text of that kind begins at the document's
// insertion point, or on the one selected path, and is selected.
bool ZR_TypeText(CZR_VyrnPage& page, std::string_view utf8, TextKind kind);
// Types only what differs: the text says this afterwards. What stays at its start and end keeps its style.
bool ZR_ReplaceSelectedText(CZR_VyrnPage& page, std::string_view utf8, TextKind kind);
bool ZR_DeleteTextAtCursor(CZR_VyrnPage& page, bool backward);  // what is selected in it, else one letter
bool ZR_RemoveEmptyTexts(CZR_VyrnPage& page);  // and the selected one that is all blanks; the path of one stays

// Groups an object with an empty text that begins nearest to a point (inches), and selects the group.
bool ZR_AttachTextToPath(CZR_VyrnPage& page, CZR_VyrnObject& path, std::optional<Point> start);
bool ZR_CanCarryText(const CZR_VyrnObject& object);
