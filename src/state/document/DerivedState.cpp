#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/values/Numbers.h"
#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"

bool CurrentStateManager::IsAssessmentDone() {
  // In the tables app, rating the tables takes the place of the assessment.
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) {
    return !GetJsonProperty(StateKeys::timesTablesData.In(productSection)).IsNull();
  }
  return GetJsonProperty(StateKeys::assessmentDone);
}

std::optional<AssessmentData> CurrentStateManager::GetAssessmentData(bool orNew) {
  Json stored = GetJsonProperty(StateKeys::assessmentData);
  try {
    if (stored.IsObject()) {
      auto data = FromJson<AssessmentData>(stored);
      // In older documents, a missing value means 0, not the default for a new placement.
      if (!stored.Has("confidence")) data.confidence = 0;
      if (!stored.Has("searchDirection")) data.searchDirection = 0;
      return data;
    }
  } catch (const JsonError& error) {
    Log::Error("The placement can't be read: {}", error.what());
  }
  if (!orNew) return {};
  return AssessmentData();
}

static ConceptMistakes ReadMistakes(const Json& stored, bool onlyCounts) {
  ConceptMistakes mistakes;
  if (onlyCounts) {
    mistakes.mistakeCount = stored.As(0);
    mistakes.questionNumber = ConceptMistakes::firstNumberToPractise;
  } else {
    mistakes.mistakeCount = stored.Get("mistakeCount", mistakes.mistakeCount);
    mistakes.questionNumber = stored.Get("questionNumber", mistakes.questionNumber);
    mistakes.mistakeIds = StateValues::ReadList<int64_t>(stored["mistakeIds"]);
  }
  constexpr int maxCount = 100;  // in both directions, because right answers lower the count, even below 0
  mistakes.mistakeCount = std::clamp(mistakes.mistakeCount, -maxCount, maxCount);
  return mistakes;
}

std::map<int, ConceptMistakes> CurrentStateManager::GetConceptMistakes() {
  std::map<int, ConceptMistakes> mistakes;
  const auto members = GetJsonProperty(StateKeys::conceptMistakes).Members();
  // Older documents only hold a mistake count for each concept.
  const bool onlyCounts = !members.empty() && members[0].second.GetKind() == Json::Kind::Integer;
  for (auto& [name, stored] : members) {
    const std::optional<int64_t> conceptId = ParseInt64(name);
    if (conceptId) mistakes[int(*conceptId)] = ReadMistakes(stored, onlyCounts);
  }
  return mistakes;
}

// Returns 0 if the date of birth is unknown or can't be right.
static int64_t DateOfBirthTimestamp() {
  constexpr int64_t earliest = ToUnixSeconds(MakeDateTime(1800, 1, 1));
  constexpr int64_t latest = ToUnixSeconds(MakeDateTime(3000, 1, 1));
  const int64_t seconds = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  const bool isPossible = earliest < seconds && seconds < latest;
  return isPossible ? seconds : 0;
}

static int CompletedYears(DateTime birth, DateTime now) {
  using namespace std::chrono;
  // Move today's date to the year of birth. If it's before the birth there, this year's birthday is still to come.
  const year_month_day today = DateOf(now);
  year_month_day todayInYearOfBirth = year(YearOf(birth)) / today.month() / today.day();
  const bool isLeapDay = !todayInYearOfBirth.ok();  // and the year of birth had none
  if (isLeapDay) todayInYearOfBirth = todayInYearOfBirth.year() / February / last;

  const int years = YearOf(now) - YearOf(birth);
  const bool isBeforeBirthday = birth > DateTime(local_days(todayInYearOfBirth));
  return isBeforeBirthday ? years - 1 : years;
}

// Unlike GetDateOfBirthString, this takes the date of birth as midnight UTC. So in time zones ahead of UTC, children
// only get older on the day after their birthday.
int CurrentStateManager::GetActualAge() {
  const int64_t seconds = DateOfBirthTimestamp();
  if (seconds == 0) return 0;

  const DateTime now = Clock::Local();
  const auto offsetFromUtc = now - UtcToDateTime(Clock::Utc());
  return CompletedYears(FromUnixSeconds(seconds) + offsetFromUtc, now);
}

bool CurrentStateManager::IsInEarlyYears() {
  constexpr int minAgeForExplosion = 7;
  return GetActualAge() < minAgeForExplosion;
}

std::optional<std::string> CurrentStateManager::GetDateOfBirthString(std::string_view format) {
  int64_t seconds = DateOfBirthTimestamp();
  if (seconds == 0) return {};
  // The seconds stand for a date, not a point in time. Converting them to local time could give the day before.
  return Culture::Invariant().FormatDate(FromUnixSeconds(seconds), format);
}

std::string CurrentStateManager::GetTestGroup() {
  SetJsonProperty("testGroup", Constants::testGroupB, "universal");
  return Constants::testGroupB;
}
