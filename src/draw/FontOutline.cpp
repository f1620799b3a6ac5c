// The outlines of a face's characters, as its file has them: FreeType reads them unscaled, from the shaper's bytes.
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MULTIPLE_MASTERS_H
#include FT_OUTLINE_H
#include <hb.h>

#include <algorithm>
#include <mutex>

#include "draw/FontFace.h"
#include "geometry/ContourUnion.h"
#include "geometry/Lines.h"
#include "geometry/VyrnPathList.h"

namespace {

std::recursive_mutex g_freeTypeLock;

FT_Library GetLibrary() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    return FT_Init_FreeType(&made) == 0 ? made : nullptr;
  }();
  return library;
}

// FreeType ends a contour whose last point lies on the curve with a line to its start. An open one goes without it.
class ContourBuilder {
  // FreeType gives points in half units: those that it adds between two control points lie on them.
  static constexpr int kShift = 1;

 public:
  ContourBuilder(CZR_VyrnPathList& paths, const CZR_Matrix& matrix, bool open)
      : m_paths(paths), m_matrix(matrix), m_open(open) {}

  bool Build(FT_Outline& outline) {
    static constexpr FT_Outline_Funcs kSteps{
        .move_to = [](const FT_Vector* to, void* self) { return Of(self).MoveTo(Of(self).Map(to)); },
        .line_to = [](const FT_Vector* to, void* self) { return Of(self).LineTo(Of(self).Map(to)); },
        .conic_to =
            [](const FT_Vector* control, const FT_Vector* to, void* self) {
              const Point c = Of(self).Map(control), end = Of(self).Map(to);
              Of(self).Continue().QuadCurveTo(c.x, c.y, end.x, end.y);
              return 0;
            },
        .cubic_to =
            [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* self) {
              const Point a = Of(self).Map(first), b = Of(self).Map(second), end = Of(self).Map(to);
              Of(self).Continue().CurveTo(a.x, a.y, b.x, b.y, end.x, end.y);
              return 0;
            },
        .shift = kShift,
        .delta = 0};
    if (FT_Outline_Decompose(&outline, &kSteps, this) != 0) return false;
    EndContour();
    return true;
  }

 private:
  static ContourBuilder& Of(void* self) { return *static_cast<ContourBuilder*>(self); }
  Point Map(const FT_Vector* at) const {
    return m_matrix.TransformPoint(Point{double(at->x), double(at->y)} * (1.0 / (1 << kShift)));
  }
  int MoveTo(Point to) {
    EndContour();
    m_path = std::make_unique<CZR_VyrnPath>();
    m_path->MoveTo(to.x, to.y);
    return 0;
  }
  int LineTo(Point to) {
    Continue();
    m_line = to;
    return 0;
  }
  CZR_VyrnPath& Continue() {
    if (m_line) m_path->LineTo(m_line->x, m_line->y);
    m_line.reset();
    return *m_path;
  }
  void EndContour() {
    m_line.reset();
    if (!m_path || m_path->HasOneAnchorAtMost()) return;  // a single point only anchors accents
    if (m_open)
      m_path->CloseIfEndsMeet();
    else
      m_path->Close();
    m_paths.AddPath(std::move(m_path));
  }

  CZR_VyrnPathList& m_paths;
  const CZR_Matrix m_matrix;
  const bool m_open;
  std::unique_ptr<CZR_VyrnPath> m_path;
  std::optional<Point> m_line;  // held back until something follows it
};

bool Meet(const CZR_VyrnPathPoint* one, const CZR_VyrnPathPoint* other) {
  constexpr double kSame = 1e-6;
  return !one || !other ? one == other : ZR_IsNear(one->position, other->position, kSame);
}

// Whether two segments are the same line, in either direction.
bool LieOnEachOther(const PathSegment& a, const PathSegment& b) {
  return (Meet(a.start, b.start) && Meet(a.end, b.end) && Meet(a.control1, b.control1) &&
          Meet(a.control2, b.control2)) ||
         (Meet(a.start, b.end) && Meet(a.end, b.start) && Meet(a.control1, b.control2) && Meet(a.control2, b.control1));
}

// Single-line fonts draw forth and back on the same way: each segment is kept once.
void DrawOnce(CZR_VyrnPathList& paths) {
  std::vector<PathSegment> drawn;
  CZR_VyrnPathList once;
  std::size_t count = 0;
  for (const auto& path : paths.GetPaths()) {
    std::unique_ptr<CZR_VyrnPath> line;
    const auto end = [&] {
      if (!line) return;
      line->CloseIfEndsMeet();
      once.AddPath(std::move(line));
    };
    for (const PathSegment& segment : path->GetSegments()) {
      ++count;
      if (std::ranges::any_of(drawn, [&](const PathSegment& each) { return LieOnEachOther(each, segment); })) {
        end();
        continue;
      }
      drawn.push_back(segment);
      const Point from = segment.start->position, to = segment.end->position;
      if (!line) {
        line = std::make_unique<CZR_VyrnPath>();
        line->MoveTo(from.x, from.y);
      }
      if (segment.IsCurve()) {
        const Point a = segment.control1->position, b = segment.control2->position;
        line->CurveTo(a.x, a.y, b.x, b.y, to.x, to.y);
      } else {
        line->LineTo(to.x, to.y);
      }
    }
    end();
  }
  if (drawn.size() == count) return;
  paths.Clear();
  once.MovePathsTo(paths);
}

bool HasInside(const FT_Outline& outline) {
  for (int contour = 0, first = 0; contour < outline.n_contours; ++contour) {
    const int last = outline.contours[contour];
    double area = 0;  // twice the area of the contour's points
    for (int i = first, before = last; i <= last; before = i++) {
      const FT_Vector &a = outline.points[before], &b = outline.points[i];
      area += double(a.x) * double(b.y) - double(b.x) * double(a.y);
    }
    if (area != 0) return true;
    first = last + 1;
  }
  return false;
}

}  // namespace

bool FontFace::IsOfLines() const {
  const std::lock_guard lock(g_freeTypeLock);
  if (m_isOfLines) return *m_isOfLines;
  m_isOfLines = false;
  const FT_Face face = GetFreeType();
  for (const char16_t letter : std::u16string_view(u"HEnt1")) {
    hb_codepoint_t index = 0;
    if (!face || !hb_font_get_nominal_glyph(m_shaper, letter, &index)) continue;
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE | FT_LOAD_NO_BITMAP) != 0) continue;
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE || face->glyph->outline.n_contours == 0) continue;
    m_isOfLines = !HasInside(face->glyph->outline);
    if (!*m_isOfLines) break;
  }
  return *m_isOfLines;
}

FT_Face FontFace::GetFreeType() const {
  const std::lock_guard lock(g_freeTypeLock);
  if (m_freeType || !GetLibrary()) return m_freeType;
  hb_blob_t* const blob = hb_face_reference_blob(hb_font_get_face(m_shaper));
  unsigned size = 0;
  const char* const bytes = hb_blob_get_data(blob, &size);
  if (FT_New_Memory_Face(GetLibrary(), reinterpret_cast<const FT_Byte*>(bytes), size, m_index, &m_freeType) != 0) {
    m_freeType = nullptr;
  }
  hb_blob_destroy(blob);  // the shaper keeps the blob
  return m_freeType;
}

std::optional<FontFace::GlyphMetrics> FontFace::AddOutline(char16_t character, Contours contours, double size,
                                                           Point origin, CZR_VyrnPathList& paths) const {
  const std::lock_guard lock(g_freeTypeLock);
  const FT_Face face = GetFreeType();
  if (!face) return std::nullopt;
  hb_codepoint_t index = 0;
  hb_font_get_nominal_glyph(m_shaper, character, &index);  // finds the glyph also in fonts of symbols
  if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE | FT_LOAD_NO_BITMAP) != 0) return std::nullopt;
  const double scale = size / m_unitsPerEm;
  CZR_VyrnPathList outline;
  ContourBuilder builder(outline, CZR_Matrix::Affine(scale, 0, 0, -scale, origin.x, origin.y),
                         contours == Contours::Open);
  if (face->glyph->format == FT_GLYPH_FORMAT_OUTLINE && !builder.Build(face->glyph->outline)) return std::nullopt;
  if (contours == Contours::Open) {
    DrawOnce(outline);
  } else {
    // Fonts fill by winding, and what is cut knows only even and odd. Letters of variable fonts are made of parts, of
    // which one may lie within another; in other fonts, a contour within another one is a hole.
    ZR_UniteContours(outline, FT_HAS_MULTIPLE_MASTERS(face) ? Nested::Join : Nested::Stay);
  }
  outline.MovePathsTo(paths);
  paths.RecomputeBounds();
  const FT_Glyph_Metrics& metrics = face->glyph->metrics;
  return GlyphMetrics{metrics.horiAdvance * scale, metrics.horiBearingX * scale};
}

std::u16string FontFace::GetCharacters() const {
  hb_set_t* const all = hb_set_create();
  hb_face_collect_unicodes(hb_font_get_face(m_shaper), all);
  std::u16string characters;
  for (hb_codepoint_t code = HB_SET_VALUE_INVALID; hb_set_next(all, &code) && code < 0xFFFF;) {
    characters += static_cast<char16_t>(code);
  }
  hb_set_destroy(all);
  return characters;
}
