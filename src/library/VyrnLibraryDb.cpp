/*
 * Keeps the table of a library's designs, and answers searches and questions by number from it. A
 * bundle has a row for each of its designs, all with the bundle's file name and folder. Rows are
 * written from entries and read back as EntryRow, which gives the path of the file again.
 */
#include "library/VyrnLibraryDb.h"

#include <sstream>

#include "library/VyrnFileEntry.h"

namespace {

// The title is part of the key since the designs of a bundle share name and path. So a changed
// title adds a row instead of replacing the old one, and callers remove the old rows first.
constexpr const char* kCreate =
    "CREATE TABLE files ('fname' VARCHAR(255) NOT NULL, 'path' VARCHAR(255) NOT NULL, 'flags' INTEGER NOT NULL, "
    "'file_id' INTEGER, 'title' VARCHAR(64), 'category' VARCHAR(64), 'keywords' VARCHAR(255), 'type' CHAR(8), "
    "PRIMARY KEY(fname, path,title))";

// The names are those that GetIndexType gives. SVG files and mats have no bit here, so GetFileIds
// leaves them out.
constexpr std::pair<unsigned, std::string_view> kTypes[] = {{NewDesigns, "vyrn2"},
                                                            {OlderDesigns, "vyrn"},
                                                            {LibraryFonts, "vyrnfont"},
                                                            {LibraryPatterns, "vyrnpat"},
                                                            {LibraryProjects, "vyrp"}};

std::int64_t GetFlags(const CZR_VyrnFileEntry& entry) {
  constexpr std::int64_t kMember = 1, kOfBundle = 2, kBuiltInPattern = 4, kOfMatBundle = 8;
  // A mat from a bundle gets 1 | 8 = 9, another design from one 1 | 2 = 3. Membership is tested
  // first, so a built-in pattern in a bundle gets 3, not 4.
  if (entry.isMember) return kMember | (entry.kind == EntryKind::Mat ? kOfMatBundle : kOfBundle);
  return entry.isBuiltIn && entry.kind == EntryKind::Pattern ? kBuiltInPattern : 0;
}

}  // namespace

bool CZR_VyrnLibraryDb::Open(const CZR_Path& folder) {
  return m_database.Open(CZR_Path().SetInFolder(std::string(m_name) + ".dat", folder), m_table, kCreate);
}

bool CZR_VyrnLibraryDb::AddEntry(const CZR_VyrnFileEntry& entry) {
  if (entry.kind == EntryKind::Folder)
    return std::ranges::all_of(entry.files, [this](const EntryPtr& member) { return AddEntry(*member); });
  const EntryRow row = EntryRow::Of(entry);
  const Tags& tags = entry.design.tags;
  return m_database.Run(
      "INSERT OR REPLACE INTO files (fname, path, flags, file_id, title, category, keywords, type) "
      "VALUES (?,?,?,?,?,?,?,?)",
      {row.name, row.folderKey, GetFlags(entry), entry.design.id, row.title, tags.category, tags.GetKeywordsText(),
       entry.GetIndexType()});
}

bool CZR_VyrnLibraryDb::RemoveFilesIn(std::string_view folderKey) {
  return m_database.Run("DELETE FROM files WHERE path=?", {folderKey});
}

// '_' and '-' separate words, too, as they do in the names of files.
std::vector<EntryRow> CZR_VyrnLibraryDb::Search(std::string_view text) {
  constexpr std::size_t kMostWords = 6;
  std::string spaced(text);
  std::ranges::replace_if(
      spaced, [](char c) { return c == '_' || c == '-'; }, ' ');
  std::istringstream rest(spaced);
  std::array<std::string, kMostWords> words;
  std::string where = " WHERE 1";
  // For "red-rose" the words become "%red%" and "%rose%" as ?2 and ?3; ?1 holds the text unsplit
  // and serves for the order alone. Words after the sixth are ignored.
  for (std::size_t i = 0; i < kMostWords && rest >> words[i]; ++i) {
    words[i] = "%" + words[i] + "%";
    where += ZR_FormatText(" AND (fold(title) LIKE fold(?%d) OR fold(keywords) LIKE fold(?%d))", i + 2, i + 2);
  }
  return Select(where + " ORDER BY (fold(title) LIKE fold(?1)) DESC, (fold(keywords) LIKE fold(?1)) DESC",
                {"%" + std::string(text) + "%", words[0], words[1], words[2], words[3], words[4], words[5]});
}

bool CZR_VyrnLibraryDb::GetFileIds(LibraryFileIds& ids, unsigned types) {
  // Rows of missing files are gathered and deleted after the queries, so that none is removed
  // while a query still walks the table.
  std::vector<EntryRow> gone;
  const auto take = [&](const Database::Row& found) {
    const EntryRow row{found.GetText(1), found.GetText(2), found.GetText(3)};
    if (row.GetPath().FileExists())
      ids.push_back(found.GetInt(0));
    else
      gone.push_back(row);
  };
  for (const auto& [type, name] : kTypes) {
    if (types & type &&
        !m_database.Run("SELECT file_id,fname,path,title FROM files WHERE type=? AND file_id>0", {name}, take))
      return false;
  }
  const Database::Transaction step(m_database);
  return std::ranges::all_of(gone, [this](const EntryRow& row) { return RemoveRow(row); });
}
