// Records by the names of their keys: what "set KEY: value" does, and documents without the keys that say nothing.
#pragma once

#include "Lesson.h"
#include "engine/values/JsonRecords.h"

namespace lessons {

// False when the record has no such key. Fails for a value that does not suit the key.
template <IsRecord T>
bool TrySet(T& record, const Setting& setting);

// Fails for an unknown key too.
template <IsRecord T>
void Set(T& record, const Setting& setting) {
  if (!TrySet(record, setting)) setting.place.Fail("there is no key \"" + setting.key + "\" here", "  set height: 300");
}

// Only the keys that differ from their defaults, also in the records inside.
template <class T>
Json WithoutDefaults(const T& value);

// How it is done

namespace keys {

[[noreturn]] void Refuse(const Setting& setting, std::string_view wanted, std::string_view example);
bool ReadYesOrNo(const std::string& text, const Setting& setting);
double ReadNumber(const std::string& text, const Setting& setting, bool whole);
// "x 0, y -300" as one setting for each key; "#FF8744" as its r, g, b and a.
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
  } else if constexpr (IsJsonRange<T> && !IsJsonText<T> && !IsJsonMap<T>) {
    Json list = Json::List();
    for (const typename T::value_type& item : value) JsonRecords::Put(list, WithoutDefaults(item));
    return list;
  } else {
    return ToJson(value);
  }
}

}  // namespace lessons
