// Decides which copy's level counts: one may come from a later test, the other from more lessons.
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
  bool isTestUnfinished;
  bool isTestRequested;    // false for the first test
  std::string latestTest;  // its ID; this test may be unfinished
  size_t finishedRounds;   // of the latest test

  explicit Level(const Json& section) {
    auto ageOf = [&](const char* name) { return StateValues::Read<Decimal>(section[name]).value_or(0); };
    isTestUnfinished = ageOf("kelvraAge") == 0;
    isTestRequested = section.Get("forcedReassessment", false);
    latestTest = section["assessmentData"].Get("uuid", "");
    finishedRounds = section["assessmentData"]["iterationScores"].Size();
    age = ageOf(isTestUnfinished ? "previousAge" : "kelvraAge");
    const Json data = section[isTestUnfinished ? "previousAssessmentData" : "assessmentData"];
    test = data.Get("uuid", "");
    begun = DateUnlessInFuture(data.Get("startDate", ""));
    hasAllLessons = section.Get("appCompletionMessageShown", false);
  }

  // A later test beats an earlier one, whatever its result. After the same test, the copy with more lessons counts.
  bool CountsMoreThan(const Level& other) const {
    if (test != other.test) {
      const bool isFirstTest = test.empty();
      const bool isOthersFirstTest = other.test.empty();
      if (isFirstTest != isOthersFirstTest) return isOthersFirstTest;
      if (begun != other.begun) return begun > other.begun;
    }
    if (age != other.age) return age > other.age;
    if (hasAllLessons != other.hasAllLessons) return hasAllLessons;
    // If both are in the middle of the same test, the child goes on where more of it is done. A copy without an ID may
    // not have begun the test yet.
    const bool isOtherTest = !latestTest.empty() && !other.latestTest.empty() && latestTest != other.latestTest;
    // After a long absence, a requested test replaces a half-done first one.
    const bool isReplaced = latestTest.empty() && !isTestRequested && other.isTestRequested;
    const bool canContinue = isTestUnfinished && other.isTestUnfinished && !isOtherTest && !isReplaced;
    return canContinue && finishedRounds > other.finishedRounds;
  }

 private:
  // Ignores a date from a clock that was ahead, because it could make this test win for years.
  static std::string DateUnlessInFuture(const std::string& date) {
    const std::string tomorrow = Culture::Invariant().FormatDate(Clock::Local() + std::chrono::days(1));
    return date < tomorrow ? date : "";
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
