/*
 * Gathers fonts from added files, folders and the system into one sorted list with unique names,
 * and derives the favourites' list from it. Load rebuilds both from the remembered paths and the
 * favourites' names, then fires the change event; adding a file goes through the same reload.
 * Lookups by name search one of the lists, and the lookup for a text from a file also asks the
 * system directly. The favourites' names are shared with the owner of that vector, so edits here
 * show up there.
 */
#include "text/VyrnFontList.h"

#include <algorithm>

#include "core/files/WaitForFile.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/Ascii.h"
#include "draw/FontReading.h"
#include "draw/FontStyles.h"

namespace {

using Fonts = CZR_VyrnFontList::Fonts;

constexpr std::size_t kMostRecent = 20;

auto HasName(std::string_view name) {
  return [name](const CZR_VyrnFontRef& font) { return font.GetName() == name; };
}

// Equal names come together, and keep their order.
void SortByName(Fonts& fonts) {
  // Names that differ only in case are ordered by exact comparison. Without that, "arial",
  // "Arial", "arial" would stay in this order, and std::unique, which compares neighbours, would
  // leave "arial" in twice.
  std::stable_sort(fonts.begin(), fonts.end(), [&](const CZR_VyrnFontRef& one, const CZR_VyrnFontRef& other) {
    const CZR_String &a = one.GetName(), &b = other.GetName();
    return ZR_IsEqualNoCase(a, b) ? a < b : ZR_IsBeforeNoCase(a, b);
  });
}

// Fonts whose names begin with a dot are the system's own, and are not listed.
Fonts FindSystemFonts() {
  Fonts fonts;
  for (FontFile& file : ZR_FindSystemFonts()) {
    if (!file.postScriptName.starts_with('.')) fonts.emplace_back(CZR_VyrnFontRef::Source::System, std::move(file));
  }
  return fonts;
}

Fonts FindFontsIn(const CZR_Path& folder) {
  Fonts fonts;
  for (FontFile& file : ZR_FindFontsInFolder(folder)) {
    const CZR_String extension = file.path.GetExtension();
    const auto isIt = [&](std::string_view known) { return ZR_IsEqualNoCase(extension, known); };
    // The low 16 bits of the index must be zero: 0x10000 passes, 1 does not.
    if ((file.index & 0xFFFF) == 0 && (isIt("ttf") || isIt("otf") || isIt("opf")))
      fonts.emplace_back(CZR_VyrnFontRef::Source::File, std::move(file));
  }
  return fonts;
}

}  // namespace

CZR_VyrnFontList& ZR_FontList() {
  static CZR_VyrnFontList fonts(ZR_Settings<GeneralSettings>().favorite_fonts);
  return fonts;
}

void CZR_VyrnFontList::Load(const CZR_PathList& folders) {
  ZR_RereadFontFiles();
  // Reload passes m_folders itself, so `folders` may be this very list: clearing it first would
  // lose the folders.
  m_folders = folders;
  m_all.clear();
  for (const CZR_Path& path : m_files) {
    // A file that is skipped here stays in m_files, so the next load tries it again.
    if (!ZR_AnswersAtOnce(path)) continue;
    for (FontFile& font : ZR_ReadFontStyles(path)) m_all.emplace_back(CZR_VyrnFontRef::Source::File, std::move(font));
  }
  for (const CZR_Path& folder : folders) std::ranges::move(FindFontsIn(folder), std::back_inserter(m_all));
  std::ranges::move(FindSystemFonts(), std::back_inserter(m_all));
  SortByName(m_all);
  // The sort is stable, so of equal names the first one gathered survives: an added file wins over
  // a folder, and both win over the system.
  const auto haveOneName = [](const auto& one, const auto& other) { return one.GetName() == other.GetName(); };
  m_all.erase(std::unique(m_all.begin(), m_all.end(), haveOneName), m_all.end());

  for (CZR_String& name : m_favorites) {  // a favorite may have had another name in an older list
    if (CZR_VyrnFontRef font; !FindByName(name) && font.SetSystemFont(name)) name = font.GetName();
  }
  // m_all is sorted by now, so the favourites come out sorted without a sort of their own.
  m_listed.clear();
  for (const CZR_VyrnFontRef& font : m_all) {
    if (std::ranges::count(m_favorites, font.GetName()) > 0) m_listed.push_back(font);
  }
  m_OnChange.Fire(Change::Fonts);
}

bool CZR_VyrnFontList::AddFontFile(const CZR_Path& path) {
  if (std::ranges::count(m_files, path) > 0) return false;
  m_files.push_back(path);
  Reload();
  return true;
}

const Fonts& CZR_VyrnFontList::GetList(FontKind kind) const {
  switch (kind) {
    case FontKind::Listed:
      return m_listed;
    case FontKind::Used:
      return m_used;
    case FontKind::Recent:
      return m_recent;
    case FontKind::All:
      break;
  }
  return m_all;
}

// The pointer leads into the list itself, and may dangle once that list changes, as m_all does
// with each Load.
const CZR_VyrnFontRef* CZR_VyrnFontList::FindByName(std::string_view name, FontKind kind) const {
  const Fonts& fonts = GetList(kind);
  const auto font = std::ranges::find_if(fonts, HasName(name));
  return font == fonts.end() ? nullptr : &*font;
}

std::optional<CZR_VyrnFontRef> CZR_VyrnFontList::FindForText(CZR_VyrnFontRef::Source source,
                                                             const CZR_String& name) const {
  const bool wasInstalled = source == CZR_VyrnFontRef::Source::System;
  const auto isLoaded = [](const CZR_VyrnFontRef& font) { return font.GetSource() == CZR_VyrnFontRef::Source::File; };
  const CZR_VyrnFontRef* const listed = FindByName(name);
  // A loaded font hides an installed one of the same name in m_all. A text that used the installed
  // one therefore doesn't take the loaded font yet, but asks the system first.
  if (listed && !(wasInstalled && isLoaded(*listed))) return *listed;
  if (CZR_VyrnFontRef installed; installed.SetSystemFont(name)) return installed;
  const auto loaded =
      std::ranges::find_if(m_all, [&](const CZR_VyrnFontRef& font) { return isLoaded(font) && font.IsKnownAs(name); });
  if (loaded == m_all.end()) return std::nullopt;
  // The text keeps the name and source it was saved with, while the letters come from the loaded
  // file.
  return wasInstalled ? loaded->AsInstalled(name) : *loaded;
}

const CZR_VyrnFontRef* CZR_VyrnFontList::GetDefaultFont() const {
  // "Liberation Sans" and "DejaVu Sans" are made to take the place of the first two.
  for (const char* name : {"Arial", "Helvetica", "Liberation Sans", "DejaVu Sans"}) {
    if (const CZR_VyrnFontRef* const font = FindByName(name)) return font;
  }
  return m_all.empty() ? nullptr : &m_all.front();
}

bool CZR_VyrnFontList::AddListedFont(const CZR_VyrnFontRef& font) {
  if (FindByName(font.GetName(), FontKind::Listed)) return false;
  m_listed.push_back(font);
  SortByName(m_listed);
  // The name may be there already, if the font was missing at the last load and so didn't get into
  // m_listed.
  if (std::ranges::count(m_favorites, font.GetName()) == 0) m_favorites.push_back(font.GetName());
  m_OnChange.Fire(Change::Fonts);
  return true;
}

bool CZR_VyrnFontList::RemoveListedFont(const CZR_VyrnFontRef& font) {
  const CZR_String name = font.GetName();  // `font` may be the one in the list
  if (std::erase_if(m_listed, HasName(name)) == 0) return false;
  std::erase(m_favorites, name);
  m_OnChange.Fire(Change::Fonts);
  return true;
}

bool CZR_VyrnFontList::AddRecentFont(const CZR_VyrnFontRef& font) {
  // A font that is in the list already keeps its place, and no event is fired.
  if (FindByName(font.GetName(), FontKind::Recent)) return false;
  if (m_recent.size() > kMostRecent) m_recent.resize(kMostRecent);
  m_recent.insert(m_recent.begin(), font);
  m_OnChange.Fire(Change::Fonts);
  return true;
}

void CZR_VyrnFontList::SetUsedFonts(const CZR_VyrnFontUsage& usage) {
  m_used.clear();
  for (const auto& [name, use] : usage) {
    // Missing fonts are left out, since they can't be chosen for other letters.
    if (!use.font.IsMissing()) m_used.push_back(use.font);
  }
  SortByName(m_used);
}
