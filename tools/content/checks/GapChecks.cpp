// Checks texts that the child completes by dragging, choosing or typing, including dictations and line breaks.
#include <algorithm>
#include <regex>

#include "RowCheck.h"
#include "engine/values/Chars.h"

namespace GapChecks {

constexpr int maxParagraphLength = 240;
constexpr int maxLengthAboveKeyboard = 100;

static std::vector<std::string> Gaps(const CheckedRow& row) {
  return BracedParts(row.a).value_or(std::vector<std::string>());
}

static std::string WithoutBraces(std::string text) {
  std::erase_if(text, [](char letter) { return letter == '{' || letter == '}'; });
  return text;
}

struct TextLimits {
  int length;  // in characters
  size_t gaps;
};

static std::string TextProblem(const CheckedRow& row, TextLimits max) {
  const auto gaps = Gaps(row);
  if (gaps.empty()) return "a needs a gap between {{ and }}";
  if (gaps.size() > max.gaps) return "there is only room for " + std::to_string(max.gaps) + " gaps";
  if (std::ranges::count(gaps, "")) return "a pair of braces is empty";
  if (Chars::Length(WithoutBraces(row.a)) > max.length)
    return "the text is longer than " + std::to_string(max.length) + " characters";
  if (row.type != "insertwe" && !row.b.empty()) return "leave b empty";
  if (!row.c.empty() || !row.d.empty()) return "leave c and d empty";
  const bool hasFraction = std::regex_search(row.a, std::regex(R"(\{\{[^{}]*[0-9]/[0-9][^{}]*\}\})"));
  return hasFraction && row.type != "pwsent" ? "this style can't show fractions" : "";
}

static std::string KeysProblem(const std::string& typed) {
  static const std::string marks = "?!.,\"':()#&-_+=;";
  auto hasKey = [](unsigned char letter) {
    return std::isalnum(letter) || letter == ' ' || marks.contains(char(letter));
  };
  return std::ranges::all_of(typed, hasKey) ? "" : "the keyboard only has letters, digits and " + marks;
}

// Three rows of tiles fit on the screen.
static std::string TilesProblem(const std::vector<std::string>& tiles) {
  int letters = 0;
  for (const std::string& tile : tiles) {
    if (IsBlank(tile) || tile.contains('|')) return "a tile is empty or contains a bar";
    const int length = Chars::Length(tile);
    if (length > 30) return "a tile can have up to 30 characters";
    letters += length;
  }
  return tiles.size() <= 10 && letters <= 80 ? "" : "there is only room for ten tiles with 80 characters in all";
}

static std::string FirstOf(std::initializer_list<std::string> problems) {
  for (const std::string& problem : problems)
    if (!problem.empty()) return problem;
  return "";
}

// --- Dragging

// "Fill the gaps." has a = "We {{were}} late, so we {{ran}}." and, in insertwe, b = "was|run".
static std::string InsertProblem(const CheckedRow& row) {
  std::vector<std::string> tiles = Gaps(row);
  if (row.type == "insertwe" && row.b.empty()) return "b must have the words that don't fit any gap, such as was|run";
  for (const std::string& extra : Pieces(row.b, '|')) {
    if (std::ranges::count(tiles, extra)) return "\"" + extra + "\" appears twice";
    tiles.push_back(extra);
  }
  const bool hasChoice = std::set(tiles.begin(), tiles.end()).size() > 1;
  return FirstOf({TextProblem(row, {.length = maxParagraphLength, .gaps = 6}), TilesProblem(tiles),
                  hasChoice ? "" : "there is nothing to choose between: add a gap, or use insertwe"});
}
ROW_CHECK("insert", "english", InsertProblem)
ROW_CHECK("insertwe", "english", InsertProblem)

static std::string ReplaceProblem(const CheckedRow& row) {
  std::vector<std::string> tiles;
  for (const std::string& gap : Gaps(row)) {
    const auto words = Pieces(gap, '|');
    if (words.size() != 2 || IsBlank(words[0]) || words[0] == words[1])
      return "write the word and what replaces it, as in {{goed|went}}";
    tiles.push_back(words[1]);
  }
  return FirstOf({TextProblem(row, {.length = maxParagraphLength, .gaps = 6}), TilesProblem(tiles)});
}
ROW_CHECK("insertreplace", "english", ReplaceProblem)

// In braces, a slash marks a side of the piece where the text has no space: {{"/}}Stop{{/,/}}{{/"}} said Ann{{/.}}
static std::string CursorProblem(const CheckedRow& row) {
  static const std::regex braced(R"(\{\{.*?\}\})");
  static const std::regex twoAtTheEnd(R"(\}\} *\{\{[^{]*\}\} *$)");
  if (std::regex_replace(row.a, braced, "").contains('/')) return "slashes are only allowed inside braces";
  if (row.a.contains("---")) return "the text can't contain ---";
  if (std::regex_search(row.a, twoAtTheEnd)) return "only one pair of braces can be at the very end";

  static const std::regex piece("/?([^/]+)/?");
  for (const std::string& gap : Gaps(row))
    if (!std::regex_match(gap, piece)) return "a pair of braces must hold one piece, with a slash before or after it";

  static const std::regex lineBreak(R"(\\n)");
  static const std::regex blankFromNowhere(R"([^/]\}\}[^ ]|[^ ]\{\{[^/])");
  const std::string onOneLine = std::regex_replace(row.a, lineBreak, " ");
  if (std::regex_search(onOneLine, blankFromNowhere))
    return "a slash is missing where there is no space next to the braces";
  return FirstOf({TextProblem(row, {.length = maxParagraphLength, .gaps = 8}), TilesProblem(Gaps(row))});
}
ROW_CHECK("cursor", "english", CursorProblem)

// --- Choosing

static std::string ChoicesProblem(const CheckedRow& row) {
  // Authors write [1/2], but here it's already {{1/2}}, so a gap with fractions looks like {{{{1/2}}|{{1/3}}}}.
  static const std::regex fraction(R"(\{\{[^{}|]+/[^{}|]+\}\})");
  if (std::regex_replace(row.a, fraction, "x").contains('/'))
    return "slashes are only allowed in fractions, such as [1/2]";
  for (const std::string& gap : Gaps(row)) {
    const auto choices = Pieces(gap, '|');
    if (choices.size() < 2 || choices.size() > 4 || std::ranges::any_of(choices, IsBlank))
      return "a gap needs two to four choices, the right one first, and fractions are only allowed inside gaps";
    if (!AllDiffer(choices)) return "two choices of a gap are the same";
    if (Chars::Length(WithoutBraces(gap)) > 60) return "the choices of a gap can have up to 60 characters in all";
  }
  return TextProblem(row, {.length = maxParagraphLength, .gaps = 6});
}
ROW_CHECK("pwsent", "english", ChoicesProblem)

// --- Typing

static std::string CursorTypeProblem(const CheckedRow& row) {
  static const std::regex wholeWord(R"( \{\{[^{}]*\}\} )");
  if (std::regex_search(row.a, wholeWord)) return "put the space after a missing word inside its braces: a {{big }}dog";
  return FirstOf({TextProblem(row, {.length = maxLengthAboveKeyboard, .gaps = 8}), KeysProblem(WithoutBraces(row.a))});
}
ROW_CHECK("cursortype", "english", CursorTypeProblem)

static std::string InsertTypeProblem(const CheckedRow& row) {
  for (const std::string& gap : Gaps(row))
    if (gap.starts_with(' ') || gap.ends_with(' ')) return "an answer can't begin or end with a space";
  return FirstOf({TextProblem(row, {.length = maxLengthAboveKeyboard, .gaps = 4}), KeysProblem(WithoutBraces(row.a))});
}
ROW_CHECK("inserttype", "english", InsertTypeProblem)

static std::string DictationProblem(const CheckedRow& row) {
  if (row.a.empty() || FilledFields(row).size() > 1)
    return "write the sentence in a, and other accepted forms after a bar";
  for (const std::string& sentence : Pieces(row.a, '|')) {
    if (IsBlank(sentence) || Chars::Length(sentence) > 80) return "a sentence must have 1 to 80 characters";
    if (std::string problem = KeysProblem(sentence); !problem.empty()) return problem;
  }
  return "";
}
ROW_CHECK("dictation", "english", DictationProblem)

static std::string NewLinesProblem(const CheckedRow& row) {
  static const std::regex emptyLine(R"(^ *\{\{|\}\} *$|\}\} *\{\{)");
  if (std::regex_search(row.a, emptyLine)) return "a line would be empty";
  if (row.a.contains("  ")) return "there are two spaces in a row";
  return TextProblem(row, {.length = maxParagraphLength, .gaps = 5});
}
ROW_CHECK("insertnl", "english", NewLinesProblem)

}  // namespace GapChecks
