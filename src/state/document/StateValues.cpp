#include "state/document/StateValues.h"

#include "engine/values/Numbers.h"

namespace StateValues {

template <>
std::optional<int32_t> Read(const Json& member) {
  if (member.GetKind() != Json::Kind::Whole) return {};
  int64_t whole = *member.ToWhole();
  if (!std::in_range<int32_t>(whole)) return {};
  return int32_t(whole);
}

template <>
std::optional<int64_t> Read(const Json& member) {
  return member.ToWhole();
}

template <>
std::optional<float> Read(const Json& member) {
  if (member.GetKind() != Json::Kind::Fraction) return {};
  return float(*member.ToNumber());
}

template <>
std::optional<bool> Read(const Json& member) {
  if (member.GetKind() != Json::Kind::Bool) return {};
  return member.ToBool();
}

template <>
std::optional<std::string> Read(const Json& member) {
  if (member.GetKind() == Json::Kind::Fraction) return ShortestText(float(*member.ToNumber()));
  return member.ToText();
}

template <>
std::optional<Decimal> Read(const Json& member) {
  if (member.GetKind() == Json::Kind::Fraction) return Decimal::Parse(ShortestText(*member.ToNumber()), 0);
  auto text = member.ToText();
  if (!text) return {};
  return Decimal::Parse(*text, 0);
}

template <>
std::optional<Json> Read(const Json& member) {
  if (!member.IsObject()) return {};
  return member;
}

}  // namespace StateValues
