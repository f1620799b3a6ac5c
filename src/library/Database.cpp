#include "library/Database.h"

#include <spdlog/spdlog.h>
#include <sqlite3.h>
#include <clocale>
#include <cwctype>

#include "core/text/Unicode.h"
#include "text/ComposeLetters.h"

namespace {
void Bind(sqlite3_stmt* statement, int place, const Database::Value& value) {
  if (const auto* const text = std::get_if<std::string_view>(&value))
    sqlite3_bind_text(statement, place, text->empty() ? "" : text->data(), int(text->size()), SQLITE_STATIC);
  else if (const auto* const whole = std::get_if<std::int64_t>(&value))
    sqlite3_bind_int64(statement, place, *whole);
  else
    sqlite3_bind_double(statement, place, std::get<double>(value));
}

// The SQL function fold(text): small letters without accents, so that "Cafe" finds "Café". SQLite itself folds only the
// letters of English. Accents are first joined to their letters, since names of files from a Mac have them apart.
void Fold(sqlite3_context* context, int, sqlite3_value** values) {
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  const auto* const text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
  std::u16string units = ZR_ComposeLetters(ZR_Utf8ToUtf16(text ? text : ""));
  if (letters) {
    for (char16_t& unit : units) {
      unit = ZR_WithoutAccents(char16_t(towlower_l(unit, letters)));
      if (unit == u'ς') unit = u'σ';  // at the end of a word
    }
  }
  const CZR_String folded = ZR_Utf16ToUtf8(units);
  sqlite3_result_text(context, folded.c_str(), int(folded.size()), SQLITE_TRANSIENT);
}
}  // namespace

CZR_String Database::Row::GetText(int column) const {
  return reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
}
std::int64_t Database::Row::GetInt(int column) const { return sqlite3_column_int64(m_statement, column); }
double Database::Row::GetDouble(int column) const { return sqlite3_column_double(m_statement, column); }

void Database::Close::operator()(sqlite3* database) const { sqlite3_close(database); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

bool Database::Open(const CZR_Path& file, std::string table, std::string create) {
  if (m_database) return true;
  m_file = file;
  m_table = std::move(table);
  m_create = std::move(create);
  return Connect();
}

bool Database::Connect() {
  sqlite3* database = nullptr;
  const int result =
      sqlite3_open_v2(m_file.GetPath().c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
  m_database.reset(database);            // also if opening has failed, there is a handle to be closed
  sqlite3_busy_timeout(database, 1000);  // another copy of the program may be writing, or making the table
  sqlite3_create_function(database, "fold", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, Fold, nullptr, nullptr);
  const auto makeTable = [this] { return Run(m_create) || HasTable(m_table); };  // another copy may have been faster
  if (result == SQLITE_OK && (HasTable(m_table) || makeTable())) return true;
  m_statements.clear();
  m_database.reset();
  return false;
}

bool Database::Renew() {
  if (m_isRenewing) return false;
  spdlog::warn("{} is damaged, and is made anew", m_file.GetPath().c_str());
  m_statements.clear();
  m_database.reset();
  m_isRenewing = true;
  const bool isNew = CZR_Path(m_file).MoveFileTo(CZR_Path(m_file.GetPath() + ".damaged"), true) && Connect();
  m_isRenewing = false;
  return isNew;
}

bool Database::HasTable(std::string_view table) {
  bool isThere = false;
  Run("SELECT name FROM sqlite_master WHERE type='table' AND name=?", {table}, [&](const Row&) { isThere = true; });
  return isThere;
}

int Database::Try(const std::string& sql, Values values, const std::function<void(const Row&)>& visit) {
  if (!m_database) return SQLITE_MISUSE;
  auto& kept = m_statements[sql];
  if (!kept) {
    sqlite3_stmt* made = nullptr;
    const int result = sqlite3_prepare_v2(m_database.get(), sql.c_str(), -1, &made, nullptr);
    kept.reset(made);
    if (result != SQLITE_OK) return result;
  }
  int place = 0, result = 0;
  for (const Value& value : values) Bind(kept.get(), ++place, value);
  while ((result = sqlite3_step(kept.get())) == SQLITE_ROW) {
    if (visit) visit(Row(kept.get()));
  }
  sqlite3_reset(kept.get());
  return result;
}

bool Database::Run(const std::string& sql, Values values, const std::function<void(const Row&)>& visit) {
  const int result = Try(sql, values, visit);
  if (result != SQLITE_CORRUPT && result != SQLITE_NOTADB) return result == SQLITE_DONE;
  return Renew() && Try(sql, values, visit) == SQLITE_DONE;
}
