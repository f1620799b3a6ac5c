// The index of one library: which files of designs it holds, and their numbers in the store.
#pragma once

#include <memory>
#include <vector>

#include "core/files/Path.h"

struct sqlite3;
struct sqlite3_stmt;

// Kinds of files, to be combined.
enum LibraryTypes : unsigned {
  OlderDesigns = 0x1,
  LibraryFonts = 0x2,
  LibraryPatterns = 0x4,
  OtherPatterns = 0x8,  // the index has no such type: asking for them alone fails
  NewDesigns = 0x10,
  LibraryProjects = 0x20,
};

using LibraryFileIds = std::vector<std::int64_t>;

// All give false for a database that is not open or an error in it.
class CZR_VyrnLibraryDb {
 public:
  explicit CZR_VyrnLibraryDb(const char* name) : m_name(name) {}

  bool Open(const CZR_Path& folder);  // makes the file "<name>.dat" there when it is missing; once is enough
  bool GetFileIds(LibraryFileIds& ids, unsigned types) const;  // appends those that the store has given
  bool FilterIds(LibraryFileIds& ids, unsigned types) const;   // leaves those that are not in this library
  bool DeleteIds(const LibraryFileIds& ids);
  bool PurgeMissing(unsigned types);  // forgets files that are no longer on the disk

 private:
  struct Close {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  using Statement = std::unique_ptr<sqlite3_stmt, Close>;
  Statement Prepare(const std::string& sql) const;  // null: an error
  bool HasTable() const;

  const char* m_name;
  std::unique_ptr<sqlite3, Close> m_database;
};
