/*
 * Finds, adds, moves and removes library files as rows of one SQL table. EntryRow::Of turns an
 * entry into the three texts that identify a row, and GetPath goes back from them to a file. Name
 * and folder do not suffice for a design in a bundle, as its siblings share both, so the title
 * counts too. EntryListDb adds the table's layout, and must be opened before its rows are used.
 */
#include "library/EntryTable.h"

#include "library/VyrnFileEntry.h"

EntryRow EntryRow::Of(const CZR_VyrnFileEntry& entry) {
  return {entry.path.GetFilename(), entry.GetFolderKey(), entry.GetTitle(), entry.isMember};
}

CZR_Path EntryRow::GetPath() const { return CZR_Path().SetInFolder(name, ZR_GetFolderOfKey(folderKey)); }

// `rest` is appended to the SQL as it stands, so it must bring its own leading space and a
// placeholder for each value. Empty, it selects the whole table.
std::vector<EntryRow> EntryTable::Select(const std::string& rest, Database::Values values) {
  constexpr std::int64_t kMember = 1;  // in the flags
  std::vector<EntryRow> rows;
  m_database.Run("SELECT fname,path,title,flags FROM " + m_table + rest, values, [&](const Database::Row& row) {
    rows.push_back({.name = row.GetText(0),
                    .folderKey = row.GetText(1),
                    .title = row.GetText(2),
                    .isMember = (row.GetInt(3) & kMember) != 0});
  });
  return rows;
}

bool EntryTable::RemoveRow(const EntryRow& row) {
  return m_database.Run("DELETE FROM " + m_table + " WHERE fname=? AND path=? AND title=?",
                        {row.name, row.folderKey, row.title});
}

// The rows of the folder ?1 and of all below it.
static const std::string kBelow = " WHERE substr(path || '/', 1, length(?1) + 1) = ?1 || '/'";

// Works for a file and a folder without asking which it is: the first statement matches the path
// as a file, the second as a folder. The slash added in kBelow keeps neighbours out: below
// "/a/Cat" it finds "/a/Cat/X", but not "/a/Cats".
bool EntryTable::RemovePath(const CZR_Path& path) {
  const Database::Transaction step(m_database);
  return m_database.Run("DELETE FROM " + m_table + " WHERE fname=? AND path=?",
                        {path.GetFilename(), path.GetFolder().GetPath()}) &&
         m_database.Run("DELETE FROM " + m_table + kBelow, {path.GetPath()});
}

// Rows of the target go first, since one with another title would not clash with the moved row and
// would outlive it. Below a folder only the front of the path changes: from "/a/Cat" to "/a/Dog",
// "/a/Cat/X" keeps "/X" and becomes "/a/Dog/X".
bool EntryTable::MovePath(const CZR_Path& from, const CZR_Path& to) {
  const Database::Transaction step(m_database);
  const std::string update = "UPDATE OR REPLACE " + m_table;
  return RemovePath(to) &&
         m_database.Run(update + " SET fname=?, path=? WHERE fname=? AND path=?",
                        {to.GetFilename(), to.GetFolder().GetPath(), from.GetFilename(), from.GetFolder().GetPath()}) &&
         m_database.Run(update + " SET path = ?2 || substr(path, length(?1) + 1)" + kBelow,
                        {from.GetPath(), to.GetPath()});
}

// The old title is not known here, so the row is found by name and folder. In a bundle that would
// give every design the same title.
bool EntryTable::Retitle(const CZR_VyrnFileEntry& entry) {
  const EntryRow row = EntryRow::Of(entry);
  return m_database.Run("UPDATE OR REPLACE " + m_table + " SET title=? WHERE fname=? AND path=?",
                        {row.title, row.name, row.folderKey});
}

bool EntryListDb::Open(const CZR_Path& folder, std::string_view library) {
  const bool isDated = m_kind == RecentDownloads;
  return m_database.Open(
      CZR_Path().SetInFolder(std::string(library) + (isDated ? ".down" : ".fav"), folder), m_table,
      "CREATE TABLE " + m_table +
          " ('fname' VARCHAR(255), 'path' VARCHAR(255), 'flags' INTEGER NOT NULL, 'title' VARCHAR(64), "
          "'type' CHAR(8), " +
          (isDated ? "date_added DATE DEFAULT current_date, " : "") + "PRIMARY KEY(fname,path,title))");
}

bool EntryListDb::AddEntry(const CZR_VyrnFileEntry& entry) {
  constexpr int kDaysRecent = 30;
  const EntryRow row = EntryRow::Of(entry);
  const std::string_view type = entry.kind == EntryKind::Design ? "vyrn"
                                : entry.kind == EntryKind::Mat  ? "bin"
                                                                : entry.GetIndexType();
  const Database::Transaction step(m_database);
  if (m_kind == RecentDownloads)
    m_database.Run(
        ZR_FormatText("DELETE FROM recent_downloads WHERE date_added < date('now', '-%d days')", kDaysRecent));
  // date_added is left to its default. Replacing a row inserts it anew, so a repeated download
  // counts as recent again.
  return m_database.Run("INSERT OR REPLACE INTO " + m_table + " (fname, path, flags, title, type) VALUES (?,?,?,?,?)",
                        {row.name, row.folderKey, std::int64_t(row.isMember), row.title, type});
}
