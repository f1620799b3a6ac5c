// Finding fonts, and turning texts into glyphs.
#include "draw/FontFace.h"

#include <cairo-ft.h>
#include <fontconfig/fontconfig.h>
#include <hb-ot.h>
#include <hb.h>
#include <sys/stat.h>

#include <algorithm>
#include <atomic>
#include <limits>
#include <map>
#include <memory>
#include <mutex>
#include <tuple>

#include "draw/FontReading.h"
#include "draw/FontStyles.h"

namespace {
template <auto Destroy>
struct Deleter {
  template <class T>
  void operator()(T* object) const {
    Destroy(object);
  }
};
using Pattern = std::unique_ptr<FcPattern, Deleter<FcPatternDestroy>>;
using CharSet = std::unique_ptr<FcCharSet, Deleter<FcCharSetDestroy>>;
using Buffer = std::unique_ptr<hb_buffer_t, Deleter<hb_buffer_destroy>>;
using Shaper = std::unique_ptr<hb_font_t, Deleter<hb_font_destroy>>;

const cairo_user_data_key_t kFaceKey{};

using FileStamp = std::tuple<ino_t, off_t, time_t, long>;  // a file with other bytes has another stamp
FileStamp StampOf(const CZR_Path& path) {
  struct stat found {};
  if (stat(path.GetPath().c_str(), &found) != 0) return {};
  return {found.st_ino, found.st_size, found.st_mtim.tv_sec, found.st_mtim.tv_nsec};
}

// Sorting all fonts for a code point that none has would cost as much as for one that some have.
bool IsInAnyFont(unsigned codePoint) {
  const std::unique_ptr<FcConfig, Deleter<FcConfigDestroy>> config(FcConfigReference(nullptr));
  const FcFontSet* const fonts = config ? FcConfigGetFonts(config.get(), FcSetSystem) : nullptr;
  for (int i = 0; fonts && i < fonts->nfont; ++i) {
    FcCharSet* has = nullptr;
    if (FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &has) == FcResultMatch && FcCharSetHasChar(has, codePoint))
      return true;
  }
  return false;
}

// Read, not mapped: a file that becomes shorter would end the program. A variable font's styles share its bytes.
hb_blob_t* ReadBlob(const CZR_Path& path, const FileStamp& stamp) {
  static auto& blobs = *new std::map<std::string, std::pair<FileStamp, hb_blob_t*>>;
  static std::mutex lock;
  const std::lock_guard guard(lock);
  const auto known = blobs.find(path.GetPath());
  if (known != blobs.end() && known->second.first == stamp) return hb_blob_reference(known->second.second);
  std::optional<Bytes> file = path.ReadWholeFile();
  if (!file || file->empty() || file->size() > std::numeric_limits<unsigned>::max()) return hb_blob_get_empty();
  auto* const bytes = new Bytes(std::move(*file));
  hb_blob_t* const blob =
      hb_blob_create(reinterpret_cast<const char*>(bytes->data()), unsigned(bytes->size()), HB_MEMORY_MODE_READONLY,
                     bytes, [](void* owner) { delete static_cast<Bytes*>(owner); });
  if (known != blobs.end()) hb_blob_destroy(known->second.second);
  blobs.insert_or_assign(path.GetPath(), std::pair(stamp, hb_blob_reference(blob)));
  return blob;
}

hb_font_t* MakeShaper(FcPattern& pattern) {
  FcChar8* file = nullptr;
  int index = 0;
  FcPatternGetString(&pattern, FC_FILE, 0, &file);
  FcPatternGetInteger(&pattern, FC_INDEX, 0, &index);
  const CZR_Path path(file ? reinterpret_cast<const char*>(file) : "");
  hb_blob_t* blob = ReadBlob(path, StampOf(path));
  hb_face_t* face = hb_face_create(blob, static_cast<unsigned>(index) & 0xFFFF);
  hb_font_t* font = hb_font_create(face);
  if (const unsigned instance = static_cast<unsigned>(index) >> 16; instance > 0 && instance < 0x8000)
    hb_font_set_var_named_instance(font, instance - 1);
  hb_font_make_immutable(font);
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  return font;
}

bool IsMeantToBeSeen(unsigned codePoint) {
  constexpr unsigned kBlanks[] = {0x115F, 0x1160, 0x2800, 0x3164, 0xFFA0};  // of Korean and braille
  const hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), codePoint);
  const bool isLetter =
      kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER;
  const bool isNumberOrSign =
      kind >= HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER && kind <= HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL;
  return (isLetter || isNumberOrSign) && std::ranges::find(kBlanks, codePoint) == std::end(kBlanks);
}

// Fonts made for one script often have letters of others that are blank.
bool Shows(hb_font_t* font, unsigned codePoint) {
  hb_codepoint_t glyph = 0;
  hb_glyph_extents_t ink{};
  if (!hb_font_get_nominal_glyph(font, codePoint, &glyph)) return false;
  return !IsMeantToBeSeen(codePoint) || !hb_font_get_glyph_extents(font, glyph, &ink) || ink.x_bearing != 0 ||
         ink.y_bearing != 0 || ink.width != 0 || ink.height != 0;
}

// A scalable font that HarfBuzz can read, and that has the code point if any font has it.
Pattern FindPattern(const CZR_FontInfo& font, unsigned codePoint) {
  Pattern wanted(FcPatternCreate());
  if (!font.face.empty())
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(font.face.c_str()));
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
  FcPatternAddInteger(wanted.get(), FC_WEIGHT, font.IsBold() ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
  FcPatternAddInteger(wanted.get(), FC_SLANT, font.IsItalic() ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
  FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
  if (codePoint) {
    CharSet chars(FcCharSetCreate());
    FcCharSetAddChar(chars.get(), codePoint);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, chars.get());
  }
  FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  FcResult result = FcResultNoMatch;
  std::unique_ptr<FcFontSet, Deleter<FcFontSetDestroy>> found(
      FcFontSort(nullptr, wanted.get(), FcFalse, nullptr, &result));
  for (int i = 0; found && i < found->nfont; ++i) {
    if (!ZR_IsReadableFont(*found->fonts[i])) continue;
    FcCharSet* has = nullptr;
    if (codePoint && (FcPatternGetCharSet(found->fonts[i], FC_CHARSET, 0, &has) != FcResultMatch ||
                      !FcCharSetHasChar(has, codePoint)))
      continue;
    Pattern pattern(FcFontRenderPrepare(nullptr, wanted.get(), found->fonts[i]));
    const Shaper shaper(codePoint ? MakeShaper(*pattern) : nullptr);
    if (!shaper || Shows(shaper.get(), codePoint)) return pattern;
  }
  return nullptr;
}

bool RunsLeft(hb_script_t script) { return hb_script_get_horizontal_direction(script) == HB_DIRECTION_RTL; }

// Letters are shaped with those of their own script. Among Hebrew or Arabic ones, numbers and what stands at their ends
// still run to the right: the ending of a file name stays where it belongs.
std::size_t FindEndOfScript(const std::vector<unsigned>& codePoints, std::size_t from) {
  hb_script_t script = HB_SCRIPT_COMMON;
  std::size_t lastLetter = from, at = from;
  for (; at < codePoints.size(); ++at) {
    hb_script_t own = hb_unicode_script(hb_unicode_funcs_get_default(), codePoints[at]);
    if (own == HB_SCRIPT_INHERITED) own = script;  // an accent
    const bool isDigit = codePoints[at] >= '0' && codePoints[at] <= '9';
    if (own == HB_SCRIPT_COMMON && !(isDigit && RunsLeft(script))) continue;
    if (script == HB_SCRIPT_COMMON ? at > from && RunsLeft(own) : own != script) break;
    script = own;
    lastLetter = at;
  }
  return RunsLeft(script) ? lastLetter + 1 : at;
}

// Fontconfig's search costs milliseconds: each face is looked for once.
std::recursive_mutex g_facesLock;
}  // namespace

// Null: no font has the code point. With code point 0 it is never null: a program without any font shows empty texts.
const FontFace* FontFace::Load(const CZR_FontInfo& font, unsigned codePoint) {
  // Never destroyed: threads may still paint when the program ends.
  using Key = std::tuple<std::string, unsigned, unsigned>;
  static auto& faces = *new std::map<Key, const FontFace*>;
  const std::lock_guard lock(g_facesLock);
  const unsigned style = font.style & (CZR_FontInfo::kBold | CZR_FontInfo::kItalic);
  const auto [place, isNew] = faces.try_emplace({font.face, style, codePoint});
  if (!isNew) return place->second;
  // A face that was found for another code point comes first: the letters of a word must be shaped together.
  // All faces of this font and style lie side by side in the map.
  const auto end = faces.lower_bound({font.face, style + 1, 0});
  for (auto other = faces.upper_bound({font.face, style, 0}); codePoint && other != end; ++other) {
    if (!other->second || !other->second->HasGlyph(codePoint)) continue;
    place->second = other->second;
    return place->second;
  }
  Pattern pattern = codePoint && !IsInAnyFont(codePoint) ? nullptr : FindPattern(font, codePoint);
  if (!pattern && codePoint) return nullptr;
  if (!pattern) pattern.reset(FcPatternCreate());
  place->second = Make(font, *pattern).release();
  return place->second;
}

FontFace::~FontFace() {
  cairo_font_face_destroy(m_cairo);
  hb_font_destroy(m_shaper);
}

std::unique_ptr<FontFace> FontFace::Make(const CZR_FontInfo& font, FcPattern& pattern) {
  FcPatternDel(&pattern, FC_HINTING);
  FcPatternAddBool(&pattern, FC_HINTING, FcFalse);
  std::unique_ptr<FontFace> face(new FontFace);
  face->m_font = font;
  face->m_shaper = MakeShaper(pattern);
  FcPatternGetInteger(&pattern, FC_INDEX, 0, &face->m_index);
  face->m_unitsPerEm = hb_face_get_upem(hb_font_get_face(face->m_shaper));
  face->m_cairo = cairo_ft_font_face_create_for_pattern(&pattern);
  cairo_font_face_set_user_data(face->m_cairo, &kFaceKey, face.get(), nullptr);
  return face;
}

static std::atomic<unsigned> g_reading = 0;  // Open looks at a file anew once for each value
void ZR_RereadFontFiles() { ++g_reading; }

const FontFace* FontFace::Open(const FontFile& font) {
  struct Opened {
    const FontFace* face = nullptr;
    FileStamp stamp{};
    unsigned reading = 0;  // the value of g_reading when the file was last looked at
  };
  static auto& faces = *new std::map<std::pair<std::string, int>, Opened>;
  const std::lock_guard lock(g_facesLock);
  const auto [place, isNew] = faces.try_emplace({font.path.GetPath(), font.index});
  Opened& opened = place->second;
  const unsigned reading = g_reading;
  if (!isNew && opened.reading == reading) return opened.face;
  opened.reading = reading;
  const FileStamp stamp = StampOf(font.path);
  // A font whose file has gone is still open.
  if (!isNew && (stamp == opened.stamp || stamp == FileStamp{})) return opened.face;
  opened.stamp = stamp;
  const Pattern pattern(FcPatternCreate());
  FcPatternAddString(pattern.get(), FC_FILE, reinterpret_cast<const FcChar8*>(font.path.GetPath().c_str()));
  FcPatternAddInteger(pattern.get(), FC_INDEX, font.index);
  std::unique_ptr<FontFace> face = Make({.face = font.family, .style = font.look}, *pattern);
  if (!face->CanPaint()) return opened.face;  // nor asked again before the fonts are read anew
  opened.face = face.release();               // letters may still be painted with the one before
  return opened.face;
}

// True: the font's letters are outlines, which FreeType reads from memory; cairo would map the file.
bool FontFace::CanPaint() const {
  return hb_face_get_glyph_count(hb_font_get_face(m_shaper)) > 0 && GetFreeType() != nullptr;
}

FontFace::Metrics FontFace::GetMetrics() const {
  hb_font_extents_t extents{};
  hb_font_get_h_extents(m_shaper, &extents);
  return {extents.ascender / m_unitsPerEm, -extents.descender / m_unitsPerEm, extents.line_gap / m_unitsPerEm};
}

const FontFace& FontFace::Find(const CZR_FontInfo& font) { return *Load(font, 0); }

bool FontFace::HasGlyph(unsigned codePoint) const { return Shows(m_shaper, codePoint); }

const FontFace& FontFace::ForCodePoint(unsigned codePoint) const {
  if (HasGlyph(codePoint)) return *this;
  const FontFace* other = Load(m_font, codePoint);
  return other ? *other : *this;
}

bool FontFace::IsSelectedIn(cairo_t* cairo) {
  return cairo_font_face_get_user_data(cairo_get_font_face(cairo), &kFaceKey) != nullptr;
}

const FontFace& FontFace::Of(cairo_t* cairo) {
  const void* face = cairo_font_face_get_user_data(cairo_get_font_face(cairo), &kFaceKey);
  return face ? *static_cast<const FontFace*>(face) : Find({});
}

void FontFace::ShapeRun(const std::vector<unsigned>& codePoints, std::size_t from, std::size_t to, const FontFace& face,
                        double size, Point& at, Line& line) const {
  const Buffer buffer(hb_buffer_create());
  // The shaper gets the whole text: a letter may look different beside its neighbours of another run.
  hb_buffer_add_codepoints(buffer.get(), codePoints.data(), static_cast<int>(codePoints.size()),
                           static_cast<unsigned>(from), static_cast<int>(to - from));
  hb_buffer_guess_segment_properties(buffer.get());
  hb_shape(face.m_shaper, buffer.get(), nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer.get(), &count);
  const double scale = size / face.m_unitsPerEm;
  Run run{&face, {}};
  run.glyphs.reserve(count);
  for (unsigned i = 0; i < count; ++i) {
    run.glyphs.push_back(
        {infos[i].codepoint, at.x + positions[i].x_offset * scale, at.y - positions[i].y_offset * scale});
    at = at + Point{positions[i].x_advance * scale, -positions[i].y_advance * scale};
  }
  line.runs.push_back(std::move(run));
}

FontFace::Line FontFace::Shape(std::string_view text, double size, double x, double y) const {
  const Buffer decoder(hb_buffer_create());  // only to read the UTF-8
  hb_buffer_add_utf8(decoder.get(), text.data(), static_cast<int>(text.size()), 0, -1);
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(decoder.get(), &count);
  std::vector<unsigned> codePoints(count);
  for (unsigned i = 0; i < count; ++i) codePoints[i] = infos[i].codepoint;

  Line line;
  Point at{x, y};
  for (std::size_t from = 0, to = 0; from < codePoints.size(); from = to) {
    const FontFace& face = ForCodePoint(codePoints[from]);
    // A blank is shaped with the words around it, even if this is a face that was found for them: words that run from
    // right to left come into their order only within one run.
    const auto isSame = [&](unsigned codePoint) {
      return &ForCodePoint(codePoint) == &face || (codePoint == ' ' && face.HasGlyph(codePoint));
    };
    const std::size_t end = FindEndOfScript(codePoints, from);
    for (to = from + 1; to < end && isSame(codePoints[to]);) ++to;
    ShapeRun(codePoints, from, to, face, size, at, line);
  }
  line.advance = at.x - x;
  return line;
}
