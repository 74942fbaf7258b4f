// Regular expressions over UTF-8 text. Places are counted in characters, "\b" and "\w" know all letters, "." stops at a
// line feed and "$" also matches before a last one.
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

  // A part of the text that was found. Of a group that took no part, `place` is -1 and the text empty.
  struct Group {
    std::string text;
    int place = -1, length = 0;
  };
  // groups[0] is the whole.
  struct Match : Group {
    std::vector<Group> groups;
    std::string operator[](size_t group) const { return group < groups.size() ? groups[group].text : ""; }
  };

  // Compiled once for each expression. One with a mistake is logged and matches nothing.
  Pattern(std::string_view expression, int options = None);

  // One that takes too long to decide counts as no match.
  bool Matches(std::string_view text) const;
  std::optional<Match> Find(std::string_view text, int from = 0) const;
  std::vector<Match> FindAll(std::string_view text) const;

  // $1 or ${1} stands for a group, $0 for the whole, ${name} for a named group. A group that the expression doesn't
  // have stays as written, since prices stand in texts.
  std::string Replace(std::string_view text, std::string_view replacement) const;
  std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& replacement) const;

  // What stands between the matches.
  std::vector<std::string> Split(std::string_view text) const;

  // An expression that finds just this text.
  static std::string Escape(std::string_view text);

 private:
  std::shared_ptr<const struct CompiledPattern> compiled;
};
