#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/values/Numbers.h"
#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"

bool CurrentStateManager::IsAssessmentDone() {
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) {
    return !GetJsonProperty(StateKeys::timesTablesData.In("versioned")).IsNull();
  }
  return GetJsonProperty(StateKeys::assessmentDone);
}

std::optional<AssessmentData> CurrentStateManager::GetAssessmentData(bool defaultValue) {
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
  if (!defaultValue) return {};
  return AssessmentData();
}

static ConceptMistakes ReadMistakes(const Json& stored, bool onlyCounts) {
  ConceptMistakes mistakes;
  if (onlyCounts) {
    mistakes.mistakeCount = stored.As(0);
    mistakes.questionNumber = 16;
  } else {
    mistakes.mistakeCount = stored.Get("mistakeCount", mistakes.mistakeCount);
    mistakes.questionNumber = stored.Get("questionNumber", mistakes.questionNumber);
    mistakes.mistakeIds = StateValues::ReadList<int64_t>(stored["mistakeIds"]);
  }
  mistakes.mistakeCount = std::clamp(mistakes.mistakeCount, -100, 100);
  return mistakes;
}

std::map<int, ConceptMistakes> CurrentStateManager::GetConceptMistakes() {
  std::map<int, ConceptMistakes> mistakes;
  auto members = GetJsonProperty(StateKeys::conceptMistakes).Members();
  // Older documents only hold a mistake count for each concept.
  bool onlyCounts = !members.empty() && members[0].second.GetKind() == Json::Kind::Integer;
  for (auto& [concept_, stored] : members) {
    if (auto id = ParseInt64(concept_)) mistakes[int(*id)] = ReadMistakes(stored, onlyCounts);
  }
  return mistakes;
}

// Returns 0 if the date of birth is unknown.
static int64_t DateOfBirthTimestamp() {
  int64_t seconds = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  constexpr int64_t earliest = ToUnixSeconds(MakeDateTime(1800, 1, 1));
  constexpr int64_t latest = ToUnixSeconds(MakeDateTime(3000, 1, 1));
  return seconds > earliest && seconds < latest ? seconds : 0;
}

int CurrentStateManager::GetActualAge() {
  int64_t seconds = DateOfBirthTimestamp();
  if (seconds == 0) return 0;

  using namespace std::chrono;
  DateTime now = Clock::Local();
  DateTime birth = FromUnixSeconds(seconds) + (now - UtcToDateTime(Clock::Utc()));
  year_month_day today = DateOf(now);
  year_month_day todayThen = year(YearOf(birth)) / today.month() / today.day();
  if (!todayThen.ok()) todayThen = todayThen.year() / February / last;
  return YearOf(now) - YearOf(birth) - (birth > DateTime(local_days(todayThen)) ? 1 : 0);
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
