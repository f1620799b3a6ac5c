// A font file, found by fontconfig, shaped by HarfBuzz, painted by cairo without hinting: at every size and place the
// same shapes.
#pragma once

#include <cairo.h>

#include <memory>
#include <string_view>
#include <vector>

#include "draw/FontFiles.h"
#include "draw/FontInfo.h"
#include "geometry/Point.h"

struct _FcPattern;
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
  bool HasSign(unsigned sign) const;
  const FontFace& ForSign(unsigned sign) const;
  void ShapeRun(const std::vector<unsigned>& signs, std::size_t from, std::size_t to, const FontFace& face, double size,
                Point& at, Line& line) const;

  CZR_FontInfo m_font{};
  cairo_font_face_t* m_cairo = nullptr;
  hb_font_t* m_shaper = nullptr;
  double m_unitsPerEm = 1000;
};
