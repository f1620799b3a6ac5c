// Typing on a page. Each function is one edit. False: nothing has changed.
#pragma once

#include "text/VyrnObjectGroupText.h"

// Makes a text of the letters. Control characters and others that are never seen are left out; those beyond U+FFFF
// become kNoLetter. Null: no letter could be made.
TextPtr ZR_MakeText(std::string_view utf8, const LetterStyle& style, TextKind kind);

// Types letters in the current style, at the caret of the selected text. If not just one text is selected, a new one of
// that kind begins, on the one selected path or at the document's insertion point, and is selected.
bool ZR_TypeText(CZR_VyrnPage& page, std::string_view utf8, TextKind kind);
// Makes the selected text say this. Only the part that differs is replaced, so that letters before and
// after it keep their style.
bool ZR_ReplaceSelectedText(CZR_VyrnPage& page, std::string_view utf8, TextKind kind);
bool ZR_DeleteTextAtCursor(CZR_VyrnPage& page, bool backward);  // the selected letters, or else one beside the caret
bool ZR_RemoveEmptyTexts(CZR_VyrnPage& page);  // also the selected one if it is blank; a path that carried it stays

// Binds an empty text to a path, and selects the group of both. The text begins at the point of the path nearest to
// `start` (inches), or else where the path does.
bool ZR_AttachTextToPath(CZR_VyrnPage& page, CZR_VyrnObject& path, std::optional<Point> start);
bool ZR_CanCarryText(const CZR_VyrnObject& object);
