// The fonts that the user can choose from, and those that were chosen.
#pragma once

#include "core/events/Event.h"
#include "document/Change.h"
#include "text/FontUsage.h"

enum class FontKind { All, Listed, Used, Recent };  // Listed: the user's favourites; Used: in the open documents

// Fonts are told apart by their exact names. Lists are sorted by name, without regard to case, but
// the recent fonts are not.
class CZR_VyrnFontList {
 public:
  using Fonts = std::vector<CZR_VyrnFontRef>;

  // `favorites` has the favourites' names, also of fonts that are not installed just now. They are kept there.
  explicit CZR_VyrnFontList(std::vector<CZR_String>& favorites) : m_favorites(favorites) {}

  TZR_Event<Change> m_OnChange{};

  void Load(const CZR_PathList& folders);  // the system's fonts, those in the folders, and files that were added
  void Reload() { Load(m_folders); }
  // The font stays until the program ends. False: it was in the list already. The caller must have read
  // the font from that file.
  bool AddFontFile(const CZR_Path& path);

  const Fonts& GetList(FontKind kind = FontKind::All) const;
  const CZR_VyrnFontRef* FindByName(std::string_view name, FontKind kind = FontKind::All) const;  // null: there is none
  // Finds the font for a text that comes from a file. Where the text was made, the font may have been installed; here
  // it may be loaded from its file, and so have another name. None: the font is missing.
  std::optional<CZR_VyrnFontRef> FindForText(CZR_VyrnFontRef::Source source, const CZR_String& name) const;
  const CZR_VyrnFontRef* GetDefaultFont() const;  // null: there is none

  // These give false if there is nothing to change.
  bool AddListedFont(const CZR_VyrnFontRef& font);
  bool RemoveListedFont(const CZR_VyrnFontRef& font);
  bool AddRecentFont(const CZR_VyrnFontRef& font);

  void SetUsedFonts(const CZR_VyrnFontUsage& usage);  // the caller has counted the fonts; nobody is told

 private:
  Fonts m_all{}, m_listed{}, m_used{}, m_recent{};  // m_recent: the newest first
  CZR_PathList m_folders{}, m_files{};
  std::vector<CZR_String>& m_favorites;
};
CZR_VyrnFontList& ZR_FontList();  // the program's list; its settings have the favourites
