// The level of two copies: one may come from a later test, the other from more lessons.
#include <tuple>

#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "state/document/KeptMembers.h"
#include "state/document/StateValues.h"

namespace {

// What belongs to a level test, and what counts the lessons after it.
constexpr const char* membersOfLevel[] = {"kelvraAge",
                                          "previousAge",
                                          "assessmentData",
                                          "assessmentDone",
                                          "previousAssessmentChronAge",
                                          "previousAssessmentConfidence",
                                          "forcedReassessment",
                                          "uploadAssessmentToServer",
                                          "currentQuarter",
                                          "appCompletionMessageShown",
                                          "appCompletionIsNews"};

struct Level {
  Json data;                 // of the test
  std::string test;          // its id; none for the first test, for which nobody has asked
  std::string begun;         // when
  Decimal age = 0;           // none while the test is half done
  bool isTakenBack = false;  // a grown-up has asked for a test, and thought better of it
  bool hasAllLessons = false;

  explicit Level(const Json& section) : data(section["assessmentData"]), test(data.Get("uuid", "")) {
    auto ageOf = [&](const char* name) { return StateValues::Read<Decimal>(section[name]).value_or(0); };
    // A clock that was ahead would win for years.
    const std::string date = data.Get("startDate", "");
    if (date < Culture::Neutral().FormatDate(Clock::Local() + std::chrono::days(1))) begun = date;
    age = ageOf("kelvraAge");
    const bool isHalfDone = data.Has("lastIterationDate") && data.Get("lastIterationDate", "").empty();
    isTakenBack = age > 0 && (!data.IsObject() || isHalfDone);
    if (!data.IsObject() && age == 0) age = ageOf("previousAge");  // a test is asked for, but not begun
    hasAllLessons = section.Get("appCompletionMessageShown", false);
  }

  bool HasFinishedTest() const { return data.IsObject() && age > 0 && !isTakenBack; }
  std::pair<Decimal, bool> Reached() const { return {age, hasAllLessons}; }
  bool CountsMoreThan(const Level& other) const {
    if (test == other.test || isTakenBack || other.isTakenBack) return Reached() > other.Reached();
    auto order = [](const Level& level) { return std::tuple(!level.test.empty(), level.begun, level.Reached()); };
    return order(*this) > order(other);
  }
};

void TakeLevel(Json section, const Json& other) {
  for (const char* name : membersOfLevel) {
    if (other.Has(name)) section.Set(name, other[name]);
    else section.Remove(name);
  }
}

}  // namespace

bool MergeRules::LevelThatCounts(Json section, const Json& other, const std::string&) {
  const Level here(section), there(other);
  const bool isTheirs = there.CountsMoreThan(here);
  if (isTheirs) TakeLevel(section, other);
  // From now on, a level whose test is unknown belongs to the other copy's test. Else three devices could each win
  // against the next, and change the level for ever.
  const Level &counts = isTheirs ? there : here, &rest = isTheirs ? here : there;
  if (!counts.isTakenBack || !rest.HasFinishedTest()) return isTheirs;
  section.Set("assessmentData", rest.data);
  return true;
}
