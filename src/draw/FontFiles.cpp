#include "draw/FontFiles.h"

#include <fontconfig/fontconfig.h>

#include <memory>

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
  const CZR_String format = GetText(font, FC_FONTFORMAT);
  return (format == "TrueType" || format == "CFF") && IsTrue(font, FC_SCALABLE) && !IsTrue(font, FC_VARIABLE);
}

FontFile Describe(const FcPattern& font) {
  FontFile file{.fullName = GetName(font, FC_FULLNAME, FC_FULLNAMELANG),
                .family = GetName(font, FC_FAMILY, FC_FAMILYLANG),
                .style = GetName(font, FC_STYLE, FC_STYLELANG),
                .postScriptName = GetText(font, FC_POSTSCRIPT_NAME),
                .path = CZR_Path(GetText(font, FC_FILE))};
  FcPatternGetInteger(&font, FC_INDEX, 0, &file.index);
  if (GetNumber(font, FC_WEIGHT) >= FC_WEIGHT_DEMIBOLD) file.look |= CZR_FontInfo::kBold;
  if (GetNumber(font, FC_SLANT) != FC_SLANT_ROMAN) file.look |= CZR_FontInfo::kItalic;
  if (file.fullName.empty()) file.fullName = file.family;
  return file;
}

void Collect(const FcFontSet* fonts, std::vector<FontFile>& files) {
  for (int i = 0; fonts && i < fonts->nfont; ++i) {
    if (IsUsable(*fonts->fonts[i])) files.push_back(Describe(*fonts->fonts[i]));
  }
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

}  // namespace

std::vector<FontFile> ZR_FindSystemFonts() {
  FcInitBringUptoDate();
  const Config config = GetConfig();
  std::vector<FontFile> files;
  if (config) Collect(FcConfigGetFonts(config.get(), FcSetSystem), files);
  return files;
}

std::optional<FontFile> ZR_FindSystemFont(std::string_view name) {
  const Config config = GetConfig();
  const FcFontSet* const fonts = config ? FcConfigGetFonts(config.get(), FcSetSystem) : nullptr;
  for (int i = 0; fonts && i < fonts->nfont; ++i) {
    if (HasName(*fonts->fonts[i], name) && IsUsable(*fonts->fonts[i])) return Describe(*fonts->fonts[i]);
  }
  return std::nullopt;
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

std::optional<FontFile> ZR_ReadFontFile(const CZR_Path& path) {
  int count = 0;
  const std::unique_ptr<FcPattern, void (*)(FcPattern*)> font(FcFreeTypeQuery(AsFc(path.GetPath()), 0, nullptr, &count),
                                                              FcPatternDestroy);
  if (!font || !IsUsable(*font)) return std::nullopt;
  return Describe(*font);
}
