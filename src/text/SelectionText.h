// The texts of a selection, and the edits of their settings. While the user types into a text, these concern the
// letters that are selected in it; where none are, and otherwise, all.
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
CZR_VyrnObjectGroupText* ZR_GetSingleText(const CZR_VyrnSelection& selection);  // null: there is not just one
TextList ZR_GetSelectedTexts(const CZR_VyrnSelection& selection);               // also those within groups
TextList ZR_GetSelectedTexts(const CZR_VyrnSelection& selection, TextKind kind);

// What new texts measure by themselves is round in the unit that lengths are shown in.
void ZR_RoundNewTexts(Unit unit);
// The current style becomes that of the selected letters, of the one before the caret, or else of the next text.
void ZR_GatherTextStyle(const CZR_VyrnSelection& selection);
const std::u16string& ZR_GetSampleWords();  // by then: the first line of the first text, which lists show each font by

// For the current style, for that of the next text where it takes them, and as one edit for the selected texts of the
// page, which may be null.
bool ZR_SetTextSetting(CZR_VyrnPage* page, TextSetting setting, double value);  // false: the value is refused
void ZR_ApplyFont(CZR_VyrnPage* page, const CZR_VyrnFontRef& font);
void ZR_SetBold(CZR_VyrnPage* page, bool bold);
void ZR_SetItalic(CZR_VyrnPage* page, bool italic);

// Runs one edit of these objects, whose change may say that it has failed; the start puts in ZR_RunEdit, for which
// long texts are a job. Empty: at once.
using TextEditRunner = std::function<void(CZR_VyrnDocument& document, std::string_view undoName,
                                          std::span<CZR_VyrnObject* const> texts, const std::function<bool()>& change)>;
TextEditRunner& ZR_TextEditRunner();

// One edit of texts on one page. False, and nothing has changed: the settings would not be valid.
bool ZR_ChangeTextSettings(const TextList& texts, TextId undoName, const std::function<void(TextSettings&)>& change);
