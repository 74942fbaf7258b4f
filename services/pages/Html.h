// Builds pages from pieces of HTML. Fill puts values into a pattern and escapes them, so that a name can't add HTML:
//
//   list += Fill("<li>{} has {} stars</li>", child.first_name, stars);
//
// Only other pieces of HTML aren't escaped, and a pattern must be a literal in the code.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace Services {

struct HtmlPattern {
  consteval HtmlPattern(const char* pattern) : text(pattern) {}
  std::string_view text;
};

struct Html {
  std::string text;

  Html() = default;
  Html(HtmlPattern pattern) : text(pattern.text) {}
  template <size_t size>
  Html(const char (&literal)[size]) : text(literal) {}
  Html& operator+=(const Html& more) {
    text += more.text;
    return *this;
  }
  friend Html operator+(Html first, const Html& second) { return first += second; }
};

std::string Escape(std::string_view text);

inline std::string ToHtml(const Html& piece) { return piece.text; }
inline std::string ToHtml(std::string_view text) { return Escape(text); }
inline std::string ToHtml(const char* text) { return Escape(text); }
inline std::string ToHtml(std::integral auto number) { return std::to_string(number); }

// Replaces each "{}" with the next value. Use Fill instead, which escapes the values first.
Html FillPattern(std::string_view pattern, const std::vector<std::string>& escapedValues);
template <class... Values>
Html Fill(HtmlPattern pattern, const Values&... values) {
  return FillPattern(pattern.text, {ToHtml(values)...});
}

}  // namespace Services
