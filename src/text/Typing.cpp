#include "text/Typing.h"

#include <hb.h>

#include "core/text/Unicode.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObjectGroupPath.h"
#include "document/objects/VyrnObjectPath.h"
#include "document/style/VyrnObjectStyle.h"
#include "document/undo/EditScope.h"
#include "geometry/PageUnits.h"
#include "text/ComposeLetters.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "text/TextLayout.h"
#include "text/Texts.h"
#include "text/VyrnFontList.h"

namespace {

// Tells whether a character only changes how others are joined or colored. Arabic ones of that kind are visible.
bool IsInvisible(char16_t code) {
  if (code >= 0x600 && code < 0x700) return false;
  const bool isVariation = code >= 0xFE00 && code < 0xFE10;
  return isVariation ||
         hb_unicode_general_category(hb_unicode_funcs_get_default(), code) == HB_UNICODE_GENERAL_CATEGORY_FORMAT;
}

std::u16string ToCharacters(std::string_view utf8) {
  CZR_String text = ZR_ValidUtf8(utf8);
  text.ReplaceAll("\r\n", "\n");
  std::ranges::replace(text, '\r', '\n');
  std::u16string characters = ZR_Utf8ToUtf16(text);
  std::erase_if(characters, [](char16_t code) {
    const bool isControl = (code < ' ' && code != '\t' && code != '\n') || (code >= 0x7F && code < 0xA0);
    return isControl || (code >= 0xDC00 && code < 0xE000) || IsInvisible(code) || code >= 0xFFFE;
  });
  // A character beyond U+FFFF has two halves. The second was erased above, and the first stands for both.
  std::ranges::replace_if(
      characters, [](char16_t code) { return code >= 0xD800 && code < 0xDC00; }, kNoLetter);
  return ZR_ComposeLetters(characters);
}

// If the style's font is missing, new letters get the standard font, unless the missing one has been loaded meanwhile.
std::vector<ObjectPtr> MakeLetters(std::u16string_view characters, LetterStyle style) {
  if (style.font.IsMissing()) {
    const auto found = ZR_FontList().FindForText(style.font.GetSource(), style.font.GetName());
    const CZR_VyrnFontRef* const font = found ? &*found : ZR_FontList().GetDefaultFont();
    if (font) style.font = font->InStyleOf(style.font);
  }
  std::vector<ObjectPtr> letters;
  for (const char16_t character : characters) {
    if (LetterPtr letter = CZR_VyrnObjectGlyph::CreateFromText(character, style)) letters.push_back(std::move(letter));
  }
  return letters;
}

// The current style, whose lengths are as they are seen.
LetterStyle GetStyleWithin(const CZR_VyrnObjectGroupText* text) {
  return text ? ZR_TextStyle().Enlarged(1 / text->GetEnlargement()) : ZR_TextStyle();
}

// A new text on an arch is centered on its top, unless another alignment was chosen: left-aligned, it would begin at
// the top and run down.
TextSettings GetNewSettings(TextKind kind) {
  const Justify chosen = ZR_TextStyle().justify;
  return {.justify = kind == TextKind::Arch && chosen == Justify::Left ? Justify::Center : chosen,
          .lineSpacing = ZR_TextStyle().lineSpacing,
          .arch = ZR_DefaultArch()};
}

// New letters look like the one whose place they take, else like their neighbour.
void GiveLook(const CZR_VyrnObjectGroupText& text, LetterRange range, std::span<const ObjectPtr> letters) {
  const std::size_t index = range.GetCount() > 0 || range.first == 0 ? range.first : range.first - 1;
  const CZR_VyrnObjectGlyph* const model = text.GetLetterCount() > 0 ? &text.GetLetter(index) : nullptr;
  for (const ObjectPtr& letter : letters) {
    static_cast<CZR_VyrnObjectGlyph&>(*letter).TakeLookOf(model ? *model : static_cast<const CZR_VyrnObject&>(text));
    if (model && model->GetLetterStyle().font.IsOpenPath())
      text.GetPage()->GetDocument().newLooks.texts.ApplyFillTo(*letter);
  }
}

void GiveNewLook(CZR_VyrnObjectGroupText& text) {
  text.GetPage()->GetDocument().newLooks.texts.ApplyTo(text);
  for (std::size_t i = 0; i < text.GetLetterCount(); ++i) text.GetLetter(i).ShowSingleLines();
}

// If only letters come and go, only these are recorded for undo: typing a letter must not cost as much as writing the
// whole text.
bool Replace(CZR_VyrnPage& page, CZR_VyrnObjectGroupText& text, LetterRange range, std::vector<ObjectPtr> letters,
             TextId undoName) {
  if (range.GetCount() == 0 && letters.empty()) return false;
  const std::size_t count = letters.size();
  const bool wasEmpty = text.GetLetterCount() == 0, isNew = wasEmpty && !text.WasEmptied();
  // The gradient of a text has always grown with it only while new texts get one, too.
  const bool spreadsGradient = !wasEmpty && count > 0 && text.GetFillType().value == FillType::Gradient &&
                               page.GetDocument().newLooks.texts.Get().GetFillType().value == FillType::Gradient;
  // An open edit, such as that of the Enter Text window, may change the text several times, and records it whole.
  const bool changesMore = page.GetDocument().GetOpenAction() || wasEmpty || spreadsGradient ||
                           ZR_StretchesLetters(text) || !text.IsLaidOut();
  EditScope edit(page.GetDocument(), CZR_String(undoName));
  if (changesMore) edit.GetAction().RecordObjects(text);
  auto item = std::make_unique<LettersItem>(text, range.first);
  GiveLook(text, range, letters);
  std::vector<ObjectPtr> old;
  ZR_KeepAnchored(text, [&] { old = text.ReplaceLetters(range, std::move(letters)); });
  text.UpdateAutoName();
  if (isNew) GiveNewLook(text);
  if (spreadsGradient) {
    const CZR_DoubleRect box = text.GetBounds();
    ZR_FitGradient(text, text.GetGradient().value, &box);
  }
  if (!changesMore) {
    item->OnReplaced(text, std::move(old), count);
    edit.GetAction().AddItem(std::move(item));
  }
  return edit.Commit();
}

CZR_VyrnObjectGroupText* BeginText(CZR_VyrnPage& page, TextKind kind) {
  CZR_VyrnSelection& selection = page.GetSelection();
  if (kind == TextKind::OnPath) {
    CZR_VyrnObject* const path = selection.GetSinglePathObject();
    return path && ZR_AttachTextToPath(page, *path, std::nullopt) ? ZR_GetSingleText(selection) : nullptr;
  }
  auto text = std::make_unique<CZR_VyrnObjectGroupText>(kind, GetNewSettings(kind));
  const Point at = page.GetDocument().insertionPoint;
  ZR_Move(*text, at.x, at.y);
  CZR_VyrnObject* const added = page.AddObject(std::move(text), AddFlags::LayerColor);
  selection.Clear();
  selection.Add(*added);
  return ZR_AsTextObject(added);
}

}  // namespace

TextPtr ZR_MakeText(std::string_view utf8, const LetterStyle& style, TextKind kind) {
  std::vector<ObjectPtr> letters = MakeLetters(ToCharacters(utf8), style);
  if (letters.empty()) return nullptr;
  auto text = std::make_unique<CZR_VyrnObjectGroupText>(kind);
  text->ReplaceLetters({}, std::move(letters));
  text->SetCaret(0);
  text->UpdateAutoName();
  return text;
}

bool ZR_TypeText(CZR_VyrnPage& page, std::string_view utf8, TextKind kind) {
  CZR_VyrnObjectGroupText* const selected = ZR_GetSingleText(page.GetSelection());
  std::vector<ObjectPtr> letters = MakeLetters(ToCharacters(utf8), GetStyleWithin(selected));
  if (letters.empty()) return false;
  if (selected) {
    return Replace(page, *selected, selected->GetSelection(), std::move(letters), Text::kUndoTyping);
  }
  EditScope edit(page.GetDocument(), CZR_String(Text::kUndoTyping));
  CZR_VyrnObjectGroupText* const text = BeginText(page, kind);
  if (!text) return false;
  const auto write = [&] { text->ReplaceLetters({}, std::move(letters)); };
  if (page.GetSelection().textEditActive)
    ZR_KeepAnchored(*text, write);  // about the point that was clicked
  else                              // pasted, or a letter from the library: nobody has clicked
    write();
  text->UpdateAutoName();
  GiveNewLook(*text);
  return edit.Commit();
}

bool ZR_ReplaceSelectedText(CZR_VyrnPage& page, std::string_view utf8, TextKind kind) {
  CZR_VyrnObjectGroupText* const text = ZR_GetSingleText(page.GetSelection());
  if (!text) return ZR_TypeText(page, utf8, kind);
  const std::u16string old = text->GetText(), wanted = ToCharacters(utf8);
  const auto [oldFirst, first] = std::ranges::mismatch(old, wanted);
  const auto [oldEnd, end] =
      std::mismatch(old.rbegin(), std::reverse_iterator(oldFirst), wanted.rbegin(), std::reverse_iterator(first));
  const LetterRange range{std::size_t(oldFirst - old.begin()), std::size_t(oldEnd.base() - old.begin())};
  return Replace(page, *text, range, MakeLetters({first, end.base()}, GetStyleWithin(text)), Text::kUndoTyping);
}

bool ZR_DeleteTextAtCursor(CZR_VyrnPage& page, bool backward) {
  CZR_VyrnObjectGroupText* const text = ZR_GetSingleText(page.GetSelection());
  if (!text) return false;
  LetterRange range = text->GetSelection();
  if (range.GetCount() == 0 && backward && range.first > 0) --range.first;
  if (range.GetCount() == 0 && !backward && range.end < text->GetLetterCount()) ++range.end;
  return Replace(page, *text, range, {}, Text::kUndoDeleteText);
}

bool ZR_RemoveEmptyTexts(CZR_VyrnPage& page) {
  std::vector<CZR_VyrnObject*> empty = page.FindEmptyContainers(EmptyContainers::Texts);
  CZR_VyrnObjectGroupText* const last = ZR_GetSingleText(page.GetSelection());
  const bool isBlank = last && last->GetText().find_first_not_of(u" \t\n") == std::u16string::npos;
  if (isBlank && last->GetLetterCount() > 0) empty.push_back(last);  // nobody would find a text of blanks again
  if (empty.empty()) return false;
  EditScope edit(page.GetDocument(), CZR_String(Text::kUndoDeleteText));
  for (const CZR_VyrnObject* text : empty) {  // a path that carried a text takes the place of their group
    CZR_VyrnObject& group = *text->GetParent();
    CZR_VyrnObject* const path = ZR_GetTextAndPath(group).path;
    if (!path) continue;
    ObjectPtr freed = group.RemoveChild(*path, Leaving::WithOwnMatrix);
    freed->ApplyMatrix(group.GetTransform(), TransformFlags::MatrixOnly);
    group.GetParent()->InsertChild(std::move(freed), *group.GetParent()->IndexOfChild(group))->UpdateTransform();
  }
  page.DeleteObjects(empty);  // and the groups that have nothing else
  return edit.Commit();
}

bool ZR_CanCarryText(const CZR_VyrnObject& object) {
  return ZR_IsPlainKind(object) && object.GetKind() != ObjectKind::Glyph && !ZR_CarriesText(object) &&
         ZR_CanServeAsTextPath(object);
}

bool ZR_AttachTextToPath(CZR_VyrnPage& page, CZR_VyrnObject& path, std::optional<Point> start) {
  if (!ZR_CanCarryText(path)) return false;
  EditScope edit(page.GetDocument(), CZR_String(Text::kUndoTextOnPath));
  page.GetSelection().Clear();
  CZR_VyrnObject& parent = *path.GetParent();
  auto made = std::make_unique<CZR_VyrnObjectGroupPath>();
  made->SetName("<Text Path>");
  made->SetPermGroup(true);  // as such groups have it in all files
  made->SetLayerColor(path.GetOwn(Attributes::LayerColor));
  CZR_VyrnObject& group = *parent.InsertChild(std::move(made), *parent.IndexOfChild(path));
  auto& text = *ZR_AsTextObject(group.AddChild(std::make_unique<CZR_VyrnObjectGroupText>(TextKind::OnPath)));
  group.AddChild(ZR_RemoveFromParent(path, Leaving::WithOwnMatrix));
  if (start) {
    const Point at = text.GetAccumulatedMatrix().GetInverse().TransformPoint(*start * kUnitsPerInch);
    text.SetSettings({.startOffset = text.GetCarrier()->FindDistanceOfPoint(at)});
  }
  page.GetSelection().Add(group);
  return edit.Commit();
}
