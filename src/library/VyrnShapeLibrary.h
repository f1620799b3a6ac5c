// The letters of a font that have an outline, each in the size of one inch. They are made when they are asked for.
#pragma once

#include "text/VyrnObjectGlyph.h"

class CZR_VyrnShapeLibrary {
 public:
  explicit CZR_VyrnShapeLibrary(const CZR_VyrnFontRef& font);

  const CZR_VyrnFontRef& GetFont() const { return m_font; }
  // Skips a letter that has the outline of the one before it. Null: there are no more.
  const CZR_VyrnObjectGlyph* GetDisplayShape(std::size_t index);
  // At most so many: letters that look alike are skipped.
  std::size_t GetDisplayCount() const { return m_shapes.size() + m_characters.size() - m_next; }

 private:
  CZR_VyrnFontRef m_font;
  std::u16string m_characters;
  std::size_t m_next = 0;  // the character whose shape is made next
  std::vector<LetterPtr> m_shapes;
};
