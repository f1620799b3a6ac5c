// A text: a group of letters in reading order, with a caret among them.
//
// An edit changes letters or settings, and then Layout places all letters anew in the text's own frame. In it the first
// baseline of a straight text starts at the origin, a column hangs from the origin, and an arch of angle 0 touches it.
#pragma once

#include <ranges>

#include "document/objects/VyrnObjectGroup.h"
#include "text/VyrnObjectGlyph.h"

class CZR_VyrnObjectPath;

struct LetterRange {
  std::size_t first = 0, end = 0;
  std::size_t GetCount() const { return end - first; }
};

struct TextCursor {  // positions between letters, from 0; the letters between the two are selected
  std::size_t anchor = 0, caret = 0;
};

struct CaretLine {
  Point from, to;
};

CaretLine ZR_GetNewCaret(TextKind kind, double size);  // at the origin of a text without letters; the size in inches

class CZR_VyrnObjectGroupText : public CZR_VyrnObjectGroup {
 public:
  explicit CZR_VyrnObjectGroupText(TextKind kind = TextKind::Straight, const TextSettings& settings = {})
      : CZR_VyrnObjectGroup(ObjectKind::Text), m_textKind(kind), m_settings(settings) {}

  ObjectPtr CreateInstance() const override;  // the copy has the settings, and no letters
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;
  void CopyPropertiesTo(CZR_VyrnObject& target, CopyFlags flags) const override;
  void BakeTransform() override {}  // does nothing, since letters are placed in the text's frame
  bool IsTextOnPath() const override { return m_textKind == TextKind::OnPath; }
  void LayoutOnPath() override { Layout(); }

  TextKind GetTextKind() const { return m_textKind; }
  const TextSettings& GetSettings() const { return m_settings; }
  bool SetSettings(const TextSettings& settings);             // false: they are not valid
  void Restore(TextKind kind, const TextSettings& settings);  // for readers: no letter moves
  double GetEnlargement() const;  // how much higher letters are seen than their size says, since the text was scaled
  // The path that the text runs along, in the text's frame; none: it is on no path.
  std::optional<CZR_VyrnObjectPath> GetCarrier() const;

  // Letters
  std::size_t GetLetterCount() const { return GetChildren().size(); }
  CZR_VyrnObjectGlyph& GetLetter(std::size_t index) const {
    return static_cast<CZR_VyrnObjectGlyph&>(*GetChild(index));
  }
  LetterRange GetAll() const { return {0, GetLetterCount()}; }
  auto GetLetters(LetterRange range) const {
    return GetChildren().subspan(range.first, range.GetCount()) | std::views::transform([
           ](const ObjectPtr& child) -> auto& { return static_cast<CZR_VyrnObjectGlyph&>(*child); });
  }
  auto GetLetters() const { return GetLetters(GetAll()); }
  std::u16string GetText(LetterRange range) const;
  std::u16string GetText() const { return GetText(GetAll()); }
  // Gives the old letters. The caret then stands behind the new ones.
  std::vector<ObjectPtr> ReplaceLetters(LetterRange range, std::vector<ObjectPtr> letters);
  // True: ReplaceLetters has taken all letters, whose look the text keeps for the next ones.
  bool WasEmptied() const { return m_wasEmptied; }
  void Restyle(LetterRange range, const std::function<void(LetterStyle&)>& change);
  void UpdateAutoName();  // call it when the letters have changed: the name follows them
  void WrapToWidth(double inches);

  void Layout();
  std::size_t CountBeyondPath() const;  // the number of letters for which the path has no room
  bool IsLaidOut() const;  // true: Layout would change nothing. False where a file has rounded the letters' places
  // Moves the text's frame, but not the letters that are seen, so that Layout leaves the first letter where it is.
  void AlignFrameToLetters();

  // The caret (TextCursor.cpp). Points are in units on the page.
  const TextCursor& GetCursor() const { return m_cursor; }
  void SetCursor(TextCursor cursor);
  void SetCaret(std::size_t place) { SetCursor({place, place}); }
  void SelectAll() { SetCursor({0, GetLetterCount()}); }
  void SelectWord();  // the word at the caret
  void SelectLine();
  LetterRange GetSelection() const;
  void MoveCursorBy(int letters);     // and deselects all letters
  void MoveCursorByLine(int lines);   // 1 or -1; beyond the first or last line, the caret goes to the start or end
  void MoveCursorToEdge(bool toEnd);  // of the caret's line
  std::optional<std::size_t> FindPlaceAt(Point at) const;  // before or behind the letter at that point; none: no letter
  std::size_t FindNearestPlace(Point at) const;
  CaretLine GetCursorRect(double emptySize) const;  // on the page; the size in inches is for a text without letters

 private:
  CaretLine GetCaretAt(std::size_t place) const;  // in the text's frame

  TextKind m_textKind;
  TextSettings m_settings;
  TextCursor m_cursor;
  bool m_wasEmptied = false;
};
using TextPtr = std::unique_ptr<CZR_VyrnObjectGroupText>;

// Gives the object itself if it is a text, or the text of a text on a path; null: it is neither.
CZR_VyrnObjectGroupText* ZR_AsTextObject(CZR_VyrnObject* object);
