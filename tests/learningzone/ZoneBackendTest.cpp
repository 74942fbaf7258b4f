// Tests what the learning zone gets from the backend, and what it sends.
#include "ZoneFixture.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "network/AttemptBacklog.h"
#include "state/FeatureFlags.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"

namespace {

class ZoneBackend : public ZoneFixture {
 protected:
  std::unique_ptr<TestBackend> backend;

  void SignInOnline(const std::string& members, const std::string& product = "maths") {
    backend.reset();
    SignIn(product, members);
    backend = std::make_unique<TestBackend>();
    isOnline = true;
  }
  ~ZoneBackend() { backend.reset(); }

  void AnswerStartData(const std::string& data) {
    const std::string body = R"({"error":false,"message":"","data":)" + data + "}";
    backend->server.On("POST", "/api/getinitialdata", [=](const HttpRequest&) { return HttpAnswer{.body = body}; });
  }
  // Answers the next sign-in with a state that another device has saved in the meantime.
  void AnswerSignIn(const Json& document) {
    const Json child = Json::Object({{"id", 5}, {"username", "annlee"}, {"json", document.Write()}});
    const Json data = Json::Object({{"authenticated", true}, {"student", child}});
    backend->server.AnswerNext("POST", "/api/authenticatestudent",
                               {.body = Json::Object({{"error", false}, {"data", data}}).Write()});
  }
  void FramesUntil(const std::function<bool()>& test) {
    for (int i = 0; i < 200 && !test(); ++i) {
      Web::Wait(0.02);
      app.Frame();
    }
    EXPECT_TRUE(test());
  }
  void OpenAndLoad() {
    Open(0);
    FramesUntil([this] { return zone->sceneLoaded; });
  }
  static Json Stored(const char* name) { return CurrentStateManager::GetJsonProperty(name, "versioned"); }
};

}  // namespace

TEST_F(ZoneBackend, StartDataIsSavedInTheDocument) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","intention":"x"})");
  AnswerStartData(R"({"events_liked":4,"user_goal":{"5":{"goal":{"target_stars":250}}},"timestamp_unix":1773241201,
    "rewards":[{"id":6,"reward":"A trip","stars_required":500,"reward_status_id":1,"created_by_user_type":5}]})");
  OpenAndLoad();
  EXPECT_EQ(Stored("eventsLiked").Write(), "4");
  EXPECT_EQ(Stored("targetStars").Write(), "250");
  EXPECT_TRUE(Stored("intention").IsNull());
  EXPECT_EQ(Stored("rewards")[size_t(0)].Get("text", ""), "A trip");
  // The device's clock is more than a day behind.
  EXPECT_TRUE(zone->okPopup->object->IsActive());
  EXPECT_GT(CurrentStateManager::GetJsonProperty<int64_t>("localTimeDifference", "universal"), 86400);
}

TEST_F(ZoneBackend, WorkDoneOfflineIsSentWithoutAnotherExercise) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
  AnswerStartData("{}");
  ASSERT_TRUE(AttemptBacklog::Write({{.attempt_date = "2026-03-08 17:00:00", .user_id = 5}}));
  OpenAndLoad();
  FramesUntil([this] { return !backend->ReceivedBodies("recordexerciseattempt").empty(); });
  FramesUntil([] { return AttemptBacklog::Read().empty(); });
}

TEST_F(ZoneBackend, AssignmentsAndRewardsStayIfTheirListsAreMissing) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewards":[{"id":6}]})");
  Questions().InsertAssignments({{.id = 2, .concept_id = 1002, .user_id = 5, .date_to_show = "2026-03-01 00:00:00"}});
  AnswerStartData(R"({"rewards":null})");
  backend->server.AnswerNext("POST", "/api/getaddedextras", {.body = R"({"error":false,"data":null})"});
  OpenAndLoad();
  Finish(zone->GetAssignments());
  EXPECT_EQ(Finish(Questions().GetAssignments(5)).size(), 1);
  EXPECT_EQ(Stored("rewards").Size(), 1);
}

TEST_F(ZoneBackend, ARewardBoughtDuringTheLoadIsNotForSaleAgain) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewards":[
    {"id":6,"statusId":2,"updatedAt":"2026-03-11 10:00:00"},
    {"id":7,"statusId":2,"updatedAt":"2026-03-11 10:00:00"}]})");
  AnswerStartData(R"({"rewards":[
    {"id":6,"reward_status_id":1,"updated_at":"2026-03-01 09:00:00"},
    {"id":7,"reward_status_id":1,"updated_at":"2026-03-11 11:00:00"}]})");
  OpenAndLoad();
  EXPECT_EQ(Stored("rewards")[size_t(0)].Get("statusId", 0), 2);
  EXPECT_EQ(Stored("rewards")[size_t(1)].Get("statusId", 0), 1);  // a parent has offered it again after the purchase
}

TEST_F(ZoneBackend, RewardThatReplacesAnotherCountsAsNew) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewardNumber":2,"rewards":[{"id":6},{"id":7}]})");
  AnswerStartData(R"({"rewards":[{"id":7,"reward_status_id":1},{"id":8,"reward_status_id":1}]})");
  OpenAndLoad();
  EXPECT_EQ(Stored("rewardNumber").As(0), 1);

  AnswerStartData(R"({"rewards":[{"id":9,"reward_status_id":2}]})");  // was bought in another app
  OpenAndLoad();
  EXPECT_EQ(Stored("rewardNumber").As(0), 1);
}

TEST_F(ZoneBackend, LateStartDataFromAnOlderLoadIsIgnored) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
  OpenAndLoad();
  AnswerStartData(R"({"feature_flags":{"streak_saver_enabled":true}})");
  backend->server.ClearRequests();
  backend->server.AnswerNext("POST", "/api/getinitialdata",
                             {.body = R"({"error":false,"data":{"feature_flags":{}}})", .delay = 0.7});
  Task<void> older = zone->OnLoad();
  for (int i = 0; i < 200 && backend->ReceivedBodies("getinitialdata").empty(); ++i) Web::Wait(0.02);
  Task<void> newer = zone->OnLoad();
  Finish(newer);
  Finish(older);
  EXPECT_TRUE(FeatureFlags::StreakSaverEnabled());
}

TEST_F(ZoneBackend, StreakSaverKeepsTheStreakBeforeTheBackendReplies) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
  FeatureFlags::SetStreakSaverEnabled(true);
  StreakSaverManager::SetStreakSavers(1);
  const int64_t lastDay = Days::Today() - 3;
  CurrentStateManager::SetJsonProperty(
      "streakMaths", Json::Object({{"currentStreak", 5}, {"start", lastDay - 4}, {"workLastDone", lastDay}}),
      "universal");
  FeatureFlags::SetStreakSaverEnabled(false);  // the app has just started, and doesn't know its flags yet
  CurrentStateManager::SetJsonProperty("streakSaverEnabled", true, "universal");
  backend->server.AnswerNext("POST", "/api/getinitialdata",
                             {.body = R"({"error":false,"data":{"feature_flags":{}}})", .delay = 0.7});
  Open(0);
  FramesUntil([] { return FeatureFlags::StreakSaverEnabled(); });
  EXPECT_FALSE(zone->sceneLoaded);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 5);
  FramesUntil([this] { return zone->sceneLoaded; });
}

// The app has been left open on the family's computer, while the child bought something on a tablet.
TEST_F(ZoneBackend, IdleAppGetsWorkFromOtherDevicesWhenTheMouseMoves) {
  for (const char* page : {"", "games"}) {
    SCOPED_TRACE(page);
    SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","totalStarsEarned":90,"points":90})");
    AnswerStartData("{}");
    SceneParameters::viewToShow = page;
    Open(0);
    FramesUntil([&] { return zone->sceneLoaded || (*page && !zone->object->IsActive()); });
    app.Wait(2);
    const Json elsewhere = CurrentStateManager::currentState.Copy();
    elsewhere["maths"].Set("points", 40);
    AnswerSignIn(elsewhere);
    const size_t before = backend->ReceivedBodies("authenticatestudent").size();
    Clock::Skip(std::chrono::hours(1));
    app.Wait(2);
    EXPECT_EQ(backend->ReceivedBodies("authenticatestudent").size(), before) << "nobody is using the app";
    Input::ReportPointerMoved(Input::mouse, {300, *page ? 300.f : 200.f});
    FramesUntil([] { return Stored("points").As(0) == 40; });
  }
}

// Until the app asks for the latest state, the backend ignores the finished exercise, and keeps what the child did on a
// tablet in the meantime.
TEST_F(ZoneBackend, AppLeftOpenInAnExerciseGetsTheLatestStateAfterwards) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","totalStarsEarned":90,"points":90})");
  AnswerStartData("{}");
  OpenAndLoad();
  app.Wait(2);
  SceneParameters::lastScene = "Results";
  const Json elsewhere = CurrentStateManager::currentState.Copy();
  elsewhere["maths"].Set("points", 40);
  AnswerSignIn(elsewhere);
  Clock::Skip(std::chrono::minutes(6));
  Input::ReportPointerMoved(Input::mouse, {300, 250});
  OpenAndLoad();
  FramesUntil([] { return Stored("points").As(0) == 40; });
}

// The app can miss the answer if the child taps an exercise straight away, or if the network wasn't available yet.
TEST_F(ZoneBackend, IdleAppAsksAgainIfItMissedTheReply) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","totalStarsEarned":90,"points":90})");
  AnswerStartData("{}");
  OpenAndLoad();
  app.Wait(2);
  const Json elsewhere = CurrentStateManager::currentState.Copy();
  elsewhere["maths"].Set("points", 40);
  Clock::Skip(std::chrono::hours(1));
  Input::ReportPointerMoved(Input::mouse, {300, 200});
  FramesUntil([this] { return !backend->ReceivedBodies("authenticatestudent").empty(); });
  app.Wait(1);
  AnswerSignIn(elsewhere);
  OpenAndLoad();
  EXPECT_EQ(Stored("points").As(0), 40);
}

TEST_F(ZoneBackend, AppLeftOpenForDaysGetsTheStreakKeptOnAnotherDevice) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
  const int64_t start = Days::Today() - 4;
  auto streak = [&](int length) {
    return Json::Object({{"currentStreak", length}, {"start", start}, {"workLastDone", start + length - 1}});
  };
  CurrentStateManager::SetJsonProperty("streakMaths", streak(5), "universal");
  const Json elsewhere = CurrentStateManager::currentState.Copy();
  elsewhere["universal"].Set("streakMaths", streak(7));
  AnswerSignIn(elsewhere);
  AnswerStartData("{}");
  OpenAndLoad();
  Clock::SetUtc(Clock::Utc() + std::chrono::days(3));
  FramesUntil([this] { return zone->dayOfLoad == Days::Today() && zone->sceneLoaded; });
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 7);
}

TEST_F(ZoneBackend, NeedleOfAnAppLeftOpenDropsWhenTheWeeksStarsExpire) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","targetStars":35})");
  Set("workDuringWeek", Json::List({Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", 35}})}));
  AnswerStartData("{}");
  OpenAndLoad();
  const Ref<TargetGaugeNeedle> needle = zone->targetOverviewButton->GetInSubtree<TargetGaugeNeedle>(true);
  app.Wait(2);
  EXPECT_LT(needle->object->Rotation(), 90);
  Clock::SetUtc(Clock::Utc() + std::chrono::days(8));
  FramesUntil([this] { return zone->dayOfLoad == Days::Today() && zone->sceneLoaded; });
  app.Wait(2);
  EXPECT_NEAR(needle->object->Rotation(), 170, 1);
}

TEST_F(ZoneBackend, PrizeIsOnlyPromisedIfAChallengeIsRunning) {
  Clock::SetUtc(Constants::SpringChallengeStartDate() + std::chrono::hours(30));
  for (bool isRun : {true, false}) {
    SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
    AnswerStartData(fmt::format(R"({{"feature_flags":{{"seasonal_challenges_enabled":{}}}}})", isRun));
    OpenAndLoad();
    EXPECT_EQ(zone->choiceModal->title->GetText() == Terms::titleSpringChallengeStarted(), isRun);
  }
}

TEST_F(ZoneBackend, NetworkLoginPageCountsAsNoBackend) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","lastExerciseCompletedTimestamp":1})");
  backend->server.On("POST", "/api/",
                     [](const HttpRequest&) { return HttpAnswer{.body = "<html>Welcome to our hotel</html>"}; });
  OpenAndLoad();
  EXPECT_TRUE(zone->initialData->errorRefreshing);
  EXPECT_FALSE(zone->initialData->data);
  EXPECT_NE(OfferedExercises(), "");
  app.Wait(3);
  EXPECT_FALSE(zone->learningPath->touchStopper->ActiveSelf());
}

TEST_F(ZoneBackend, PlacementTestIsRepeatedAfterALongBreakOrOnRequest) {
  Clock::SetTimeZone(std::chrono::hours(13));
  auto ago = [](int64_t seconds) { return std::to_string(Clock::UnixSeconds() - seconds); };
  const std::string now = ago(0), longAgo = ago(60 * Days::length + 1), hourLess = ago(60 * Days::length - 3600);
  struct {
    std::string what, members, startData, offered, told;
  } cases[] = {
      {"worked lately", R"("lastExerciseCompletedTimestamp":)" + now, "{}", "newThisWeek", ""},
      {"away for two months", R"("lastExerciseCompletedTimestamp":)" + longAgo, "{}", "newThisWeek", "enters"},
      {"away for an hour less", R"("lastExerciseCompletedTimestamp":)" + hourLess, "{}", "newThisWeek", ""},
      {"the device's clock is two months ahead", R"("lastExerciseCompletedTimestamp":)" + longAgo,
       R"({"timestamp_unix":)" + longAgo + "}", "newThisWeek", ""},
      {"the backend asks for it", R"("trickyQuestions":[1001003])",
       R"({"reassessment":{"in_reassessment":true,"assessment_uuid":"a-1"}})", "assessment", ""},
      {"it asks again after the first one", R"("assessmentData":{"uuid":""})",
       R"({"reassessment":{"in_reassessment":true,"assessment_uuid":"a-1"}})", "assessment", ""},
      {"it is going on", R"("assessmentDone":false,"assessmentData":{"uuid":"a-1"})",
       R"({"reassessment":{"in_reassessment":true,"assessment_uuid":"a-1"}})", "assessment", ""},
      {"it was finished", R"("uploadAssessmentToServer":true)", "{}", "newThisWeek", "leaves"},
      {"a forced one has ended", R"("assessmentDone":false,"forcedReassessment":true)", "{}", "newThisWeek", ""},
  };
  for (auto& [what, members, startData, offered, told] : cases) {
    SCOPED_TRACE(what);
    SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
    for (auto& [name, value] : Json::Parse("{" + members + "}").Members()) Set(name, value);
    AnswerStartData(startData);
    OpenAndLoad();
    EXPECT_EQ(OfferedExercises(), offered);
    auto requests = backend->ReceivedBodies("setreassessment");
    EXPECT_EQ(requests.empty() ? "" : requests[0].Get("enter_reassessment", false) ? "enters" : "leaves", told);
  }
}

TEST_F(ZoneBackend, PlacementTestStartedOfflineContinuesOnline) {
  // The reassessment was requested yesterday, after two months away.
  SignInOnline(R"({"assessmentDone":false,"forcedReassessment":true,"lastExerciseCompletedTimestamp":1})");
  for (const char* operation : {"/api/getinitialdata", "/api/setreassessment"}) {
    backend->server.On("POST", operation, [](const HttpRequest&) { return HttpAnswer{.body = R"({"error":true})"}; });
  }
  OpenAndLoad();
  Finish(zone->StartCalibration());
  ASSERT_FALSE(Stored("assessmentData").IsNull());

  AnswerStartData(R"({"reassessment":{"in_reassessment":true,"assessment_uuid":"a-1"}})");
  OpenAndLoad();
  EXPECT_EQ(Stored("assessmentData").Get("uuid", ""), "a-1");
}

TEST_F(ZoneBackend, AssignmentsFollowTheBackend) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
  auto stored = [](int id, int completed) {
    return AddedExtra{
        .id = id, .concept_id = 1002, .user_id = 5, .completed = completed, .date_to_show = "2026-03-01 00:00:00"};
  };
  Questions().InsertAssignments({stored(1, 1), stored(2, 0)});
  backend->server.On("POST", "/api/removeaddedextra", [](const HttpRequest&) {
    return HttpAnswer{.body = R"({"error":false,"message":"","data":""})"};
  });
  AnswerStartData(R"({"added_extras":[
    {"id":1,"concept_id":1002,"user_id":5,"completed":0,"date_to_show":"2026-03-01 00:00:00"},
    {"id":3,"concept_id":1003,"user_id":5,"completed":0,"date_to_show":"2026-03-01 00:00:00"}]})");
  OpenAndLoad();
  // Assignment 1 was finished here, so the backend is told. Assignment 2 is gone from the backend, so it's deleted
  // here.
  EXPECT_EQ(backend->ReceivedBodies("removeaddedextra").size(), 1);
  const auto left = Finish(Questions().GetAssignments(5));
  ASSERT_EQ(left.size(), 1);
  EXPECT_EQ(left[0].id, 3);
  EXPECT_TRUE(backend->ReceivedBodies("getaddedextras").empty());  // the start data already contains them

  app.Wait(3);
  app.Tap("displayedExercises/AddedExtraButton");
  app.Wait(1);
  app.Tap("assignmentsGrid/LZAssignmentCell/letsGoButton");
  for (int i = 0; i < 50 && nextScene.empty(); ++i) app.Wait(0.02);
  EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "ExerciseIntro addedExtra");
  EXPECT_EQ(SceneParameters::assignmentId, 3);
}

TEST_F(ZoneBackend, NewAssignmentIsOfferedEvenIfTheDevicesClockIsSlow) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7"})");
  auto setFor = [](int id, int minutesAhead) {
    const std::string date = Culture::Invariant().FormatDate(Clock::Utc() + std::chrono::minutes(minutesAhead));
    return Json::Object({{"id", id}, {"concept_id", 1002}, {"user_id", 5}, {"completed", 0}, {"date_to_show", date}});
  };
  const Json assignments = Json::List({setFor(1, 9), setFor(2, 60)});
  AnswerStartData(
      Json::Object({{"timestamp_unix", Clock::UnixSeconds() + 600}, {"added_extras", assignments}}).Write());
  OpenAndLoad();
  const auto offered = Finish(LearningZoneManager::GetAssignments());
  ASSERT_EQ(offered.size(), 1);
  EXPECT_EQ(offered[0].id, 1);
}

TEST_F(ZoneBackend, LateReplyDoesntStartAnExerciseOverTheOpenMenu) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  AnswerStartData("{}");
  OpenAndLoad();
  for (bool opensMenu : {true, false}) {
    SCOPED_TRACE(opensMenu);
    zone->initialData->data->events_liked = 0;
    backend->server.AnswerNext("POST", "/api/getinitialdata",
                               {.body = R"({"error":false,"data":{"events_liked":9}})", .delay = 0.3});
    auto menu = zone->object->GetInParents<MainMenuNavigation>();
    menu->drawer->Hide();
    TapNode("newThisWeek");
    if (opensMenu) menu->drawer->Show();
    FramesUntil([this] { return zone->initialData->data->events_liked == 9; });
    app.Wait(0.5);
    EXPECT_EQ(nextScene, opensMenu ? "" : "ExerciseIntro");
  }
}

// Guests don't have an account, so nothing about them may be sent.
TEST_F(ZoneBackend, NothingIsSentAboutAGuest) {
  SignInOnline(R"({"lastExerciseCompletedTimestamp":1})");
  UserManager::student = Student{.username = "Guest", .api_token = " "};
  CurrentStateManager::SetJsonProperty("dateOfBirth", 1523750400, "universal");
  OpenAndLoad();
  app.Wait(3);
  app.Tap("displayedExercises/assessmentButton");
  app.Wait(0.5);
  EXPECT_TRUE(zone->placement->baselineIntroPopup->object->IsActive());
  for (const HttpRequest& request : backend->server.Requests()) EXPECT_EQ(request.path, "/api/checkconnection");
}

// The app was left open in the evening.
TEST_F(ZoneBackend, DailyLimitEndsWithTheDay) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  UserManager::student = Student{.username = "Guest", .api_token = " "};
  Set("workDuringWeek", Json::List({Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", 201}})}));
  Open();
  TapNode("newThisWeek");
  app.Wait(0.5);
  const Ref<PinModalManager> checks = zone->pinModalManager;
  Clock::Skip(std::chrono::seconds(Days::TodayStart() + Days::length - 2 - Days::Now()));
  app.Wait(1);
  Picture("limit-in-the-evening");
  EXPECT_TRUE(checks->object->IsActive());
  app.Wait(4);
  Picture("limit-in-the-morning");
  EXPECT_FALSE(checks->object->IsActive());
  TapNode("newThisWeek");
  app.Wait(0.5);
  EXPECT_EQ(nextScene, "ExerciseIntro");
}

TEST_F(ZoneBackend, AdultCanLiftTheDailyLimit) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  UserManager::student = Student{.username = "Guest", .api_token = " "};
  for (int points : {200, 201}) {
    Set("workDuringWeek", Json::List({Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", points}})}));
    Open();
    TapNode("newThisWeek");
    app.Wait(0.5);
    EXPECT_EQ(nextScene.empty(), points > 200);
    EXPECT_EQ(zone->pinModalManager->parentalGate->object->IsActive(), points > 200);
  }
  Finish(zone->OverrideHealthyUsage());
  EXPECT_FALSE(zone->DisplayHealthyUsageLimitDialogueIfRequired());
}
