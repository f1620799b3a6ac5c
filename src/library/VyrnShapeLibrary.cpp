#include "library/VyrnShapeLibrary.h"

#include <numeric>

CZR_VyrnShapeLibrary::CZR_VyrnShapeLibrary(const CZR_VyrnFontRef& font) : m_font(font) {
  const FontFace* const face = font.GetFace();
  if (!face) return;
  m_characters = face->GetCharacters();
  if (!m_characters.empty()) return;
  m_characters.resize(255);  // the font lists none: all codes of one byte are tried
  std::iota(m_characters.begin(), m_characters.end(), u'\0');
}

const CZR_VyrnObjectGlyph* CZR_VyrnShapeLibrary::GetDisplayShape(std::size_t index) {
  while (m_shapes.size() <= index && m_next < m_characters.size()) {
    LetterPtr letter = CZR_VyrnObjectGlyph::CreateFromText(m_characters[m_next++], {.font = m_font});
    if (!letter || letter->GetPathList().GetPaths().empty()) continue;
    if (m_shapes.empty() || !m_shapes.back()->HasSameOutline(*letter)) m_shapes.push_back(std::move(letter));
  }
  return index < m_shapes.size() ? m_shapes[index].get() : nullptr;
}
