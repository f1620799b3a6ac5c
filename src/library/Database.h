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

  // Statements that run while it lives are written to the disk together.
  class Transaction {
   public:
    explicit Transaction(Database& database) : m_database(database) { m_database.Run("SAVEPOINT step"); }
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    ~Transaction() { m_database.Run("RELEASE step"); }

   private:
    Database& m_database;
  };

  // Opens the file. If it or the table is missing, makes it by the statement `create`. Further calls do nothing.
  bool Open(const CZR_Path& file, std::string table, std::string create);
  bool HasTable(std::string_view table);
  // Runs a statement, in which fold(text) gives a text in small letters of any language. False: the file is
  // not open, or there was an error. A file that is found damaged is set aside, and a new one is made.
  // `visit` must run no statement.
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
  std::map<std::string, std::unique_ptr<sqlite3_stmt, Close>> m_statements;  // must go before the connection
};
