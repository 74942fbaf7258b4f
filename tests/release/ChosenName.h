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
  static const std::regex form(R"((\d{1,4})(?:-(\d{1,4}))?)");
  std::smatch found;
  if (!std::regex_match(chosenName, found, form)) return {};
  return {std::stoi(found[1]), std::stoi(found[found[2].matched ? 2 : 1])};
}
inline bool IsChosen(int conceptId) {
  const auto [first, last] = ChosenConcepts();
  return conceptId >= first && conceptId <= last;
}
inline bool hasPlayedThem = false;  // true if the chosen concepts had any questions to play

}  // namespace Release
