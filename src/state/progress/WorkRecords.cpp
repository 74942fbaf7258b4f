#include <algorithm>

#include "engine/values/Clock.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/ChallengeResult.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

// --- An exercise

static bool RecordsTopic(ExerciseKind exercise) {
  return exercise == ExerciseNames::newThisWeek || exercise == ExerciseNames::powerUp ||
         exercise == ExerciseNames::learn || exercise.IsAssignment() || exercise.IsWords();
}

// Returns the topic of the first right answer, or else of the first question.
static int TopicOf(const std::vector<QuestionResponse>& responses, const std::vector<Question>& correctAnswers) {
  if (!correctAnswers.empty()) return correctAnswers[0].concept_id;
  const bool hasQuestion = !responses.empty() && responses[0].question;
  return hasQuestion ? responses[0].question->concept_id : 0;
}

// Returns a fraction with two decimal places.
static double Accuracy(int correct, int count) { return correct * 100 / std::max(1, count) / 100.0; }

// "questionIds" only lists the questions that the child has marked as tricky.
static void AddQuestionIds(Json& data, const std::vector<QuestionResponse>& responses) {
  Json trickyIds = Json::List();
  Json allIds = Json::List();
  for (auto& response : responses) {
    const Json id = response.question ? Json(response.question->id) : Json();
    allIds.Add(id);
    if (response.markedTricky && response.question) trickyIds.Add(id);
  }
  data.Set("questionIds", trickyIds);
  data.Set("allQuestionIds", allIds);
}

static void SetSixtySecondChallengeCounts(Json& data, const std::vector<QuestionResponse>& responses,
                                          const std::vector<Question>& correctAnswers) {
  const ChallengeResult result(responses, correctAnswers);
  data.Set("points", result.correct);
  data.Set("accuracy", Accuracy(result.correct, result.answered));
  data.Set("timeSpent", ChallengeResult::seconds);
  data.Set("questionCount", result.answered);
}

static void SetAssessmentDetails(Json& data) {
  const AssessmentData assessment = *CurrentStateManager::GetAssessmentData(/*orNew=*/true);
  data.Set("iteration", assessment.iterationScores.size());
  data.Set("startAge", ToJson(assessment.startAge));
  data.Set("startDate", ToJson(assessment.startDate));
}

Json WorkRecordManager::CreateExerciseData(ExerciseKind exercise, int points,
                                           const std::vector<QuestionResponse>& responses,
                                           const std::vector<Question>& correctAnswers) {
  const int64_t now = Days::Now();
  int timeSpent = 0;
  for (auto& response : responses) timeSpent += response.timeTaken;
  Json data = Json::Object({{"exerciseTypeId", exercise.Id()},
                            {"points", points},
                            {"unixTimestamp", now},
                            {"accuracy", Accuracy(int(correctAnswers.size()), int(responses.size()))},
                            {"timeSpent", timeSpent},
                            {"questionCount", responses.size()}});

  // If the child repeats the exercise straight away, the new run finds this one by its timestamp and replaces it.
  // Challenges are never replaced.
  SceneParameters::exerciseTimestamp = exercise == ExerciseNames::challenge ? -1 : now;

  if (RecordsTopic(exercise)) data.Set("topic", TopicOf(responses, correctAnswers));
  if (exercise == ExerciseNames::challenge) {
    SetSixtySecondChallengeCounts(data, responses, correctAnswers);
  } else if (exercise == ExerciseNames::trickyQuestions) {
    Json correctIds = Json::List();
    for (auto& question : correctAnswers) correctIds.Add(question.id);
    data.Set("questionIds", correctIds);  // for this kind of exercise, those that are no longer tricky
  } else {
    if (exercise == ExerciseNames::assessment) SetAssessmentDetails(data);
    AddQuestionIds(data, responses);
  }
  return data;
}

// --- The totals of a day

struct WorkRecordTotals {
  int count = 0, points = 0, seconds = 0;
  double accuracy = 0;

  void Add(const Json& exercise, bool challenge) {
    ++count;
    points += exercise.Get("points", 0) / (challenge ? ChallengeResult::answersPerStar : 1);
    seconds += exercise.Get("timeSpent", 0);
    accuracy += exercise.Get("accuracy", 0.0);
  }
  void Write(Json& workRecord, const std::string& category) const {
    if (count > 0) workRecord.Set("timesDoneOn" + category, count);
    if (points > 0) workRecord.Set("pointsOn" + category, points);
    if (seconds > 0) workRecord.Set("secondsOn" + category, seconds);
    if (count > 0) workRecord.Set("accuracyOn" + category, float(accuracy / count));
  }
};

Json WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(Json workRecord) {
  std::map<std::string, WorkRecordTotals> totals;
  Json newTopics = Json::List();
  for (auto& exercise : workRecord["exercises"].Items()) {
    const ExerciseKind kind = ExerciseKind::WithId(exercise.Get("exerciseTypeId", 0));
    const bool wasReplaced = exercise.Get("improved", false);
    if (wasReplaced || kind.Category().empty()) continue;
    totals[kind.Category()].Add(exercise, kind == ExerciseNames::challenge);
    if (kind == ExerciseNames::newThisWeek) newTopics.Add(exercise.Get("topic", 0));
  }

  int points = workRecord.Get("pointsOnGames", 0) + workRecord.Get("pointsOnAdmin", 0);
  for (auto& [category, total] : totals) {
    total.Write(workRecord, category);
    points += total.points;
  }
  if (newTopics.Size() > 0) {
    workRecord.Set("newTopics", newTopics);
    workRecord.Set("newTopic", newTopics[newTopics.Size() - 1]);
  }
  workRecord.Set("points", points);
  workRecord.Set("saveTimestamp", Days::Now());
  return workRecord;
}

// --- The list of days

static void SortNewestFirst(std::vector<Json>& workRecords) {
  std::ranges::sort(workRecords, std::greater(), WorkDays::TimeOf);
}

// If the clock is years behind, for example after a flat battery, keeps the later time. With the earlier one, it would
// look like a long absence once the clock is right again.
void WorkRecordManager::SaveLastWorkTime() {
  const int64_t last = CurrentStateManager::GetJsonProperty(StateKeys::lastExerciseCompletedTimestamp);
  CurrentStateManager::SetJsonProperty(StateKeys::lastExerciseCompletedTimestamp, std::max(last, Clock::UnixSeconds()));
}

void WorkRecordManager::FinaliseWorkRecordExercises() {
  auto workRecords = WorkDays::All();
  if (workRecords.empty()) return;
  for (auto& workRecord : workRecords) RemoveReplacedExercises(workRecord);
  SortNewestFirst(workRecords);
  CurrentStateManager::SetJsonProperty(StateKeys::workDuringWeek, workRecords);
}

bool WorkRecordManager::RemoveReplacedExercises(Json workRecord) {
  std::vector<Json> exercises = workRecord["exercises"].Items();
  const size_t replaced = std::erase_if(exercises, [](const Json& each) { return each.Get("improved", false); });
  if (replaced == 0) return false;
  workRecord.Set("exercises", ToJson(exercises));
  return true;
}

std::vector<Json> WorkRecordManager::TrimWorkRecords(std::vector<Json> workRecords) {
  constexpr size_t maxDays = 28;
  const int64_t today = Days::TodayStart();
  const int64_t yesterday = today - Days::length;
  const int64_t firstDay = today - int64_t(maxDays - 1) * Days::length;
  std::erase_if(workRecords, [&](const Json& each) { return WorkDays::TimeOf(each) < firstDay; });
  SortNewestFirst(workRecords);

  // Drop the oldest days, but never the latest work. That may be among them if the clock was set back, because records
  // from the future then come first.
  for (size_t count = workRecords.size(); count > 0 && workRecords.size() > maxDays; --count) {
    const auto oldest = workRecords.begin() + (count - 1);  // of those not looked at yet
    const int64_t day = WorkDays::TimeOf(*oldest);
    const bool isRecent = day == today || day == yesterday;
    if (!isRecent) workRecords.erase(oldest);
  }
  return workRecords;
}

int WorkRecordManager::StarsOfLastSevenDays(const std::vector<Json>& workRecords) {
  constexpr int maxDays = 7;
  const int64_t today = Days::TodayStart();
  const int64_t firstDay = today - (maxDays - 1) * Days::length;
  int stars = 0, days = 0;
  for (auto& workRecord : workRecords) {
    const int64_t day = WorkDays::TimeOf(workRecord);
    const bool isThisWeek = firstDay <= day && day <= today;
    if (!isThisWeek) continue;
    if (days == maxDays) break;  // only if a day is in the list twice
    ++days;
    stars += workRecord.Get("points", 0);
  }
  return stars;
}

Json WorkDays::Of(int64_t dayStart) {
  for (auto& record : All()) {
    if (TimeOf(record) == dayStart) return record;
  }
  return {};
}

std::vector<Json> WorkDays::Store(const Json& record) {
  auto records = All();
  std::erase_if(records, [&](const Json& each) { return TimeOf(each) == TimeOf(record); });
  records.push_back(record);
  records = WorkRecordManager::TrimWorkRecords(std::move(records));
  CurrentStateManager::SetJsonProperty(StateKeys::workDuringWeek, records);
  return records;
}
