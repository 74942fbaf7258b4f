// Checks questions with tiles to sort, to pop, or to put in their place.
#include <algorithm>
#include <regex>

#include "RowCheck.h"
#include "engine/values/Chars.h"

namespace SortingChecks {

using Texts = std::vector<std::string>;

// Counts characters. A picture or a fraction counts as one, because it takes up little room.
static size_t ShownLength(const std::string& text) {
  if (text.starts_with('#')) return 1;
  const std::string shown = std::regex_replace(text, std::regex(R"(\{\{.*?\}\})"), "_");
  return size_t(Chars::Length(shown));
}

static std::string TilesProblem(const Texts& tiles, size_t longest) {
  for (const std::string& tile : tiles) {
    if (tile.empty() || tile.front() == ' ' || tile.back() == ' ')
      return "a tile is empty, or begins or ends with a space";
    if (ShownLength(tile) > longest) return tile + " is longer than " + std::to_string(longest) + " characters";
  }
  return "";
}

static Texts Joined(Texts first, const Texts& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// --- Sorting

static std::string BoxLabelProblem(const std::string& label) {
  static const std::regex coloured(R"((.*)\{\{([^/]*)\}\})");
  static const std::regex colour("aqua|black|blue|green|grey|orange|pink|red|turquoise|yellow", std::regex::icase);
  std::smatch found;
  if (std::regex_match(label, found, coloured) && !std::regex_match(found[2].str(), colour))
    return "there is no colour called " + found[2].str();
  const size_t length = ShownLength(found.empty() ? label : found[1].str());
  return length == 0 || length > 20 ? "a box needs a label of up to 20 characters" : "";
}

// "Sort the numbers." has a = "Even|2,4" and b = "Odd|1,3". The spelling word "tree" has both boxes in a, as in
// "ee|tree,green|ea|leaf,dream".
static std::string SortingProblem(const CheckedRow& row) {
  const bool isSpelling = row.product == CurriculumProduct::Spelling;
  if (isSpelling && !row.b.empty()) return "put both boxes in a, because b would replace the prompt";
  if (isSpelling && !CanBeTyped(row.question)) return "the question must be a word that has the concept's pattern";
  const Texts parts = Joined(Pieces(row.a, '|'), Pieces(row.b, '|'));
  if (parts.size() != 4 || Pieces(row.a, '|').size() % 2) return "write each box as Label|value,value";
  for (const std::string& label : {parts[0], parts[2]})
    if (std::string problem = BoxLabelProblem(label); !problem.empty()) return problem;

  const Texts first = Pieces(parts[1], ',');
  const Texts second = Pieces(parts[3], ',');
  if (first.empty() || first.size() > 4 || first.size() != second.size())
    return "give each box the same number of values, at most four";
  if (!AllDiffer(Joined(first, second))) return "a value appears twice";
  if (row.inPlacement && first.size() < 2) return "too easy to guess for the placement test: give each box two values";
  const bool hasWords = isSpelling || row.product == CurriculumProduct::English;
  return TilesProblem(Joined(first, second), /*longest=*/hasWords ? 15 : 8);
}
ROW_CHECK("sorting", "maths english tables spelling", SortingProblem)

// "Put fewer on the left." has a = "7" for the counters, b = "<" and c = "Left|Right".
static std::string CountersProblem(const CheckedRow& row) {
  auto count = WholeNumber(row.a);
  if (!count || *count < 2 || *count > 10) return "there must be 2 to 10 counters";
  if (!std::regex_match(row.b, std::regex("[<>]=?|="))) return "the sign must be <, =, >, <= or >=";
  if (row.b == "=" && *count % 2) return "an odd number of counters cannot be shared equally";
  const Texts labels = Pieces(row.c, '|');
  if (labels.size() != 2) return "label both boxes, as in Left|Right";
  return TilesProblem(labels, /*longest=*/20);
}
ROW_CHECK("sortingcounter", "maths", CountersProblem)

static std::string VowelsProblem(const CheckedRow& row) {
  if (!FilledFields(row).empty()) return "give only the word";
  return std::regex_match(row.question, std::regex("[A-Za-z]{2,14}")) ? "" : "the word must have 2 to 14 plain letters";
}
ROW_CHECK("svac", "spelling", VowelsProblem)

// --- Falling tiles

static std::string FallingProblem(const Texts& right, const Texts& wrong) {
  if (right.empty() || wrong.empty()) return "give right and wrong tiles";
  const size_t count = right.size() + wrong.size();
  if (count < 4 || count > 8) return "give four to eight tiles in all";
  for (const std::string& tile : wrong)
    if (std::ranges::count(right, tile)) return tile + " is both right and wrong";
  return "";
}

// "Pop the pairs that make 10." has a = "3,7|6,4", and b = "5,4|2,9" for the wrong tiles.
static std::string NumberPopProblem(const CheckedRow& row) {
  const Texts right = Pieces(row.a, '|');
  const Texts wrong = Pieces(row.b, '|');
  for (const std::string& tile : Joined(right, wrong)) {
    const Texts parts = Pieces(tile, ',');
    if (parts.empty() || parts.size() > 3) return "a tile must have one to three things";
    const size_t longest = parts.size() == 1 ? 10 : 5;
    const std::string problem = TilesProblem(parts, longest);
    if (!problem.empty()) return problem;
  }
  return FallingProblem(right, wrong);
}
ROW_CHECK("npop", "maths tables", NumberPopProblem)

static std::string WordPopProblem(const CheckedRow& row) {
  const bool isSpelling = row.product == CurriculumProduct::Spelling;
  if (isSpelling && !row.b.empty()) return "leave b empty, because it would replace the prompt";
  Texts right = isSpelling ? Texts{row.question} : Pieces(row.a, '|');
  const Texts wrong = Pieces(isSpelling ? row.a : row.b, '|');
  if (wrong.size() < 2) return "give at least two wrong words";
  if (right.size() == 1) right = Texts(4, right[0]);  // a single right word falls four times
  const std::string problem = TilesProblem(Joined(right, wrong), /*longest=*/15);
  if (!problem.empty()) return problem;
  return FallingProblem(right, wrong);
}
ROW_CHECK("wpop", "english spelling", WordPopProblem)

// --- Pieces

static std::string SectionsProblem(const CheckedRow& row) {
  const Texts sections = Pieces(row.a, '|');
  const bool onOwnLines = row.b == "NL";
  const size_t maxSections = onOwnLines ? 4 : 8;
  if (!onOwnLines && !row.b.empty()) return "b must be NL or empty";
  if (sections.size() < 2 || sections.size() > maxSections) return "give two to eight sections, or two to four with NL";
  if (row.a.find_first_of("#{") != row.a.npos) return "a section must be plain text";
  if (!onOwnLines && ShownLength(row.a) - (sections.size() - 1) > 70) return "the text is longer than 70 characters";
  if (row.inPlacement && sections.size() < minPlacementOptions)
    return "too easy to guess for the placement test: give three sections";
  const bool areLinesFull = onOwnLines && sections.size() == maxSections;
  return TilesProblem(sections, /*longest=*/areLinesFull ? 18 : 36);
}
ROW_CHECK("sectioning", "english", SectionsProblem)

static std::string ShadowsProblem(const CheckedRow& row) {
  const Texts shapes = FilledFields(row);
  if (shapes.size() < 2 || !AllDiffer(shapes)) return "give two to four different pictures";
  if (row.inPlacement && shapes.size() < minPlacementOptions)
    return "too easy to guess for the placement test: give three pictures";
  return TilesProblem(shapes, 6);
}
ROW_CHECK("shapesnap", "maths", ShadowsProblem)

}  // namespace SortingChecks
