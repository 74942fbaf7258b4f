#include "StateFixture.h"
#include "engine/storage/Files.h"
#include "state/StateConnections.h"

class ExerciseAttempts : public StateFixture {
 protected:
  static std::vector<ExerciseAttempt> Backlog() { return WorkRecordManager::GetExercisesInBacklog(); }
  enum AnswerKind { Wrong, Right };
  static void AddTry(QuestionResponse& response, AnswerKind answer, const char* seconds) {
    response.attempts.push_back({.correct = answer == Right,
                                 .timeTaken = Decimal::Parse(seconds, 0),
                                 .conceptId = 12,
                                 .exerciseAttempt = SceneParameters::exerciseAttempt});
  }
  static void FinishExercise(const std::string& exercise) {
    SceneParameters::exercise = ExerciseKind::Called(exercise);
    Finish(WorkRecordManager::RecordExerciseAttempt());
  }
};

TEST_F(ExerciseAttempts, ListEachTryOfThisRun) {
  auto& responses = SceneParameters::responses;
  responses = Answers({2, 0, 0});
  responses[0].incorrectInfo = "3";
  AddTry(responses[0], Wrong, "4.5");
  AddTry(responses[0], Wrong, "5.5");
  AddTry(responses[0], Right, "6");
  AddTry(responses[1], Right, "7");
  responses[2].question.reset();
  AddTry(responses[2], Right, "7");
  FinishExercise("xADay");

  ASSERT_EQ(Backlog().size(), 1);
  const ExerciseAttempt first = Backlog()[0];
  ASSERT_EQ(first.question_attempts.size(), 2) << "a response without a question has no id to send";
  EXPECT_EQ(ToJson(first.question_attempts[0].attempts),
            Parse("[{'time_taken': 4, 'correct': false, 'incorrect_info': '3'},"
                  "{'time_taken': 6, 'correct': false, 'incorrect_info': '3'},"
                  "{'time_taken': 6, 'correct': true, 'incorrect_info': '3'}]"))
      << "half a second is rounded to the even number";
  EXPECT_EQ(first.attempt_date, "2026-03-10 15:00:00");
  EXPECT_EQ(first.user_id, 7);
  EXPECT_FALSE(first.iteration || first.previous_attempt_date);

  // To improve the score, the child answers the first question again.
  Clock::Skip(std::chrono::minutes(5));
  AddTry(responses[0], Right, "2");
  FinishExercise("xADay");
  const ExerciseAttempt second = Backlog().at(1);
  EXPECT_EQ(second.exercise_attempt, 2);
  EXPECT_EQ(second.previous_attempt_date, first.attempt_date);
  ASSERT_EQ(second.question_attempts.size(), 1) << "the other questions were only answered in the first run";
  EXPECT_EQ(second.question_attempts[0].attempts.size(), 1);
}

TEST_F(ExerciseAttempts, OnlyNameTheAssignmentIfTheyBelongToOne) {
  SceneParameters::responses = Answers({0});
  SceneParameters::questions = {QuestionOf(12, 1)};
  SceneParameters::assignmentId = 55;
  FinishExercise("xADay");
  FinishExercise("customAddedExtra");
  EXPECT_EQ(Backlog().at(0).added_extra_id, std::nullopt);
  EXPECT_EQ(Backlog().at(1).added_extra_id, 55);
}

TEST_F(ExerciseAttempts, AreNotRecordedWithoutAnExercise) {
  SceneParameters::responses = Answers({0, 1});
  for (auto& response : SceneParameters::responses) AddTry(response, Right, "7");
  FinishExercise("");
  EXPECT_TRUE(Backlog().empty());
}

TEST_F(ExerciseAttempts, IncludePlacementTestScoresEvenIfTheSceneChanges) {
  const auto hookBefore = AppHooks::CalculateIterationScore;
  Answer<Decimal> score;
  AppHooks::CalculateIterationScore = [&](AssessmentData) { return WaitFor(score); };
  AssessmentData data;
  data.uuid = "abc";
  data.iterationScores = {Decimal(6)};
  State::SetJsonProperty("assessmentData", data, productSection);
  SceneParameters::responses = Answers({0, 1});
  for (auto& response : SceneParameters::responses) AddTry(response, Right, "7");

  SceneParameters::exercise = "assessment";
  auto recording = WorkRecordManager::RecordExerciseAttempt();
  SceneParameters::LoadScene("");  // replaces the parameters, including the responses
  UserManager::student.reset();
  score.Give(Decimal(6.25));
  Finish(recording);
  AppHooks::CalculateIterationScore = hookBefore;

  ASSERT_EQ(Backlog().size(), 1);
  EXPECT_EQ(Backlog()[0].assessment_uuid, "abc");
  EXPECT_EQ(Backlog()[0].iteration, 1);
  EXPECT_EQ(Backlog()[0].question_attempts.at(1).question_score, 6.25f);
}

TEST_F(ExerciseAttempts, SurviveDamagedBacklogFiles) {
  for (auto text : {"", " \n", "{}", R"({"data": null})", "not JSON", R"({"data": [{"user_id": "x"}]})"}) {
    ASSERT_TRUE(Files::Write(WorkRecordManager::AttemptsFilePath(), text));
    EXPECT_TRUE(Backlog().empty()) << text;
  }
  WorkRecordManager::DeleteExercisesInBacklog();
  EXPECT_FALSE(Files::Exists(WorkRecordManager::AttemptsFilePath()));
  EXPECT_TRUE(Backlog().empty());
}

TEST_F(ExerciseAttempts, KeepTheLastUploadFailures) {
  State::SetJsonProperty("exerciseUploadFailures", Parse("[{}, {}, {}, {}]"), productSection);
  const int historical = WorkRecordManager::GetExerciseId("historical");
  for (int attempt = 0; attempt < 16; ++attempt) {
    WorkRecordManager::RecordExerciseUploadFailure({.exercise_attempt = attempt, .exercise_type_id = historical},
                                                   std::string(80, 'x'));
  }
  const auto failures = State::GetJsonPropertyList<Json>("exerciseUploadFailures", productSection);
  EXPECT_EQ(failures.size(), 15) << "of the 20 failures, only the latest must be kept";
  EXPECT_EQ(failures[0]["exerciseAttempt"], Json(1));
  EXPECT_EQ(failures[0]["exerciseType"], Json("historical"));
  EXPECT_EQ(failures[0]["error"], Json(std::string(50, 'x'))) << "long messages are cut";
  EXPECT_EQ(Number("exerciseUploadFailureCount"), 4 + 16) << "all failures count, including those no longer kept";
}
