// Defines how values are stored in database columns. To support another type, add a ColumnValue for it.
#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "engine/values/Decimal.h"

namespace SQLite {
class Statement;
}

struct DatabaseError : std::runtime_error {
  explicit DatabaseError(const std::string& what, bool fileIsDamaged = false, bool isTemporary = false)
      : std::runtime_error(what), fileIsDamaged(fileIsDamaged), isTemporary(isTemporary) {}
  bool fileIsDamaged;  // not just busy, missing or on a full disk
  bool isTemporary;    // a retry may work, because the file is in use, or writing has failed
};

// A prepared statement in use. The destructor releases it for the next use.
class Statement {
 public:
  explicit Statement(SQLite::Statement& prepared) : prepared(&prepared) {}
  Statement(Statement&& other) noexcept : prepared(std::exchange(other.prepared, nullptr)) {}
  ~Statement();

  // Values and columns are numbered from 0. Values that aren't bound are NULL.
  void Bind(int index, int64_t value);
  void Bind(int index, double value);
  void Bind(int index, std::string_view value);

  // Moves to the next row. Returns false after the last one.
  bool Step();
  int Run();

  // Returns -1 if the result has no such column.
  int Column(const char* name) const;
  bool IsNull(int column) const;
  int64_t Whole(int column) const;
  double Number(int column) const;
  std::string Text(int column) const;

 private:
  SQLite::Statement* prepared;
};

template <class T>
struct ColumnValue;

template <class T>
concept IsColumnValue = requires { ColumnValue<T>::type; };

template <>
struct ColumnValue<int64_t> {
  static constexpr const char* type = "bigint";
  static void Write(Statement& statement, int index, int64_t value) { statement.Bind(index, value); }
  static int64_t Read(const Statement& row, int column) { return row.Whole(column); }
};

template <>
struct ColumnValue<int32_t> {
  static constexpr const char* type = "integer";
  static void Write(Statement& statement, int index, int32_t value) { statement.Bind(index, int64_t{value}); }
  static int32_t Read(const Statement& row, int column) { return static_cast<int32_t>(row.Whole(column)); }
};

template <>
struct ColumnValue<bool> {
  static constexpr const char* type = "integer";
  static void Write(Statement& statement, int index, bool value) { statement.Bind(index, int64_t{value}); }
  static bool Read(const Statement& row, int column) { return row.Whole(column) != 0; }
};

template <>
struct ColumnValue<double> {
  static constexpr const char* type = "float";
  static void Write(Statement& statement, int index, double value) { statement.Bind(index, value); }
  static double Read(const Statement& row, int column) { return row.Number(column); }
};

template <>
struct ColumnValue<Decimal> {
  static constexpr const char* type = "float";
  static void Write(Statement& statement, int index, Decimal value) { statement.Bind(index, value.ToDouble()); }
  static Decimal Read(const Statement& row, int column) {
    try {
      return Decimal(row.Number(column));
    } catch (const std::range_error& error) {
      throw DatabaseError(error.what());
    }
  }
};

template <>
struct ColumnValue<std::string> {
  static constexpr const char* type = "varchar";
  static void Write(Statement& statement, int index, std::string_view value) { statement.Bind(index, value); }
  static std::string Read(const Statement& row, int column) { return row.Text(column); }
};

template <IsColumnValue T>
struct ColumnValue<std::optional<T>> {
  static constexpr const char* type = ColumnValue<T>::type;
  static void Write(Statement& statement, int index, const std::optional<T>& value) {
    if (value) ColumnValue<T>::Write(statement, index, *value);
  }
  static std::optional<T> Read(const Statement& row, int column) {
    if (row.IsNull(column)) return std::nullopt;
    return ColumnValue<T>::Read(row, column);
  }
};
