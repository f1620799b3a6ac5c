// One library: its folders on the disk, with an index and lists that are kept up to date with them. Main thread.
#pragma once

#include "core/events/Event.h"
#include "library/VyrnFileEntry.h"
#include "library/VyrnLibraryDb.h"

enum class Library { Designs, Fonts, Projects, Patterns, Mats };

// Web sites whose archives of designs are unpacked into a folder named after the site.
inline constexpr std::string_view kCollections[] = {"SVGCuts", "3DSVG"};
CZR_Path ZR_GetCollectionFolder(std::string_view site);

struct MovedFile {
  CZR_Path from{}, to{};
};
TZR_Event<const MovedFile&>& ZR_OnFileMoved();  // a library has moved or renamed a file or a folder; it may be open

class CZR_VyrnMyLibraryManager {
 public:
  explicit CZR_VyrnMyLibraryManager(Library library);

  Library GetKind() const { return m_library; }
  CZR_VyrnLibraryDb& GetIndex() { return m_index; }
  CZR_Path GetOwnFolder() const;
  CZR_Path GetDownloadsFolder() const;

  // Fire it after adding files from outside the library's window, with the folder to show, or an empty path.
  TZR_Event<const CZR_Path&> m_OnChange;

  Entries BuildTree();  // gives the top folders as they are now; only the program's own are read
  // Gives the folders in it, sorted. A link that leads back to a folder above is left out.
  static Entries ListSubfolders(const CZR_VyrnFileEntry& folder);
  // Reads and indexes the folder's files, sorted by their titles. Gives the bundles among them.
  Entries LoadFolder(CZR_VyrnFileEntry& folder);
  void LoadFile(CZR_VyrnFileEntry& folder, const CZR_Path& file);  // reads one file, which is new or has changed
  Entries Search(std::string_view text);     // in all folders, at any depth; as a job, since it may take long
  EntryPtr Find(const EntryRow& row) const;  // null: it has gone
  EntryPtr Find(const CZR_Path& file) const { return CreateEntry(file); }  // null: it is nothing that a library shows

  void AddFavorite(const CZR_VyrnFileEntry& entry) { m_favorites.AddEntry(entry); }
  void RemoveFavorite(const CZR_VyrnFileEntry& entry) { m_favorites.RemoveRow(EntryRow::Of(entry)); }

  // Changes to many files while it lives are written to the disk together.
  class Step {
   public:
    explicit Step(CZR_VyrnMyLibraryManager& manager)
        : m_index(manager.m_index.GetDatabase()),
          m_favorites(manager.m_favorites.GetDatabase()),
          m_recent(manager.m_recent.GetDatabase()) {}

   private:
    const Database::Transaction m_index, m_favorites, m_recent;
  };

  // These give false if nothing has changed. Paths may be those of files or folders; there must be
  // nothing at a target yet.
  bool AddFile(const CZR_Path& file) { return AddFiles({file}); }  // it has just come into one of the folders
  bool AddFiles(const CZR_PathList& files);  // the same for several, also within a job; false: some were not added
  bool Move(const CZR_Path& from, const CZR_Path& to);
  bool MoveToTrash(const CZR_Path& path);
  WriteResult SetTags(CZR_VyrnFileEntry& entry, const Tags& tags);
  // Stores a complete file from the store. It replaces an older copy, or goes to the downloads under that name.
  bool AddDownload(const CZR_Path& file, std::string_view name);

 private:
  EntryPtr CreateEntry(const CZR_Path& file) const;
  Entries CreateEntries(std::span<const CZR_Path> files) const;  // null for files that a library does not show
  // Rows of files that have gone are deleted; but not favourites, which may be on a drive that
  // is not connected just now.
  Entries Find(const std::vector<EntryRow>& rows, EntryTable& table) const;
  std::array<EntryTable*, 3> GetTables() { return {&m_index, &m_favorites, &m_recent}; }
  void IndexNewFiles();
  EntryPtr Reindex(const CZR_Path& file);
  void Reindex(const CZR_VyrnFileEntry& entry);

  const Library m_library;
  CZR_VyrnLibraryDb m_index;
  EntryListDb m_favorites{EntryListDb::Favorites}, m_recent{EntryListDb::RecentDownloads};
};

CZR_VyrnMyLibraryManager& ZR_Library(Library library);           // opened at its first use
std::optional<Library> ZR_FindLibraryFor(const CZR_Path& file);  // by the file's ending
