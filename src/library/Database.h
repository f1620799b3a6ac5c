// A small SQLite file, and the one way to run a statement on it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <variant>

#include "core/files/Path.h"

struct sqlite3;
struct sqlite3_stmt;

class Database {
 public:
  using Value = std::variant<std::string_view, std::int64_t, double>;
  using Values = std::initializer_list<Value>;

  class Row {
   public:
    explicit Row(sqlite3_stmt* statement) : m_statement(statement) {}
    CZR_String GetText(int column) const;
    std::int64_t GetInt(int column) const;
    double GetDouble(int column) const;

   private:
    sqlite3_stmt* m_statement;
  };

  // What is run meanwhile waits for the disk only once.
  class Transaction {
   public:
    explicit Transaction(Database& database) : m_database(database) { m_database.Run("SAVEPOINT step"); }
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    ~Transaction() { m_database.Run("RELEASE step"); }

   private:
    Database& m_database;
  };

  // Makes the file, and the table by that statement, where they are missing; once is enough.
  bool Open(const CZR_Path& file, std::string table, std::string create);
  bool HasTable(std::string_view table);
  // Statements have fold(text), in small letters of any language. False: not open, or an error. A file that proves
  // damaged is set aside and made anew. `visit` runs no statement.
  bool Run(const std::string& sql, Values values = {}, const std::function<void(const Row&)>& visit = {});

 private:
  struct Close {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  bool Connect();
  bool Renew();
  int Try(const std::string& sql, Values values, const std::function<void(const Row&)>& visit);

  CZR_Path m_file;
  std::string m_table, m_create;
  bool m_isRenewing = false;
  std::unique_ptr<sqlite3, Close> m_database;
  std::map<std::string, std::unique_ptr<sqlite3_stmt, Close>> m_statements;  // they go before the connection
};
