// One letter of a text. Its outline is the font's, at 96 units an em, in a box whose top is at 0. Size, place and all
// other settings are in its matrix, which the text sets.
#pragma once

#include "document/objects/VyrnObject.h"
#include "text/VyrnTextStyle.h"

class CZR_VyrnObjectGlyph;
using LetterPtr = std::unique_ptr<CZR_VyrnObjectGlyph>;
bool ZR_IsBeyondPath(const CZR_VyrnObject& object);  // true: a letter for which its path has no room

inline constexpr char16_t kNoLetter = 0xFFFD;  // stands for a character that cannot be a letter, such as an emoji

// A letter's cell, as it is seen: the highlight of a selected letter, and the place of the caret.
struct CZR_VyrnObjectHiliteBox {
  Point topLeft, topRight, bottomRight, bottomLeft;
};

// What a fixed size makes one em high, and where it stands: for an apostrophe or a dash the font's capitals. Without a
// height it is the letter's ink. In the outline's units, kEm an em.
struct FixedHeight {
  double foot = 0, height = 0;
};

// The font's values for a letter. The letter keeps them when the font has gone.
struct LetterMetrics {
  double ascent = 0, descent = 0, leading = 0, leftBearing = 0, rightBearing = 0, advance = 0;  // ems
  // In the outline's units. The ink is around the outline, or for a letter without one, its advance and ascent; the box
  // is the advance by the height of ascent and descent.
  CZR_DoubleRect ink{}, box{};
  FixedHeight fixed{};
};

class CZR_VyrnObjectGlyph : public CZR_VyrnObject {
 public:
  static constexpr double kEm = 96;

  CZR_VyrnObjectGlyph() : CZR_VyrnObject(ObjectKind::Glyph) {}
  static LetterPtr CreateFromText(char16_t character, const LetterStyle& style);  // null: the font cannot give it
  void Restore(char16_t character, const LetterStyle& style, const LetterMetrics& metrics);  // for readers

  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectGlyph>(); }
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;
  void BakeTransform() override;

  char16_t GetCharacter() const { return m_character; }
  bool IsLineBreak() const { return m_character == '\n'; }
  bool IsWhiteSpace() const { return m_character == ' ' || (m_character >= '\t' && m_character <= '\r'); }
  bool HasSameOutline(const CZR_VyrnObjectGlyph& other) const;
  // True: the letter lies beyond the end of its path. Like a blank, it is not drawn, cut or
  // measured until there is room.
  bool IsBeyondPath() const { return m_withheld != nullptr; }
  void SetBeyondPath(bool isBeyond);
  const CZR_VyrnPathList& GetOutline() const { return m_withheld ? *m_withheld : GetPathList(); }  // even then

  const LetterStyle& GetLetterStyle() const { return m_style; }
  // False: nothing changes. If the new font cannot give the letter, it keeps the old one. The
  // text must then lay it out.
  bool SetLetterStyle(const LetterStyle& style);
  // For a font of single lines, which has no fill: the lines get the fill's colour, unless they
  // have a colour of their own.
  void ShowSingleLines();
  void TakeLookOf(const CZR_VyrnObject& model);  // takes its colours, effects, and what the cutter does

  const LetterMetrics& GetMetrics() const { return m_metrics; }
  // The rest are inches, at the letter's size.
  double GetAdvance() const { return m_metrics.advance * m_style.size * m_style.tracking * GetFixedStretch().x; }
  double GetAscent() const { return m_metrics.ascent * m_style.size; }
  double GetLineHeight() const { return (m_metrics.ascent + m_metrics.descent + m_metrics.leading) * m_style.size; }
  double GetInkWidth() const;
  double GetInkCenter() const;  // from the letter's origin, between its bearings

  // The steps that bring the outline into the text; each matrix includes the ones before it.
  Point GetFixedStretch() const;
  CZR_Matrix GetFixing() const;                // for FixedSize: makes letters and digits one em high
  CZR_Matrix GetShaping(TextKind kind) const;  // turns and skews; on curves it also widens and lifts
  CZR_Matrix GetUpright(TextKind kind) const;  // all steps; the baseline starts at the origin
  void Place(const CZR_Matrix& matrix);        // shows the letter there, and builds the results that a new style needs

  CZR_VyrnObjectHiliteBox GetHiliteBox() const;
  CZR_Color GetHiliteColor() const;

 private:
  bool CanBeFilled() const override { return !m_style.font.IsOpenPath(); }
  bool TakeOutline(const CZR_VyrnFontRef& font);
  void TakeFixedHeight(const LetterStyle& style);
  FixedHeight GetFixedHeight() const;

  char16_t m_character = 0;
  bool m_needsResults = true;
  LetterStyle m_style;
  LetterMetrics m_metrics;
  std::unique_ptr<CZR_VyrnPathList> m_withheld;
};
