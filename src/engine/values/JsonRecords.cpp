#include "engine/values/JsonRecords.h"

#include <fmt/format.h>
#include <jansson.h>
#include <strings.h>

#include <cmath>

// Names the value by its full path, such as "student.points".
void JsonValuePath::Fail(const char* expected) const {
  std::string path(name);
  for (const JsonValuePath* parent = outer; parent; parent = parent->outer) {
    if (!parent->name.empty()) path = path.empty() ? parent->name : fmt::format("{}.{}", parent->name, path);
  }
  throw JsonError(fmt::format("JSON: {} is not {}", path.empty() ? "the value" : path, expected));
}

void JsonRecords::Put(Json& object, std::string_view name, Json value) {
  json_t* taken = std::exchange(value.value, nullptr);
  json_object_setn_new(object.value, name.data(), name.size(), taken ? taken : json_null());
}

void JsonRecords::Put(Json& list, Json value) {
  json_t* taken = std::exchange(value.value, nullptr);
  json_array_append_new(list.value, taken ? taken : json_null());
}

std::optional<std::pair<Json, Json>> JsonRecords::ReadKeyAndValue(const Json& entry, const JsonValuePath& path) {
  if (!entry.IsObject()) path.Fail("a list of keys and values");
  Json key;
  Json value;
  for (const auto& [name, member] : entry.Members()) {
    if (strcasecmp(name.c_str(), "Key") == 0) key = member;
    if (strcasecmp(name.c_str(), "Value") == 0) value = member;
  }
  if (key.IsNull()) return {};
  return std::pair(key, value);
}

std::optional<Decimal> JsonRecords::ToDecimal(const Json& json) {
  if (json.IsString()) return Decimal::Parse(*json.ToString());
  if (json.GetKind() != Json::Kind::Double) return json.ToInt64();
  const double number = *json.ToDouble();
  const bool fitsDecimal = std::abs(number) < 7e28;  // the largest is 2^96 - 1, about 7.9e28
  return fitsDecimal ? std::optional(Decimal(number)) : std::nullopt;
}
