/*
 * Walks trees of objects down to their letters and groups what it finds by the font's name:
 * counts, lacking characters, or the font to use instead. The functions that change fonts go
 * through the pages of the document and take bold and italic over from the old font by InStyleOf.
 * Replacing records in an open action, while binding missing fonts again does not.
 */
#include "text/FontUsage.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "text/VyrnFontList.h"
#include "text/VyrnObjectGroupText.h"

void ZR_CountFonts(const CZR_VyrnObject& root, CZR_VyrnFontUsage& usage) {
  root.Walk([&](const CZR_VyrnObject& object) {
    if (object.GetKind() != ObjectKind::Glyph) return;
    const CZR_VyrnFontRef& font = static_cast<const CZR_VyrnObjectGlyph&>(object).GetLetterStyle().font;
    FontUse& use = usage[font.GetName()];
    // The count is 0 only before the first letter of this name, so later letters, also those of
    // further pages, leave the stored font as it is.
    if (use.letters++ == 0) use.font = font.InStyleOf({});
  });
}

void ZR_CountFonts(const CZR_VyrnDocument& document, CZR_VyrnFontUsage& usage) {
  for (const auto& page : document.GetPages()) ZR_CountFonts(page->GetRoot(), usage);
}

std::map<CZR_String, std::u16string> ZR_FindLackingLetters(std::span<const CZR_VyrnObject* const> objects) {
  std::map<CZR_String, std::u16string> lacking;
  const auto look = [&lacking](const CZR_VyrnObject& object) {
    if (!object.IsVisible()) return false;
    if (object.GetKind() != ObjectKind::Glyph) return true;
    const auto& letter = static_cast<const CZR_VyrnObjectGlyph&>(object);
    const CZR_VyrnFontRef& font = letter.GetLetterStyle().font;
    const FontFace* const face = letter.IsWhiteSpace() || font.IsMissing() ? nullptr : font.GetFace();
    // Without a face there is nothing to compare, so blanks and letters of missing fonts are not
    // reported. kNoLetter is reported even if the face has a glyph for it.
    if (!face || (face->HasGlyph(letter.GetCharacter()) && letter.GetCharacter() != kNoLetter)) return true;
    std::u16string& its = lacking[font.GetName()];
    if (its.find(letter.GetCharacter()) == its.npos) its += letter.GetCharacter();
    return true;
  };
  for (const CZR_VyrnObject* object : objects) object->Walk(look);
  return lacking;
}

void ZR_FindMissingFonts(CZR_VyrnDocument& document) {
  // An empty value means that the font was looked for in vain, so that each name is searched for
  // only once.
  std::map<CZR_String, std::optional<CZR_VyrnFontRef>> found;
  const auto find = [&found](CZR_VyrnObject& object) {
    if (object.GetKind() != ObjectKind::Glyph) return;
    auto& letter = static_cast<CZR_VyrnObjectGlyph&>(object);
    LetterStyle style = letter.GetLetterStyle();
    if (!style.font.IsMissing()) return;
    const auto [font, isNew] = found.try_emplace(style.font.GetName());
    if (isNew) font->second = ZR_FontList().FindForText(style.font.GetSource(), style.font.GetName());
    if (!font->second) return;
    style.font = font->second->InStyleOf(style.font);
    letter.Restore(letter.GetCharacter(), style, letter.GetMetrics());
  };
  for (const auto& page : document.GetPages()) page->GetRoot().Walk(find);
}

void ZR_ReplaceFonts(CZR_VyrnDocument& document, const std::map<CZR_String, CZR_VyrnFontRef>& fonts) {
  const auto isMeant = [&](const CZR_VyrnObjectGlyph& letter) {
    return fonts.contains(letter.GetLetterStyle().font.GetName());
  };
  const auto replace = [&](LetterStyle& style) {
    const auto other = fonts.find(style.font.GetName());
    // The new name is not looked up again: with A to B and B to C, a style in A becomes B, not C.
    if (other != fonts.end()) style.font = other->second.InStyleOf(style.font);
  };
  for (const auto& page : document.GetPages()) {
    page->GetRoot().Walk([&](CZR_VyrnObject& object) {
      if (!object.IsText()) return true;
      CZR_VyrnObjectGroupText& text = *ZR_AsTextObject(&object);
      if (std::ranges::none_of(text.GetLetters(), isMeant)) return false;
      // This must come before Restyle, while the text still has its old fonts.
      if (document.GetOpenAction()) document.GetOpenAction()->RecordObjects(text);
      text.Restyle(text.GetAll(), replace);
      return false;
    });
  }
}
