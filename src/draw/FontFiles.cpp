#include "draw/FontFiles.h"

#include <fontconfig/fontconfig.h>

#include <atomic>
#include <cmath>
#include <limits>
#include <map>
#include <mutex>
#include <set>
#include <tuple>

#include "core/text/Ascii.h"
#include "draw/FontStyles.h"

namespace {

const FcChar8* AsFc(const CZR_String& text) { return reinterpret_cast<const FcChar8*>(text.c_str()); }

CZR_String GetText(const FcPattern& font, const char* key, int index = 0) {
  FcChar8* text = nullptr;
  if (FcPatternGetString(&font, key, index, &text) != FcResultMatch) return {};
  return reinterpret_cast<const char*>(text);
}

// Fonts have their names in several languages.
CZR_String GetName(const FcPattern& font, const char* key, const char* languageKey) {
  for (int i = 0;; ++i) {
    const CZR_String language = GetText(font, languageKey, i);
    if (language.empty()) return GetText(font, key);
    if (language == "en") return GetText(font, key, i);
  }
}

bool IsTrue(const FcPattern& font, const char* key) {
  FcBool value = FcFalse;
  return FcPatternGetBool(&font, key, 0, &value) == FcResultMatch && value == FcTrue;
}

double GetNumber(const FcPattern& font, const char* key) {
  double value = 0;
  FcPatternGetDouble(&font, key, 0, &value);
  return value;
}

// A variable font comes again with each of its styles.
bool IsUsable(const FcPattern& font) {
  return ZR_IsReadableFont(font) && IsTrue(font, FC_SCALABLE) && !IsTrue(font, FC_VARIABLE);
}

bool IsItalic(const FcPattern& font) { return GetNumber(font, FC_SLANT) != FC_SLANT_ROMAN; }
CZR_String GetFamily(const FcPattern& font) { return GetName(font, FC_FAMILY, FC_FAMILYLANG); }
CZR_String GetFullName(const FcPattern& font) { return GetName(font, FC_FULLNAME, FC_FULLNAMELANG); }
CZR_String GetNameInFamily(const FcPattern& font) {
  return GetFamily(font) + " " + GetName(font, FC_STYLE, FC_STYLELANG);
}

FontFile Describe(const FcPattern& font) {
  FontFile file{.fullName = GetFullName(font),
                .family = GetFamily(font),
                .style = GetName(font, FC_STYLE, FC_STYLELANG),
                .postScriptName = GetText(font, FC_POSTSCRIPT_NAME),
                .path = CZR_Path(GetText(font, FC_FILE))};
  FcPatternGetInteger(&font, FC_INDEX, 0, &file.index);
  if (GetNumber(font, FC_WEIGHT) >= FC_WEIGHT_DEMIBOLD) file.look |= CZR_FontInfo::kBold;
  if (IsItalic(font)) file.look |= CZR_FontInfo::kItalic;
  if (file.fullName.empty()) file.fullName = file.family;
  return file;
}

template <class Use>
void ForEachUsable(const FcFontSet* fonts, Use use) {
  for (int i = 0; fonts && i < fonts->nfont; ++i) {
    if (IsUsable(*fonts->fonts[i])) use(*fonts->fonts[i]);
  }
}

void Collect(const FcFontSet* fonts, std::vector<FontFile>& files) {
  ForEachUsable(fonts, [&](const FcPattern& font) { files.push_back(Describe(font)); });
}

// The configuration is replaced when fonts are installed; it must stay while its fonts are read.
using Config = std::unique_ptr<FcConfig, void (*)(FcConfig*)>;
Config GetConfig() { return {FcConfigReference(nullptr), FcConfigDestroy}; }

bool HasName(const FcPattern& font, std::string_view name) {
  if (GetText(font, FC_POSTSCRIPT_NAME) == name) return true;
  FcChar8* text = nullptr;
  for (int i = 0; FcPatternGetString(&font, FC_FULLNAME, i, &text) == FcResultMatch; ++i) {
    if (reinterpret_cast<const char*>(text) == name) return true;
  }
  return false;
}

// A font's name in lists. Variable fonts may share one full name among their styles, and then get the style's name,
// too.
CZR_String NameInList(const FontFile& font, bool isShared) {
  return isShared && !font.style.empty() ? CZR_String(font.family + " " + font.style) : font.fullName;
}

// Finds the font that is also bold, italic or both: of the same family and width, and otherwise as heavy and as
// slanted. Null: there is none.
const FcPattern* FindTrait(const FcFontSet& fonts, const FcPattern& own, bool bold, bool italic) {
  constexpr double kAlike = 10;  // of fontconfig's weights, in which regular is 80 and bold is 200
  const double weight = GetNumber(own, FC_WEIGHT), width = GetNumber(own, FC_WIDTH);
  const CZR_String family = GetFamily(own);
  const bool growsBold = bold && weight < FC_WEIGHT_BOLD, isItalic = italic || IsItalic(own);
  const double wanted = growsBold ? FC_WEIGHT_BOLD : weight;
  const FcPattern* best = nullptr;
  double least = std::numeric_limits<double>::infinity();
  ForEachUsable(&fonts, [&](const FcPattern& font) {
    const double heavy = GetNumber(font, FC_WEIGHT), away = std::abs(heavy - wanted);
    if (away >= least || IsItalic(font) != isItalic || std::abs(GetNumber(font, FC_WIDTH) - width) >= 1) return;
    // A font that grows bold must get heavier, and at least semibold. Others stay as heavy as they are.
    if (growsBold ? heavy <= weight || heavy < FC_WEIGHT_DEMIBOLD : away >= kAlike) return;
    if (GetFamily(font) != family) return;
    best = &font;
    least = away;
  });
  return best;
}

FontFile FindStyle(const FontFile& font, bool bold, bool italic) {
  const Config config = GetConfig();
  const FcFontSet* const fonts = config ? FcConfigGetFonts(config.get(), FcSetSystem) : nullptr;
  const FcPattern* own = nullptr;
  ForEachUsable(fonts, [&](const FcPattern& each) {
    int index = 0;
    FcPatternGetInteger(&each, FC_INDEX, 0, &index);
    if (index == font.index && GetText(each, FC_FILE) == font.path.GetPath()) own = &each;
  });
  if (!own) return font;
  const FcPattern* found = FindTrait(*fonts, *own, bold, italic);
  if (!found && bold && italic) found = FindTrait(*fonts, *own, true, false);
  if (!found && bold && italic) found = FindTrait(*fonts, *own, false, true);
  return found ? Describe(*found) : font;
}

struct Styles {
  std::mutex lock{};
  std::map<std::tuple<std::string, int, bool, bool>, std::shared_ptr<const FontFile>> found{};
};
Styles& GetStyles() {
  static auto& styles = *new Styles;  // threads may still paint when the program ends
  return styles;
}

}  // namespace

bool ZR_IsReadableFont(const FcPattern& font) {
  const CZR_String format = GetText(font, FC_FONTFORMAT), extension = CZR_Path(GetText(font, FC_FILE)).GetExtension();
  return (format == "TrueType" || format == "CFF") && !ZR_IsEqualNoCase(extension, "woff") &&
         !ZR_IsEqualNoCase(extension, "woff2");
}

std::shared_ptr<const FontFile> ZR_FindFontStyle(const FontFile& font, bool bold, bool italic) {
  Styles& styles = GetStyles();
  const std::lock_guard guard(styles.lock);
  auto& found = styles.found[{font.path.GetPath(), font.index, bold, italic}];
  if (!found) found = std::make_shared<const FontFile>(FindStyle(font, bold, italic));
  return found;
}

std::vector<FontFile> ZR_FindSystemFonts() {
  // fontconfig by itself looks for new fonts every 30 seconds, and never in a folder that was not there before.
  static std::atomic<bool> wasRead = false;
  if (wasRead.exchange(true)) FcInitReinitialize();
  {
    const std::lock_guard guard(GetStyles().lock);
    GetStyles().found.clear();
  }
  const Config config = GetConfig();
  std::vector<FontFile> files;
  if (config) Collect(FcConfigGetFonts(config.get(), FcSetSystem), files);
  std::map<std::string, std::set<std::string>> styles;  // by the full name
  for (const FontFile& file : files) styles[file.fullName].insert(file.family + " " + file.style);
  for (FontFile& file : files) file.fullName = NameInList(file, styles[file.fullName].size() > 1);
  return files;
}

std::optional<FontFile> ZR_FindSystemFont(std::string_view name) {
  const Config config = GetConfig();
  const FcFontSet* const fonts = config ? FcConfigGetFonts(config.get(), FcSetSystem) : nullptr;
  const FcPattern *named = nullptr, *inFamily = nullptr;
  ForEachUsable(fonts, [&](const FcPattern& font) {
    if (!named && HasName(font, name)) named = &font;
    if (!named && !inFamily && GetNameInFamily(font) == name) inFamily = &font;
  });
  const FcPattern* const found = named ? named : inFamily;
  if (!found) return std::nullopt;
  FontFile file = Describe(*found);
  bool isShared = false;  // another style has the same full name
  ForEachUsable(fonts, [&](const FcPattern& font) {
    isShared |= GetFullName(font) == file.fullName && GetNameInFamily(font) != GetNameInFamily(*found);
  });
  file.fullName = NameInList(file, isShared);
  return file;
}

std::vector<FontFile> ZR_FindFontsInFolder(const CZR_Path& folder) {
  std::vector<FontFile> files;
  if (!folder.IsDirectory()) return files;
  const std::unique_ptr<FcCache, void (*)(FcCache*)> cache(FcDirCacheRead(AsFc(folder.GetPath()), FcFalse, nullptr),
                                                           FcDirCacheUnload);
  if (!cache) return files;
  const std::unique_ptr<FcFontSet, void (*)(FcFontSet*)> fonts(FcCacheCopySet(cache.get()), FcFontSetDestroy);
  Collect(fonts.get(), files);
  return files;
}

std::vector<FontFile> ZR_ReadFontStyles(const CZR_Path& path) {
  const std::unique_ptr<FcFontSet, void (*)(FcFontSet*)> fonts(FcFontSetCreate(), FcFontSetDestroy);
  constexpr unsigned kAll = ~0u;
  int count = 0;
  FcFreeTypeQueryAll(AsFc(path.GetPath()), kAll, nullptr, &count, fonts.get());
  std::vector<FontFile> files;
  Collect(fonts.get(), files);
  return files;
}

std::set<std::string> ZR_FindFontFilesWith(const std::set<char16_t>& letters) {
  const Config config = GetConfig();
  std::set<std::string> files;
  ForEachUsable(config ? FcConfigGetFonts(config.get(), FcSetSystem) : nullptr, [&](const FcPattern& font) {
    FcCharSet* own = nullptr;
    FcPatternGetCharSet(&font, FC_CHARSET, 0, &own);
    if (own && std::ranges::all_of(letters, [own](char16_t letter) { return FcCharSetHasChar(own, letter); }))
      files.insert(GetText(font, FC_FILE));
  });
  return files;
}

std::optional<FontFile> ZR_ReadFontFile(const CZR_Path& path) {
  int count = 0;
  const std::unique_ptr<FcPattern, void (*)(FcPattern*)> font(FcFreeTypeQuery(AsFc(path.GetPath()), 0, nullptr, &count),
                                                              FcPatternDestroy);
  if (!font || !IsUsable(*font)) return std::nullopt;
  return Describe(*font);
}
