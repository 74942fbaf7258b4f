// Sets record members by name, for "set KEY: value", and writes records without members that have default values.
#pragma once

#include "Lesson.h"
#include "engine/values/JsonRecords.h"

namespace lessons {

// Returns false if the record has no such key. Throws if the value doesn't suit the key.
template <IsRecord T>
bool TrySet(T& record, const Setting& setting);

// Sets the member like TrySet, but also throws if the key is unknown.
template <IsRecord T>
void Set(T& record, const Setting& setting) {
  if (!TrySet(record, setting)) setting.place.Fail("there is no key \"" + setting.key + "\" here", "  set height: 300");
}

// Returns only the keys whose values differ from their defaults, also in nested records.
template <class T>
Json WithoutDefaults(const T& value);

// Implementation

namespace keys {

[[noreturn]] void Refuse(const Setting& setting, std::string_view wanted, std::string_view example);
bool ReadYesOrNo(const std::string& text, const Setting& setting);
double ReadNumber(const std::string& text, const Setting& setting, bool whole);
// Splits "x 0, y -300" into one setting for each key, and "#FF8744" into its r, g, b and a.
std::vector<Setting> InnerSettings(const std::string& text, const Setting& setting);

template <class T>
void Read(const std::string& text, T& value, const Setting& setting) {
  if constexpr (std::same_as<T, bool>) {
    value = ReadYesOrNo(text, setting);
  } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
    value = T(ReadNumber(text, setting, !std::floating_point<T>));
  } else if constexpr (std::same_as<T, std::string>) {
    value = text;
  } else if constexpr (IsJsonOptional<T>) {
    Read(text, value.emplace(), setting);
  } else if constexpr (IsRecord<T>) {
    for (const Setting& inner : InnerSettings(text, setting)) Set(value, inner);
  } else if constexpr (requires { value.push_back({}); }) {
    value.clear();
    if (text.empty()) return;
    for (const std::string& field : SplitAt(text)) {
      typename T::value_type item{};
      Read(field, item, setting);
      value.push_back(std::move(item));
    }
  } else {
    setting.place.Fail("\"" + setting.key + "\" cannot be set", "  set height: 300");
  }
}

template <class T>
bool Same(const T& a, const T& b) {
  if constexpr (std::is_arithmetic_v<T> || std::same_as<T, std::string>) return a == b;
  else if constexpr (requires { a.empty(); }) return a.size() == b.size() && (a.empty() || ToJson(a) == ToJson(b));
  else return ToJson(a) == ToJson(b);
}

}  // namespace keys

template <IsRecord T>
bool TrySet(T& record, const Setting& setting) {
  bool known = false;
  VisitMembers<T>([&](const char* name, auto member) {
    if (setting.key != name) return;
    known = true;
    keys::Read(setting.value, record.*member, setting);
  });
  return known;
}

template <class T>
Json WithoutDefaults(const T& value) {
  if constexpr (IsRecord<T>) {
    static const T standard{};
    Json object = Json::Object();
    VisitMembers<T>([&](const char* name, auto member) {
      if (!keys::Same(value.*member, standard.*member)) JsonRecords::Put(object, name, WithoutDefaults(value.*member));
    });
    return object;
  } else if constexpr (IsJsonOptional<T>) {
    return value ? WithoutDefaults(*value) : Json();
  } else if constexpr (IsJsonRange<T> && !IsJsonString<T> && !IsJsonMap<T>) {
    Json list = Json::List();
    for (const typename T::value_type& item : value) JsonRecords::Put(list, WithoutDefaults(item));
    return list;
  } else {
    return ToJson(value);
  }
}

}  // namespace lessons
