// Databases whose rows are records (see Table.h).
//
//   Database database(folder / "studentRecords.db");
//   database.CreateTable<Student>();
//   database.Insert(student);
//   auto family = database.Rows<Student>("WHERE family_id = ? ORDER BY rowid", familyId);
//   auto count = database.QueryFirst<int32_t>("SELECT COUNT(*) FROM Student");
//
// Any operation, including opening, can throw a DatabaseError, but nothing else. Never insert values from outside into
// the SQL text: write `?`, and pass them as arguments.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/storage/ColumnValue.h"
#include "engine/storage/Table.h"

namespace SQLite {
class Database;
}

class Database {
 public:
  enum class Mode { ReadWrite, ReadOnly };

  // ReadWrite creates the file if it is missing. Throws if the file is damaged.
  explicit Database(const std::filesystem::path& file, Mode mode = Mode::ReadWrite);
  ~Database();

  // Creates the table, or adds any missing columns and indexes. Existing rows are kept.
  template <IsTable T>
  void CreateTable();
  // Returns the names of the columns, or an empty list if there is no such table.
  std::vector<std::string> Columns(const std::string& table);

  // Throws if the key already exists.
  template <class T>
  void Insert(T&& row);
  template <IsTable T>
  void InsertOrReplace(const T& row);
  // If one row fails, none of them is inserted.
  template <class List>
  void InsertAll(List&& rows);
  // Overwrites the row with the same key. Returns false if there is none.
  template <IsTable T>
  bool Update(const T& row);
  template <IsTable T, class Key>
  bool Delete(const Key& key);
  template <IsTable T>
  void DeleteAll();

  // `clauses` is the SQL after "SELECT * FROM table". Add "ORDER BY rowid" if the order in which rows were stored
  // matters.
  template <IsTable T, class... Values>
  std::vector<T> Rows(const std::string& clauses = "", const Values&... values);
  template <IsTable T, class... Values>
  std::optional<T> FirstRow(const std::string& clauses, const Values&... values);
  template <IsTable T, class Key>
  std::optional<T> Find(const Key& key);

  // Runs any query. A record is filled from the columns named after its members, any other type from the first column.
  template <class T, class... Values>
  std::vector<T> Query(const std::string& sql, const Values&... values);
  template <class T, class... Values>
  std::optional<T> QueryFirst(const std::string& sql, const Values&... values);
  // Returns the number of changed rows.
  template <class... Values>
  int Execute(const std::string& sql, const Values&... values);

 private:
  template <class... Values>
  Statement Start(const std::string& sql, const Values&... values);
  Statement Prepare(const std::string& sql);
  template <class T>
  void Store(const char* command, T& row, bool generatesKey);
  int64_t LastInsertId() const;

  struct NewColumn {
    std::string name, definition;
    std::string defaultForExistingRows;  // SQL to append if the table exists already; empty if NULL is allowed
  };
  void CreateTable(const std::string& table, const std::vector<NewColumn>& columns,
                   const std::vector<std::string>& indexed);
  void AddMissingColumns(const std::string& table, const std::vector<NewColumn>& columns,
                         const std::vector<std::string>& existingColumns);

  std::unique_ptr<SQLite::Database> connection;
  std::unordered_map<std::string, std::unique_ptr<SQLite::Statement>> prepared;
};

// When destroyed, undoes everything done since its creation, unless Commit was called. Transactions can be nested.
class Transaction {
 public:
  explicit Transaction(Database& database);
  Transaction(const Transaction&) = delete;
  ~Transaction();
  void Commit();

 private:
  Database& database;
  bool committed = false;
};

#include "engine/storage/RowTemplates.h"
