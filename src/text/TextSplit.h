// Breaks a text into texts of a letter, a word or a line each. No letter moves.
#pragma once

class CZR_VyrnObject;

enum class TextPieces { Letters, Words, Lines };

// Adds a folder of the pieces, beside the text or the group of it and its path. The caller has an edit open, and then
// deletes the text: many at once, as each deletion passes all siblings. Null, and nothing has changed: it is no text,
// or has less than two such pieces. A curved one has no lines.
CZR_VyrnObject* ZR_SplitText(CZR_VyrnObject& object, TextPieces pieces);
