// A database table of a library's files. The index, the favourites and the recent downloads have one each.
#pragma once

#include "library/Database.h"

class CZR_VyrnFileEntry;

// What the table stores to find an entry again.
struct EntryRow {
  CZR_String name{}, folderKey{}, title{};
  bool isMember = false;  // true: it is a design in a bundle, and is found by its title

  static EntryRow Of(const CZR_VyrnFileEntry& entry);
  CZR_Path GetPath() const;
};

// Functions that return a bool give false if the database is not open or has failed.
class EntryTable {
 public:
  Database& GetDatabase() { return m_database; }
  std::vector<EntryRow> GetRows() { return Select({}); }
  bool RemoveRow(const EntryRow& row);
  bool RemovePath(const CZR_Path& path);  // the file or, of a folder, all files below it
  bool MovePath(const CZR_Path& from, const CZR_Path& to);
  bool Retitle(const CZR_VyrnFileEntry& entry);  // not for designs in a bundle

 protected:
  explicit EntryTable(std::string table) : m_table(std::move(table)) {}
  std::vector<EntryRow> Select(const std::string& rest, Database::Values values = {});

  const std::string m_table;
  Database m_database;
};

// The designs that the user has marked as favourites, or has downloaded lately.
class EntryListDb : public EntryTable {
 public:
  enum Kind { Favorites, RecentDownloads };
  explicit EntryListDb(Kind kind) : EntryTable(kind == Favorites ? "favorites" : "recent_downloads"), m_kind(kind) {}

  bool Open(const CZR_Path& folder, std::string_view library);
  bool AddEntry(const CZR_VyrnFileEntry& entry);

 private:
  Kind m_kind;
};
