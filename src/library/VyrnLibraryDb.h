// The index of one library: which files of designs it has seen, what is said of them, and their numbers in the store.
#pragma once

#include "library/EntryTable.h"

// Kinds of files, to be combined.
enum LibraryTypes : unsigned {
  OlderDesigns = 0x1,
  LibraryFonts = 0x2,
  LibraryPatterns = 0x4,
  NewDesigns = 0x10,
  LibraryProjects = 0x20,
};

using LibraryFileIds = std::vector<std::int64_t>;

class CZR_VyrnLibraryDb : public EntryTable {
 public:
  explicit CZR_VyrnLibraryDb(const char* name) : EntryTable("files"), m_name(name) {}

  bool Open(const CZR_Path& folder);  // makes the file "<name>.dat" there when it is missing; once is enough
  bool AddEntry(const CZR_VyrnFileEntry& entry);  // of a bundle its members
  bool RemoveFilesIn(std::string_view folderKey);
  std::vector<EntryRow> FindById(std::int64_t id) { return Select(" WHERE file_id=? AND file_id>0", {id}); }
  // Those with each of the words in the title or the keywords; '%' stands for anything. The whole text comes first.
  std::vector<EntryRow> Search(std::string_view text);
  // Appends the numbers that the store has given, of files that are still there; the others are forgotten.
  bool GetFileIds(LibraryFileIds& ids, unsigned types);

 private:
  const char* m_name;
};
