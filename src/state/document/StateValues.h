// Converts values to and from the state document. Types matter, as other versions of the app read the document, too.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/values/JsonRecords.h"

namespace StateValues {

template <class T>
struct PlainOf {
  using Type = T;
};
template <class T>
struct PlainOf<std::optional<T>> {
  using Type = T;
};
template <class T>
using Plain = typename PlainOf<T>::Type;

template <class T, class Value>
bool Contains(const std::vector<T>& list, const Value& value) {
  return std::ranges::find(list, value) != list.end();
}

// Returns the value, or nullopt if the member can't be read as T.
template <class T>
std::optional<T> Read(const Json& member) = delete;
template <>
std::optional<int32_t> Read(const Json& member);
template <>
std::optional<int64_t> Read(const Json& member);
template <>
std::optional<float> Read(const Json& member);
template <>
std::optional<bool> Read(const Json& member);
template <>
std::optional<std::string> Read(const Json& member);
template <>
std::optional<Decimal> Read(const Json& member);
template <>
std::optional<Json> Read(const Json& member);

template <class T>
std::vector<T> ReadList(const Json& list) {
  std::vector<T> items;
  for (const Json& item : list.Items()) {
    if constexpr (std::is_same_v<T, Json>) items.push_back(item);
    else items.push_back(item.As<T>());
  }
  return items;
}

template <class T>
Json ToStoredJson(const T& value) {
  if constexpr (std::is_same_v<T, Json>) {
    return value;  // Json::Set copies it
  } else if constexpr (std::is_same_v<T, Decimal>) {
    return value.ToString();
  } else if constexpr (IsJsonOptional<T>) {
    return value ? ToStoredJson(*value) : Json();
  } else if constexpr (IsJsonMap<T>) {
    Json object = Json::Object();
    for (auto& [key, entry] : value) object.Set(*ToJson(key).ToString(), ToStoredJson(entry));
    return object;
  } else {
    return ToJson(value);
  }
}

}  // namespace StateValues
