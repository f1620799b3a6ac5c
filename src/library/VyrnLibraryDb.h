// The index of one library: the design files that it has found, their tags, and their numbers in the store.
#pragma once

#include "library/EntryTable.h"

// Kinds of files, to be combined, by the store's numbers. Designs are new in the form "vyrn2", and older in "vyrn".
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

  bool Open(const CZR_Path& folder);  // makes the file "<name>.dat" there if it is missing; further calls do nothing
  bool AddEntry(const CZR_VyrnFileEntry& entry);  // of a bundle, adds its designs
  bool RemoveFilesIn(std::string_view folderKey);
  std::vector<EntryRow> FindById(std::int64_t id) { return Select(" WHERE file_id=? AND file_id>0", {id}); }
  // Finds designs that have each of the words in their title or keywords; '%' stands for any letters. Those with
  // the whole text come first.
  std::vector<EntryRow> Search(std::string_view text);
  // Adds the store's numbers of files that are still there. Rows of other files are deleted.
  bool GetFileIds(LibraryFileIds& ids, unsigned types);

 private:
  const char* m_name;
};
