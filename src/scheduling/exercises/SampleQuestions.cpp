#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/storage/StoredSettings.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/StateValues.h"
#include "state/progress/Days.h"

namespace ExerciseBuilders {

constexpr size_t sampleCount = 5;
constexpr const char* sampleLevel = "SampleQuestionsLevel";

// Returns the questions answered in this period. When a new period starts, first clears the list, so that all questions
// can be asked again. Its end is stored when the child has answered them.
static std::vector<int64_t> QuestionsAnsweredThisPeriod() {
  const int64_t week = Days::Now() / (7 * Days::length);
  const bool isPeriodOver = week >= CurrentStateManager::GetJsonProperty(StateKeys::sampleQuestionEndWeek);
  if (isPeriodOver) CurrentStateManager::SetJsonProperty(StateKeys::sampleQuestionsCompleted, Json::List());
  return CurrentStateManager::GetJsonPropertyList(StateKeys::sampleQuestionsCompleted);
}

// Returns the IDs for the highest level that isn't above the child's, or else for the lowest level.
static Json QuestionIdsForLevel(const Json& country, int64_t level) {
  int lowestLevel = 99;  // higher than any level
  int chosenLevel = 0;
  std::optional<std::string> chosenKey;
  for (const auto& [key, ids] : country.Members()) {
    if (key == "fallback") continue;
    const int candidate = ParseInt(key, lowestLevel);
    lowestLevel = std::min(lowestLevel, candidate);
    const bool isBetter = candidate <= level && candidate >= chosenLevel;
    if (!isBetter) continue;
    chosenLevel = candidate;
    chosenKey = key;
  }
  return country[chosenKey.value_or(std::to_string(lowestLevel))];
}

// Returns the IDs of the questions for the child's country and level. There are six or more for each level.
static std::vector<int64_t> SampleQuestionIds() {
  constexpr char defaultCountry[] = "eng";
  const Json document = Util::LoadJson<Json>("SampleQuestions", BuildSettings::Instance->productId);
  Json country = document[CurrentStateManager::GetJsonProperty(StateKeys::countryCode, defaultCountry)];
  if (!country.IsObject()) country = document[defaultCountry];
  if (!country.IsObject()) return {};

  const int64_t fallbackLevel = ParseInt(country.Get("fallback", ""));
  const int64_t level = StoredSettings::GetNumber(sampleLevel, fallbackLevel);
  return StateValues::ReadList<int64_t>(QuestionIdsForLevel(country, level));
}

Task<ScheduledExerciseData> SampleQuestions(Learner) {
  const int64_t level = StoredSettings::GetNumber(sampleLevel);  // 0 if none was chosen, whatever the questions' level
  const std::string title =
      level < 1 ? Terms::exerciseIntroSampleQuestionsTitleEarlyYears() : Terms::exerciseIntroSampleQuestionsTitle();
  ScheduledExerciseData exercise;
  exercise.title = Format(title, {{"%d", level}, {"%s", SubjectName(BuildSettings::Instance->productId)}});

  const std::vector<int64_t> answeredIds = QuestionsAnsweredThisPeriod();
  std::vector<int64_t> ids = SampleQuestionIds();
  Shuffle(ids);
  for (int64_t id : ids) {
    if (exercise.questions.size() == sampleCount) break;
    if (StateValues::Contains(answeredIds, id)) continue;
    const auto question = co_await QuestionDAO::Instance->GetQuestionFromId(id);
    if (question) exercise.questions.push_back(*question);
  }
  co_return exercise;
}

}  // namespace ExerciseBuilders
