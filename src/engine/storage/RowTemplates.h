// The implementation of Rows.h: converts records to statements, and rows to records.
#pragma once

#include "engine/storage/Rows.h"

inline std::string QuotedName(const std::string& name) { return '"' + name + '"'; }

// Calls visitor(name, member) for every member that is a column. Lists and records are never columns.
template <IsTable T, class Visitor>
void VisitColumns(Visitor&& visitor) {
  VisitMembers<T>([&]<class Value>(const char* name, Value T::* member) {
    if constexpr (IsColumnValue<Value>) {
      if (!HasColumnProperty<T>(ColumnProperty::NotStored, member)) visitor(name, member);
    } else {
      static_assert(!std::is_arithmetic_v<Value> && !std::is_enum_v<Value>, "this type has no ColumnValue");
    }
  });
}

template <IsTable T>
bool IsPrimaryKey(auto member) {
  return HasColumnProperty<T>(ColumnProperty::PrimaryKey, member) ||
         HasColumnProperty<T>(ColumnProperty::AutoIncrementKey, member);
}

template <IsTable T>
std::string QuotedPrimaryKeyColumn() {
  std::string key;
  VisitColumns<T>([&](const char* name, auto member) {
    if (IsPrimaryKey<T>(member)) key = QuotedName(name);
  });
  return key;
}

template <IsTable T, class Value>
std::string ColumnDefinition(const char* name, Value T::* member) {
  if (HasColumnProperty<T>(ColumnProperty::AutoIncrementKey, member))
    return QuotedName(name) + " integer primary key autoincrement not null";
  const std::string nameAndType = QuotedName(name) + " " + ColumnValue<Value>::type;
  if (HasColumnProperty<T>(ColumnProperty::PrimaryKey, member)) return nameAndType + " primary key not null";
  return HasColumnProperty<T>(ColumnProperty::NotNull, member) ? nameAndType + " not null" : nameAndType;
}

// If a new column doesn't allow NULL, existing rows need a default value.
template <IsTable T, class Value>
std::string DefaultForExistingRows(Value T::* member) {
  const bool allowsNull = !IsPrimaryKey<T>(member) && !HasColumnProperty<T>(ColumnProperty::NotNull, member);
  if (allowsNull) return "";
  const bool isText = std::string_view(ColumnValue<Value>::type) == ColumnValue<std::string>::type;
  return isText ? " default ''" : " default 0";
}

template <class T>
void BindValue(Statement& statement, int index, const T& value) {
  if constexpr (IsColumnValue<T>) {
    ColumnValue<T>::Write(statement, index, value);
  } else if constexpr (std::is_convertible_v<T, std::string_view>) {
    statement.Bind(index, std::string_view(value));
  } else if constexpr (std::is_floating_point_v<T>) {
    statement.Bind(index, double{value});
  } else {
    statement.Bind(index, static_cast<int64_t>(value));
  }
}

// Reads the rows of a result into records. For any other type, reads the first column.
template <class T>
class RowReader {
 public:
  explicit RowReader(const Statement& result) : result(result) {
    if constexpr (IsRecord<T>) {
      VisitMembers<T>([&](const char* name, auto) { columnOfMember.push_back(result.Column(name)); });
    }
  }

  T Read() const {
    if constexpr (IsRecord<T>) {
      T row;
      size_t memberIndex = 0;
      VisitMembers<T>([&]<class Value>(const char*, Value T::* member) {
        const int column = columnOfMember[memberIndex++];
        if constexpr (IsColumnValue<Value>) {
          if (column >= 0) row.*member = ColumnValue<Value>::Read(result, column);
        }
      });
      return row;
    } else {
      return ColumnValue<T>::Read(result, 0);
    }
  }

 private:
  const Statement& result;
  std::vector<int> columnOfMember;  // -1 if the result doesn't have it
};

template <class... Values>
Statement Database::Start(const std::string& sql, const Values&... values) {
  Statement statement = Prepare(sql);
  int index = 0;
  (BindValue(statement, index++, values), ...);
  return statement;
}

template <class T, class... Values>
std::vector<T> Database::Query(const std::string& sql, const Values&... values) {
  Statement statement = Start(sql, values...);
  RowReader<T> reader(statement);
  std::vector<T> rows;
  while (statement.Step()) rows.push_back(reader.Read());
  return rows;
}

template <class T, class... Values>
std::optional<T> Database::QueryFirst(const std::string& sql, const Values&... values) {
  Statement statement = Start(sql, values...);
  if (!statement.Step()) return std::nullopt;
  return RowReader<T>(statement).Read();
}

template <class... Values>
int Database::Execute(const std::string& sql, const Values&... values) {
  return Start(sql, values...).Run();
}

template <IsTable T, class... Values>
std::vector<T> Database::Rows(const std::string& clauses, const Values&... values) {
  return Query<T>("SELECT * FROM " + QuotedName(T::tableName) + " " + clauses, values...);
}

template <IsTable T, class... Values>
std::optional<T> Database::FirstRow(const std::string& clauses, const Values&... values) {
  return QueryFirst<T>("SELECT * FROM " + QuotedName(T::tableName) + " " + clauses, values...);
}

template <IsTable T, class Key>
std::optional<T> Database::Find(const Key& key) {
  return FirstRow<T>("WHERE " + QuotedPrimaryKeyColumn<T>() + " = ?", key);
}

template <IsTable T>
void Database::CreateTable() {
  std::vector<NewColumn> columns;
  std::vector<std::string> indexed;
  VisitColumns<T>([&]<class Value>(const char* name, Value T::* member) {
    columns.push_back({name, ColumnDefinition(name, member), DefaultForExistingRows(member)});
    if (HasColumnProperty<T>(ColumnProperty::Indexed, member)) indexed.push_back(name);
  });
  CreateTable(T::tableName, columns, indexed);
}

// Returns what follows "INSERT": INTO "Student" ("id", "username") VALUES (?, ?)
template <IsTable T>
std::string ColumnsAndPlaceholders() {
  std::string names, placeholders;
  VisitColumns<T>([&](const char* name, auto) {
    names += (names.empty() ? "" : ", ") + QuotedName(name);
    placeholders += placeholders.empty() ? "?" : ", ?";
  });
  return " INTO " + QuotedName(T::tableName) + " (" + names + ") VALUES (" + placeholders + ")";
}

// If `generatesKey` is true, the database chooses the key of a table with an AutoIncrementKey. For that, the key stays
// NULL, like any value that isn't bound.
template <class T>
void Database::Store(const char* command, T& row, bool generatesKey) {
  using Row = std::remove_const_t<T>;
  static const std::string columnsAndPlaceholders = ColumnsAndPlaceholders<Row>();
  Statement statement = Prepare(command + columnsAndPlaceholders);
  int index = 0;
  VisitColumns<Row>([&](const char*, auto member) {
    const bool isGenerated = generatesKey && HasColumnProperty<Row>(ColumnProperty::AutoIncrementKey, member);
    if (!isGenerated) BindValue(statement, index, row.*member);
    index++;
  });
  statement.Run();
}

// Does nothing if the table has no AutoIncrementKey.
template <IsTable T>
void SetGeneratedKey(T& row, int64_t key) {
  VisitColumns<T>([&]<class Value>(const char*, Value T::* member) {
    if constexpr (std::is_integral_v<Value>) {
      if (HasColumnProperty<T>(ColumnProperty::AutoIncrementKey, member)) row.*member = static_cast<Value>(key);
    }
  });
}

template <class T>
void Database::Insert(T&& row) {
  Store("INSERT", row, /*generatesKey=*/true);
  constexpr bool canBeChanged = !std::is_const_v<std::remove_reference_t<T>>;
  if constexpr (canBeChanged) SetGeneratedKey(row, LastInsertId());
}

template <IsTable T>
void Database::InsertOrReplace(const T& row) {
  Store("INSERT OR REPLACE", row, /*generatesKey=*/false);
}

template <class List>
void Database::InsertAll(List&& rows) {
  Transaction together(*this);
  for (auto& row : rows) Insert(row);
  together.Commit();
}

// Returns UPDATE "Student" SET "id" = ?, "username" = ? WHERE "id" = ?
template <IsTable T>
std::string UpdateStatement() {
  std::string changes;
  VisitColumns<T>(
      [&](const char* name, auto) { changes += (changes.empty() ? "" : ", ") + QuotedName(name) + " = ?"; });
  return "UPDATE " + QuotedName(T::tableName) + " SET " + changes + " WHERE " + QuotedPrimaryKeyColumn<T>() + " = ?";
}

template <IsTable T>
bool Database::Update(const T& row) {
  static const std::string sql = UpdateStatement<T>();
  Statement statement = Prepare(sql);
  int index = 0;
  VisitColumns<T>([&](const char*, auto member) { BindValue(statement, index++, row.*member); });
  const int indexOfKey = index;  // the last placeholder, after WHERE
  VisitColumns<T>([&](const char*, auto member) {
    if (IsPrimaryKey<T>(member)) BindValue(statement, indexOfKey, row.*member);
  });
  return statement.Run() > 0;
}

template <IsTable T, class Key>
bool Database::Delete(const Key& key) {
  return Execute("DELETE FROM " + QuotedName(T::tableName) + " WHERE " + QuotedPrimaryKeyColumn<T>() + " = ?", key) > 0;
}

template <IsTable T>
void Database::DeleteAll() {
  Execute("DELETE FROM " + QuotedName(T::tableName));
}
