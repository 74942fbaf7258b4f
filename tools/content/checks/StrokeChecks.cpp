// Checks questions with shapes to cut, points and lines to draw, words to highlight, and pairs to join.
#include <algorithm>
#include <array>
#include <regex>

#include "RowCheck.h"
#include "engine/values/Chars.h"

namespace strokes {

static std::string ChopProblem(const CheckedRow& row) {
  if (row.a.empty()) return "give the picture to cut, such as #shape_square";
  auto angles = WholeNumbers(row.b, '|');
  if (!angles || angles->empty() || std::ranges::any_of(*angles, [](int angle) { return std::abs(angle) > 90; }))
    return "give angles from -90 to 90, such as 90|0; write 135 as -45";
  return "";
}
ROW_CHECK("chop", "maths", ChopProblem)

// --- The grid

using Point = std::array<int, 2>;
using Item = std::set<Point>;

// The columns and rows of a sheet, up to and including its last ones.
struct GridArea {
  int left = 0, right = 12, bottom = 0, top = 8;

  bool Contains(const Point& point) const {
    const auto [column, row] = point;
    return column >= left && column <= right && row >= bottom && row <= top;
  }
};

static GridArea AreaOf(const std::string& sheet) {
  if (sheet == "SIMPLEAXIS") return {.left = 1, .bottom = 1};
  if (sheet == "SQUAREGRID") return {.left = 2, .right = 10};
  return {};
}

// Adds the points and lines in the field, such as "(2,3)|(1,1),(4,5){{red}}", to `items`. Returns the problem if one is
// wrong.
static std::string ReadItems(const std::string& field, const std::string& sheet, std::vector<Item>& items) {
  static const std::string point = R"(\((\d\d?), ?(\d\d?)\))";
  static const std::string secondPoint = "(?:," + point + ")?";
  static const std::string colour =  // only those that QSGrid can draw
      R"((?:\{\{(?:yellow|purple|pink|blue|black|aqua|orange|green|turquoise|red)\}\})?)";
  static const std::regex form(point + secondPoint + colour);
  const GridArea area = AreaOf(sheet);
  for (const std::string& entry : Pieces(field, '|')) {
    std::smatch found;
    if (!std::regex_match(entry, found, form)) return "write " + entry + " like (2,3), (1,1),(4,5) or (2,3){{red}}";
    Item item = {Point{std::stoi(found[1]), std::stoi(found[2])}};
    const bool isLine = found[3].matched;
    if (isLine) item.insert({std::stoi(found[3]), std::stoi(found[4])});
    if (isLine && item.size() == 1) return entry + " ends where it begins";
    for (const Point& point : item)
      if (!area.Contains(point)) return entry + " is outside the grid";
    items.push_back(item);
  }
  return "";
}

static std::string GridProblem(const CheckedRow& row) {
  static const std::regex rules(R"([1-9]\|(points|lines|points,lines|lines,points))");
  if (!std::set<std::string>{"", "SIMPLEAXIS", "4QUADSIMPLE", "SQUAREGRID"}.contains(row.c))
    return "c must be SIMPLEAXIS, 4QUADSIMPLE, SQUAREGRID or empty";
  if (!std::regex_match(row.d, rules)) return "write d like 3|points, 2|lines or 3|points,lines";

  std::vector<Item> expected;
  std::vector<Item> given;
  if (auto problem = ReadItems(row.a, row.c, expected); !problem.empty()) return problem;
  if (auto problem = ReadItems(row.b, row.c, given); !problem.empty()) return problem;
  if (expected.empty()) return "there is nothing to draw";
  if (!AllDiffer(expected)) return "something appears twice in a";
  for (const Item& item : expected) {
    if (std::ranges::count(given, item)) return "something in a is already drawn";
    const char* const kind = item.size() == 1 ? "points" : "lines";
    if (!row.d.contains(kind)) return "d doesn't let the child draw everything in a";
  }
  return "";
}
ROW_CHECK("grid", "maths", GridProblem)

// --- Highlighting

static std::string HighlightProblem(const CheckedRow& row) {
  static const std::regex marked(R"(\{\{[^\[\]{}]*[^\[\]{} ][^\[\]{}]*\}\}|\[[^\[\]{}]+\])");
  static const std::regex bareMark(R"(\}\}[,.!?;:]|[,.!?;:] \{\{|"\{\{|\}\}")");
  if (!row.a.contains("{{")) return "put what must be highlighted between {{ and }}";
  if (std::regex_replace(row.a, marked, "").find_first_of("{}[]") != std::string::npos)
    return "braces and square brackets must come in pairs, and can't be empty or inside each other";
  if (std::regex_search(row.a, bareMark))
    return "put punctuation next to a wanted word in square brackets: a small[,] {{big}}[.]";
  std::string shown = row.a;
  std::erase_if(shown, [](char letter) { return std::string_view("{}[]").contains(letter); });
  return Chars::Length(shown) > 200 ? "the text is longer than 200 characters" : "";
}
ROW_CHECK("highlight", "english", HighlightProblem)

// --- Pairs

static std::string PairsProblem(const CheckedRow& row, size_t maxPartLength) {
  std::vector<std::string> firsts, seconds;
  for (const std::string& field : FilledFields(row)) {
    auto parts = Pieces(field, '|');
    if (parts.size() != 2 || parts[0].empty() || parts[1].empty()) return "write each pair like cat|kitten";
    for (const std::string& part : parts)
      if (!part.starts_with('#') && part.size() > maxPartLength) return "\"" + part + "\" is too long for its tile";
    firsts.push_back(parts[0]);
    seconds.push_back(parts[1]);
  }
  if (firsts.size() < 2) return "give at least two pairs";
  if (!AllDiffer(firsts) || !AllDiffer(seconds)) return "a part appears twice";
  const bool isTooEasy = row.inPlacement && firsts.size() < minPlacementOptions;
  return isTooEasy ? "too easy to guess for the placement test: give three pairs" : "";
}

static std::string JoiningProblem(const CheckedRow& row) { return PairsProblem(row, /*maxPartLength=*/30); }
ROW_CHECK("joining", "maths english", JoiningProblem)
ROW_CHECK("linking", "maths english tables", JoiningProblem)

static std::string SentencesProblem(const CheckedRow& row) {
  const bool hasPicture = (row.a + row.b + row.c + row.d).contains('#');
  if (hasPicture) return "a sentence can't have pictures";
  return PairsProblem(row, /*maxPartLength=*/55);
}
ROW_CHECK("joiningsentence", "english", SentencesProblem)

}  // namespace strokes
