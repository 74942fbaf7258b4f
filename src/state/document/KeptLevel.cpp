// Decides which copy's level counts: one may come from a later test, the other from more lessons.
#include <tuple>

#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "state/document/KeptMembers.h"
#include "state/document/StateValues.h"

namespace {

// The members that belong to a level test, and those that track the lessons after it.
constexpr const char* membersOfLevel[] = {"kelvraAge",
                                          "previousAge",
                                          "assessmentData",
                                          "previousAssessmentData",
                                          "assessmentDone",
                                          "previousAssessmentChronAge",
                                          "previousAssessmentConfidence",
                                          "forcedReassessment",
                                          "uploadAssessmentToServer",
                                          "currentQuarter",
                                          "appCompletionMessageShown",
                                          "appCompletionIsNews"};

// A test only counts once it has given a level. Until then, the previous one counts, as the new one may be cancelled.
struct Level {
  std::string test;   // its ID; the first test has none
  std::string begun;  // its start date; empty if that is more than a day ahead
  Decimal age;
  bool hasAllLessons;

  explicit Level(const Json& section) {
    auto ageOf = [&](const char* name) { return StateValues::Read<Decimal>(section[name]).value_or(0); };
    const bool isOpen = ageOf("kelvraAge") == 0;
    age = ageOf(isOpen ? "previousAge" : "kelvraAge");
    const Json data = section[isOpen ? "previousAssessmentData" : "assessmentData"];
    test = data.Get("uuid", "");
    // Ignore a date from a clock that was ahead, because it could make this test win for years.
    const std::string date = data.Get("startDate", "");
    if (date < Culture::Invariant().FormatDate(Clock::Local() + std::chrono::days(1))) begun = date;
    hasAllLessons = section.Get("appCompletionMessageShown", false);
  }

  bool CountsMoreThan(const Level& other) const {
    auto reached = [](const Level& level) { return std::pair(level.age, level.hasAllLessons); };
    if (test == other.test) return reached(*this) > reached(other);
    auto order = [=](const Level& level) { return std::tuple(!level.test.empty(), level.begun, reached(level)); };
    return order(*this) > order(other);
  }
};

}  // namespace

bool MergeRules::KeepDecisiveLevel(Json section, const Json& other, const std::string&) {
  if (!Level(other).CountsMoreThan(Level(section))) return false;
  for (const char* name : membersOfLevel) {
    if (other.Has(name)) section.Set(name, other[name]);
    else section.Remove(name);
  }
  return true;
}
