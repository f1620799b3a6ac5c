// Names a font, as texts, lists and menus do. A value: each letter of a text has one.
#pragma once

#include <memory>

#include "draw/FontFace.h"

class CZR_VyrnFontRef {
 public:
  enum class Source { None, System, File, Store };  // store fonts cannot be read here

  CZR_VyrnFontRef() = default;
  CZR_VyrnFontRef(Source source, FontFile file);
  CZR_VyrnFontRef(Source source, CZR_String name) : m_source(source), m_name(std::move(name)) {}  // a missing one

  // By its full or PostScript name. False: it is not installed; the name stays, and texts show in the standard font.
  bool SetSystemFont(std::string_view name);
  bool SetFontFile(const CZR_Path& path);  // false: it cannot be read, and the reference is as it was

  // Its own name, or one by which its file would be known as a font of the system, or as a loaded one.
  bool IsKnownAs(std::string_view name) const;
  // As texts know it that were set where it is installed: under that name, in lines as high as there.
  CZR_VyrnFontRef AsInstalled(CZR_String name) const;

  Source GetSource() const { return m_source; }
  const CZR_String& GetName() const { return m_name; }  // by which lists and projects know it
  CZR_Path GetPath() const { return m_file ? m_file->path : CZR_Path(); }
  bool IsOpenPath() const;  // its strokes are single lines: never closed, never filled
  bool IsMissing() const { return !m_file; }
  bool IsSameFont(const CZR_VyrnFontRef& other) const;
  friend bool operator==(const CZR_VyrnFontRef& a, const CZR_VyrnFontRef& b) {
    return a.bold == b.bold && a.italic == b.italic && a.IsSameFont(b);
  }

  // Asked for beyond what the font is by itself; fonts of the system alone heed it.
  bool bold = false, italic = false;
  CZR_VyrnFontRef InStyleOf(const CZR_VyrnFontRef& other) const;  // as bold and italic

  const FontFace* GetFace() const;  // null: the file has gone or is damaged
  // A file's font is as high as its lines, one of the system as its letters.
  FontFace::Metrics GetMetrics(double size = 96) const;  // a font without a face is all ascent

 private:
  Source m_source = Source::None;
  CZR_String m_name{};
  std::shared_ptr<const FontFile> m_file{};  // null: not installed
};
