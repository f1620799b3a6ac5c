#include "text/SelectionText.h"

#include "core/State.h"
#include "core/settings/RoundLengths.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "text/LayerName.h"
#include "text/Texts.h"
#include "text/VyrnFontList.h"
#include "text/VyrnObjectGroupText.h"

namespace {

TextList GetTexts(const CZR_VyrnPage* page) { return page ? ZR_GetSelectedTexts(page->GetSelection()) : TextList{}; }

LetterRange GetMeant(const CZR_VyrnSelection& selection, const CZR_VyrnObjectGroupText& text) {
  const bool hasMarked = selection.textEditActive && text.GetSelection().GetCount() > 0;
  return hasMarked ? text.GetSelection() : text.GetAll();
}

// Changes texts in one edit. All are recorded together, as thousands are then written on all cores.
void RunEdit(const TextList& texts, TextId undoName, const std::function<bool()>& change) {
  if (texts.empty()) return;
  CZR_VyrnDocument& document = texts.front()->GetPage()->GetDocument();
  const std::vector<CZR_VyrnObject*> objects(texts.begin(), texts.end());
  const auto record = [&] {
    document.GetOpenAction()->RecordObjects(objects);
    return change();
  };
  if (ZR_TextEditRunner() && !document.GetOpenAction())
    return ZR_TextEditRunner()(document, CZR_String(undoName), record);
  EditScope edit(document, CZR_String(undoName));
  if (record()) edit.Commit();
}

// `enlargement` is the text's: lengths are entered as they are seen.
using LetterChange = std::function<void(LetterStyle&, double enlargement)>;

void Restyle(CZR_VyrnPage* page, TextId undoName, const LetterChange& change) {
  TextList texts = GetTexts(page);
  const auto getRange = [page](const CZR_VyrnObjectGroupText* text) { return GetMeant(page->GetSelection(), *text); };
  std::erase_if(texts, [&](const CZR_VyrnObjectGroupText* text) { return getRange(text).GetCount() == 0; });
  RunEdit(texts, undoName, [&] {
    for (CZR_VyrnObjectGroupText* text : texts) {
      const double enlargement = text->GetEnlargement();
      text->Restyle(getRange(text), [&](LetterStyle& letter) { change(letter, enlargement); });
    }
    return true;
  });
}

bool ChangeSettings(const TextList& texts, TextId undoName,
                    const std::function<void(TextSettings&, double enlargement)>& change) {
  const auto settingsOf = [&change](const CZR_VyrnObjectGroupText* text) {
    TextSettings settings = text->GetSettings();
    change(settings, text->GetEnlargement());
    return settings;
  };
  TextList changing = texts;
  std::erase_if(changing, [&](const auto* text) { return settingsOf(text) == text->GetSettings(); });
  bool areValid = true;
  RunEdit(changing, undoName, [&] {
    areValid = std::ranges::all_of(changing, [&](auto* text) { return text->SetSettings(settingsOf(text)); });
    return areValid;
  });
  return areValid;
}

}  // namespace

TextEditRunner& ZR_TextEditRunner() {
  static TextEditRunner runner;
  return runner;
}

CZR_VyrnObjectGroupText* ZR_GetSingleText(const CZR_VyrnSelection& selection) {
  return ZR_AsTextObject(selection.GetSingleText());
}

TextList ZR_GetSelectedTexts(const CZR_VyrnSelection& selection) {
  TextList texts;
  for (CZR_VyrnObject* object : selection.GetObjects()) {
    object->Walk([&texts](CZR_VyrnObject& each) {
      if (each.IsText()) texts.push_back(ZR_AsTextObject(&each));
      return !each.IsText();
    });
  }
  return texts;
}

TextList ZR_GetSelectedTexts(const CZR_VyrnSelection& selection, TextKind kind) {
  TextList texts = ZR_GetSelectedTexts(selection);
  std::erase_if(texts, [kind](const CZR_VyrnObjectGroupText* text) { return text->GetTextKind() != kind; });
  return texts;
}

void ZR_RoundNewTexts(Unit unit) {
  struct LastUnit {
    Unit unit = Unit::Inch;
  };
  const Unit before = std::exchange(ZR_State<LastUnit>().unit, unit);
  const auto round = [=](double& length, double usual) {
    if (length == ZR_RoundIn(before, usual)) length = ZR_RoundIn(unit, usual);
  };
  round(ZR_NextTextStyle().size, CZR_VyrnTextStyle().size);
  round(ZR_DefaultArch().radius, ArchSettings().radius);
}

static std::u16string g_sampleWords;
const std::u16string& ZR_GetSampleWords() { return g_sampleWords; }

void ZR_GatherTextStyle(const CZR_VyrnSelection& selection) {
  std::optional<CZR_VyrnTextStyle> all;
  const TextList texts = ZR_GetSelectedTexts(selection);
  g_sampleWords = texts.empty() ? std::u16string() : ZR_GetFirstLine(texts.front()->GetText());
  for (const CZR_VyrnObjectGroupText* text : texts) {
    LetterRange range = selection.textEditActive ? text->GetSelection() : text->GetAll();
    if (range.GetCount() == 0 && text->GetLetterCount() > 0) {  // the letter before the caret counts
      range.end = std::max<std::size_t>(range.end, 1);
      range.first = range.end - 1;
    }
    const double enlargement = text->GetEnlargement();
    for (const CZR_VyrnObjectGlyph& letter : text->GetLetters(range)) {
      const CZR_VyrnTextStyle one =
          CZR_VyrnTextStyle(letter.GetLetterStyle(), text->GetSettings()).Enlarged(enlargement);
      if (all)
        all->Include(one);
      else
        all = one;
    }
  }
  if (!all && !texts.empty()) return;  // what is typed into an emptied text looks as before
  CZR_VyrnTextStyle& next = ZR_NextTextStyle();
  // What else was set while no text was selected, such as tracking, was for a text that was not begun: it is dropped.
  if (all) next = CZR_VyrnTextStyle({.font = next.font, .size = next.size});
  ZR_TextStyle() = all.value_or(next);
}

bool ZR_SetTextSetting(CZR_VyrnPage* page, TextSetting setting, double value) {
  if (!ZR_TextStyle().Set(setting, value)) return false;
  // A new text gets the size that was chosen last, even if that was for selected texts. The other settings stay theirs.
  if (setting == TextSetting::Size || GetTexts(page).empty()) ZR_NextTextStyle().Set(setting, value);
  const TextSettingRow& row = ZR_TextSettingRows()[std::size_t(setting)];
  // Lengths are entered as they are seen. In a text that was scaled, its letters keep them without the enlargement.
  const auto valueWithin = [&row, value](double enlargement) {
    return row.unit == TextSettingRow::Unit::Length ? value / enlargement : value;
  };
  if (row.IsOfLetters()) {
    Restyle(page, row.undoName, [&](LetterStyle& letter, double enlargement) {
      CZR_VyrnTextStyle style(letter);
      style.Set(setting, valueWithin(enlargement));
      letter = style;
    });
    return true;
  }
  return ChangeSettings(GetTexts(page), row.undoName, [&](TextSettings& text, double enlargement) {
    CZR_VyrnTextStyle style({}, text);
    style.Set(setting, valueWithin(enlargement));
    text.justify = style.justify;
    text.lineSpacing = style.lineSpacing;
  });
}

void ZR_ApplyFont(CZR_VyrnPage* page, const CZR_VyrnFontRef& font) {
  const CZR_VyrnFontRef chosen = font;  // a copy: `font` may lie in a list that changes now
  ZR_TextStyle().SetFont(chosen);
  ZR_NextTextStyle().SetFont(chosen);
  Restyle(page, Text::kUndoFont, [&](LetterStyle& letter, double) { letter.font = chosen; });
  ZR_FontList().AddRecentFont(chosen);
}

// Letters whose font is missing keep their outlines.
void ZR_SetBold(CZR_VyrnPage* page, bool bold) {
  ZR_TextStyle().font.bold = ZR_NextTextStyle().font.bold = bold;
  Restyle(page, Text::kUndoTextStyle, [bold](LetterStyle& letter, double) {
    if (!letter.font.IsMissing()) letter.font.bold = bold;
  });
}

void ZR_SetItalic(CZR_VyrnPage* page, bool italic) {
  ZR_TextStyle().font.italic = ZR_NextTextStyle().font.italic = italic;
  Restyle(page, Text::kUndoItalic, [italic](LetterStyle& letter, double) {
    if (!letter.font.IsMissing()) letter.font.italic = italic;
  });
}

bool ZR_ChangeTextSettings(const TextList& texts, TextId undoName, const std::function<void(TextSettings&)>& change) {
  return ChangeSettings(texts, undoName, [&change](TextSettings& text, double) { change(text); });
}
