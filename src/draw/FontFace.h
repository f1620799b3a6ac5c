// A font file, found by fontconfig, shaped by HarfBuzz, painted by cairo without hinting: at every size and place the
// same shapes.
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
  // Null: damaged. Single letters of a font may be damaged, too; cairo's text routines then end all painting on the
  // surface. Who paints with a user's font fills outlines instead.
  static const FontFace* Open(const FontFile& font);

  struct Metrics {  // for a size of 1
    double ascent = 0, descent = 0, lineGap = 0;
  };
  Metrics GetMetrics() const;

  bool HasSign(unsigned sign) const;
  const FontFace& ForSign(unsigned sign) const;  // where it has none: a face alike that has; itself, if there is none

  // Outlines (FontOutline.cpp). A character that the font lacks has the font's sign for that.
  enum class Contours { Closed, Open };  // Open: of fonts whose strokes are single lines, each of which comes once
  struct Sign {
    double advance = 0, leftBearing = 0;
  };
  // Its baseline starts at the origin. None: it is damaged, and some of it may have been added.
  std::optional<Sign> AddOutline(char16_t character, Contours contours, double size, Point origin,
                                 CZR_VyrnPathList& paths) const;
  std::u16string GetCharacters() const;  // all that it has below U+FFFF, ascending
  bool IsOfLines() const;  // its strokes have no inside: each is a line that runs there and back

  // Where a text needs another font for some of its signs, it changes face from run to run.
  struct Run {
    const FontFace* face = nullptr;
    std::vector<cairo_glyph_t> glyphs{};
  };
  struct Line {
    std::vector<Run> runs{};
    double advance = 0;
  };
  // The baseline starts at x, y. Invalid UTF-8 shows replacement signs.
  Line Shape(std::string_view text, double size, double x, double y) const;

  cairo_font_face_t* GetCairo() const { return m_cairo; }
  static const FontFace& Of(cairo_t* cairo);  // the face selected there; the standard one if none is
  static bool IsSelectedIn(cairo_t* cairo);

 private:
  FontFace() = default;
  static const FontFace* Load(const CZR_FontInfo& font, unsigned sign);
  static std::unique_ptr<FontFace> Make(const CZR_FontInfo& font, _FcPattern& pattern);
  bool CanPaint() const;
  FT_FaceRec_* GetFreeType() const;  // null: damaged
  void ShapeRun(const std::vector<unsigned>& signs, std::size_t from, std::size_t to, const FontFace& face, double size,
                Point& at, Line& line) const;

  CZR_FontInfo m_font{};
  cairo_font_face_t* m_cairo = nullptr;
  hb_font_t* m_shaper = nullptr;
  double m_unitsPerEm = 1000;
  int m_index = 0;                            // in its file
  mutable FT_FaceRec_* m_freeType = nullptr;  // made for the first outline
  mutable std::optional<bool> m_isOfLines{};
};
