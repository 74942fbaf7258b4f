// Checks matching halves, mazes, word searches, the curtain, tracing, and numbers with a unit.
#include <algorithm>
#include <regex>

#include "RowCheck.h"

static std::string MatchedHalvesProblem(const CheckedRow& row) {
  const auto values = FilledFields(row);
  if (values.size() < 2) return "give two to four values";
  for (const std::string& value : values)
    if (value.contains('|')) return "a value can't contain a bar, because both halves show the same value";
  return AllDiffer(values) ? "" : "two values are the same";
}
ROW_CHECK("match", "maths english", MatchedHalvesProblem)

// "Follow the even numbers from 2 to 12." has a = "R5", one of the eight routes, b = "2|4|6|8|10|12" for the cells on
// it, and c = "1|3|5|7|9|11" for the others.
static std::string MazeProblem(const CheckedRow& row) {
  static const std::regex path("R[1-8]");
  if (!std::regex_match(row.a, path)) return "the path must be one of R1 to R8";
  const auto onPath = Pieces(row.b, '|');
  const auto others = Pieces(row.c, '|');
  if (onPath.size() != 6 || others.size() != 6) return "give six values for the path, and six others";
  if (std::ranges::count(onPath, "") || std::ranges::count(others, "")) return "a cell is empty";
  for (const std::string& other : others)
    if (std::ranges::count(onPath, other)) return other + " is both on the path and off it";
  return "";
}
ROW_CHECK("maze", "maths tables", MazeProblem)

static std::string MazeWordProblem(const CheckedRow& row) {
  static const std::regex word("[A-Za-z]{6,8}");
  if (!row.a.empty() || !row.b.empty()) return "give only the word";
  return std::regex_match(row.question, word) ? "" : "the word must have 6 to 8 letters";
}
ROW_CHECK("mazespell", "spelling", MazeWordProblem)

static std::string HiddenWordProblem(const CheckedRow& row) {
  static const std::regex word("[A-Za-z]{2,13}");
  const bool isSpelling = row.product == CurriculumProduct::Spelling;
  if (isSpelling && (!row.a.empty() || !row.b.empty())) return "give only the word";
  const std::string& hiddenWord = isSpelling ? row.question : row.a;
  return std::regex_match(hiddenWord, word) ? "" : "the hidden word must have 2 to 13 letters";
}
ROW_CHECK("ws", "english spelling", HiddenWordProblem)

// "Look!|What did you see?" has a = "#cat" behind the curtain, b = "#cat|#dog|#fish|#pig" to choose from, c = "3" for
// the seconds to look, and d = "2" if the child may look twice more.
static std::string CurtainProblem(const CheckedRow& row) {
  if (Pieces(row.question, '|').size() != 2) return "write two prompts, as in Look!|What did you see?";
  if (row.question.starts_with('#')) return "the picture belongs behind the curtain, in a";
  auto options = Pieces(row.b, '|');
  if (options.size() != 4 || !AllDiffer(options)) return "give exactly four different options, the right one first";
  options.push_back(row.a);
  for (const std::string& content : options) {
    const auto items = Pieces(content, ',');
    if (items.empty() || items.size() > 5 || std::ranges::count(items, ""))
      return "the content and each option must have one to five items, separated by commas";
  }
  const auto times = WholeNumbers(row.c, '|');
  if (!times || std::ranges::any_of(*times, [](int seconds) { return seconds < 1 || seconds > 8; }))
    return "a view must last 1 to 8 whole seconds";
  return row.d.empty() || WholeNumber(row.d).value_or(-1) >= 0 ? "" : "d must say how often the child may look again";
}
ROW_CHECK("timer", "maths english", CurtainProblem)

static std::string TracingProblem(const CheckedRow& row) {
  static const std::regex characters("[a-z0-9]{1,6}");
  if (row.inPlacement) return "tracing can't go wrong, so the placement test can't ask it";
  return std::regex_match(row.a, characters) ? "" : "only a to z and 0 to 9 can be traced, and at most six of them";
}
ROW_CHECK("tracing", "maths english", TracingProblem)
ROW_CHECK("ftrace", "maths english", TracingProblem)

// "How many litres are 1,500 ml?" has a = "1.5" and b = "l".
static std::string NumberWithUnitProblem(const CheckedRow& row) {
  static const std::regex number(R"([0-9]+(\.[0-9]+)?)");
  if (!std::regex_match(row.a, number))
    return "write the number with a decimal point if it needs one, but no minus, commas or unit";
  const size_t digitsBeforePoint = std::min(row.a.find('.'), row.a.size());
  const size_t commas = (digitsBeforePoint - 1) / 3;
  if (row.a.size() + commas > 11) return "the number is longer than 11 characters with its commas";
  if (!row.b.empty() && !row.c.empty()) return "the unit can be after the number (b) or before it (c), but not both";
  return (row.b + row.c).size() > 12 ? "the unit is too long" : "";
}
ROW_CHECK("text", "maths", NumberWithUnitProblem)
