#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "network/AttemptBacklog.h"
#include "network/NetworkManager.h"
#include "state/ExerciseNames.h"
#include "state/StateConnections.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkRecordManager.h"

// --- The attempt

static std::optional<std::string> NulloptIfEmpty(const std::string& text) {
  if (text.empty()) return {};
  return text;
}

using QuestionTries = std::vector<ExerciseAttempt::QuestionAttempt::Attempt>;

static QuestionTries TriesOfThisRun(const QuestionResponse& response, int run) {
  QuestionTries tries;
  for (auto& attempt : response.attempts) {
    if (attempt.exerciseAttempt != run) continue;
    tries.push_back({int(attempt.timeTaken.Round().ToInt64()), attempt.correct, response.incorrectInfo});
  }
  return tries;
}

// Fills in everything except the questions.
static ExerciseAttempt AttemptFromSceneParameters() {
  using namespace SceneParameters;
  ExerciseAttempt attempt;
  attempt.exercise_attempt = exerciseAttempt;
  attempt.exercise_type_id = exercise.Id();
  if (exercise.IsAssignment() && !questions.empty()) attempt.added_extra_id = assignmentId;
  attempt.attempt_date = Culture::Invariant().FormatDate(Clock::Local());
  attempt.previous_attempt_date = NulloptIfEmpty(previousExerciseAttemptDate);
  attempt.concept_time_taken = conceptTimeTaken;
  attempt.concept_stars = conceptStars;
  attempt.concept_total_interactions = conceptMaxStars;
  attempt.concept_correct_first_attempts = conceptStarsOnFirstAttempt;
  if (conceptType) attempt.concept_type = *conceptType == Constants::ConceptType::Paged ? "Paged" : "Scrolling";
  attempt.user_id = UserManager::student->id;
  if (exercise == ExerciseNames::assessment) {
    AssessmentData assessment = *CurrentStateManager::GetAssessmentData(true);
    attempt.assessment_uuid = assessment.uuid;
    attempt.iteration = int(assessment.iterationScores.size());
  }
  return attempt;
}

static Task<std::optional<float>> QuestionScore(std::vector<AssessmentResponse> answers) {
  AssessmentData data;
  data.answers = std::move(answers);
  Decimal score = co_await AppHooks::CalculateIterationScore(std::move(data));
  co_return float(score.ToDouble());
}

Task<void> WorkRecordManager::RecordExerciseAttempt() {
  if (!SceneParameters::exercise || SceneParameters::responses.empty() || !UserManager::student) co_return;
  // Copied before the first co_await, because the next scene replaces the parameters.
  auto responses = SceneParameters::responses;
  bool isAssessment = SceneParameters::exercise == ExerciseNames::assessment;
  ExerciseAttempt attempt = AttemptFromSceneParameters();
  SceneParameters::previousExerciseAttemptDate = attempt.attempt_date;
  ++SceneParameters::exerciseAttempt;

  for (auto& response : responses) {
    auto tries = TriesOfThisRun(response, attempt.exercise_attempt);
    if (tries.empty() || !response.question) continue;
    std::optional<float> score;
    if (isAssessment) score = co_await QuestionScore(response.attempts);
    attempt.question_attempts.push_back(
        {tries, response.manipulatives, score, response.question->id, response.skipped});
  }
  auto exercises = GetExercisesInBacklog();
  exercises.push_back(std::move(attempt));
  if (!NetworkManager::Instance) {
    AttemptBacklog::Write(exercises);
    co_return;
  }
  NetworkManager::Instance->UploadExerciseAttemptBacklog(exercises, RecordExerciseUploadFailure);
}

// --- The backlog file

std::filesystem::path WorkRecordManager::AttemptsFilePath() { return AttemptBacklog::File(); }

std::vector<ExerciseAttempt> WorkRecordManager::GetExercisesInBacklog() { return AttemptBacklog::Read(); }

void WorkRecordManager::DeleteExercisesInBacklog() {
  if (auto deleted = Files::Delete(AttemptsFilePath()); !deleted) Log::Warning("{}", deleted.error());
}

// --- Attempts that the backend refused

void WorkRecordManager::RecordExerciseUploadFailure(const ExerciseAttempt& exercise, const std::string& message) {
  const auto kind = ExerciseKind::WithId(exercise.exercise_type_id);
  Json failure = Json::Object({{"exerciseType", kind ? Json(kind.Name()) : Json()},
                               {"addedExtraId", ToJson(exercise.added_extra_id)},
                               {"exerciseAttempt", exercise.exercise_attempt},
                               {"questionAttempts", ToJson(exercise.question_attempts)},
                               {"attemptDate", exercise.attempt_date},
                               {"previousAttemptDate", ToJson(exercise.previous_attempt_date)}});
  if (!Chars::IsBlank(message)) failure.Set("error", Chars::Part(message, 0, 50));

  auto failures = CurrentStateManager::GetJsonPropertyList<Json>("exerciseUploadFailures", "versioned");
  int count = CurrentStateManager::GetJsonProperty("exerciseUploadFailureCount", "versioned", int(failures.size()));
  failures.push_back(failure);
  if (failures.size() > 15) failures.erase(failures.begin(), failures.end() - 15);
  CurrentStateManager::SetJsonProperty("exerciseUploadFailures", failures, "versioned");
  CurrentStateManager::SetJsonProperty("exerciseUploadFailureCount", count + 1, "versioned");
}
