// Names a font for texts, lists and menus. It is a value, and each letter of a text has one.
#pragma once

#include <memory>

#include "draw/FontFace.h"

class CZR_VyrnFontRef {
 public:
  enum class Source { None, System, File, Store };  // store fonts cannot be read here

  CZR_VyrnFontRef() = default;
  CZR_VyrnFontRef(Source source, FontFile file);
  CZR_VyrnFontRef(Source source, CZR_String name) : m_source(source), m_name(std::move(name)) {}  // a missing font

  // `name` is the full or PostScript name. False: the font is not installed; the name is kept, and texts are
  // shown in the standard font.
  bool SetSystemFont(std::string_view name);
  bool SetFontFile(const CZR_Path& path);  // false: the file cannot be read, and nothing has changed

  // True for its own name, and for names that the same file has as a font of the system or as a loaded one.
  bool IsKnownAs(std::string_view name) const;
  // For texts that were made where the font is installed: gives the loaded font as if it were the system's one of that
  // name, with the same GetMetrics.
  CZR_VyrnFontRef AsInstalled(CZR_String name) const;

  Source GetSource() const { return m_source; }
  const CZR_String& GetName() const { return m_name; }  // as lists and projects name it
  CZR_Path GetPath() const { return m_file ? m_file->path : CZR_Path(); }
  bool IsOpenPath() const;  // true: its strokes are single lines, which are never closed or filled
  bool IsMissing() const { return !m_file; }
  bool IsSameFont(const CZR_VyrnFontRef& other) const;
  friend bool operator==(const CZR_VyrnFontRef& a, const CZR_VyrnFontRef& b) {
    return a.bold == b.bold && a.italic == b.italic && a.IsSameFont(b);
  }

  // What is wanted beyond the font's own style. Only the system's fonts can do it.
  bool bold = false, italic = false;
  CZR_VyrnFontRef InStyleOf(const CZR_VyrnFontRef& other) const;  // takes bold and italic from the other one

  const FontFace* GetFace() const;  // null: the file is missing or damaged
  // Of a font of the system, the size is one em, as everywhere. Of one from a file, it is the height of a whole line:
  // ascent, descent and gap together. Texts have always been laid out so. Without a face, the ascent is all of the
  // size.
  FontFace::Metrics GetMetrics(double size = 96) const;

 private:
  Source m_source = Source::None;
  CZR_String m_name{};
  std::shared_ptr<const FontFile> m_file{};  // null: the font is not installed
};
