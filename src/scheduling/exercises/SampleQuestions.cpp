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

// Returns the questions answered in this period. When a new period starts, all questions can be asked again.
static std::vector<int64_t> QuestionsAnsweredThisPeriod() {
  int64_t week = Days::Now() / (7 * Days::length);
  if (week >= CurrentStateManager::GetJsonProperty(StateKeys::sampleQuestionEndWeek)) {
    CurrentStateManager::SetJsonProperty(StateKeys::sampleQuestionsCompleted, Json::List());
  }
  return CurrentStateManager::GetJsonPropertyList(StateKeys::sampleQuestionsCompleted);
}

// Returns the IDs for the highest level that isn't above the child's, or else for the lowest level.
static Json QuestionIdsForLevel(const Json& country, int64_t level) {
  int lowest = 99, highest = 0;
  std::optional<std::string> chosen;
  for (const auto& [key, ids] : country.Members()) {
    if (key == "fallback") continue;
    int value = ParseInt(key, lowest);
    lowest = std::min(lowest, value);
    if (value > level || value < highest) continue;
    highest = value;
    chosen = key;
  }
  return country[chosen.value_or(std::to_string(lowest))];
}

// Returns the IDs of the questions for the child's country and level. There are six or more for each level.
static std::vector<int64_t> SampleQuestionIds() {
  Json document = Util::LoadJson<Json>("SampleQuestions", BuildSettings::Instance->productId);
  Json country = document[CurrentStateManager::GetJsonProperty(StateKeys::countryCode, "eng")];
  if (!country.IsObject()) country = document["eng"];
  if (!country.IsObject()) return {};
  int64_t fallback = ParseInt(country.Get("fallback", ""));
  return StateValues::ReadList<int64_t>(QuestionIdsForLevel(country, StoredSettings::GetNumber(sampleLevel, fallback)));
}

Task<ScheduledExerciseData> SampleQuestions(Learner) {
  int64_t level = StoredSettings::GetNumber(sampleLevel);
  ScheduledExerciseData exercise;
  exercise.title = Format(
      level < 1 ? Terms::exerciseIntroSampleQuestionsTitleEarlyYears() : Terms::exerciseIntroSampleQuestionsTitle(),
      {{"%d", level}, {"%s", SubjectName(BuildSettings::Instance->productId)}});

  std::vector<int64_t> answered = QuestionsAnsweredThisPeriod(), ids = SampleQuestionIds();
  for (int64_t id : Shuffle(ids)) {
    if (exercise.questions.size() == sampleCount) break;
    if (StateValues::Contains(answered, id)) continue;
    if (auto question = co_await QuestionDAO::Instance->GetQuestionFromId(id)) exercise.questions.push_back(*question);
  }
  co_return exercise;
}

}  // namespace ExerciseBuilders
