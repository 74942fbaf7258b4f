#include "engine/values/JsonRecords.h"

#include <fmt/format.h>
#include <jansson.h>
#include <strings.h>

#include <cmath>

void JsonValuePath::Fail(const char* expected) const {
  std::string path(name);
  for (const JsonValuePath* place = outer; place; place = place->outer) {
    if (!place->name.empty()) path = path.empty() ? place->name : fmt::format("{}.{}", place->name, path);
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

std::optional<std::pair<Json, Json>> JsonRecords::Pair(const Json& entry, const JsonValuePath& place) {
  if (!entry.IsObject()) place.Fail("a list of keys and values");
  std::pair<Json, Json> pair;
  for (auto& [name, value] : entry.Members()) {
    if (strcasecmp(name.c_str(), "Key") == 0) pair.first = value;
    if (strcasecmp(name.c_str(), "Value") == 0) pair.second = value;
  }
  if (pair.first.IsNull()) return {};
  return pair;
}

std::optional<Decimal> JsonRecords::ToDecimal(const Json& json) {
  if (json.IsString()) return Decimal::Parse(*json.ToString());
  if (json.GetKind() != Json::Kind::Double) return json.ToInt64();
  double number = *json.ToDouble();
  return std::abs(number) < 7e28 ? std::optional(Decimal(number)) : std::nullopt;
}
