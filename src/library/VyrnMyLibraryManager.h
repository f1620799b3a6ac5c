// One library: its folders on the disk, and its index and lists, which are kept in step with them. Main thread.
#pragma once

#include "core/events/Event.h"
#include "library/VyrnFileEntry.h"
#include "library/VyrnLibraryDb.h"

enum class Library { Designs, Fonts, Projects, Patterns, Mats };

// Sites whose archives of designs are unpacked into a folder of that name.
inline constexpr std::string_view kCollections[] = {"SVGCuts", "3DSVG"};
CZR_Path ZR_GetCollectionFolder(std::string_view site);

struct MovedFile {
  CZR_Path from{}, to{};
};
TZR_Event<const MovedFile&>& ZR_OnFileMoved();  // a library has moved or renamed it, or a folder: it may be open

class CZR_VyrnMyLibraryManager {
 public:
  explicit CZR_VyrnMyLibraryManager(Library library);

  Library GetKind() const { return m_library; }
  CZR_VyrnLibraryDb& GetIndex() { return m_index; }
  CZR_Path GetOwnFolder() const;
  CZR_Path GetDownloadsFolder() const;

  // Whoever has added files from outside its window tells of it, with the folder to show, if any.
  TZR_Event<const CZR_Path&> m_OnChange;

  Entries BuildTree();  // the top folders as they are now; only what comes with the program is read
  // The folders in it, sorted. One that leads back to one above is left out.
  static Entries ListSubfolders(const CZR_VyrnFileEntry& folder);
  // Reads and indexes its files, sorted by their titles. Gives the bundles among them.
  Entries LoadFolder(CZR_VyrnFileEntry& folder);
  void LoadFile(CZR_VyrnFileEntry& folder, const CZR_Path& file);  // just that one, which is new or has changed
  Entries Search(std::string_view text);     // in all its folders, however deep they lie; may take long, as a job
  EntryPtr Find(const EntryRow& row) const;  // null: it has gone
  EntryPtr Find(const CZR_Path& file) const { return CreateEntry(file); }  // null: it is no entry

  void AddFavorite(const CZR_VyrnFileEntry& entry) { m_favorites.AddEntry(entry); }
  void RemoveFavorite(const CZR_VyrnFileEntry& entry) { m_favorites.RemoveRow(EntryRow::Of(entry)); }

  // What is changed of many files meanwhile waits for the disk only once.
  class Step {
   public:
    explicit Step(CZR_VyrnMyLibraryManager& manager)
        : m_index(manager.m_index.GetDatabase()),
          m_favorites(manager.m_favorites.GetDatabase()),
          m_recent(manager.m_recent.GetDatabase()) {}

   private:
    const Database::Transaction m_index, m_favorites, m_recent;
  };

  // False: nothing has changed. Paths are of files or folders; a target must be free.
  bool AddFile(const CZR_Path& file) { return AddFiles({file}); }  // that has come into one of its folders
  bool AddFiles(const CZR_PathList& files);                        // the same, in a job, too; false: not all
  bool Move(const CZR_Path& from, const CZR_Path& to);
  bool MoveToTrash(const CZR_Path& path);
  WriteResult SetTags(CZR_VyrnFileEntry& entry, const Tags& tags);
  // A whole file from the store takes the place of an older copy, or goes among the downloads under that name.
  bool AddDownload(const CZR_Path& file, std::string_view name);

 private:
  EntryPtr CreateEntry(const CZR_Path& file) const;
  Entries CreateEntries(std::span<const CZR_Path> files) const;  // null for those that are none
  // Rows of what has gone go, too; but favourites may lie on a drive that is away just now.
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
std::optional<Library> ZR_FindLibraryFor(const CZR_Path& file);  // by its ending
