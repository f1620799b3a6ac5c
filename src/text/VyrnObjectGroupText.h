// A text: a group of letters in reading order, with a caret among them.
//
// An edit changes letters or settings; then Layout places each letter anew, in the text's own frame. There a straight
// text's first baseline starts at the origin, a column hangs from it, and an arch of angle 0 touches it.
#pragma once

#include <ranges>

#include "document/objects/VyrnObjectGroup.h"
#include "text/VyrnObjectGlyph.h"

class CZR_VyrnObjectPath;

struct LetterRange {
  std::size_t first = 0, end = 0;
  std::size_t GetCount() const { return end - first; }
};

struct TextCursor {  // places between letters, from 0; what lies between the two is selected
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

  ObjectPtr CreateInstance() const override;  // with its settings
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;
  void CopyPropertiesTo(CZR_VyrnObject& target, CopyFlags flags) const override;
  void BakeTransform() override {}  // letters are placed in its frame
  bool IsTextOnPath() const override { return m_textKind == TextKind::OnPath; }
  void LayoutOnPath() override { Layout(); }

  TextKind GetTextKind() const { return m_textKind; }
  const TextSettings& GetSettings() const { return m_settings; }
  bool SetSettings(const TextSettings& settings);             // false: they are not valid
  void Restore(TextKind kind, const TextSettings& settings);  // readers: no letter moves
  double GetEnlargement() const;  // a letter is seen so many times as high as its size says: the text was stretched
  // What it runs along, in its frame; none: it is bound to no path.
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
  // Gives the old ones. The caret stands behind the new ones.
  std::vector<ObjectPtr> ReplaceLetters(LetterRange range, std::vector<ObjectPtr> letters);
  bool WasEmptied() const { return m_wasEmptied; }  // by that; it keeps the look of its letters for the next ones
  void Restyle(LetterRange range, const std::function<void(LetterStyle&)>& change);
  void UpdateAutoName();  // after what it says
  void WrapToWidth(double inches);

  void Layout();
  std::size_t CountBeyondPath() const;  // the signs for which the path is too short
  bool IsLaidOut() const;               // Layout would change nothing; not so where a file has rounded
  // Moves its frame below the letters, which stay where they are seen, so that Layout leaves the first one there.
  void AlignFrameToLetters();

  // The caret (TextCursor.cpp). Points are seen ones, with 96 units an inch.
  const TextCursor& GetCursor() const { return m_cursor; }
  void SetCursor(TextCursor cursor);
  void SetCaret(std::size_t place) { SetCursor({place, place}); }
  void SelectAll() { SetCursor({0, GetLetterCount()}); }
  void SelectWord();  // where the caret is
  void SelectLine();
  LetterRange GetSelection() const;
  void MoveCursorBy(int letters);                          // what was selected is so no more
  void MoveCursorByLine(int lines);                        // 1 or -1; past the first or last line to the start or end
  void MoveCursorToEdge(bool toEnd);                       // of its line
  std::optional<std::size_t> FindPlaceAt(Point at) const;  // before or behind the letter whose box is there
  std::size_t FindNearestPlace(Point at) const;
  CaretLine GetCursorRect(double emptySize) const;  // the size in inches, as seen: of a text without letters

 private:
  CaretLine GetCaretAt(std::size_t place) const;  // in its frame

  TextKind m_textKind;
  TextSettings m_settings;
  TextCursor m_cursor;
  bool m_wasEmptied = false;
};
using TextPtr = std::unique_ptr<CZR_VyrnObjectGroupText>;

// The object itself, or the text of a group of a text and its path; null: it is neither.
CZR_VyrnObjectGroupText* ZR_AsTextObject(CZR_VyrnObject* object);
