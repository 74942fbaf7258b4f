#include <gmock/gmock.h>

#include "NetworkTest.h"

class OperationsTest : public NetworkTest {
 protected:
  static constexpr int sam = 101, kim = 104, pat = 201, maths = Constants::MATHS;
  const std::string samsToken = "token-101", kimsToken = "token-104", patsToken = "token-201";
  const std::string picture{"\xff\xd8\x00\x01", 4};
};

// The test fails if the backend gets a request with missing or unknown members. It may refuse any others.
TEST_F(OperationsTest, EveryRequestHasTheMembersThatTheBackendExpects) {
  const std::string day = "2026-07-01 00:00:00";
  std::vector<std::string> refused;
  auto check = [&](const char* operation, auto task) {
    const auto reply = Finish(task);
    if (reply.error) refused.push_back(operation);
  };
#define CHECK_OPERATION(name, ...) check(#name, Client().name(__VA_ARGS__))
  CHECK_OPERATION(UpdateStudent, sam, samsToken, maths, "{}");
  CHECK_OPERATION(CheckUsername, "ann", 4);
  CHECK_OPERATION(GetSchools, sam, samsToken, "Hill", 1);
  CHECK_OPERATION(GetDetailsFromClassCode, "HILL3", maths);
  CHECK_OPERATION(UpdateMySettings, sam, samsToken, {.date_of_birth = "2018-04-12", .school_id = 301});
  CHECK_OPERATION(AssignParent, sam, samsToken, "pat@example.org", "Kites-42", {}, {});
  CHECK_OPERATION(AssignParent, sam, samsToken, {}, {}, pat, patsToken);
  CHECK_OPERATION(UnlockAdult, sam, samsToken, 5, "Kites-42");
  CHECK_OPERATION(UnlockAdultByPin, sam, samsToken, "1234");
  CHECK_OPERATION(RegisterParent, "Jo", "Reed", "jo@example.org", "Boats-7", maths, true, false);
  CHECK_OPERATION(RegisterHomeStudent, pat, patsToken, maths, "Ann", "2019-02-03", "Hill");
  CHECK_OPERATION(RegisterSchoolStudent, "bob", "pears", "Bob", "Ford", "2018-01-01", maths, 301, 41);
  CHECK_OPERATION(AuthenticateParentWithEmail, "pat@example.org", "Kites-42", maths);
  CHECK_OPERATION(AuthenticateParentWithApiToken, "201", patsToken, maths);
  CHECK_OPERATION(AuthenticateStudent, "sam7", maths, "apples", {});
  CHECK_OPERATION(AuthenticateStudentWithLoginToken, "login-101", maths);
  CHECK_OPERATION(IsGrowthBookFeatureEnabled, sam, samsToken, "new_badges");
  CHECK_OPERATION(CheckDatabase, sam, samsToken, maths);
  CHECK_OPERATION(GetQuestions, sam, samsToken, maths);
  CHECK_OPERATION(GetConcepts, sam, samsToken, maths);
  CHECK_OPERATION(GetCountries, sam, samsToken);
  CHECK_OPERATION(GetAREs, sam, samsToken);
  CHECK_OPERATION(SetReassessment, sam, samsToken, maths, true, Decimal::Parse("7.35"), {});
  CHECK_OPERATION(CheckReassessment, sam, samsToken, maths);
  CHECK_OPERATION(GetInitialData, sam, samsToken, maths);
  CHECK_OPERATION(GetAssignments, sam, samsToken, maths);
  CHECK_OPERATION(AssignAssignment, sam, samsToken, 1001, day, true, 5);
  CHECK_OPERATION(RemoveAssignment, sam, samsToken, 501);
  CHECK_OPERATION(GetAvailableGoals, sam, samsToken, maths, day);
  CHECK_OPERATION(GetUsersGoal, sam, samsToken, maths);
  CHECK_OPERATION(GetUsersGoalsByProduct, {sam}, patsToken, pat);
  CHECK_OPERATION(SetUserGoal, sam, samsToken, 3, day);
  CHECK_OPERATION(RemoveUserGoal, sam, samsToken, maths);
  CHECK_OPERATION(UpdateRewardStatus, sam, samsToken, 601);
  CHECK_OPERATION(SubmitConceptFeedback, sam, samsToken, 1001, "Paged", 3, 4, "Nice", "7.8.0", "Google");
  CHECK_OPERATION(ReportQuestion, sam, samsToken, 1001001, "Hm", "7.8.0", "Tablet", "Google", "14", picture, 4);
  CHECK_OPERATION(ReportConcept, sam, samsToken, 1001, "Hm", "7.8.0", "Tablet", "Google", "14", "", 4);
  CHECK_OPERATION(GetLeaderboardData, sam, samsToken, maths, true, false);
  CHECK_OPERATION(GetEvents, sam, samsToken, maths, true, true, true);
  CHECK_OPERATION(RecordEvent, sam, samsToken, maths, "EARNEDBADGE", Json::Object({{"badge", 3}}));
  CHECK_OPERATION(LikeEvent, sam, samsToken, 901);
  CHECK_OPERATION(SendMessage, sam, samsToken, 102, "Hi");
  CHECK_OPERATION(UpdateMessage, sam, samsToken, {1, 2}, true, false);
  CHECK_OPERATION(GetConversationalMessages, sam, samsToken, 102);
  CHECK_OPERATION(GetUnreadMessagesCount, sam, samsToken);
  CHECK_OPERATION(RecordExerciseAttempt, sam, samsToken, {});
#undef CHECK_OPERATION
  // The local services don't support operations that no screen uses, and Sam has neither that reward nor a friend.
  EXPECT_THAT(refused, testing::ElementsAre("UnlockAdult", "GetQuestions", "GetConcepts", "GetCountries", "GetAREs",
                                            "CheckReassessment", "GetAvailableGoals", "GetUsersGoal",
                                            "GetUsersGoalsByProduct", "SetUserGoal", "RemoveUserGoal",
                                            "UpdateRewardStatus", "RecordEvent", "LikeEvent", "SendMessage",
                                            "UpdateMessage", "GetConversationalMessages", "GetUnreadMessagesCount"));
}

TEST_F(OperationsTest, SomeValuesChangeTheirFormWhenTheyAreSent) {
  Finish(Client().SetReassessment(sam, samsToken, maths, true, Decimal::Parse("7.35"), {}));
  EXPECT_EQ(backend->ReceivedBodies("setreassessment").at(0)["kelvra_age"].Write(), "7.35") << "a number";

  Finish(Client().AuthenticateParentWithApiToken("201", patsToken, maths));
  EXPECT_EQ(backend->ReceivedBodies("authenticateparent").at(0)["user_id"], Json("201")) << "a text";

  Finish(Client().ReportQuestion(sam, samsToken, 1001001, "Hm", "7.8.0", "Tablet", "Google", "14", picture, 4));
  EXPECT_EQ(backend->ReceivedBodies("reportquestion").at(0).Get("screenshot", ""), "/9gAAQ==") << "Base64";

  constexpr int hintsUsed = 3, rating = 4;
  Finish(Client().SubmitConceptFeedback(sam, samsToken, 1001, "Paged", hintsUsed, rating, "Nice", "7.8.0", "Google"));
  const Json feedback = backend->ReceivedBodies("topicfeedback").at(0);
  EXPECT_EQ(feedback.Get("message", ""), "[H:3] Nice") << "the number of hints is in the message";
  EXPECT_EQ(feedback.Get("hintsUsed", -1), 0);
}

TEST_F(OperationsTest, SavedWorkIsThereAtTheNextSignIn) {
  auto first = Finish(Client().AuthenticateStudent("sam7", maths, "apples", {}));
  ASSERT_TRUE(first.data && first.data->student);
  EXPECT_FALSE(first.data->student->HasDocument());
  EXPECT_EQ(first.data->parent->email, "pat@example.org");

  const std::string token = first.data->student->api_token;
  const std::string state = R"({"maths":{"note":"\"Ann's\" 3 ≤ 4"}})";
  Finish(Client().UpdateStudent(sam, token, maths, state));
  auto second = Finish(Client().AuthenticateStudent("sam7", maths, {}, token));
  EXPECT_EQ(second.data->student->json, state);
}

TEST_F(OperationsTest, WrongPasswordIsAnAnswerAndNotAnError) {
  auto wrong = Finish(Client().AuthenticateStudent("sam7", maths, "pears", {}));
  EXPECT_FALSE(wrong.error);
  EXPECT_FALSE(wrong.data->authenticated);
  EXPECT_FALSE(wrong.data->student);
}

TEST_F(OperationsTest, ReadsTheBackendsTimeAndTheEnabledFeatures) {
  constexpr int64_t backendsTime = 1767603600;
  backend->unixTime = backendsTime;
  auto start = Finish(Client().GetInitialData(sam, samsToken, maths));
  EXPECT_EQ(start.data->timestamp_unix, backendsTime);
  EXPECT_EQ(start.data->feature_flags.christmas_features_enabled, true);
  EXPECT_TRUE(start.data->badge_progress.IsNull());
}

// Ann is in Kim's class, and has two badges.
TEST_F(OperationsTest, ReadsTheBadgesOfClassmates) {
  const auto leaderboard = Finish(Client().GetLeaderboardData(kim, kimsToken, maths, true, true));
  const auto& annsRow = leaderboard.data.at(1);
  EXPECT_EQ(annsRow.first_name, "Ann");
  EXPECT_EQ(annsRow.badges.size(), 2u);
  EXPECT_EQ(Finish(Client().GetEvents(kim, kimsToken, maths, true, true, true)).data.at(0).tag, "EARNEDBADGE");
}

// The local services always send an object.
TEST_F(OperationsTest, ReadsAMapThatIsSentAsAListOfPairs) {
  backend->server.AnswerNext(
      "POST", "/api/getleaderboarddata",
      {.body = R"({"data":[{"tablesLeaderboardData":{"accessoryIsOnScreen":[{"Key":"hat","Value":true}]}}]})"});
  const auto friends = Finish(Client().GetLeaderboardData(sam, samsToken, maths, true, true));
  EXPECT_EQ(friends.data.at(0).tablesLeaderboardData->accessoryIsOnScreen.at("hat"), Json(true));
}

// The local services don't support this operation.
TEST_F(OperationsTest, ReadsTheWeeksTarget) {
  backend->server.AnswerNext("POST", "/api/getusersgoal",
                             {.body = R"({"data":{"101":{"goal":{"target_stars":250}}}})"});
  EXPECT_EQ(Finish(Client().GetUsersGoal(sam, samsToken, maths)).data.at("101")->goal->target_stars, 250);
}

TEST_F(OperationsTest, HandlesEveryKindOfReply) {
  using Kind = HttpAnswer::Kind;
  enum Outcome { Saved, Failed, FromAStranger };  // a stranger's reply didn't come from the backend
  struct {
    const char* what;
    HttpAnswer answer;
    Outcome expected;
    std::string message = "";
  } cases[] = {
      {"accepted", {.body = R"({"error":false,"message":"","data":""})"}, Saved},
      {"slow", {.body = R"({"error":false})", .delay = 0.3}, Saved},
      {"members nobody knows", {.body = R"({"error":false,"data":"x","more":[{"a":1}]})"}, Saved},
      {"plain values of other kinds", {.body = R"({"error":0,"message":null,"data":12})"}, Saved},
      {"refused", {.body = R"({"error":true,"message":"No","data":null})"}, Failed, "No"},
      {"error status", {.status = 500, .body = R"({"error":false})"}, Failed, "HTTP status 500"},
      {"redirect", {.status = 302, .headers = {{"Location", "/api/checkusername"}}}, Failed, "HTTP status 302"},
      {"cut off", {.body = R"({"error":false,"message":"","data":""})", .kind = Kind::CutOff}, Failed},
      {"no HTTP", {.kind = Kind::Garbage}, Failed},
      {"empty", {.body = ""}, FromAStranger},
      {"a web page", {.body = "<html>Log in to the hotel's network</html>"}, FromAStranger},
      {"a list", {.body = "[]"}, Failed},
      {"an object for a text", {.body = R"({"error":false,"data":{}})"}, Failed},
      {"broken letters", {.body = "{\"error\":false,\"data\":\"\xff\xfe\"}"}, Saved},
      {"very deep", {.body = std::string(200000, '[')}, FromAStranger},
  };
  for (auto& [what, answer, expected, message] : cases) {
    SCOPED_TRACE(what);
    const bool isSaved = expected == Saved;
    backend->server.AnswerNext("POST", "/api/updatestudent", answer);
    Client().progressSavedOnServer = !isSaved;  // the reply must change this
    const auto reply = Finish(Client().UpdateStudent(sam, samsToken, maths, "{}"));
    EXPECT_EQ(reply.error, !isSaved);
    if (expected == FromAStranger) EXPECT_FALSE(reply.wasAnswered);
    if (!message.empty()) EXPECT_EQ(reply.message, message);
    EXPECT_EQ(Client().progressSavedOnServer, isSaved);
    EXPECT_TRUE(Client().internetIsAvailable);  // because the probe is still answered
  }
  EXPECT_TRUE(backend->ReceivedBodies("checkusername").empty());  // requests with a token never follow a redirect
}

TEST_F(OperationsTest, PendingOperationsEndWhenTheAppCloses) {
  backend->server.AnswerNext("POST", "/api/checkusername", {.kind = HttpAnswer::Kind::Hang});
  const auto result = std::make_shared<std::optional<CheckUsernameResponse>>();
  StoreResult(Client().CheckUsername("ann", 4), result);
  Destroy(*Client().object);
  backend->server.SwitchOff();
  for (int frame = 0; frame < 100 && !result->has_value(); ++frame) {
    Web::Wait(0.05);
    FrameLoop::Run(1 / 60.0);
  }

  const std::optional<CheckUsernameResponse>& reply = *result;
  ASSERT_TRUE(reply);
  EXPECT_TRUE(reply->error);
  EXPECT_EQ(reply->message, "Async function cancelled");
}

TEST_F(OperationsTest, AMissingLastNameIsSentAsNull) {
  EXPECT_FALSE(Finish(Client().RegisterHomeStudent(pat, patsToken, maths, "Zoe", "2019-02-03")).error);
  const Json sent = backend->ReceivedBodies("registerhomestudent").at(0);
  EXPECT_TRUE(sent.Has("last_name") && sent["last_name"].IsNull());
}

TEST_F(OperationsTest, LogContainsNoTokensPasswordsOrNames) {
  BuildSettings::Instance->logNetworkCalls = true;
  static std::string log;
  log.clear();
  auto sinkBefore = Log::SetSink([](Log::Level, const std::string& line) { log += line + "\n"; });
  const std::string state = R"({"universal":{"firstName":"Sam","dateOfBirth":"2018-04-12"}})";
  Finish(Client().UpdateStudent(sam, samsToken, maths, state));
  Finish(Client().AuthenticateStudent("sam7", maths, "apples", {}));
  Finish(Client().AuthenticateParentWithEmail("pat@example.org", "Kites-42", maths));
  Finish(Client().UnlockAdultByPin(sam, samsToken, "1234"));
  Finish(Client().AuthenticateStudent("kim8", maths, "plums", {}));
  Finish(Client().GetLeaderboardData(sam, samsToken, maths, true, true));
  Finish(Client().GetEvents(sam, samsToken, maths, true, true, true));
  Finish(Client().PerformGraphQLRequest("query { x }", Json::Object({{"id", 1001}})));
  Log::SetSink(sinkBefore);

  EXPECT_THAT(log, testing::HasSubstr("Request Body: "));
  EXPECT_THAT(log, testing::HasSubstr("Request Response for updatestudent: "));
  for (const char* secret : {"token-", "apples", "Kites", "1234", "Sam", "sam7", "Hill", "Pat", "pat@", "2018-04-12",
                             "Ann", "login-", "Class 3"}) {
    EXPECT_THAT(log, testing::Not(testing::HasSubstr(secret)));
  }
}

TEST_F(OperationsTest, OnlyGraphQLRequestsHaveTheTokenInAHeader) {
  EXPECT_EQ(Finish(Client().PerformGraphQLRequest("query { x }", nullptr)).data,
            R"({"data":{"concept":{"questions":[]}}})");
  EXPECT_EQ(backend->server.Requests().back().Header("Authorization"), "Bearer token-101");
  Finish(Client().CheckUsername("ann", 4));
  EXPECT_EQ(backend->server.Requests().back().Header("Authorization"), "");
}

TEST_F(OperationsTest, AsksForUpdates) {
  constexpr int upToDate = 0;
  const std::string updateIsRequired = R"({"status":2,"message":"New!"})";
  EXPECT_EQ(Finish(Client().CheckForForcedUpdate()).status, upToDate);
  EXPECT_EQ(backend->server.Requests().back().query, "app_version=7.8.0&product_id=1&platform=Unknown");

  backend->server.AnswerNext("GET", "/api/forced_update", {.body = updateIsRequired});
  EXPECT_EQ(Finish(Client().CheckForForcedUpdate()).message, "New!");
  backend->server.AnswerNext("GET", "/api/forced_update", {.status = 503, .body = updateIsRequired});
  EXPECT_EQ(Finish(Client().CheckForForcedUpdate()).status, upToDate) << "a reply with an error status must be ignored";
}

TEST_F(OperationsTest, CountryIsUnknownIfTheReplyCannotBeRead) {
  struct {
    HttpAnswer answer;
    const char* country;
  } cases[] = {{{.body = R"({"country": "IS"})"}, "IS"},
               {{.body = "{}"}, "Unknown"},
               {{.body = " "}, "Unknown"},
               {{.status = 500, .body = R"({"country": "IS"})"}, "Unknown"},
               {{.body = "GB"}, "Unknown"}};
  for (auto& [answer, country] : cases) {
    backend->server.AnswerNext("GET", "/prod/userlocation", answer);
    EXPECT_EQ(Finish(Client().GetUserCountry()), country);
  }
  app->ExpectError("JSON parsing error: ");
}
