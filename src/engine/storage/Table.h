// Declares how a record is stored in a database table. The columns have the names of the members.
//
//   struct Student {
//     int32_t id = 0;
//     std::string username;
//     std::optional<int32_t> family_id;    // NULL when empty
//     std::string class_name;
//     std::vector<Class> classes;          // lists and records are never columns
//     RECORD(id, username, family_id, class_name, classes)
//     TABLE("Student", PrimaryKey(&Student::id), NotNull(&Student::username), Indexed(&Student::family_id),
//           NotStored(&Student::class_name))
//   };
#pragma once

#include <tuple>

#include "engine/values/Members.h"

#define TABLE(name, ...)                         \
  static constexpr const char* tableName = name; \
  static constexpr auto TableColumns() {         \
    using namespace ColumnProperties;            \
    return std::tuple_cat(__VA_ARGS__);          \
  }

template <class T>
concept IsTable = IsRecord<T> && requires {
  T::tableName;
  T::TableColumns();
};

enum class ColumnProperty { PrimaryKey, AutoIncrementKey, NotNull, Indexed, NotStored };

template <ColumnProperty property, class Member>
struct ColumnMark {
  Member member;
};

namespace ColumnProperties {

template <ColumnProperty property, class... Members>
constexpr auto Mark(Members... members) {
  return std::tuple{ColumnMark<property, Members>{members}...};
}

constexpr auto PrimaryKey(auto member) { return Mark<ColumnProperty::PrimaryKey>(member); }

// Marks a primary key that the database generates by counting up. Insert writes the new key into the record.
constexpr auto AutoIncrementKey(auto member) { return Mark<ColumnProperty::AutoIncrementKey>(member); }

constexpr auto NotNull(auto... members) { return Mark<ColumnProperty::NotNull>(members...); }
constexpr auto Indexed(auto... members) { return Mark<ColumnProperty::Indexed>(members...); }
constexpr auto NotStored(auto... members) { return Mark<ColumnProperty::NotStored>(members...); }

}  // namespace ColumnProperties

// Returns whether the TABLE declaration gives this member the wanted property.
template <IsTable T, class Member>
constexpr bool HasColumnProperty(ColumnProperty wanted, Member member) {
  bool found = false;
  // Members of different types can't be compared, so this checks the types first.
  auto compare = [&]<ColumnProperty property, class Marked>(ColumnMark<property, Marked> mark) {
    if constexpr (std::is_same_v<Marked, Member>) found |= property == wanted && mark.member == member;
  };
  std::apply([&](auto... marks) { (compare(marks), ...); }, T::TableColumns());
  return found;
}
