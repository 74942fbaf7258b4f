#include "services/Call.h"

#include <utility>

#include "engine/values/Numbers.h"

namespace Services {

int32_t NumberOrZero(std::string_view text) {
  const int64_t number = ParseInt64(text).value_or(0);
  return std::in_range<int32_t>(number) ? int32_t(number) : 0;
}

Members Members::Parse(std::string_view text, const std::string& name) {
  Members members;
  try {
    members.json = Json::Parse(text);
  } catch (const JsonError&) {
    throw BadInput(name + " is not JSON");
  }
  if (!members.json.IsObject()) throw BadInput(name + " is not an object");
  return members;
}

Json Members::MemberOfKind(const char* name, Json::Kind kind) const {
  if (!json.Has(name)) throw BadInput(std::string(name) + " is missing");
  if (json[name].GetKind() != kind) throw BadInput(std::string(name) + " is of the wrong kind");
  return json[name];
}

int32_t Members::Whole(const char* name) const {
  const int64_t number = MemberOfKind(name, Json::Kind::Integer).As<int64_t>();
  if (!std::in_range<int32_t>(number)) throw BadInput(std::string(name) + " is too large");
  return int32_t(number);
}

bool Members::Flag(const char* name) const { return MemberOfKind(name, Json::Kind::Bool).As(false); }
std::string Members::Text(const char* name) const { return MemberOfKind(name, Json::Kind::String).As<std::string>(); }
Members Members::Object(const char* name) const { return {MemberOfKind(name, Json::Kind::Object)}; }

std::optional<int32_t> Members::WholeOrNull(const char* name) const {
  return IsNull(name) ? std::nullopt : std::optional(Whole(name));
}
std::optional<std::string> Members::TextOrNull(const char* name) const {
  return IsNull(name) ? std::nullopt : std::optional(Text(name));
}

const Product& Members::ProductFromId() const {
  const int id = Whole("product_id");
  if (id < 1 || id > int(products.size())) throw BadInput("product_id is not a product");
  return products[id - 1];
}

}  // namespace Services
