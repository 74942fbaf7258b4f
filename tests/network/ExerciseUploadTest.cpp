#include <gmock/gmock.h>

#include "NetworkTest.h"
#include "engine/storage/Files.h"
#include "network/AttemptBacklog.h"
#include "state/SceneParameters.h"
#include "state/progress/WorkRecordManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

class ExerciseUploadTest : public NetworkTest {
 protected:
  // The tests give each exercise a name, in place of its date.
  static ExerciseAttempt Attempt(int user, const std::string& name) {
    ExerciseAttempt attempt;
    attempt.user_id = user;
    attempt.attempt_date = name;
    return attempt;
  }
  // Adds the new attempt to the backlog and uploads that, as the app does after every exercise.
  void FinishExercise(const std::string& name) { FinishExercise(name, UserManager::student->id); }
  void FinishExercise(const std::string& name, int user) {
    auto backlog = AttemptBacklog::Read();
    backlog.push_back(Attempt(user, name));
    Client().UploadExerciseAttemptBacklog(backlog, [this](const ExerciseAttempt& attempt, const std::string& message) {
      refused.push_back(attempt.attempt_date + ": " + message);
    });
  }
  static std::vector<std::string> Names(const std::vector<ExerciseAttempt>& attempts) {
    std::vector<std::string> names;
    for (auto& attempt : attempts) names.push_back(attempt.attempt_date);
    return names;
  }
  std::vector<std::string> Backlog() { return Names(AttemptBacklog::Read()); }
  std::vector<std::string> Sent() {
    std::vector<std::string> sent;
    for (const Json& request : backend->ReceivedBodies("recordexerciseattempt")) {
      EXPECT_EQ(request["exercise"]["user_id"], request["user_id"]) << "the exercise was sent for another child";
      sent.push_back(request["exercise"].Get("attempt_date", ""));
    }
    return sent;
  }

  std::vector<std::string> refused;
};

TEST_F(ExerciseUploadTest, BacklogHasEachExerciseOnceAndThoseOfOtherChildrenLast) {
  AttemptBacklog::Write({Attempt(101, "a"), Attempt(102, "sister's"), Attempt(101, "b"), Attempt(101, "b")});
  FinishExercise("c");
  EXPECT_THAT(Backlog(), ElementsAre("a", "b", "c", "sister's"))
      << "this must be stored even before the backend has answered";
}

TEST_F(ExerciseUploadTest, SendsTheNewestFirstAndOneEveryThreeSeconds) {
  AttemptBacklog::Write({Attempt(101, "a"), Attempt(102, "sister's"), Attempt(101, "b")});
  FinishExercise("c");
  app->Wait(0.1);
  EXPECT_THAT(Sent(), ElementsAre("c"));
  EXPECT_THAT(Backlog(), ElementsAre("a", "b", "sister's"));
  app->Wait(2.8);
  EXPECT_EQ(Sent().size(), 1u);
  app->Wait(0.2);
  EXPECT_THAT(Sent(), ElementsAre("c", "b"));
  app->Wait(3);
  EXPECT_THAT(Sent(), ElementsAre("c", "b", "a"));
  EXPECT_TRUE(Client().uploadingQuestions);

  app->Wait(3);
  EXPECT_FALSE(Client().uploadingQuestions);
  EXPECT_THAT(Backlog(), ElementsAre("sister's"));
}

TEST_F(ExerciseUploadTest, BacklogFileHasEveryMemberOnOneLine) {
  backend->server.SwitchOff();
  FinishExercise("a");
  auto text = Files::Read(folder.path / "exerciseUploadAttempts.json");
  EXPECT_EQ(*text, R"({"data":[{"question_attempts":[],"assessment_uuid":null,"iteration":null,"exercise_attempt":0,)"
                   R"("exercise_type_id":0,"added_extra_id":null,"attempt_date":"a","previous_attempt_date":null,)"
                   R"("concept_time_taken":0,"concept_stars":null,"concept_total_interactions":null,)"
                   R"("concept_correct_first_attempts":null,"concept_type":null,"user_id":101}]})");
}

TEST_F(ExerciseUploadTest, NewExerciseJoinsThoseInTheFile) {
  backend->server.SwitchOff();
  AttemptBacklog::Write({Attempt(101, "before the restart")});
  Client().UploadExerciseAttemptBacklog({{Attempt(101, "new")}});
  EXPECT_THAT(Backlog(), ElementsAre("before the restart", "new"));
}

TEST_F(ExerciseUploadTest, DamagedFileIsSetAside) {
  const std::string damage = R"({"data":[{"attempt_date":"a"},)";
  ASSERT_TRUE(Files::Write(AttemptBacklog::File(), damage));
  backend->server.SwitchOff();
  FinishExercise("b");
  EXPECT_THAT(Backlog(), ElementsAre("b"));
  EXPECT_EQ(Files::Read(folder.path / "exerciseUploadAttempts.damaged"), damage);
}

TEST_F(ExerciseUploadTest, EveryExerciseArrivesOnceDespiteRestartsSignOutsAndLostConnections) {
  backend->server.SwitchOff();
  FinishExercise("offline 1");
  app->Wait(4);
  FinishExercise("offline 2");  // the app ends while it's trying to send this one
  EndApp();
  backend->server.SwitchOn();

  StartApp();
  SignIn(101);
  FinishExercise("after the restart");
  app->Wait(0.1);
  FinishExercise("during the run");
  app->Wait(1);
  SignIn(102);  // the child's sister signs in during the upload
  FinishExercise("the sister's");
  app->Wait(10);
  EXPECT_THAT(Backlog(), ElementsAre("offline 1", "offline 2", "during the run"));

  UserManager::student.reset();
  FinishExercise("scored after the sign-out", 101);
  EndApp();
  StartApp();
  SignIn(101);
  Client().UploadExerciseAttemptBacklog();
  app->Wait(15);
  EXPECT_THAT(Backlog(), IsEmpty());
  EXPECT_THAT(Sent(), testing::UnorderedElementsAre("offline 1", "offline 2", "after the restart", "during the run",
                                                    "the sister's", "scored after the sign-out"));
  EXPECT_THAT(refused, IsEmpty());
}

TEST_F(ExerciseUploadTest, RejectedExerciseIsReportedOnceAndNotRetried) {
  struct {
    const char* name;
    HttpAnswer answer;
    const char* reported;
  } cases[] = {
      {"refused", {.body = R"({"error":true,"message":"Too old"})"}, "refused: Too old"},
      {"status", {.status = 500}, "status: HTTP status 500"},
      {"unreadable", {.body = "[]"}, "unreadable: Connection error"},
  };
  for (auto& [name, answer, reported] : cases) {
    backend->server.AnswerNext("POST", "/api/recordexerciseattempt", answer);
    refused.clear();
    FinishExercise(name);
    app->Wait(7);
    EXPECT_THAT(refused, ElementsAre(reported));
    EXPECT_THAT(Backlog(), IsEmpty());
  }
  EXPECT_EQ(Sent().size(), 3u);
}

TEST_F(ExerciseUploadTest, RejectionIsNotReportedToTheNextChild) {
  backend->server.AnswerNext("POST", "/api/recordexerciseattempt", {.body = R"({"error":true})", .delay = 0.2});
  FinishExercise("a");
  SignIn(102);
  app->Wait(4);
  EXPECT_THAT(Sent(), ElementsAre("a"));
  EXPECT_THAT(refused, IsEmpty());
  EXPECT_FALSE(Client().uploadingQuestions);
}

TEST_F(ExerciseUploadTest, GuestsExercisesAreNotUploaded) {
  UserManager::student->api_token = " ";  // makes the child a guest
  FinishExercise("a");
  EXPECT_FALSE(Files::Exists(AttemptBacklog::File()));
}

TEST_F(ExerciseUploadTest, ExercisesAreStillSentIfTheDiskIsFull) {
  std::filesystem::create_directory(AttemptBacklog::File());  // a folder can't be written as a file
  FinishExercise("a");
  app->Wait(4);
  EXPECT_THAT(Sent(), ElementsAre("a"));
  EXPECT_FALSE(Client().uploadingQuestions);
  for (int i = 0; i < 2; ++i) app->ExpectError("can't be saved");
}

// Follows an exercise from the answered question to the backend, and a rejection back into the child's state.
TEST_F(ExerciseUploadTest, ExerciseIsSentFromTheResultsToTheBackend) {
  QuestionResponse response;
  response.question = Question{.id = 1001001, .concept_id = 1001};
  response.attempts = {{.correct = false, .timeTaken = 4, .exerciseAttempt = 1}};
  SceneParameters::LoadScene("", {.responses = {response}, .exercise = "xADay"});
  backend->server.AnswerNext("POST", "/api/recordexerciseattempt", {.body = R"({"error":true,"message":"Too old"})"});
  Finish(WorkRecordManager::RecordExerciseAttempt());
  app->Wait(0.1);

  Json exercise = backend->ReceivedBodies("recordexerciseattempt").at(0)["exercise"];
  EXPECT_EQ(exercise["question_attempts"].Write(),
            R"([{"attempts":[{"time_taken":4,"correct":false,"incorrect_info":null}],"manipulatives":[],)"
            R"("question_score":null,"question_id":1001001,"skipped":false}])");
  auto failures = CurrentStateManager::GetJsonPropertyList<Json>("exerciseUploadFailures", productSection);
  ASSERT_EQ(failures.size(), 1u);
  EXPECT_EQ(failures[0].Get("error", ""), "Too old");
}

TEST_F(ExerciseUploadTest, ExerciseIsKeptIfItCannotConnectEvenIfTheProbeWorks) {
  HttpServer unreachable;
  unreachable.SwitchOff();
  BuildSettings::Instance->baseUrl = unreachable.Address() + "/api/";
  FinishExercise("a");
  app->Wait(7);
  EXPECT_TRUE(Client().internetIsAvailable);
  EXPECT_THAT(Backlog(), ElementsAre("a"));
  EXPECT_THAT(refused, IsEmpty());
}

TEST_F(ExerciseUploadTest, ExerciseIsSentAgainAfterATimeoutABusyBackendOrALoginPage) {
  const HttpAnswer answers[] = {{.kind = HttpAnswer::Kind::Hang},
                                {.status = 503},
                                {.status = 429},
                                {.status = 401},  // the token has expired
                                {.status = 302, .headers = {{"Location", "/login"}}},
                                {.body = "<html>Log in to the school's network</html>"}};
  for (const HttpAnswer& answer : answers) {
    backend->server.AnswerNext("POST", "/api/recordexerciseattempt", answer);
    const double usualTimeout = std::exchange(NetworkManager::callTimeout, 0.3);
    FinishExercise("a");
    NetworkManager::callTimeout = usualTimeout;
    app->Wait(7);
    EXPECT_TRUE(Client().internetIsAvailable);
    EXPECT_THAT(Backlog(), ElementsAre("a")) << answer.status;
    EXPECT_THAT(refused, IsEmpty());

    Client().UploadExerciseAttemptBacklog();
    app->Wait(4);
    EXPECT_THAT(Backlog(), IsEmpty());
  }
}

TEST_F(ExerciseUploadTest, FailedWriteIsRetriedLaterAndWhenTheAppIsPutAway) {
  backend->server.SwitchOff();
  constexpr double untilNextTry = 30;  // seconds
  for (bool isPutAway : {false, true}) {
    std::filesystem::remove(AttemptBacklog::File());
    std::filesystem::create_directory(AttemptBacklog::File());  // a folder can't be written as a file
    FinishExercise("a");
    app->Wait(4);
    for (int i = 0; i < 2; ++i) app->ExpectError("can't be saved");

    std::filesystem::remove(AttemptBacklog::File());
    if (isPutAway) Platform::QueuePauseEvent(true);
    app->Wait(isPutAway ? 0.1 : untilNextTry);
    EXPECT_THAT(Backlog(), ElementsAre("a")) << isPutAway;
  }
}
