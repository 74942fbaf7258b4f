// The implementation of Rows.h: converts records to statements, and rows to records.
#pragma once

#include "engine/storage/Rows.h"

inline std::string QuotedName(const std::string& name) { return '"' + name + '"'; }

// Calls visitor(name, member) for every member that is a column.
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
  std::string quoted = QuotedName(name), typed = quoted + " " + ColumnValue<Value>::type;
  if (HasColumnProperty<T>(ColumnProperty::AutoIncrementKey, member))
    return quoted + " integer primary key autoincrement not null";
  if (HasColumnProperty<T>(ColumnProperty::PrimaryKey, member)) return typed + " primary key not null";
  return HasColumnProperty<T>(ColumnProperty::NotNull, member) ? typed + " not null" : typed;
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
      VisitMembers<T>([&](const char* name, auto) { columns.push_back(result.Column(name)); });
    }
  }

  T Read() const {
    if constexpr (IsRecord<T>) {
      T row;
      auto column = columns.begin();
      VisitMembers<T>([&]<class Value>(const char*, Value T::* member) {
        if constexpr (IsColumnValue<Value>) {
          if (*column >= 0) row.*member = ColumnValue<Value>::Read(result, *column);
        }
        ++column;
      });
      return row;
    } else {
      return ColumnValue<T>::Read(result, 0);
    }
  }

 private:
  const Statement& result;
  std::vector<int> columns;
};

template <class... Values>
Statement Database::Start(const std::string& sql, const Values&... values) {
  Statement statement = Prepare(sql);
  int place = 0;
  (BindValue(statement, place++, values), ...);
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
std::vector<T> Database::Rows(const std::string& rest, const Values&... values) {
  return Query<T>("SELECT * FROM " + QuotedName(T::tableName) + " " + rest, values...);
}

template <IsTable T, class... Values>
std::optional<T> Database::FirstRow(const std::string& rest, const Values&... values) {
  return QueryFirst<T>("SELECT * FROM " + QuotedName(T::tableName) + " " + rest, values...);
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
    columns.push_back({name, ColumnDefinition(name, member)});
    if (HasColumnProperty<T>(ColumnProperty::Indexed, member)) indexed.push_back(name);
  });
  CreateTable(T::tableName, columns, indexed);
}

template <class T>
void Database::Store(const char* command, T& row, bool countKeyUp) {
  using Row = std::remove_const_t<T>;
  static const std::string columnsAndPlaces = [] {
    std::string names, places;
    VisitColumns<Row>([&](const char* name, auto) {
      names += (names.empty() ? "" : ", ") + QuotedName(name);
      places += places.empty() ? "?" : ", ?";
    });
    return " INTO " + QuotedName(Row::tableName) + " (" + names + ") VALUES (" + places + ")";
  }();

  Statement statement = Prepare(command + columnsAndPlaces);
  int place = 0;
  VisitColumns<Row>([&](const char*, auto member) {
    bool leftToDatabase = countKeyUp && HasColumnProperty<Row>(ColumnProperty::AutoIncrementKey, member);
    if (!leftToDatabase) BindValue(statement, place, row.*member);
    place++;
  });
  statement.Run();
}

template <class T>
void Database::Insert(T&& row) {
  using Row = std::remove_cvref_t<T>;
  Store("INSERT", row, true);
  if constexpr (!std::is_const_v<std::remove_reference_t<T>>) {
    VisitColumns<Row>([&]<class Value>(const char*, Value Row::* member) {
      if constexpr (std::is_integral_v<Value>) {
        if (HasColumnProperty<Row>(ColumnProperty::AutoIncrementKey, member))
          row.*member = static_cast<Value>(LastInsertId());
      }
    });
  }
}

template <IsTable T>
void Database::InsertOrReplace(const T& row) {
  Store("INSERT OR REPLACE", row, false);
}

template <class List>
void Database::InsertAll(List&& rows) {
  Transaction together(*this);
  for (auto& row : rows) Insert(row);
  together.Commit();
}

template <IsTable T>
bool Database::Update(const T& row) {
  static const std::string sql = [] {
    std::string changes;
    VisitColumns<T>(
        [&](const char* name, auto) { changes += (changes.empty() ? "" : ", ") + QuotedName(name) + " = ?"; });
    return "UPDATE " + QuotedName(T::tableName) + " SET " + changes + " WHERE " + QuotedPrimaryKeyColumn<T>() + " = ?";
  }();

  Statement statement = Prepare(sql);
  int place = 0;
  VisitColumns<T>([&](const char*, auto member) { BindValue(statement, place++, row.*member); });
  VisitColumns<T>([&](const char*, auto member) {
    if (IsPrimaryKey<T>(member)) BindValue(statement, place, row.*member);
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
