// Converts records to and from JSON: ToJson(record), FromJson<Record>(json). A record is a class with a RECORD line.
//
// Reading is lenient: "12" reads as 12 and 12 as "12", missing members keep their defaults, null gives the empty value
// (0, "", no entries), and unknown members are ignored. Anything unreadable, such as a word in place of a number,
// throws a JsonError that names the member.
// Members may be basic types, strings, enums (as numbers), Decimal, Json, records, and optionals, lists, sets and maps
// of these. A map becomes an object, and can also be read from a list of {"Key": …, "Value": …}.
#pragma once

#include "engine/values/Decimal.h"
#include "engine/values/Json.h"
#include "engine/values/Members.h"

template <class T>
Json ToJson(const T& value);

template <class T>
T FromJson(const Json& json);

// Implementation

template <class T>
concept IsJsonString = std::convertible_to<const T&, std::string_view>;
template <class T>
concept IsJsonOptional = requires(T t) {
  t.reset();
  t.has_value();
  t.emplace();
};
template <class T>
concept IsJsonMap = requires { typename T::mapped_type; };
template <class T>
concept IsJsonRange = requires(const T& t) {
  typename T::value_type;
  t.begin();
  t.end();
};

// The path to a value, which the error message names if the value can't be read.
struct JsonValuePath {
  const JsonValuePath* outer = nullptr;
  std::string_view name;
  [[noreturn]] void Fail(const char* expected) const;
};

struct JsonRecords {
  template <class T>
  static void Read(const Json& json, T& value, const JsonValuePath& path);

  // Moves a value into a new object or list without copying it. Nobody else may have a reference to the value.
  static void Put(Json& object, std::string_view name, Json value);
  static void Put(Json& list, Json value);

 private:
  template <class T>
  static void Store(const std::optional<T>& converted, auto& value, const JsonValuePath& path, const char* expected) {
    if (!converted) path.Fail(expected);
    value = *converted;
  }
  template <class T>
  static void ReadWholeNumber(const Json& json, T& value, const JsonValuePath& path);
  template <class T>
  static void ReadRecord(const Json& json, T& value, const JsonValuePath& path);
  template <class T>
  static void ReadMap(const Json& json, T& value, const JsonValuePath& path);
  template <class T>
  static void ReadMapFromList(const Json& list, T& value, const JsonValuePath& path);
  template <class T>
  static void ReadRange(const Json& json, T& value, const JsonValuePath& path);

  // Reads an entry of a map that was written as a list. Returns nullopt if it has no key.
  static std::optional<std::pair<Json, Json>> ReadKeyAndValue(const Json& entry, const JsonValuePath& path);
  static std::optional<Decimal> ToDecimal(const Json& json);
};

template <class T>
T FromJson(const Json& json) {
  T value{};
  JsonRecords::Read(json, value, {});
  return value;
}

template <class T>
void JsonRecords::Read(const Json& json, T& value, const JsonValuePath& path) {
  if constexpr (std::same_as<T, Json>) {
    value = json.Copy();
  } else if (json.IsNull()) {
    value = T{};
  } else if constexpr (std::same_as<T, bool>) {
    Store(json.ToBool(), value, path, "true or false");
  } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
    ReadWholeNumber(json, value, path);
  } else if constexpr (std::floating_point<T>) {
    Store(json.ToDouble(), value, path, "a number");
  } else if constexpr (std::same_as<T, Decimal>) {
    Store(ToDecimal(json), value, path, "a number");
  } else if constexpr (std::same_as<T, std::string>) {
    Store(json.ToString(), value, path, "a string");
  } else if constexpr (IsJsonOptional<T>) {
    Read(json, value.emplace(), path);
  } else if constexpr (IsRecord<T>) {
    ReadRecord(json, value, path);
  } else if constexpr (IsJsonMap<T>) {
    ReadMap(json, value, path);
  } else {
    static_assert(IsJsonRange<T>, "This type can't be converted to or from JSON. Is its RECORD missing?");
    ReadRange(json, value, path);
  }
}

template <class T>
void JsonRecords::ReadWholeNumber(const Json& json, T& value, const JsonValuePath& path) {
  const std::optional<int64_t> number = json.ToInt64();
  bool isInRange = false;
  if constexpr (std::is_enum_v<T>) isInRange = number && std::in_range<std::underlying_type_t<T>>(*number);
  else isInRange = number && std::in_range<T>(*number);
  if (!isInRange) path.Fail("a whole number");
  value = T(*number);
}

template <class T>
void JsonRecords::ReadRecord(const Json& json, T& value, const JsonValuePath& path) {
  if (!json.IsObject()) path.Fail("an object");
  VisitMembers<T>([&](const char* name, auto member) {
    Json found = json[name];
    if (!found.IsMissing()) Read(found, value.*member, {&path, name});
  });
}

template <class T>
void JsonRecords::ReadMap(const Json& json, T& value, const JsonValuePath& path) {
  if (json.IsList()) return ReadMapFromList(json, value, path);
  for (auto& [name, content] : json.Members()) {
    typename T::key_type key{};
    Read(Json(name), key, path);
    Read(content, value[key], {&path, name});
  }
}

// The backend writes some maps as lists of keys and values.
template <class T>
void JsonRecords::ReadMapFromList(const Json& list, T& value, const JsonValuePath& path) {
  for (size_t i = 0; i < list.Size(); ++i) {
    const auto entry = ReadKeyAndValue(list.SharedItem(i), path);
    if (!entry) continue;
    const auto& [entryKey, entryValue] = *entry;
    typename T::key_type key{};
    Read(entryKey, key, path);
    if (value.contains(key)) path.Fail("a map with unique keys");
    Read(entryValue, value[key], path);
  }
}

template <class T>
void JsonRecords::ReadRange(const Json& json, T& value, const JsonValuePath& path) {
  if (!json.IsList()) path.Fail("a list");
  T range;
  for (size_t i = 0; i < json.Size(); ++i) {
    typename T::value_type item{};
    Read(json.SharedItem(i), item, path);
    range.insert(range.end(), std::move(item));
  }
  value = std::move(range);
}

template <class T>
Json ToJson(const T& value) {
  if constexpr (std::same_as<T, Json>) {
    return value.Copy();
  } else if constexpr (std::is_enum_v<T>) {
    return int64_t(value);
  } else if constexpr (std::same_as<T, Decimal>) {
    return value.ToDouble();
  } else if constexpr (IsJsonString<T>) {
    return std::string_view(value);
  } else if constexpr (std::is_arithmetic_v<T>) {
    return value;
  } else if constexpr (IsJsonOptional<T>) {
    return value ? ToJson(*value) : Json();
  } else if constexpr (IsRecord<T>) {
    Json object = Json::Object();
    VisitMembers<T>([&](const char* name, auto member) { JsonRecords::Put(object, name, ToJson(value.*member)); });
    return object;
  } else if constexpr (IsJsonMap<T>) {
    Json object = Json::Object();
    for (auto& [key, entry] : value) JsonRecords::Put(object, *ToJson(key).ToString(), ToJson(entry));
    return object;
  } else {
    static_assert(IsJsonRange<T>, "This type can't be converted to or from JSON. Is its RECORD missing?");
    Json list = Json::List();
    for (const typename T::value_type& item : value) JsonRecords::Put(list, ToJson(item));
    return list;
  }
}
