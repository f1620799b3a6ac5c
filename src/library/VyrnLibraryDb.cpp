#include "library/VyrnLibraryDb.h"

#include <sqlite3.h>

#include <algorithm>

namespace {

constexpr const char* kCreate =
    "CREATE TABLE files ('fname' VARCHAR(255) NOT NULL, 'path' VARCHAR(255) NOT NULL, 'flags' INTEGER NOT NULL, "
    "'file_id' INTEGER, 'title' VARCHAR(64), 'category' VARCHAR(64), 'keywords' VARCHAR(255), 'type' CHAR(8), "
    "PRIMARY KEY(fname, path,title))";

// Empty when no type is asked for: then the statement fails.
std::string ConditionFor(unsigned types) {
  constexpr std::pair<unsigned, const char*> names[] = {{NewDesigns, "vyrn2"},
                                                        {OlderDesigns, "vyrn"},
                                                        {LibraryFonts, "vyrnfont"},
                                                        {LibraryPatterns, "vyrnpat"},
                                                        {LibraryProjects, "vyrp"}};
  std::string condition;
  for (const auto& [type, name] : names) {
    if (!(types & type)) continue;
    if (!condition.empty()) condition += " OR";
    condition += std::string(" type='") + name + "'";
  }
  return condition;
}

std::string_view GetText(sqlite3_stmt* row, int column) {
  const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
  return text ? text : "";
}

}  // namespace

void CZR_VyrnLibraryDb::Close::operator()(sqlite3* database) const { sqlite3_close(database); }
void CZR_VyrnLibraryDb::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

CZR_VyrnLibraryDb::Statement CZR_VyrnLibraryDb::Prepare(const std::string& sql) const {
  sqlite3_stmt* statement = nullptr;
  if (m_database) sqlite3_prepare_v2(m_database.get(), sql.c_str(), -1, &statement, nullptr);
  return Statement(statement);
}

bool CZR_VyrnLibraryDb::HasTable() const {
  const Statement find = Prepare("SELECT name FROM sqlite_master WHERE type='table' AND name='files'");
  return find && sqlite3_step(find.get()) == SQLITE_ROW;
}

bool CZR_VyrnLibraryDb::Open(const CZR_Path& folder) {
  if (m_database) return true;
  const CZR_Path file = CZR_Path().SetInFolder(std::string(m_name) + ".dat", folder);
  sqlite3* database = nullptr;
  const int result =
      sqlite3_open_v2(file.GetPath().c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
  m_database.reset(database);            // also when it failed
  sqlite3_busy_timeout(database, 1000);  // another copy of the program may be writing
  const bool isOpen =
      result == SQLITE_OK && (HasTable() || sqlite3_exec(database, kCreate, nullptr, nullptr, nullptr) == SQLITE_OK ||
                              HasTable());  // that copy may have made it meanwhile
  if (!isOpen) m_database.reset();
  return isOpen;
}

bool CZR_VyrnLibraryDb::GetFileIds(LibraryFileIds& ids, unsigned types) const {
  const Statement rows = Prepare("SELECT file_id FROM files WHERE " + ConditionFor(types));
  while (rows && sqlite3_step(rows.get()) == SQLITE_ROW) {
    if (const std::int64_t id = sqlite3_column_int64(rows.get(), 0); id >= 1) ids.push_back(id);
  }
  return rows != nullptr;
}

bool CZR_VyrnLibraryDb::FilterIds(LibraryFileIds& ids, unsigned types) const {
  if (ids.empty()) return true;
  const Statement find = Prepare("SELECT file_id FROM files WHERE (" + ConditionFor(types) + ") AND (file_id=?)");
  if (!find) return false;
  std::erase_if(ids, [&](std::int64_t id) {
    sqlite3_reset(find.get());
    sqlite3_bind_int64(find.get(), 1, id);
    return sqlite3_step(find.get()) == SQLITE_ROW;
  });
  return true;
}

bool CZR_VyrnLibraryDb::DeleteIds(const LibraryFileIds& ids) {
  const Statement remove = Prepare("DELETE FROM files WHERE file_id=?");
  return remove && std::ranges::all_of(ids, [&](std::int64_t id) {
           sqlite3_reset(remove.get());
           sqlite3_bind_int64(remove.get(), 1, id);
           return sqlite3_step(remove.get()) == SQLITE_DONE;
         });
}

bool CZR_VyrnLibraryDb::PurgeMissing(unsigned types) {
  LibraryFileIds missing;
  {
    const Statement rows = Prepare("SELECT file_id,fname,path FROM files WHERE " + ConditionFor(types));
    if (!rows) return false;
    while (sqlite3_step(rows.get()) == SQLITE_ROW) {
      const std::int64_t id = sqlite3_column_int64(rows.get(), 0);
      const CZR_Path file = CZR_Path().SetInFolder(GetText(rows.get(), 1), CZR_Path(GetText(rows.get(), 2)));
      if (id >= 1 && !file.FileExists()) missing.push_back(id);
    }
  }
  DeleteIds(missing);
  return true;
}
