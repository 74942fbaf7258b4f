// Databases whose rows are records (see Table.h).
//
//   Database database(folder / "studentRecords.db");
//   database.CreateTable<Student>();
//   database.Insert(student);
//   auto family = database.Rows<Student>("WHERE family_id = ? ORDER BY rowid", familyId);
//   auto count = database.QueryFirst<int32_t>("SELECT COUNT(*) FROM Student");
//
// Every operation, opening included, throws DatabaseError and nothing else. Values from outside are
// always given as arguments for the `?` in the text, never put into the text.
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

  // Reading and writing makes the file when it is missing. A damaged file is found out here.
  explicit Database(const std::filesystem::path& file, Mode mode = Mode::ReadWrite);
  ~Database();

  // Makes the table, or adds the columns and indexes that it lacks. Rows stay.
  template <IsTable T>
  void CreateTable();
  // Empty when there is no such table.
  std::vector<std::string> Columns(const std::string& table);

  // Fails when the key is there already.
  template <class T>
  void Insert(T&& row);
  template <IsTable T>
  void InsertOrReplace(const T& row);
  // A whole list: all of it or nothing.
  template <class List>
  void InsertAll(List&& rows);
  // Overwrites the row with the same key; false when there is none.
  template <IsTable T>
  bool Update(const T& row);
  template <IsTable T, class Key>
  bool Delete(const Key& key);
  template <IsTable T>
  void DeleteAll();

  // `rest` is what follows "SELECT * FROM table". Write "ORDER BY rowid" where the stored order counts.
  template <IsTable T, class... Values>
  std::vector<T> Rows(const std::string& rest = "", const Values&... values);
  template <IsTable T, class... Values>
  std::optional<T> FirstRow(const std::string& rest, const Values&... values);
  template <IsTable T, class Key>
  std::optional<T> Find(const Key& key);

  // Own SQL. A record takes the columns that have its members' names; any other type the first column.
  template <class T, class... Values>
  std::vector<T> Query(const std::string& sql, const Values&... values);
  template <class T, class... Values>
  std::optional<T> QueryFirst(const std::string& sql, const Values&... values);
  // Gives the number of rows that were changed.
  template <class... Values>
  int Execute(const std::string& sql, const Values&... values);

 private:
  template <class... Values>
  Statement Start(const std::string& sql, const Values&... values);
  Statement Prepare(const std::string& sql);
  template <class T>
  void Store(const char* command, T& row, bool countKeyUp);
  int64_t LastNumber() const;

  struct NewColumn {
    std::string name, definition;
  };
  void CreateTable(const std::string& table, const std::vector<NewColumn>& columns,
                   const std::vector<std::string>& indexed);

  std::unique_ptr<SQLite::Database> connection;
  std::unordered_map<std::string, std::unique_ptr<SQLite::Statement>> prepared;
};

// Everything done in its life is stored by Commit, or else undone. One may stand inside another.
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
