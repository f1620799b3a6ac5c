// A font file, found by fontconfig, shaped by HarfBuzz and painted by cairo without hinting, so that a letter has the
// same shape at every size and place.
#pragma once

#include <cairo.h>

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "draw/FontFiles.h"
#include "draw/FontInfo.h"
#include "geometry/Point.h"

class CZR_VyrnPathList;
struct _FcPattern;
struct FT_FaceRec_;
struct hb_font_t;

// Faces live as long as the program; any thread may use them.
class FontFace {
 public:
  ~FontFace();
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;

  static const FontFace& Find(const CZR_FontInfo& font);
  // Null: the file is damaged. Single letters may be damaged, too, and cairo's text functions then end all painting on
  // that surface. So texts in a user's font are painted by filling their outlines.
  static const FontFace* Open(const FontFile& font);

  struct Metrics {  // for a size of 1; a descent below the baseline is positive
    double ascent = 0, descent = 0, lineGap = 0;
  };
  Metrics GetMetrics() const;

  bool HasGlyph(unsigned codePoint) const;
  const FontFace& ForCodePoint(unsigned codePoint) const;  // a similar face that has a glyph for it; none: this face

  // Outlines (FontOutline.cpp). For a character that the font lacks they are the font's "missing" glyph.
  enum class Contours { Closed, Open };  // Open: for fonts whose strokes are single lines; each line comes only once
  struct GlyphMetrics {
    double advance = 0, leftBearing = 0;
  };
  // Adds a letter whose baseline starts at the origin. None: it is damaged, and a part of it may have been added.
  std::optional<GlyphMetrics> AddOutline(char16_t character, Contours contours, double size, Point origin,
                                         CZR_VyrnPathList& paths) const;
  std::u16string GetCharacters() const;  // all characters below U+FFFF that it has, ascending
  bool IsOfLines() const;                // true: the outlines enclose nothing; each is a line that runs there and back

  // A part of a text in one face. A text changes face where the font lacks some of its characters.
  struct Run {
    const FontFace* face = nullptr;
    std::vector<cairo_glyph_t> glyphs{};
  };
  struct Line {
    std::vector<Run> runs{};
    double advance = 0;
  };
  // The baseline starts at x, y. Invalid UTF-8 shows replacement characters.
  Line Shape(std::string_view text, double size, double x, double y) const;

  cairo_font_face_t* GetCairo() const { return m_cairo; }
  static const FontFace& Of(cairo_t* cairo);  // the face that is selected there, or else the standard one
  static bool IsSelectedIn(cairo_t* cairo);

 private:
  FontFace() = default;
  static const FontFace* Load(const CZR_FontInfo& font, unsigned codePoint);
  static std::unique_ptr<FontFace> Make(const CZR_FontInfo& font, _FcPattern& pattern);
  bool CanPaint() const;
  FT_FaceRec_* GetFreeType() const;  // null: the file is damaged
  void ShapeRun(const std::vector<unsigned>& codePoints, std::size_t from, std::size_t to, const FontFace& face,
                double size, Point& at, Line& line) const;

  CZR_FontInfo m_font{};
  cairo_font_face_t* m_cairo = nullptr;
  hb_font_t* m_shaper = nullptr;
  double m_unitsPerEm = 1000;
  int m_index = 0;                            // the font's number in its file
  mutable FT_FaceRec_* m_freeType = nullptr;  // opened for the first outline
  mutable std::optional<bool> m_isOfLines{};
};
