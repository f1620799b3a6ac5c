// Breaks a text into texts of a letter, a word or a line each. No letter moves.
#pragma once

class CZR_VyrnObject;

enum class TextPieces { Letters, Words, Lines };

// A folder of the pieces replaces the text on its page, or the group of a text and its path; the caller has an edit
// open. Null, and nothing has changed: it is no text, or a curved one, which has no lines.
CZR_VyrnObject* ZR_SplitText(CZR_VyrnObject& object, TextPieces pieces);
