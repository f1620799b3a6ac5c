// One character of a text. Its outline is the font's, in a box that is 96 units an em and has its top at 0; size, place
// and all other settings are in its matrix, which its text sets.
#pragma once

#include "document/objects/VyrnObject.h"
#include "text/VyrnTextStyle.h"

class CZR_VyrnObjectGlyph;
using LetterPtr = std::unique_ptr<CZR_VyrnObjectGlyph>;
bool ZR_IsBeyondPath(const CZR_VyrnObject& object);  // a letter for which its path is too short

inline constexpr char16_t kNoLetter = 0xFFFD;  // stands for a sign that no letter can be, as an emoji

// A letter's cell as it is seen: what is highlighted, and where the caret stands.
struct CZR_VyrnObjectHiliteBox {
  Point topLeft, topRight, bottomRight, bottomLeft;
};

// What the font says of a letter; it stays with the letter when the font has gone.
struct LetterMetrics {
  double ascent = 0, descent = 0, leading = 0, leftBearing = 0, rightBearing = 0, advance = 0;  // ems
  CZR_DoubleRect ink{}, box{};  // where the outline lies; a letter without one has its advance and ascent as ink
};

class CZR_VyrnObjectGlyph : public CZR_VyrnObject {
 public:
  static constexpr double kEm = 96;

  CZR_VyrnObjectGlyph() : CZR_VyrnObject(ObjectKind::Glyph) {}
  static LetterPtr CreateFromText(char16_t character, const LetterStyle& style);  // null: the font cannot give it
  void Restore(char16_t character, const LetterStyle& style, const LetterMetrics& metrics);  // readers

  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectGlyph>(); }
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;
  void BakeTransform() override;

  char16_t GetCharacter() const { return m_character; }
  bool IsLineBreak() const { return m_character == '\n'; }
  bool IsWhiteSpace() const { return m_character == ' ' || (m_character >= '\t' && m_character <= '\r'); }
  bool HasSameOutline(const CZR_VyrnObjectGlyph& other) const;
  // Beyond the end of its path a letter is as bare as a blank: nobody draws, cuts or measures it until there is room.
  bool IsBeyondPath() const { return m_withheld != nullptr; }
  void SetBeyondPath(bool isBeyond);
  const CZR_VyrnPathList& GetOutline() const { return m_withheld ? *m_withheld : GetPathList(); }  // even then

  const LetterStyle& GetLetterStyle() const { return m_style; }
  // False: nothing changes. Where another font cannot give the letter, it keeps the old one. Its text lays it out.
  bool SetLetterStyle(const LetterStyle& style);
  // A font of single lines has no fill: they take its colour, unless they have one of their own.
  void ShowSingleLines();
  void TakeLookOf(const CZR_VyrnObject& model);  // colours, effects, what the cutter does

  // Inches, at its size.
  const LetterMetrics& GetMetrics() const { return m_metrics; }
  double GetAdvance() const { return m_metrics.advance * m_style.size * m_style.tracking * GetFixedStretch().x; }
  double GetAscent() const { return m_metrics.ascent * m_style.size; }
  double GetLineHeight() const { return (m_metrics.ascent + m_metrics.descent + m_metrics.leading) * m_style.size; }
  double GetInkWidth() const;
  double GetInkCenter() const;  // from its origin, as its bearings have it

  // The steps from the outline to the text, each with those before it.
  Point GetFixedStretch() const;
  CZR_Matrix GetFixing() const;                // one em high, if that is its wish
  CZR_Matrix GetShaping(TextKind kind) const;  // turned and skewed; on curves also widened and lifted
  CZR_Matrix GetUpright(TextKind kind) const;  // complete, with the start of its baseline at the origin
  void Place(const CZR_Matrix& matrix);        // shows it there, and builds what a new style calls for

  CZR_VyrnObjectHiliteBox GetHiliteBox() const;
  CZR_Color GetHiliteColor() const;

 private:
  bool CanBeFilled() const override { return !m_style.font.IsOpenPath(); }
  bool TakeOutline(const CZR_VyrnFontRef& font);

  char16_t m_character = 0;
  bool m_needsResults = true;
  LetterStyle m_style;
  LetterMetrics m_metrics;
  std::unique_ptr<CZR_VyrnPathList> m_withheld;
};
