// The NAME of ./test --FOLDER NAME, for a program whose tests look at it themselves.
#pragma once

#include <regex>
#include <string>
#include <utility>

namespace Release {

inline std::string chosenName;
inline bool testsTakeTheName = false;  // else it chooses among the tests

// The NAME may also be a concept or a row of them: 1261, or 1261-1280. Else this gives 0 and 0.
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
inline bool hasPlayedThem = false;

}  // namespace Release
