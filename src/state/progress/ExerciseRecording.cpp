#include <algorithm>

#include "core/BuildSettings.h"
#include "engine/values/Log.h"
#include "network/AnalyticsManager.h"
#include "state/ExerciseNames.h"
#include "state/StateConnections.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/MistakeMemory.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

namespace {

using State = CurrentStateManager;

// A finished exercise while it is being recorded.
struct FinishedExercise {
  ExerciseKind exercise;
  int points = 0;
  std::vector<QuestionResponse> responses;
  std::vector<Question> correctAnswers;
  int topic = 0;

  // Passed on by the scene in which the child did the exercise
  bool isYesterdaysWork = SceneParameters::isYesterdaysWork;
  std::vector<QuestionResponse> earlierResponses = SceneParameters::preImprovingScoreQuestionResponses;

  int64_t day = Days::TodayStart() - (isYesterdaysWork ? Days::length : 0);
  Json record = WorkDays::Of(day);  // that day's record; a copy until it is stored
  Json replaced = {};               // the earlier run that this one replaces; null for a first run

  bool IsFirstRun() const { return replaced.IsNull(); }
  bool IsPerfect() const {
    if (exercise != ExerciseNames::challenge) return correctAnswers.size() >= responses.size();
    // The 60-second challenge doesn't pass individual answers. For each of the twelve tables, it passes the number of
    // answers as a question number.
    int answered = 0, correct = 0;
    for (auto& response : responses) answered += response.question ? response.question->question_number : 0;
    for (auto& question : correctAnswers) correct += question.question_number;
    return answered > 0 && correct == answered;
  }
  int NewStars() const { return points - replaced.Get("points", 0); }
  int TimeTaken() const {
    int seconds = 0;
    for (auto& response : responses) seconds += response.timeTaken;
    return exercise == ExerciseNames::challenge ? 60 : seconds;
  }
  // Finds the earlier run that this one replaces. If that was finished before midnight, this run counts for the same
  // day.
  void FindReplacedExercise() {
    if (record.IsNull()) record = Json::Object();
    if (SceneParameters::exerciseTimestamp == -1) return;
    for (auto& each : WorkDays::All()) {
      for (auto& earlier : each["exercises"].Items()) {
        if (WorkDays::TimeOf(earlier) != SceneParameters::exerciseTimestamp) continue;
        day = WorkDays::TimeOf(each);
        isYesterdaysWork = day < Days::TodayStart();
        record = each;
        replaced = earlier;
        return;
      }
    }
  }
};

// --- Counters and lists

void IncrementProperty(std::string_view property, int most = INT_MAX, int initialValue = 0,
                       StateSection section = "versioned") {
  State::SetJsonProperty(property, std::min(most, State::GetJsonProperty(property, section, initialValue) + 1),
                         section);
}

int IncrementTypeCount(std::string_view property, ExerciseKind exercise) {
  Json counts = State::GetJsonProperty(property, "versioned", Json::Object());
  std::string id = std::to_string(exercise.Id());
  int count = counts.Get(id, 0) + 1;
  counts.Set(id, count);
  State::SetJsonProperty(property, counts, "versioned");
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
  auto easy = EasyQuestionIds(done.responses);
  auto tricky = State::GetJsonPropertyList(StateKeys::trickyQuestions);
  std::erase_if(tricky, [&](int64_t id) { return StateValues::Contains(easy, id); });
  State::SetJsonProperty(StateKeys::trickyQuestions, tricky);
}

void UpdateAnsweredQuestions(const FinishedExercise& done) {
  std::vector<int64_t> known;  // already counted in the earlier run
  if (!done.IsFirstRun()) known = EasyQuestionIds(done.earlierResponses);
  auto answered = State::GetJsonPropertyList(StateKeys::questionAnsweredArray);
  for (auto& question : done.correctAnswers) {
    if (!StateValues::Contains(known, question.id)) answered.push_back(question.id);
  }
  State::SetJsonProperty(StateKeys::questionAnsweredArray, answered);
}

// --- What a first run counts towards. Each function returns the badge families that may have progressed.

using Badges = std::vector<std::string>;

Badges RecordFirstRun(const FinishedExercise& done) {
  static const std::map<ExerciseKind, std::string> perfectBadges = {
      {ExerciseNames::xADay, "OLYMPICGOLDADAY"},          {ExerciseNames::newThisWeek, "OLYMPICGOLDNEWTHISWEEK"},
      {ExerciseNames::revise, "OLYMPICGOLDREVISE"},       {ExerciseNames::words, "OLYMPICGOLDNEWWORDS"},
      {ExerciseNames::wordsTest, "OLYMPICGOLDNEWWORDS"},  {ExerciseNames::learn, "OLYMPICGOLDLEARN"},
      {ExerciseNames::challenge, "OLYMPICGOLDCHALLENGE"}, {ExerciseNames::powerUp, "OLYMPICGOLDPOWERUP"},
  };
  int times = IncrementTypeCount("exercisesCompletedByTypeId", done.exercise);
  if (done.exercise == ExerciseNames::sampleQuestions) {
    AnalyticsManager::LogEvent("sample_questions_completed", "attempt number", std::to_string(times));
  }
  if (!done.IsPerfect()) return {};
  IncrementTypeCount("exercisesCompletedPerfectlyByTypeId", done.exercise);
  auto badge = perfectBadges.find(done.exercise);
  return badge == perfectBadges.end() ? Badges() : Badges{badge->second};
}

Badges RecordAssignment(FinishedExercise& done) {
  done.record.Set("addedExtraTopic", done.topic);
  AddTopic(done.record, "addedExtraTopics", done.topic);
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return {};
  if (done.exercise.IsTest()) {
    State::SetJsonProperty(StateKeys::currentQuarterAddedExtras.In("spell"), 1);
    State::SetJsonProperty(StateKeys::currentAddedExtraId.In("spell"), 0);
  } else if (done.exercise != ExerciseNames::addedExtraQuestionOnly) {
    // A question-only assignment isn't split into quarters, so it mustn't change this number, which may belong to
    // another assignment that is half done.
    IncrementProperty("currentQuarterAddedExtras", 5, 1, "spell");
  }
  return {};
}

Badges RecordNewThisWeek(FinishedExercise& done) {
  done.record.Set("newTopic", done.topic);
  AddTopic(done.record, "newTopics", done.topic);
  State::SetJsonProperty("xADayCountBeforeNTW", 0, "versioned");
  return {"MOVEXADAY", "NEWTHISWEEKSCOMPLETED"};
}

Badges RecordPowerUp(FinishedExercise& done) {
  done.record.Set("powerUpTopic", done.topic);
  AddTopic(done.record, "powerUpTopics", done.topic);
  auto completed = State::GetJsonPropertyList(StateKeys::powerUpsCompleted);
  if (!StateValues::Contains(completed, done.topic)) completed.push_back(done.topic);
  if (completed.size() > 3) completed.erase(completed.begin(), completed.end() - 3);
  State::SetJsonProperty(StateKeys::powerUpsCompleted, completed);
  State::SetJsonProperty("xADayCountBeforePU", 0, "versioned");
  return {"POWERUPSCOMPLETED"};
}

Badges RecordWords(FinishedExercise& done) {
  if (!done.exercise.IsTest()) {
    IncrementProperty("currentQuarter", 5, 1, "spell");
    return {};
  }
  AddTopic(done.record, "testsPassedWords", done.topic);
  State::SetJsonProperty(StateKeys::currentQuarter.In("spell"), 1);
  State::SetJsonProperty(StateKeys::revisedTimes, 0);
  return {"NEWWORDSCOMPLETED"};
}

Badges RecordSampleQuestions(const FinishedExercise& done) {
  constexpr int64_t week = 7 * Days::length;
  auto completed = State::GetJsonPropertyList(StateKeys::sampleQuestionsCompleted);
  for (auto& response : done.responses) {
    if (response.question) completed.push_back(response.question->id);
  }
  State::SetJsonProperty(StateKeys::sampleQuestionsCompleted, completed);
  State::SetJsonProperty(StateKeys::sampleQuestionEndWeek, (Days::TodayStart() + week) / week);
  return {};
}

Badges RecordByKind(FinishedExercise& done) {
  const ExerciseKind exercise = done.exercise;
  if (exercise.IsAssignment()) return RecordAssignment(done);
  if (exercise == ExerciseNames::newThisWeek) return RecordNewThisWeek(done);
  if (exercise == ExerciseNames::powerUp) return RecordPowerUp(done);
  if (exercise.IsWords()) return RecordWords(done);
  if (exercise == ExerciseNames::sampleQuestions) return RecordSampleQuestions(done);
  if (exercise == ExerciseNames::assessment) {
    done.record.Set("iterationOfAssessment", State::GetAssessmentData(true)->iterationScores.size());
  } else if (exercise == ExerciseNames::xADay) {
    IncrementProperty("xADayCountBeforeNTW");
    IncrementProperty("xADayCountBeforePU");
  } else if (exercise == ExerciseNames::revise) {
    IncrementProperty("revisedTimes");
  } else if (exercise == "lessonIndex") {
    AddTopic(done.record, "lessonsCompletedFromLessonIndex", done.topic);
  }
  return {};
}

// In spelling, an assignment ends with a test, unless it only consists of questions.
bool CompletesAssignment(ExerciseKind exercise) {
  bool endsWithTest =
      BuildSettings::IsCurrentProduct(Constants::SPELL) && exercise != ExerciseNames::addedExtraQuestionOnly;
  return exercise.IsAssignment() && (!endsWithTest || exercise.IsTest());
}

// --- The day's record

void AddToDay(FinishedExercise& done) {
  auto exercises = done.record["exercises"].Items();
  std::vector<int64_t> replaced;
  for (auto& exercise : exercises) {
    if (done.IsFirstRun() || WorkDays::TimeOf(exercise) != WorkDays::TimeOf(done.replaced)) continue;
    replaced = StateValues::ReadList<int64_t>(exercise[WorkDays::replacedTimes]);
    replaced.push_back(WorkDays::TimeOf(exercise));
    exercise.Set("improved", true);
    exercise.Set("unixTimestamp", -2);
  }
  Json made = WorkRecordManager::CreateExerciseData(done.exercise, done.points, done.responses, done.correctAnswers);
  if (!replaced.empty()) made.Set(WorkDays::replacedTimes, ToJson(replaced));
  exercises.push_back(made);
  done.record.Set("exercises", ToJson(exercises));

  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(done.record);
  done.record.Set("unixTimestamp", done.day);
  done.record.Set("date", WorkDays::DateText(done.day));
  done.record.Set("kelvraAgeToday", State::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge, "0"));
}

void UpdateRecords(const FinishedExercise& done, const std::vector<Json>& days) {
  RecordManager::UpdateRecord("maxStarsInADay", done.record.Get("points", 0), false, "versioned");
  RecordManager::UpdateRecord("maxStarsInAWeek", WorkRecordManager::StarsOfLastSevenDays(days), false, "versioned");
  if (done.TimeTaken() >= 1 && done.exercise != ExerciseNames::assessment) {
    RecordManager::UpdateRecord("fastestExercise", done.TimeTaken(), false, "versioned");
  }
}

void AddNewStars(const FinishedExercise& done) {
  bool isFirst = State::GetJsonProperty(StateKeys::totalStarsEarned) == 0;
  if (isFirst) AnalyticsManager::LogEvent("first_exercise_completed");
  State::AddStars(done.NewStars());
}

}  // namespace

// Stores everything before it waits for badges or the backend, because the app may be closed at any moment.
Task<void> WorkRecordManager::RecordExerciseInWorkRecords(ExerciseKind exercise, int points,
                                                          std::vector<QuestionResponse> responses,
                                                          std::vector<Question> correctAnswers, int topic) {
  if (responses.empty() || State::currentState.IsNull()) co_return;
  // Check again, because the child may have started the exercise on another day. If the flag is already set, it stays,
  // so that a repeat run counts for the same day as the first.
  SceneParameters::isYesterdaysWork |= StreakManager::IsYesterdaysWork();
  // The child started this exercise to make up for a missed day, but finished after midnight. Now two days are missing,
  // which can't be made up for.
  if (StreakManager::GetDaysSinceLastWork() > 2) SceneParameters::isYesterdaysWork = false;
  FinishedExercise done{exercise, points, responses, correctAnswers, topic};
  done.FindReplacedExercise();
  Badges badges;
  std::vector<Task<void>> stillRunning;

  if (!exercise.IsCustom() && exercise != ExerciseNames::challenge && exercise != ExerciseNames::sampleQuestions) {
    UpdateTrickyQuestions(done);
    UpdateAnsweredQuestions(done);
  }
  if (done.IsFirstRun()) {
    badges = RecordFirstRun(done);
    for (auto& badge : RecordByKind(done)) badges.push_back(badge);
    if (CompletesAssignment(exercise)) stillRunning.push_back(RemoveAddedExtras());
    if (exercise == ExerciseNames::newThisWeek || exercise == ExerciseNames::wordsTest) co_await AdvanceKelvraAge();
  }
  if (exercise == ExerciseNames::challenge) UpdateChallengeData(responses, correctAnswers, done.IsFirstRun());
  if (exercise == ExerciseNames::learn) {
    stillRunning.push_back(UpdateTimesTablesLearnData(done.NewStars(), responses, correctAnswers));
  }

  AddToDay(done);
  stillRunning.push_back(StreakManager::UpdateStreak(done.isYesterdaysWork));
  done.record.Set("streakToday", StreakManager::GetCurrentStreak());
  UpdateRecords(done, WorkDays::Store(done.record));
  if (MistakeMemory::RemembersMistakesOf(exercise)) {
    auto earlier = done.IsFirstRun() ? std::vector<QuestionResponse>() : done.earlierResponses;
    co_await MistakeMemory::Update(exercise, responses, earlier);
  }
  AddNewStars(done);
  // The assignment is already marked as completed, so save the child's progress now instead of waiting for the backend.
  if (done.IsFirstRun() && CompletesAssignment(exercise)) UserManager::SaveStudentOnDevice();

  badges.push_back("CLEARTRICKYQUESTIONS");
  try {
    for (auto& badge : badges) co_await AppHooks::UpdateBadgeProgress(badge);
    for (auto& task : stillRunning) co_await task;
  } catch (const std::exception& error) {
    // The exercise has been recorded. Don't pass the error on, because the caller still has to save the progress.
    Log::Error("Something failed after an exercise was recorded: {}", error.what());
  }
}
