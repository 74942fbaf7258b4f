#include "state/document/StateValues.h"

#include "engine/values/Numbers.h"

namespace StateValues {

template <>
std::optional<int32_t> Read(const Json& member) {
  if (member.GetKind() != Json::Kind::Integer) return {};
  int64_t whole = *member.ToInt64();
  if (!std::in_range<int32_t>(whole)) return {};
  return int32_t(whole);
}

template <>
std::optional<int64_t> Read(const Json& member) {
  return member.ToInt64();
}

template <>
std::optional<float> Read(const Json& member) {
  if (member.GetKind() != Json::Kind::Double) return {};
  return float(*member.ToDouble());
}

template <>
std::optional<bool> Read(const Json& member) {
  if (member.GetKind() != Json::Kind::Bool) return {};
  return member.ToBool();
}

template <>
std::optional<std::string> Read(const Json& member) {
  if (member.GetKind() == Json::Kind::Double) return ToShortestString(float(*member.ToDouble()));
  return member.ToString();
}

template <>
std::optional<Decimal> Read(const Json& member) {
  if (member.GetKind() == Json::Kind::Double) return Decimal::Parse(ToShortestString(*member.ToDouble()), 0);
  auto text = member.ToString();
  if (!text) return {};
  return Decimal::Parse(*text, 0);
}

template <>
std::optional<Json> Read(const Json& member) {
  if (!member.IsObject()) return {};
  return member;
}

}  // namespace StateValues
