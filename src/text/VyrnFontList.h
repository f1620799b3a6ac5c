// The fonts that the user can choose from, and those that were chosen.
#pragma once

#include "core/events/Event.h"
#include "document/Change.h"
#include "text/FontUsage.h"

enum class FontKind { All, Listed, Used, Recent };  // Listed: the user's favourites; Used: in the open documents

// Names tell fonts apart, exactly. All lists but the recent fonts are sorted by them, whatever the case.
class CZR_VyrnFontList {
 public:
  using Fonts = std::vector<CZR_VyrnFontRef>;

  // The favourites' names are kept there, also of fonts that are not installed just now.
  explicit CZR_VyrnFontList(std::vector<CZR_String>& favorites) : m_favorites(favorites) {}

  TZR_Event<Change> m_OnChange{};

  void Load(const CZR_PathList& folders);  // the system's fonts, those in the folders, and the added files
  void Reload() { Load(m_folders); }
  // Until the program ends. False: it was there already. The caller has read the font from it.
  bool AddFontFile(const CZR_Path& path);

  const Fonts& GetList(FontKind kind = FontKind::All) const;
  const CZR_VyrnFontRef* FindByName(std::string_view name, FontKind kind = FontKind::All) const;  // null: none
  // For a text that was set with such a font, perhaps elsewhere: installed there, it may have been loaded here from its
  // file, which goes by other names. None: it is missing.
  std::optional<CZR_VyrnFontRef> FindForText(CZR_VyrnFontRef::Source source, const CZR_String& name) const;
  const CZR_VyrnFontRef* GetDefaultFont() const;  // null: there is none

  // False, below: there is nothing to change.
  bool AddListedFont(const CZR_VyrnFontRef& font);
  bool RemoveListedFont(const CZR_VyrnFontRef& font);
  bool AddRecentFont(const CZR_VyrnFontRef& font);

  void SetUsedFonts(const CZR_VyrnFontUsage& usage);  // whoever shows them counts them first; nobody is told

 private:
  Fonts m_all{}, m_listed{}, m_used{}, m_recent{};  // the newest first
  CZR_PathList m_folders{}, m_files{};
  std::vector<CZR_String>& m_favorites;
};
CZR_VyrnFontList& ZR_FontList();  // the program's, with the favourites of its settings
