// The texts of a selection, and edits of their settings. While the user types into a text, an edit changes only the
// letters that are selected in it, if there are any. Otherwise it changes all.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "core/Unit.h"
#include "text/VyrnTextStyle.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;
class CZR_VyrnObjectGroupText;
class CZR_VyrnPage;
class CZR_VyrnSelection;
using TextList = std::vector<CZR_VyrnObjectGroupText*>;

// A group of a text and its path stands for the text.
CZR_VyrnObjectGroupText* ZR_GetSingleText(const CZR_VyrnSelection& selection);  // null: none or several
TextList ZR_GetSelectedTexts(const CZR_VyrnSelection& selection);               // also those within groups
TextList ZR_GetSelectedTexts(const CZR_VyrnSelection& selection, TextKind kind);

// Rounds the sizes that new texts begin with, in the unit that lengths are shown in.
void ZR_RoundNewTexts(Unit unit);
// Takes the current style from the selected letters, or from the one before the caret, or else
// from the next text's style.
void ZR_GatherTextStyle(const CZR_VyrnSelection& selection);
const std::u16string& ZR_GetSampleWords();  // the first line of the first text, by which lists show each font

// Changes a setting in the current style and, as one edit, in the page's selected texts. Without any, or without a
// page, it is for the next text. Lengths are inches, a width of 1 is the font's, and a choice is the number of its
// enum.
bool ZR_SetTextSetting(CZR_VyrnPage* page, TextSetting setting, double value);  // false: the value is refused
void ZR_ApplyFont(CZR_VyrnPage* page, const CZR_VyrnFontRef& font);
void ZR_SetBold(CZR_VyrnPage* page, bool bold);
void ZR_SetItalic(CZR_VyrnPage* page, bool italic);

// Runs one edit; `change` gives false if it has failed. The start puts ZR_RunEdit here, which makes it a job. Empty:
// the edit is made at once.
using TextEditRunner =
    std::function<void(CZR_VyrnDocument& document, std::string_view undoName, const std::function<bool()>& change)>;
TextEditRunner& ZR_TextEditRunner();

// Changes texts on one page as one edit. False: the settings would not be valid, and nothing has changed.
bool ZR_ChangeTextSettings(const TextList& texts, TextId undoName, const std::function<void(TextSettings&)>& change);
