// Replaces the markers in a string, such as %s and %d, with values. Markers inside the values are left alone, because a
// child may be called "%s".
//
//   Format("Hi %s!", name)
//   Format("You have %s1 stars. This song costs %s2.", stars, price)   // numbered: in whatever order a language wants
//   Format("You got this badge in %p on %d.", {{"%p", product}, {"%d", date}})
#pragma once

#include <concepts>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "engine/values/DateTime.h"

struct FormatValue {
  std::string text;

  template <class T>
    requires std::convertible_to<const T&, std::string_view>
  FormatValue(const T& text) : text(std::string_view(text)) {}
  template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>)
  FormatValue(T number) : text(std::to_string(number)) {}
};

struct FormatMarker {
  std::string_view marker;
  FormatValue value;
};

// Replaces markers by name, wherever they are. Use this if the markers differ, because a translation may change their
// order.
std::string Format(std::string_view text, std::initializer_list<FormatMarker> values);

// Replaces markers by position. A numbered one (%s2, %2s, %2) gets the value with that number, and any other marker
// gets the next value. If there are more markers than values, the last value is repeated, so a single value replaces
// all markers.
std::string FormatInOrder(std::string_view text, std::span<const FormatValue> values);

template <std::convertible_to<FormatValue>... T>
  requires(sizeof...(T) > 0)
std::string Format(std::string_view text, const T&... values) {
  const FormatValue list[] = {FormatValue(values)...};
  return FormatInOrder(text, list);
}

// For messages that address the child, such as "Amazing, %s!". Without a name, this returns "Amazing!".
std::string FormatWithName(std::string_view text, const std::string& name);

inline namespace NumberExtensions {
std::string ToOrdinal(int number);  // "1st", in the current language
}
// Returns "2nd March" for the pattern "d MMMM", or "2 de marzo" in languages that don't use such endings.
std::string FormatDateWithOrdinal(DateTime date, const std::string& pattern);
