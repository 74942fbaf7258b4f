// Puts values in place of the markers of a text, such as %s and %d. What is put in is never searched for markers: a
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

// Markers by name, each wherever it stands. For texts whose markers differ: a translation may turn them round.
std::string Format(std::string_view text, std::initializer_list<FormatMarker> values);

// Markers by place: a numbered one (%s2, %2s, %2) gets the value of its number, any other the next value. The last
// value also serves all that follow, so a single one goes everywhere.
std::string FormatInOrder(std::string_view text, std::span<const FormatValue> values);

template <std::convertible_to<FormatValue>... T>
  requires(sizeof...(T) > 0)
std::string Format(std::string_view text, const T&... values) {
  const FormatValue list[] = {FormatValue(values)...};
  return FormatInOrder(text, list);
}

// For a text that speaks to the child, "Amazing, %s!". A child without a name reads "Amazing!".
std::string FormatWithName(std::string_view text, const std::string& name);

inline namespace NumberExtensions {
std::string ToOrdinal(int number);  // "1st", as the present language writes it
}
// "2nd March" for the pattern "d MMMM"; "2 de marzo" where dates have no such endings.
std::string FormatDateWithOrdinal(DateTime date, const std::string& pattern);
