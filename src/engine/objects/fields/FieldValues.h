// Converts attribute values in layout files to C++ values. To support another type, declare
// ParseFieldValue(std::string_view, Type&) next to it.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

struct ValueError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

void ParseFieldValue(std::string_view text, bool& value);  // yes, no
void ParseFieldValue(std::string_view text, int& value);
void ParseFieldValue(std::string_view text, float& value);
void ParseFieldValue(std::string_view text, std::string& value);
void ParseFieldValue(std::string_view text, Vec2& value);                // "120 40"; a single number sets both
void ParseFieldValue(std::string_view text, std::vector<Vec2>& points);  // "0 0 120 40" for two points
void ParseFieldValue(std::string_view text, Edges& value);               // one number, or left right top bottom
void ParseFieldValue(std::string_view text, Color& value);               // "#00CCFF", "#00CCFF80", "ink", "ink 60%"

// Sets how colour names such as "ink" are looked up.
void SetNamedColorLookup(std::function<std::optional<Color>(std::string_view name)> lookUp);

std::vector<std::string_view> SplitAtWhitespace(std::string_view text);

// C++ can't name the values of an enum, but the compiler writes them into __PRETTY_FUNCTION__.
template <class E, E Value>
constexpr std::string_view EnumValueName() {
  std::string_view text = __PRETTY_FUNCTION__;  // "… [E = Kind, Value = Kind::Blue]"
  text = text.substr(text.rfind(' ') + 1);
  text.remove_suffix(1);
  size_t colon = text.rfind(':');
  // If the enum has no such value, the compiler writes "(Kind)7" or, for a nested enum, "(Outer::Kind)7".
  return colon == text.npos ? std::string_view() : text.substr(colon + 1);
}

// The names of the values from 0 to 47. Where an enum has no such value, they are empty, or "Kind)7" if it's nested.
template <class E>
inline constexpr auto enumNames = []<int... I>(std::integer_sequence<int, I...>) {
  return std::array{EnumValueName<E, static_cast<E>(I)>()...};
}(std::make_integer_sequence<int, 48>());

template <class E>
  requires std::is_enum_v<E>
void ParseFieldValue(std::string_view text, E& value) {
  for (size_t i = 0; i < enumNames<E>.size(); ++i) {
    if (!enumNames<E>[i].empty() && enumNames<E>[i] == text) {
      value = E(i);
      return;
    }
  }
  throw ValueError("'" + std::string(text) + "' is not one of the possible values");
}

template <class T>
void ParseFieldValue(std::string_view text, std::vector<T>& values) {
  values.clear();
  for (std::string_view part : SplitAtWhitespace(text)) ParseFieldValue(part, values.emplace_back());
}

template <class T>
concept IsParsableFieldValue = requires(std::string_view text, T& value) { ParseFieldValue(text, value); };

template <class T>
  requires IsParsableFieldValue<T>
void ParseFieldValue(std::string_view text, std::optional<T>& value) {
  ParseFieldValue(text, value.emplace());
}
