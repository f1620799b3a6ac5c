/*
 * Ties a font's name and source to the file that it is read from, which copies of a reference
 * share. The name comes from the full name for an installed font, and from family and style for a
 * loaded one. Faces are opened on demand from that file, and metrics are scaled from the face to
 * the wanted size.
 */
#include "text/VyrnFontRef.h"

#include "draw/FontStyles.h"

static CZR_String NameOfLoaded(const FontFile& file) {
  return file.style.empty() ? file.family : CZR_String(file.family + " " + file.style);
}

CZR_VyrnFontRef::CZR_VyrnFontRef(Source source, FontFile file) : m_source(source) {
  m_name = source == Source::File ? NameOfLoaded(file) : file.fullName;
  m_file = std::make_shared<const FontFile>(std::move(file));
}

// Changes the font even if it gives false: the wanted name is kept, but without a file.
bool CZR_VyrnFontRef::SetSystemFont(std::string_view name) {
  const std::optional<FontFile> file = ZR_FindSystemFont(name);
  m_source = Source::System;
  m_name = file ? file->fullName : CZR_String(name);
  m_file = file ? std::make_shared<const FontFile>(*file) : nullptr;
  return file.has_value();
}

bool CZR_VyrnFontRef::SetFontFile(const CZR_Path& path) {
  std::optional<FontFile> file = ZR_ReadFontFile(path);
  if (!file) return false;
  *this = CZR_VyrnFontRef(Source::File, std::move(*file)).InStyleOf(*this);
  return true;
}

bool CZR_VyrnFontRef::IsKnownAs(std::string_view name) const {
  if (m_name == name) return true;
  return m_file && (m_file->fullName == name || m_file->postScriptName == name || NameOfLoaded(*m_file) == name);
}

CZR_VyrnFontRef CZR_VyrnFontRef::AsInstalled(CZR_String name) const {
  CZR_VyrnFontRef font = *this;
  font.m_source = Source::System;
  font.m_name = std::move(name);
  return font;
}

bool CZR_VyrnFontRef::IsOpenPath() const {
  // none
  if (!m_file) return false;
  if (ZR_IsEqualNoCase(m_file->path.GetExtension(), "opf")) return true;
  const FontFace* const face = FontFace::Open(*m_file);
  return face && face->IsOfLines();
}

bool CZR_VyrnFontRef::IsSameFont(const CZR_VyrnFontRef& other) const {
  if (m_source != other.m_source || IsMissing() != other.IsMissing()) return false;
  // Loaded fonts are the same if file and index agree, whatever their names; others go by name.
  // Bold and italic don't count.
  if (m_source != Source::File || IsMissing()) return m_name == other.m_name;
  return m_file->path == other.m_file->path && m_file->index == other.m_file->index;
}

CZR_VyrnFontRef CZR_VyrnFontRef::InStyleOf(const CZR_VyrnFontRef& other) const {
  CZR_VyrnFontRef font = *this;
  font.bold = other.bold;
  font.italic = other.italic;
  return font;
}

const FontFace* CZR_VyrnFontRef::GetFace() const {
  if (!m_file) return &FontFace::Find({});
  // A loaded font gives its own face even if bold or italic is set; for an installed one, a
  // matching style is looked up.
  if (m_source == Source::File || !(bold || italic)) return FontFace::Open(*m_file);
  return FontFace::Open(*ZR_FindFontStyle(*m_file, bold, italic));
}

FontFace::Metrics CZR_VyrnFontRef::GetMetrics(double size) const {
  const FontFace* const face = GetFace();
  if (!face) return {size, 0, 0};
  const FontFace::Metrics one = face->GetMetrics();
  const double height = one.ascent + one.descent + one.lineGap;
  // A loaded font is scaled so that its whole line height equals the size: 0.9 + 0.3 + 0.3 = 1.5
  // at size 3 gives scale 2, so an ascent of 1.8. An installed one is scaled by 3, to 2.7.
  const double scale = m_source == Source::File && height > 0 ? size / height : size;
  return {one.ascent * scale, one.descent * scale, one.lineGap * scale};
}
