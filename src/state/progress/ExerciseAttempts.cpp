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
  for (const auto& attempt : response.attempts) {
    if (attempt.exerciseAttempt != run) continue;
    const int seconds = int(attempt.timeTaken.Round().ToInt64());
    tries.push_back({seconds, attempt.correct, response.incorrectInfo});
  }
  return tries;
}

// Fills in everything except the questions.
static ExerciseAttempt AttemptFromSceneParameters() {
  ExerciseAttempt attempt;
  attempt.exercise_attempt = SceneParameters::exerciseAttempt;
  attempt.exercise_type_id = SceneParameters::exercise.Id();
  if (SceneParameters::exercise.IsAssignment() && !SceneParameters::questions.empty()) {
    attempt.added_extra_id = SceneParameters::assignmentId;
  }
  attempt.attempt_date = Culture::Invariant().FormatDate(Clock::Local());
  attempt.previous_attempt_date = NulloptIfEmpty(SceneParameters::previousExerciseAttemptDate);
  attempt.user_id = UserManager::student->id;

  attempt.concept_time_taken = SceneParameters::conceptTimeTaken;
  attempt.concept_stars = SceneParameters::conceptStars;
  attempt.concept_total_interactions = SceneParameters::conceptMaxStars;
  attempt.concept_correct_first_attempts = SceneParameters::conceptStarsOnFirstAttempt;
  if (SceneParameters::conceptType) {
    const bool isPaged = *SceneParameters::conceptType == Constants::ConceptType::Paged;
    attempt.concept_type = isPaged ? "Paged" : "Scrolling";
  }

  if (SceneParameters::exercise == ExerciseNames::assessment) {
    const AssessmentData assessment = *CurrentStateManager::GetAssessmentData(/*orNew=*/true);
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

// Sends the attempt, together with earlier ones that couldn't be sent. Without a network manager, keeps them all.
static void UploadAttempt(ExerciseAttempt attempt) {
  auto attempts = WorkRecordManager::GetExercisesInBacklog();
  attempts.push_back(std::move(attempt));
  if (NetworkManager::Instance) {
    NetworkManager::Instance->UploadExerciseAttemptBacklog(attempts, WorkRecordManager::RecordExerciseUploadFailure);
  } else {
    AttemptBacklog::Write(attempts);
  }
}

Task<void> WorkRecordManager::RecordExerciseAttempt() {
  if (!SceneParameters::exercise || SceneParameters::responses.empty() || !UserManager::student) co_return;

  // Copied before the first co_await, because the next scene replaces the parameters.
  auto responses = SceneParameters::responses;
  const bool isAssessment = SceneParameters::exercise == ExerciseNames::assessment;
  ExerciseAttempt attempt = AttemptFromSceneParameters();
  // If the child repeats the exercise, the next attempt needs these.
  SceneParameters::previousExerciseAttemptDate = attempt.attempt_date;
  ++SceneParameters::exerciseAttempt;

  for (auto& response : responses) {
    const QuestionTries tries = TriesOfThisRun(response, attempt.exercise_attempt);
    if (tries.empty() || !response.question) continue;
    std::optional<float> score;
    if (isAssessment) score = co_await QuestionScore(response.attempts);
    attempt.question_attempts.push_back({.attempts = tries,
                                         .manipulatives = response.manipulatives,
                                         .question_score = score,
                                         .question_id = response.question->id,
                                         .skipped = response.skipped});
  }

  UploadAttempt(std::move(attempt));
}

// --- The backlog file

std::filesystem::path WorkRecordManager::AttemptsFilePath() { return AttemptBacklog::File(); }

std::vector<ExerciseAttempt> WorkRecordManager::GetExercisesInBacklog() { return AttemptBacklog::Read(); }

void WorkRecordManager::DeleteExercisesInBacklog() {
  const auto deleted = Files::Delete(AttemptsFilePath());
  if (!deleted) Log::Warning("{}", deleted.error());
}

// --- Attempts that the backend refused

void WorkRecordManager::RecordExerciseUploadFailure(const ExerciseAttempt& exercise, const std::string& message) {
  constexpr size_t maxFailures = 15;
  constexpr int maxMessageLength = 50;
  const ExerciseKind kind = ExerciseKind::WithId(exercise.exercise_type_id);
  Json failure = Json::Object({{"exerciseType", kind ? Json(kind.Name()) : Json()},
                               {"addedExtraId", ToJson(exercise.added_extra_id)},
                               {"exerciseAttempt", exercise.exercise_attempt},
                               {"questionAttempts", ToJson(exercise.question_attempts)},
                               {"attemptDate", exercise.attempt_date},
                               {"previousAttemptDate", ToJson(exercise.previous_attempt_date)}});
  if (!Chars::IsBlank(message)) failure.Set("error", Chars::Part(message, 0, maxMessageLength));

  // Only the latest failures are kept, but all of them are counted.
  auto failures = CurrentStateManager::GetJsonPropertyList<Json>("exerciseUploadFailures", productSection);
  const int count =
      CurrentStateManager::GetJsonProperty("exerciseUploadFailureCount", productSection, int(failures.size()));
  failures.push_back(failure);
  if (failures.size() > maxFailures) failures.erase(failures.begin(), failures.end() - maxFailures);
  CurrentStateManager::SetJsonProperty("exerciseUploadFailures", failures, productSection);
  CurrentStateManager::SetJsonProperty("exerciseUploadFailureCount", count + 1, productSection);
}
