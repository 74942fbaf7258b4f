// Regular expressions for UTF-8 text. Positions are counted in characters, "\b" and "\w" recognise the letters of all
// languages, "." doesn't match a line feed, and "$" also matches before a final line feed.
//
//   static const Pattern price("(\\d+) pounds?");
//   price.Replace("5 pounds", "£$1");
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Pattern {
 public:
  enum Option { None = 0, IgnoreCase = 1, DollarAtEndOnly = 2 };

  // A matched part of the text. If the group didn't take part in the match, `place` is -1 and `text` is empty.
  struct Group {
    std::string text;
    int place = -1, length = 0;
  };
  // groups[0] is the whole match.
  struct Match : Group {
    std::vector<Group> groups;
    std::string operator[](size_t group) const { return group < groups.size() ? groups[group].text : ""; }
  };

  // Compiled expressions are cached. An invalid expression is logged and matches nothing.
  Pattern(std::string_view expression, int options = None);

  // A search that takes too long counts as no match.
  bool IsFoundIn(std::string_view text) const;
  std::optional<Match> Find(std::string_view text, int from = 0) const;
  std::vector<Match> FindAll(std::string_view text) const;

  // $1 or ${1} inserts a group, $0 the whole match, ${name} a named group. If the expression has no such group, "$1" is
  // inserted as written, because it may be a price in dollars.
  std::string Replace(std::string_view text, std::string_view replacement) const;
  std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& replacement) const;

  // Returns the parts between the matches.
  std::vector<std::string> Split(std::string_view text) const;

  // Returns an expression that matches exactly this text.
  static std::string Escape(std::string_view text);

 private:
  std::shared_ptr<const struct CompiledPattern> compiled;
};
