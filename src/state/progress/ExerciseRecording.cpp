#include <algorithm>
#include <optional>

#include "core/BuildSettings.h"
#include "engine/values/Log.h"
#include "network/AnalyticsManager.h"
#include "state/ExerciseNames.h"
#include "state/StateConnections.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/ChallengeResult.h"
#include "state/progress/MistakeMemory.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

namespace {

using State = CurrentStateManager;

struct EarlierRun {
  Json day;  // the day's record, which lists the exercise
  Json exercise;
};

// Returns the run that the finished exercise replaces, or nullopt if the child did it for the first time.
std::optional<EarlierRun> FindReplacedRun() {
  const bool isFirstRun = SceneParameters::exerciseTimestamp == -1;
  if (isFirstRun) return std::nullopt;
  for (auto& day : WorkDays::All()) {
    for (auto& exercise : day["exercises"].Items()) {
      if (WorkDays::TimeOf(exercise) == SceneParameters::exerciseTimestamp) return EarlierRun{day, exercise};
    }
  }
  return std::nullopt;
}

// Returns a copy of the day's record, or an empty one before the day's first exercise.
Json RecordOf(int64_t day) {
  const Json record = WorkDays::Of(day);
  return record.IsNull() ? Json::Object() : record;
}

// A finished exercise while it is being recorded.
struct FinishedExercise {
  ExerciseKind exercise;
  int points = 0;
  std::vector<QuestionResponse> responses;
  std::vector<Question> correctAnswers;
  int topic = 0;

  // Passed on by the scene in which the child did the exercise.
  bool isYesterdaysWork = SceneParameters::isYesterdaysWork;

  int64_t day = Days::TodayStart() - (isYesterdaysWork ? Days::length : 0);
  Json record = RecordOf(day);  // a copy until it is stored

  // The earlier run that this one replaces. Null and empty for a first run.
  Json replaced = {};
  std::vector<QuestionResponse> replacedResponses = {};

  std::vector<std::string> badges = {};  // tags of the badges that may have progressed

  bool IsFirstRun() const { return replaced.IsNull(); }
  bool IsPerfect() const {
    if (exercise != ExerciseNames::challenge) return correctAnswers.size() >= responses.size();
    const ChallengeResult result(responses, correctAnswers);
    return result.answered > 0 && result.correct == result.answered;
  }
  int NewStars() const { return points - replaced.Get("points", 0); }
  int TimeTaken() const {
    if (exercise == ExerciseNames::challenge) return ChallengeResult::seconds;
    int seconds = 0;
    for (auto& response : responses) seconds += response.timeTaken;
    return seconds;
  }
  // This run counts for the same day as the earlier one, even if that was finished before midnight.
  void Replace(const EarlierRun& earlierRun) {
    day = WorkDays::TimeOf(earlierRun.day);
    isYesterdaysWork = day < Days::TodayStart();
    record = earlierRun.day;
    replaced = earlierRun.exercise;
    replacedResponses = SceneParameters::preImprovingScoreQuestionResponses;
  }
};

// --- Counters and lists

void IncrementProperty(std::string_view property) {
  const int count = State::GetJsonProperty(property, productSection, 0) + 1;
  State::SetJsonProperty(property, count, productSection);
}

// Children practise their spelling words in four quarters. After that, only the test is left.
void AdvanceQuarter(StateKey<int> currentQuarter) {
  constexpr int firstQuarter = 1, onlyTestLeft = 5;
  const StateKey<int> key = currentQuarter.In("spell");
  const int nextQuarter = State::GetJsonProperty(key, firstQuarter) + 1;
  State::SetJsonProperty(key, std::min(nextQuarter, onlyTestLeft));
}

// Returns the new count.
int IncrementTypeCount(std::string_view property, ExerciseKind exercise) {
  Json counts = State::GetJsonProperty(property, productSection, Json::Object());
  const std::string id = std::to_string(exercise.Id());
  const int count = counts.Get(id, 0) + 1;
  counts.Set(id, count);
  State::SetJsonProperty(property, counts, productSection);
  return count;
}

void AddTopic(Json record, std::string_view property, int topic) {
  Json topics = record[property].IsList() ? record[property] : Json::List();
  topics.Add(topic);
  record.Set(property, topics);
}

std::vector<int64_t> EasyQuestionIds(const std::vector<QuestionResponse>& responses) {
  std::vector<int64_t> ids;
  for (auto& response : responses) {
    if (response.question && response.IsCorrectOnFirstAttempt()) ids.push_back(response.question->id);
  }
  return ids;
}

void UpdateTrickyQuestions(const FinishedExercise& done) {
  const std::vector<int64_t> easyIds = EasyQuestionIds(done.responses);
  auto trickyIds = State::GetJsonPropertyList(StateKeys::trickyQuestions);
  std::erase_if(trickyIds, [&](int64_t id) { return StateValues::Contains(easyIds, id); });
  State::SetJsonProperty(StateKeys::trickyQuestions, trickyIds);
}

void UpdateAnsweredQuestions(const FinishedExercise& done) {
  const std::vector<int64_t> countedIds = EasyQuestionIds(done.replacedResponses);
  auto answeredIds = State::GetJsonPropertyList(StateKeys::questionAnsweredArray);
  for (auto& question : done.correctAnswers) {
    if (!StateValues::Contains(countedIds, question.id)) answeredIds.push_back(question.id);
  }
  State::SetJsonProperty(StateKeys::questionAnsweredArray, answeredIds);
}

// --- What a first run counts towards

void CountExercise(FinishedExercise& done) {
  static const std::map<ExerciseKind, std::string> perfectBadges = {
      {ExerciseNames::xADay, "OLYMPICGOLDADAY"},          {ExerciseNames::newThisWeek, "OLYMPICGOLDNEWTHISWEEK"},
      {ExerciseNames::revise, "OLYMPICGOLDREVISE"},       {ExerciseNames::words, "OLYMPICGOLDNEWWORDS"},
      {ExerciseNames::wordsTest, "OLYMPICGOLDNEWWORDS"},  {ExerciseNames::learn, "OLYMPICGOLDLEARN"},
      {ExerciseNames::challenge, "OLYMPICGOLDCHALLENGE"}, {ExerciseNames::powerUp, "OLYMPICGOLDPOWERUP"},
  };
  const int timesCompleted = IncrementTypeCount("exercisesCompletedByTypeId", done.exercise);
  if (done.exercise == ExerciseNames::sampleQuestions) {
    AnalyticsManager::LogEvent("sample_questions_completed", "attempt number", std::to_string(timesCompleted));
  }

  if (!done.IsPerfect()) return;
  IncrementTypeCount("exercisesCompletedPerfectlyByTypeId", done.exercise);
  const auto badge = perfectBadges.find(done.exercise);
  if (badge != perfectBadges.end()) done.badges.push_back(badge->second);
}

void RecordAssignment(FinishedExercise& done) {
  done.record.Set("addedExtraTopic", done.topic);
  AddTopic(done.record, "addedExtraTopics", done.topic);
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return;
  if (done.exercise.IsTest()) {
    State::SetJsonProperty(StateKeys::currentQuarterAddedExtras.In("spell"), 1);
    State::SetJsonProperty(StateKeys::currentAddedExtraId.In("spell"), 0);
  } else if (done.exercise != ExerciseNames::addedExtraQuestionOnly) {
    // A question-only assignment isn't split into quarters, so it mustn't change this number, which may belong to
    // another assignment that is half done.
    AdvanceQuarter(StateKeys::currentQuarterAddedExtras);
  }
}

// The day's record gets this topic from CalculateWorkRecordPropertiesFromExercises.
void RecordNewThisWeek(FinishedExercise& done) {
  State::SetJsonProperty("xADayCountBeforeNTW", 0, productSection);
  done.badges.push_back("MOVEXADAY");
  done.badges.push_back("NEWTHISWEEKSCOMPLETED");
}

void RecordPowerUp(FinishedExercise& done) {
  constexpr size_t maxRemembered = 3;
  done.record.Set("powerUpTopic", done.topic);
  AddTopic(done.record, "powerUpTopics", done.topic);

  auto completed = State::GetJsonPropertyList(StateKeys::powerUpsCompleted);
  if (!StateValues::Contains(completed, done.topic)) completed.push_back(done.topic);
  if (completed.size() > maxRemembered) completed.erase(completed.begin(), completed.end() - maxRemembered);
  State::SetJsonProperty(StateKeys::powerUpsCompleted, completed);
  State::SetJsonProperty("xADayCountBeforePU", 0, productSection);
  done.badges.push_back("POWERUPSCOMPLETED");
}

void RecordWords(FinishedExercise& done) {
  if (!done.exercise.IsTest()) return AdvanceQuarter(StateKeys::currentQuarter);
  AddTopic(done.record, "testsPassedWords", done.topic);
  State::SetJsonProperty(StateKeys::currentQuarter.In("spell"), 1);
  State::SetJsonProperty(StateKeys::revisedTimes, 0);
  done.badges.push_back("NEWWORDSCOMPLETED");
}

void RecordSampleQuestions(const FinishedExercise& done) {
  constexpr int64_t week = 7 * Days::length;
  auto completedIds = State::GetJsonPropertyList(StateKeys::sampleQuestionsCompleted);
  for (auto& response : done.responses) {
    if (response.question) completedIds.push_back(response.question->id);
  }
  State::SetJsonProperty(StateKeys::sampleQuestionsCompleted, completedIds);
  const int64_t nextWeek = (Days::TodayStart() + week) / week;
  State::SetJsonProperty(StateKeys::sampleQuestionEndWeek, nextWeek);
}

void RecordByKind(FinishedExercise& done) {
  const ExerciseKind exercise = done.exercise;
  if (exercise.IsAssignment()) return RecordAssignment(done);
  if (exercise == ExerciseNames::newThisWeek) return RecordNewThisWeek(done);
  if (exercise == ExerciseNames::powerUp) return RecordPowerUp(done);
  if (exercise.IsWords()) return RecordWords(done);
  if (exercise == ExerciseNames::sampleQuestions) return RecordSampleQuestions(done);
  if (exercise == ExerciseNames::assessment) {
    done.record.Set("iterationOfAssessment", State::GetAssessmentData(/*orNew=*/true)->iterationScores.size());
  } else if (exercise == ExerciseNames::xADay) {
    IncrementProperty("xADayCountBeforeNTW");
    IncrementProperty("xADayCountBeforePU");
  } else if (exercise == ExerciseNames::revise) {
    IncrementProperty("revisedTimes");
  } else if (exercise == "lessonIndex") {
    AddTopic(done.record, "lessonsCompletedFromLessonIndex", done.topic);
  }
}

// In spelling, an assignment ends with a test, unless it only consists of questions.
bool CompletesAssignment(const FinishedExercise& done) {
  if (!done.IsFirstRun() || !done.exercise.IsAssignment()) return false;
  const bool endsWithTest =
      BuildSettings::IsCurrentProduct(Constants::SPELL) && done.exercise != ExerciseNames::addedExtraQuestionOnly;
  return !endsWithTest || done.exercise.IsTest();
}

bool FinishesLesson(const FinishedExercise& done) {
  const bool endsLesson = done.exercise == ExerciseNames::newThisWeek || done.exercise == ExerciseNames::wordsTest;
  return done.IsFirstRun() && endsLesson;
}

// --- The day's record

// Marks the earlier run that this one replaces. Returns the time of that run, and of any runs that it had replaced.
std::vector<int64_t> MarkReplacedRun(std::vector<Json>& exercises, const FinishedExercise& done) {
  // Nobody finds this run by its time any more. It isn't -1, because SceneParameters uses that for a first run.
  constexpr int noTime = -2;
  std::vector<int64_t> replacedTimes;
  if (done.IsFirstRun()) return replacedTimes;
  for (Json& exercise : exercises) {
    if (WorkDays::TimeOf(exercise) != WorkDays::TimeOf(done.replaced)) continue;
    replacedTimes = StateValues::ReadList<int64_t>(exercise[WorkDays::replacedTimes]);
    replacedTimes.push_back(WorkDays::TimeOf(exercise));
    exercise.Set("improved", true);
    exercise.Set("unixTimestamp", noTime);
  }
  return replacedTimes;
}

void AddToDay(FinishedExercise& done) {
  std::vector<Json> exercises = done.record["exercises"].Items();
  const std::vector<int64_t> replacedTimes = MarkReplacedRun(exercises, done);
  Json newExercise =
      WorkRecordManager::CreateExerciseData(done.exercise, done.points, done.responses, done.correctAnswers);
  if (!replacedTimes.empty()) newExercise.Set(WorkDays::replacedTimes, ToJson(replacedTimes));
  exercises.push_back(newExercise);
  done.record.Set("exercises", ToJson(exercises));

  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(done.record);
  done.record.Set("unixTimestamp", done.day);
  done.record.Set("date", WorkDays::DateText(done.day));
  done.record.Set("kelvraAgeToday", State::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge, "0"));
}

void UpdateRecords(const FinishedExercise& done, const std::vector<Json>& days) {
  const int starsToday = done.record.Get("points", 0);
  const int starsThisWeek = WorkRecordManager::StarsOfLastSevenDays(days);
  RecordManager::UpdateRecord("maxStarsInADay", starsToday, /*alwaysUpdate=*/false, productSection);
  RecordManager::UpdateRecord("maxStarsInAWeek", starsThisWeek, /*alwaysUpdate=*/false, productSection);

  const int seconds = done.TimeTaken();
  const bool countsForSpeed = seconds >= 1 && done.exercise != ExerciseNames::assessment;
  if (countsForSpeed) RecordManager::UpdateRecord("fastestExercise", seconds, /*alwaysUpdate=*/false, productSection);
}

void AddNewStars(const FinishedExercise& done) {
  const bool isFirstExercise = State::GetJsonProperty(StateKeys::totalStarsEarned) == 0;
  if (isFirstExercise) AnalyticsManager::LogEvent("first_exercise_completed");
  State::AddStars(done.NewStars());
}

// Decides again whether the exercise makes up for a missed day, because it may have begun before midnight.
void UpdateIsYesterdaysWork() {
  // If the flag is already set, it stays, so that a repeat run counts for the same day as the first.
  const bool hasMissedYesterday = StreakManager::IsYesterdaysWork();
  if (hasMissedYesterday) SceneParameters::isYesterdaysWork = true;
  // By now, two days may be missing, which can't be made up for.
  const bool isTooLate = StreakManager::GetDaysSinceLastWork() > 2;
  if (isTooLate) SceneParameters::isYesterdaysWork = false;
}

void UpdateQuestionLists(const FinishedExercise& done) {
  const bool isCounted = !done.exercise.IsCustom() && done.exercise != ExerciseNames::challenge &&
                         done.exercise != ExerciseNames::sampleQuestions;
  if (!isCounted) return;
  UpdateTrickyQuestions(done);
  UpdateAnsweredQuestions(done);
}

void StoreDay(FinishedExercise& done) {
  done.record.Set("streakToday", StreakManager::GetCurrentStreak());
  const std::vector<Json> days = WorkDays::Store(done.record);
  UpdateRecords(done, days);
}

// Updates the badges, and waits for the other tasks. The exercise has been recorded by now, so errors aren't passed on:
// the caller still has to save the progress.
Task<void> FinishRecording(std::vector<std::string> badges, std::vector<Task<void>> otherTasks) {
  try {
    for (auto& badge : badges) co_await AppHooks::UpdateBadgeProgress(badge);
    for (auto& task : otherTasks) co_await task;
  } catch (const std::exception& error) {
    Log::Error("Something failed after an exercise was recorded: {}", error.what());
  }
}

}  // namespace

// Stores everything before it waits for badges or the backend, because the app may be closed at any moment. The tasks
// that it awaits before that only wait for the database.
Task<void> WorkRecordManager::RecordExerciseInWorkRecords(ExerciseKind exercise, int points,
                                                          std::vector<QuestionResponse> responses,
                                                          std::vector<Question> correctAnswers, int topic) {
  if (responses.empty() || State::currentState.IsNull()) co_return;
  UpdateIsYesterdaysWork();
  FinishedExercise done{exercise, points, responses, correctAnswers, topic};
  const std::optional<EarlierRun> replacedRun = FindReplacedRun();
  if (replacedRun) done.Replace(*replacedRun);

  UpdateQuestionLists(done);
  if (done.IsFirstRun()) {  // repeating an exercise doesn't count again
    CountExercise(done);
    RecordByKind(done);
  }

  std::vector<Task<void>> stillRunning;  // have stored everything, and only wait for badges or the backend
  const bool completesAssignment = CompletesAssignment(done);
  if (completesAssignment) stillRunning.push_back(RemoveAddedExtras());
  if (FinishesLesson(done)) co_await AdvanceKelvraAge();  // before AddToDay records the new age
  if (exercise == ExerciseNames::challenge) UpdateChallengeData(responses, correctAnswers, done.IsFirstRun());
  if (exercise == ExerciseNames::learn) {
    stillRunning.push_back(UpdateTimesTablesLearnData(done.NewStars(), responses, correctAnswers));
  }

  AddToDay(done);
  stillRunning.push_back(StreakManager::UpdateStreak(done.isYesterdaysWork));
  StoreDay(done);

  if (MistakeMemory::RemembersMistakesOf(exercise)) {
    co_await MistakeMemory::Update(exercise, responses, done.replacedResponses);
  }
  AddNewStars(done);
  // The assignment is already marked as completed, so save the child's progress now instead of waiting for the backend.
  if (completesAssignment) UserManager::SaveStudentOnDevice();

  done.badges.push_back("CLEARTRICKYQUESTIONS");
  co_await FinishRecording(std::move(done.badges), std::move(stillRunning));
}
