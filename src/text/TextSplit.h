// Breaks a text into texts of one letter, word or line each. Every letter stays where it is.
#pragma once

class CZR_VyrnObject;

enum class TextPieces { Letters, Words, Lines };

// Adds a folder with the pieces, beside the text or the group of the text and its path. The caller opens the edit, and
// deletes the text afterwards: several at once, since each deletion goes through all siblings. Null: it is no text, or
// has less than two such pieces, and nothing has changed. A curved text has no lines.
CZR_VyrnObject* ZR_SplitText(CZR_VyrnObject& object, TextPieces pieces);
