// The NAME in "./test --FOLDER NAME". Some programs use it to choose content instead of tests.
#pragma once

#include <regex>
#include <string>
#include <utility>

namespace Release {

inline std::string chosenName;
// True in programs whose tests use NAME to choose content. In the others, NAME selects tests by their own names.
inline bool testsTakeTheName = false;

// NAME may also be a concept or a range of concepts: 1261, or 1261-1280. Returns 0 and 0 if it's something else.
inline std::pair<int, int> ChosenConcepts() {
  static const std::regex format(R"((\d{1,4})(?:-(\d{1,4}))?)");
  std::smatch groups;
  const bool matches = std::regex_match(chosenName, groups, format);
  if (!matches) return {};

  const int first = std::stoi(groups[1]);
  const int last = groups[2].matched ? std::stoi(groups[2]) : first;
  return {first, last};
}
inline bool IsChosen(int conceptId) {
  const auto [first, last] = ChosenConcepts();
  return conceptId >= first && conceptId <= last;
}
inline bool hasPlayedThem = false;  // true if the chosen concepts had any questions to play

}  // namespace Release
