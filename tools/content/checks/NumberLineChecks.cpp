// Checks questions with number lines and sliders.
#include <algorithm>
#include <regex>

#include "RowCheck.h"

static std::string LineLengthProblem(const CheckedRow& row) {
  return row.b == "10" || row.b == "20" ? "" : "b must be the end of the line, 10 or 20";
}

// "Tap 3 and 7." has a = "3,7", and b = "10" for the end of the line.
static std::string NumbersOnLineProblem(const CheckedRow& row) {
  if (std::string problem = LineLengthProblem(row); !problem.empty()) return problem;
  static const std::regex plainNumbers("(0|[1-9][0-9]*)(,(0|[1-9][0-9]*))*");  // WholeNumbers also reads "03" and "-3"
  const auto numbers = WholeNumbers(row.a, ',');
  if (!numbers || !std::regex_match(row.a, plainNumbers))
    return "write the numbers with commas and no spaces, such as 3,7";
  if (std::ranges::max(*numbers) > std::stoi(row.b)) return "a number is not on the line 0 to " + row.b;
  return AllDiffer(*numbers) ? "" : "a number appears twice";
}
ROW_CHECK("nltap", "maths", NumbersOnLineProblem)

static std::string MissingNumbersProblem(const CheckedRow& row) {
  if (Pieces(row.a, ',').size() > 5) return "leave out at most five numbers";
  return NumbersOnLineProblem(row);
}
ROW_CHECK("nladd", "maths", MissingNumbersProblem)

// "Which numbers come just before and after?" has a = "5" and b = "2,9", which are wrong numbers to choose.
static std::string NeighboursProblem(const CheckedRow& row) {
  auto middle = WholeNumber(row.a);
  if (!middle || *middle < 1 || *middle > 9998) return "the middle number must be 1 to 9998";
  auto wrong = WholeNumbers(row.b, ',');
  if (!wrong || wrong->size() != 2 || !AllDiffer(*wrong)) return "give two different wrong numbers, such as 2,9";
  for (int number : *wrong)
    if (number == *middle - 1 || number == *middle + 1) return std::to_string(number) + " is not a wrong number";
  return "";
}
ROW_CHECK("nlconsecutive", "maths", NeighboursProblem)

static std::string CutLineProblem(const CheckedRow& row) {
  if (!row.a.empty()) return "leave a empty";
  return LineLengthProblem(row);
}
ROW_CHECK("nlsectioning", "maths", CutLineProblem)

// Returns the positions where the handle can stop, or none if the scale is unknown. Positions are twelfths of the bar,
// 0 to 12. On a number line, they are the numbers of the marks, 1 to 11.
static std::vector<int> StopsOfScale(const std::string& word) {
  if (word == "BASIC" || word == "NULL" || word == "NULLCOMPASS") return {0, 6, 12};
  if (word == "THIRDS") return {0, 4, 8, 12};
  if (word == "QUARTERS") return {0, 3, 6, 9, 12};
  if (std::regex_match(word, std::regex("[0-9]+TO[0-9]+DIV5"))) return {1, 3, 5, 7, 9, 11};
  if (std::regex_match(word, std::regex("[0-9]+TO[0-9]+"))) return {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
  return {};
}

// Reads the start from "0" or, if the handle has a picture, from "0|#bee".
static std::optional<int> StartOfHandle(const std::string& field) {
  std::optional<int> start;
  for (const std::string& part : Pieces(field, '|'))
    if (!part.starts_with('#')) start = WholeNumber(part);
  return start;
}

// "#0TO10 Slide to 5." has a = "1", the mark where the handle starts, and b = "6", because 5 is the sixth mark.
static std::string SlidingProblem(const CheckedRow& row) {
  const std::string word = row.question.starts_with('#') ? row.question.substr(1, row.question.find(' ') - 1) : "";
  const std::vector<int> stops = StopsOfScale(word);
  if (stops.empty()) return "begin with the scale: #BASIC, #THIRDS, #QUARTERS, #NULL, #0TO10 or #0TO50DIV5";

  const std::optional<int> start = StartOfHandle(row.a);
  const std::optional<int> answer = WholeNumber(row.b);
  const auto isStop = [&](std::optional<int> position) { return position && std::ranges::count(stops, *position); };
  if (!isStop(start) || !isStop(answer)) {
    std::string list;
    for (int stop : stops) list += " " + std::to_string(stop);
    return "the start and the right position must be among" + list;
  }
  return start == answer ? "the handle starts on the answer" : "";
}
ROW_CHECK("sliding", "maths tables", SlidingProblem)
