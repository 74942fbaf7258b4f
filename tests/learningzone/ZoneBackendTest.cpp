// Tests what the learning zone gets from the backend, and what it sends.
#include "ZoneFixture.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "network/AttemptBacklog.h"
#include "network/ConceptDocuments.h"
#include "rewards/menu/RewardButton.h"
#include "state/FeatureFlags.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"

namespace {

class ZoneBackend : public ZoneFixture {
 protected:
  // Pass this to SignIn or SignInOnline for a child who has finished the placement test.
  static constexpr char placed[] = R"({"assessmentDone":true,"kelvraAge":"7"})";
  static constexpr int dailyLimit = 200;  // stars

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
  // Answers only the next request. The reply has no feature flags, and is slow.
  void AnswerStartDataSlowlyWithoutFlags() {
    backend->server.AnswerNext("POST", "/api/getinitialdata",
                               {.body = R"({"error":false,"data":{"feature_flags":{}}})", .delay = 0.7});
  }
  // Answers the next sign-in with a state that another device has saved in the meantime.
  void AnswerSignIn(const Json& document, const std::string& dateOfBirth = "") {
    const Json child =
        Json::Object({{"id", 5}, {"username", "annlee"}, {"date_of_birth", dateOfBirth}, {"json", document.Write()}});
    const Json data = Json::Object({{"authenticated", true}, {"student", child}});
    const Json reply = Json::Object({{"error", false}, {"data", data}});
    backend->server.AnswerNext("POST", "/api/authenticatestudent", {.body = reply.Write()});
  }
  // Returns the child's state as it is after they have spent their points down to this number on a tablet.
  static Json StateWithPoints(int points) {
    const Json state = CurrentStateManager::currentState.Copy();
    state["maths"].Set("points", points);
    return state;
  }
  // Shows the app that somebody is using it. Otherwise, it doesn't ask for the latest state.
  static void MoveMouse() { Input::ReportPointerMoved(Input::mouse, Input::PointerPosition() + Vec2(0, 10)); }
  // Somebody returns to the app from another window. Returns once the app has asked for new plans of grown-ups.
  void ComeBack() {
    const size_t requestsBefore = backend->ReceivedBodies("getinitialdata").size();
    Platform::QueueFocusEvent(false);
    Platform::QueueFocusEvent(true);
    app.Frame();
    MoveMouse();
    RunFramesUntil([&] { return backend->ReceivedBodies("getinitialdata").size() > requestsBefore; });
    for (int i = 0; i < 10; ++i) {  // until the reply has been handled
      Web::Wait(0.02);
      app.Frame();
    }
  }
  static Json WorkToday(int points) {
    return Json::List({Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", points}})});
  }
  void RunFramesUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 200 && !condition(); ++i) {
      Web::Wait(0.02);
      app.Frame();
    }
    EXPECT_TRUE(condition());
  }
  void OpenAndLoad() {
    Open(0);
    RunFramesUntil([this] { return zone->sceneLoaded; });
  }
  static Json Saved(const char* name) { return CurrentStateManager::GetJsonProperty(name, productSection); }
};

}  // namespace

TEST_F(ZoneBackend, StartDataIsSavedInTheDocument) {
  SignInOnline(placed);
  AnswerStartData(R"({"events_liked":4,"user_goal":{"5":{"goal":{"target_stars":250}}},
    "rewards":[{"id":6,"reward":"A trip","stars_required":500,"reward_status_id":1,"created_by_user_type":5}]})");
  OpenAndLoad();
  EXPECT_EQ(Saved("eventsLiked").Write(), "4");
  EXPECT_EQ(Saved("targetStars").Write(), "250");
  EXPECT_EQ(Saved("rewards")[size_t(0)].Get("text", ""), "A trip");
}

TEST_F(ZoneBackend, MembersThatNothingUsesAnyMoreAreRemovedFromTheDocument) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","intention":"x"})");
  AnswerStartData("{}");
  OpenAndLoad();
  EXPECT_TRUE(Saved("intention").IsNull());
}

TEST_F(ZoneBackend, ChildIsWarnedIfTheDevicesClockIsMoreThanADayBehind) {
  SignInOnline(placed);
  constexpr int64_t oneHour = 60 * 60;  // the device's clock goes on until the reply has been handled
  AnswerStartData(fmt::format(R"({{"timestamp_unix":{}}})", Clock::UnixSeconds() + Days::length + oneHour));
  OpenAndLoad();
  EXPECT_TRUE(zone->okPopup->object->IsActive());
  EXPECT_EQ(zone->okPopup->titleText->GetText(), Terms::titleOutOfSyncWarning());
  EXPECT_GT(CurrentStateManager::GetJsonProperty<int64_t>("localTimeDifference", "universal"), Days::length);
}

TEST_F(ZoneBackend, WorkDoneOfflineIsSentWithoutAnotherExercise) {
  SignInOnline(placed);
  AnswerStartData("{}");
  ASSERT_TRUE(AttemptBacklog::Write({{.attempt_date = "2026-03-08 17:00:00", .user_id = 5}}));
  OpenAndLoad();
  RunFramesUntil([this] { return !backend->ReceivedBodies("recordexerciseattempt").empty(); });
  RunFramesUntil([] { return AttemptBacklog::Read().empty(); });
}

TEST_F(ZoneBackend, AssignmentsAndRewardsStayIfTheirListsAreMissing) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewards":[{"id":6}]})");
  Questions().InsertAssignments({{.id = 2, .concept_id = 1002, .user_id = 5, .date_to_show = "2026-03-01 00:00:00"}});
  AnswerStartData(R"({"rewards":null})");
  backend->server.AnswerNext("POST", "/api/getaddedextras", {.body = R"({"error":false,"data":null})"});
  OpenAndLoad();
  Finish(zone->GetAssignments());
  EXPECT_EQ(Finish(Questions().GetAssignments(5)).size(), 1);
  EXPECT_EQ(Saved("rewards").Size(), 1);
}

TEST_F(ZoneBackend, BoughtRewardIsOnlyForSaleAgainIfItWasOfferedAgainLater) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewards":[
    {"id":6,"statusId":2,"updatedAt":"2026-03-11 10:00:00"},
    {"id":7,"statusId":2,"updatedAt":"2026-03-11 10:00:00"}]})");
  // The backend doesn't know yet that reward 6 was bought. Reward 7 has been offered again since.
  AnswerStartData(R"({"rewards":[
    {"id":6,"reward_status_id":1,"updated_at":"2026-03-01 09:00:00"},
    {"id":7,"reward_status_id":1,"updated_at":"2026-03-11 11:00:00"}]})");
  OpenAndLoad();
  EXPECT_EQ(Saved("rewards")[size_t(0)].Get("statusId", 0), RewardStatus::bought);
  EXPECT_EQ(Saved("rewards")[size_t(1)].Get("statusId", 0), RewardStatus::inShop);
}

// "rewardNumber" is the number of rewards that the child has seen. If there are more, the learning zone announces them.
TEST_F(ZoneBackend, RewardThatReplacesAnotherCountsAsNew) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewardNumber":2,"rewards":[{"id":6},{"id":7}]})");
  AnswerStartData(R"({"rewards":[{"id":7,"reward_status_id":1},{"id":8,"reward_status_id":1}]})");
  OpenAndLoad();
  EXPECT_EQ(Saved("rewardNumber").As(0), 1) << "the child has only seen reward 7";
}

TEST_F(ZoneBackend, RewardBoughtInAnotherAppIsNotNew) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewardNumber":1,"rewards":[{"id":7},{"id":8}]})");
  AnswerStartData(R"({"rewards":[{"id":9,"reward_status_id":2}]})");
  OpenAndLoad();
  EXPECT_EQ(Saved("rewardNumber").As(0), 1) << "the child must have seen reward 9 to buy it";

  AnswerStartData(R"({"rewards":[{"id":9,"reward_status_id":2},{"id":10,"reward_status_id":1}]})");
  Finish(zone->OnLoad());
  EXPECT_EQ(Saved("rewardNumber").As(0), 1) << "reward 10 is new";

  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","rewardNumber":1,"rewards":[{"id":7}]})");
  AnswerStartData(R"({"rewards":[{"id":7,"reward_status_id":1},{"id":9,"reward_status_id":2}]})");
  OpenAndLoad();
  EXPECT_EQ(Saved("rewardNumber").As(0), 2) << "the child knows reward 7, too";
}

TEST_F(ZoneBackend, LateStartDataFromAnOlderLoadIsIgnored) {
  SignInOnline(placed);
  OpenAndLoad();
  AnswerStartData(R"({"feature_flags":{"streak_saver_enabled":true}})");
  backend->server.ClearRequests();
  AnswerStartDataSlowlyWithoutFlags();
  Task<void> older = zone->OnLoad();  // gets the slow reply
  for (int i = 0; i < 200 && backend->ReceivedBodies("getinitialdata").empty(); ++i) Web::Wait(0.02);
  Task<void> newer = zone->OnLoad();
  Finish(newer);
  Finish(older);
  EXPECT_TRUE(FeatureFlags::StreakSaverEnabled());
}

TEST_F(ZoneBackend, StreakSaverKeepsTheStreakBeforeTheBackendReplies) {
  SignInOnline(placed);
  FeatureFlags::SetStreakSaverEnabled(true);
  MissDaysWithASaver();
  FeatureFlags::SetStreakSaverEnabled(false);  // the app has just started, and doesn't know its flags yet
  CurrentStateManager::SetJsonProperty("streakSaverEnabled", true, "universal");
  AnswerStartDataSlowlyWithoutFlags();

  Open(0);
  RunFramesUntil([] { return FeatureFlags::StreakSaverEnabled(); });
  EXPECT_FALSE(zone->sceneLoaded) << "the backend has already replied";
  EXPECT_EQ(StreakManager::GetCurrentStreak(), streakBeforeMissedDays);
  RunFramesUntil([this] { return zone->sceneLoaded; });
}

// The app has been left open on the family's computer, while the child bought something on a tablet.
TEST_F(ZoneBackend, IdleAppGetsWorkFromOtherDevicesWhenTheMouseMoves) {
  for (const std::string page : {"", "games"}) {
    SCOPED_TRACE(page);
    SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","totalStarsEarned":90,"points":90})");
    AnswerStartData("{}");
    SceneParameters::viewToShow = page;
    Open(0);
    const bool hidesZone = !page.empty();
    RunFramesUntil([&] { return zone->sceneLoaded || (hidesZone && !zone->object->IsActive()); });
    app.Wait(2);

    AnswerSignIn(StateWithPoints(40));
    const size_t signInsBefore = backend->ReceivedBodies("authenticatestudent").size();
    Clock::Skip(std::chrono::hours(1));
    app.Wait(2);
    EXPECT_EQ(backend->ReceivedBodies("authenticatestudent").size(), signInsBefore) << "nobody is using the app";

    MoveMouse();
    RunFramesUntil([] { return Saved("points").As(0) == 40; });
  }
}

// The level test starts from this date, and sends it to the backend.
TEST_F(ZoneBackend, DateOfBirthFollowsTheParentsPages) {
  SignInOnline(placed);
  CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(MakeDateTime(2018, 4, 12)));
  UserManager::student->date_of_birth = "2018-04-12";
  AnswerStartData("{}");
  OpenAndLoad();
  app.Wait(2);

  AnswerSignIn(CurrentStateManager::currentState.Copy(), "2016-04-12");
  Clock::Skip(std::chrono::minutes(6));
  MoveMouse();
  RunFramesUntil([] { return CurrentStateManager::GetDateOfBirthString() == "2016-04-12"; });

  // Another date is entered here, but the request that sends it fails.
  CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(MakeDateTime(2017, 4, 12)));
  for (int i = 0; i < 2; ++i) {
    AnswerSignIn(CurrentStateManager::currentState.Copy(), "2016-04-12");
    ComeBack();
    EXPECT_EQ(CurrentStateManager::GetDateOfBirthString(), "2017-04-12");
  }
}

// Until the app asks for the latest state, the backend ignores the finished exercise, and keeps what the child did on a
// tablet in the meantime.
TEST_F(ZoneBackend, AppLeftOpenInAnExerciseGetsTheLatestStateAfterwards) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","totalStarsEarned":90,"points":90})");
  AnswerStartData("{}");
  OpenAndLoad();
  app.Wait(2);

  // The child does an exercise, and then returns from its results to the learning zone.
  AnswerSignIn(StateWithPoints(40));
  Clock::Skip(std::chrono::minutes(6));  // the app only asks every five minutes
  SceneParameters::lastScene = "Results";
  MoveMouse();
  OpenAndLoad();
  RunFramesUntil([] { return Saved("points").As(0) == 40; });
}

// The app can miss the answer if the child taps an exercise straight away, or if the network wasn't available yet.
TEST_F(ZoneBackend, IdleAppAsksAgainIfItMissedTheReply) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","totalStarsEarned":90,"points":90})");
  AnswerStartData("{}");
  OpenAndLoad();
  app.Wait(2);
  const Json stateOnTablet = StateWithPoints(40);

  // The child moves the mouse, and the app asks for the latest state, but only gets an error.
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 500});
  Clock::Skip(std::chrono::hours(1));
  MoveMouse();
  RunFramesUntil([this] { return !backend->ReceivedBodies("authenticatestudent").empty(); });
  app.Wait(1);
  ASSERT_EQ(Saved("points").As(0), 90);

  AnswerSignIn(stateOnTablet);
  OpenAndLoad();
  EXPECT_EQ(Saved("points").As(0), 40);
}

TEST_F(ZoneBackend, LoginSuggestsTheUsernameThatAParentHasChosen) {
  SignInOnline(placed);
  AnswerStartData("{}");
  OpenAndLoad();
  app.Wait(2);
  StoredSettings::SetText("lastLoginUsername", UserManager::student->username);
  backend->server.AnswerNext("POST", "/api/authenticatestudent",
                             {.body = R"({"data":{"authenticated":true,"student":{"id":5,"username":"ann"}}})"});
  Clock::Skip(std::chrono::minutes(6));
  MoveMouse();
  RunFramesUntil([] { return StoredSettings::GetText("lastLoginUsername") == "ann"; });
  EXPECT_EQ(CurrentStateManager::GetJsonProperty(StateKeys::username), "ann");
}

TEST_F(ZoneBackend, AppLeftOpenForDaysGetsTheStreakKeptOnAnotherDevice) {
  SignInOnline(placed);
  const int64_t start = Days::Today() - 4;
  auto streakOf = [&](int days) {
    return Json::Object({{"currentStreak", days}, {"start", start}, {"workLastDone", start + days - 1}});
  };
  CurrentStateManager::SetJsonProperty("streakMaths", streakOf(5), "universal");
  const Json stateOnOtherDevice = CurrentStateManager::currentState.Copy();
  stateOnOtherDevice["universal"].Set("streakMaths", streakOf(7));
  AnswerSignIn(stateOnOtherDevice);
  AnswerStartData("{}");
  OpenAndLoad();

  Clock::SetUtc(Clock::Utc() + std::chrono::days(3));
  RunFramesUntil([this] { return zone->dayOfLoad == Days::Today() && zone->sceneLoaded; });
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 7);
}

TEST_F(ZoneBackend, NeedleOfAnAppLeftOpenDropsWhenTheWeeksStarsExpire) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","targetStars":35})");
  Set("workDuringWeek", WorkToday(35));
  AnswerStartData("{}");
  OpenAndLoad();
  const Ref<TargetGaugeNeedle> needle = zone->targetOverviewButton->GetInSubtree<TargetGaugeNeedle>(true);
  app.Wait(2);
  constexpr float halfTheTarget = 90, emptyGauge = 170;  // the needle turns clockwise
  EXPECT_LT(needle->object->Rotation(), halfTheTarget);

  Clock::SetUtc(Clock::Utc() + std::chrono::days(8));
  RunFramesUntil([this] { return zone->dayOfLoad == Days::Today() && zone->sceneLoaded; });
  app.Wait(2);
  EXPECT_NEAR(needle->object->Rotation(), emptyGauge, 1);
}

TEST_F(ZoneBackend, NeedleFollowsANewTargetAtOnce) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","targetStars":40})");
  Set("workDuringWeek", WorkToday(35));
  const std::string body = R"({"error":false,"data":{"user_goal":{"5":{"goal":{"target_stars":350}}}}})";
  backend->server.AnswerNext("POST", "/api/getinitialdata", {.body = body, .delay = 0.3});
  OpenAndLoad();
  app.Wait(2);
  const Ref<TargetGaugeNeedle> needle = zone->targetOverviewButton->GetInSubtree<TargetGaugeNeedle>(true);
  constexpr float tenthOfTheTarget = 162;  // the needle turns clockwise, from 180 to 0
  EXPECT_NEAR(needle->object->Rotation(), tenthOfTheTarget, 1);
}

TEST_F(ZoneBackend, PrizeIsOnlyPromisedIfAChallengeIsRunning) {
  Clock::SetUtc(Constants::SpringChallengeStartDate() + std::chrono::hours(30));
  for (bool isRunning : {true, false}) {
    SignInOnline(placed);
    AnswerStartData(fmt::format(R"({{"feature_flags":{{"seasonal_challenges_enabled":{}}}}})", isRunning));
    OpenAndLoad();
    const bool isPromised = zone->choiceModal->title->GetText() == Terms::titleSpringChallengeStarted();
    EXPECT_EQ(isPromised, isRunning);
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

// The child only gets a new placement test if the backend asks for it. After a long break, the app tells the backend to
// do so, by reporting that the child enters the test.
TEST_F(ZoneBackend, PlacementTestIsReportedAfterALongBreakAndRepeatedOnRequest) {
  Clock::SetTimeZone(std::chrono::hours(13));  // shows if local time and UTC are mixed up
  constexpr int64_t twoMonths = 60 * Days::length, hour = 3600;
  auto secondsAgo = [](int64_t seconds) { return std::to_string(Clock::UnixSeconds() - seconds); };
  const std::string longAgo = secondsAgo(twoMonths + 1);
  const std::string worked = R"("lastExerciseCompletedTimestamp":)";
  const std::string request = R"({"reassessment":{"in_reassessment":true,"assessment_uuid":"a-1"}})";
  struct {
    std::string what, members, startData, offered;
    std::string report;  // what the app tells the backend about the placement test, if anything
  } cases[] = {
      {"worked lately", worked + secondsAgo(0), "{}", "newThisWeek", ""},
      {"away for two months", worked + longAgo, "{}", "newThisWeek", "enters"},
      {"away for an hour less", worked + secondsAgo(twoMonths - hour), "{}", "newThisWeek", ""},
      {"the device's clock is two months ahead", worked + longAgo, R"({"timestamp_unix":)" + longAgo + "}",
       "newThisWeek", ""},
      {"the backend asks for it, which also removes the tricky questions", R"("trickyQuestions":[1001003])", request,
       "assessment", ""},
      {"the backend asks for it after the very first one", R"("assessmentData":{"uuid":""})", request, "assessment",
       ""},
      {"it has begun", R"("assessmentDone":false,"assessmentData":{"uuid":"a-1"})", request, "assessment", ""},
      {"it's finished", R"("uploadAssessmentToServer":true)", "{}", "newThisWeek", "leaves"},
      {"the backend has called it off", R"("assessmentDone":false,"forcedReassessment":true)", "{}", "newThisWeek", ""},
  };
  auto firstReport = [&]() -> std::string {
    const std::vector<Json> reports = backend->ReceivedBodies("setreassessment");
    if (reports.empty()) return "";
    return reports[0].Get("enter_reassessment", false) ? "enters" : "leaves";
  };
  for (auto& [what, members, startData, offered, report] : cases) {
    SCOPED_TRACE(what);
    SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
    for (auto& [name, value] : Json::Parse("{" + members + "}").Members()) Set(name, value);
    AnswerStartData(startData);
    OpenAndLoad();
    EXPECT_EQ(OfferedExercises(), offered);
    EXPECT_EQ(firstReport(), report);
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
  ASSERT_FALSE(Saved("assessmentData").IsNull());

  AnswerStartData(R"({"reassessment":{"in_reassessment":true,"assessment_uuid":"a-1"}})");
  OpenAndLoad();
  EXPECT_EQ(Saved("assessmentData").Get("uuid", ""), "a-1");
}

TEST_F(ZoneBackend, AssignmentsFollowTheBackend) {
  SignInOnline(placed);
  auto assignment = [](int id, bool isCompleted) {
    return AddedExtra{
        .id = id, .concept_id = 1002, .user_id = 5, .completed = isCompleted, .date_to_show = "2026-03-01 00:00:00"};
  };
  Questions().InsertAssignments({assignment(1, /*isCompleted=*/true), assignment(2, /*isCompleted=*/false)});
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
  const auto remaining = Finish(Questions().GetAssignments(5));
  ASSERT_EQ(remaining.size(), 1);
  EXPECT_EQ(remaining[0].id, 3);
  EXPECT_TRUE(backend->ReceivedBodies("getaddedextras").empty());  // the start data already contains them
}

// A button in the settings opens the parents' pages. Whoever comes back from there wants to see what they have changed.
TEST_F(ZoneBackend, AssignmentAndRewardAppearWhenTheParentComesBackFromTheirPages) {
  const auto plansWithReward = [](int status) {
    return R"({"added_extras":[{"id":3,"concept_id":1003,"user_id":5,"completed":0,"date_to_show":"2026-03-01 00:00:00"}],
      "rewards":[{"id":6,"reward":"A trip","stars_required":500,"reward_status_id":)" +
           std::to_string(status) + "}]}";
  };
  for (bool wasLoadedOffline : {true, false}) {
    SCOPED_TRACE(wasLoadedOffline);
    SignInOnline(placed);
    AnswerStartData(R"({"added_extras":[]})");
    if (wasLoadedOffline) backend->server.AnswerNext("POST", "/api/getinitialdata", {.status = 500});
    OpenAndLoad();
    app.Wait(2);
    ASSERT_FALSE(OfferedExercises().contains("addedExtra"));

    AnswerSignIn(CurrentStateManager::currentState.Copy());
    AnswerStartData(plansWithReward(RewardStatus::inShop));
    ComeBack();
    RunFramesUntil([this] { return OfferedExercises().contains("addedExtra"); });
    EXPECT_EQ(Saved("rewards").Size(), 1);
  }

  AnswerSignIn(CurrentStateManager::currentState.Copy());
  AnswerStartData(plansWithReward(RewardStatus::used));
  ComeBack();
  EXPECT_EQ(Saved("rewards")[0].Get("statusId", 0), RewardStatus::used) << "the child has had their trip";
}

// With a new timestamp, the idle app's copy would undo what the child has since built on a tablet.
TEST_F(ZoneBackend, ComingBackWithoutNewPlansLeavesTheTimestamp) {
  SignInOnline(placed);
  // The app stores bought rewards first, so its order differs from this one.
  AnswerStartData(R"({"rewards":[{"id":6,"reward_status_id":1},{"id":7,"reward_status_id":2}]})");
  OpenAndLoad();
  app.Wait(2);
  UserManager::SaveStudentOnDevice();  // as the app does when somebody leaves it
  const int64_t timestamp = Saved("saveTimestampUnix").As<int64_t>(0);

  AnswerSignIn(CurrentStateManager::currentState.Copy());
  Clock::Skip(std::chrono::minutes(6));
  ComeBack();
  UserManager::SaveStudentOnDevice();
  EXPECT_EQ(Saved("saveTimestampUnix").As<int64_t>(0), timestamp);
}

TEST_F(ZoneBackend, ClassmatesStayIfTheRequestForNewPlansFails) {
  SignInOnline(placed);
  AnswerStartData(R"({"settings":{"leaderboards_unlocked":true},"rewards":[{"id":6,"reward_status_id":1}]})");
  OpenAndLoad();
  app.Wait(2);
  for (const HttpAnswer& failure : {HttpAnswer{.status = 500}, {.body = R"({"error":true,"data":{}})"}}) {
    AnswerSignIn(CurrentStateManager::currentState.Copy());
    backend->server.On("POST", "/api/getinitialdata", [=](const HttpRequest&) { return failure; });
    ComeBack();
    ASSERT_TRUE(zone->initialData->data);
    EXPECT_TRUE(zone->initialData->data->settings.leaderboards_unlocked);
  }
}

TEST_F(ZoneBackend, AssignmentFromTheBackendCanBeStarted) {
  SignInOnline(placed);
  AnswerStartData(R"({"added_extras":[
    {"id":3,"concept_id":1003,"user_id":5,"completed":0,"date_to_show":"2026-03-01 00:00:00"}]})");
  OpenAndLoad();
  app.Wait(3);
  app.Tap("displayedExercises/AddedExtraButton");
  app.Wait(1);
  app.Tap("assignmentsGrid/LZAssignmentCell/letsGoButton");
  for (int i = 0; i < 50 && nextScene.empty(); ++i) app.Wait(0.02);
  EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "ExerciseIntro addedExtra");
  EXPECT_EQ(SceneParameters::assignmentId, 3);
}

TEST_F(ZoneBackend, NewAssignmentIsOfferedEvenIfTheDevicesClockIsSlow) {
  SignInOnline(placed);
  auto assignmentFor = [](int id, int minutesAhead) {
    const std::string date = Culture::Invariant().FormatDate(Clock::Utc() + std::chrono::minutes(minutesAhead));
    return Json::Object({{"id", id}, {"concept_id", 1002}, {"user_id", 5}, {"completed", 0}, {"date_to_show", date}});
  };
  const Json assignments = Json::List({assignmentFor(1, 9), assignmentFor(2, 60)});
  const int64_t timeAtBackend = Clock::UnixSeconds() + 600;
  AnswerStartData(Json::Object({{"timestamp_unix", timeAtBackend}, {"added_extras", assignments}}).Write());
  OpenAndLoad();
  const auto offered = Finish(LearningZoneManager::GetAssignments());
  ASSERT_EQ(offered.size(), 1);
  EXPECT_EQ(offered[0].id, 1);
}

TEST_F(ZoneBackend, LateReplyDoesntStartAnExerciseOverTheOpenMenu) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  AnswerStartData("{}");
  OpenAndLoad();
  const auto menu = zone->object->GetInParents<MainMenuNavigation>();
  for (bool opensMenu : {true, false}) {
    SCOPED_TRACE(opensMenu);
    // The number of likes shows when the reply has arrived.
    zone->initialData->data->events_liked = 0;
    backend->server.AnswerNext("POST", "/api/getinitialdata",
                               {.body = R"({"error":false,"data":{"events_liked":9}})", .delay = 0.3});
    menu->drawer->Hide();
    TapNode("newThisWeek");
    if (opensMenu) menu->drawer->Show();
    RunFramesUntil([this] { return zone->initialData->data->events_liked == 9; });
    app.Wait(0.5);
    EXPECT_EQ(nextScene, opensMenu ? "" : "ExerciseIntro");
  }
}

TEST_F(ZoneBackend, LateLessonDoesntOpenOverTheMenu) {
  SignInOnline(R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  AnswerStartData("{}");
  OpenAndLoad();
  constexpr int pagedLesson = 1001;  // for these, the app first asks the content bucket if there's a scrolling lesson
  const std::string scrollingLesson = "/" + ConceptDocumentKey(pagedLesson, /*scrollingConcept=*/true);
  backend->server.AnswerNext("GET", scrollingLesson, {.status = 404, .delay = 0.5});
  SceneParameters::conceptId = pagedLesson;
  TapNode("newThisWeek");
  auto isAsked = [&] { return backend->server.Requests().back().path == scrollingLesson; };
  for (int i = 0; i < 200 && !isAsked(); ++i) {
    Web::Wait(0.02);
    Web::Update();
  }
  ASSERT_TRUE(isAsked());

  const auto menu = zone->object->GetInParents<MainMenuNavigation>();
  menu->drawer->Show();
  app.Wait(0.5);
  EXPECT_EQ(nextScene, "");
  menu->drawer->Hide();
  app.Wait(0.5);
  TapNode("newThisWeek");
  app.Wait(0.5);
  EXPECT_NE(nextScene, "");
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
  Set("workDuringWeek", WorkToday(dailyLimit + 1));
  Open();
  TapNode("newThisWeek");
  app.Wait(0.5);

  const Ref<PinModalManager> checks = zone->pinModalManager;
  const int64_t midnight = Days::TodayStart() + Days::length;
  Clock::Skip(std::chrono::seconds(midnight - 2 - Days::Now()));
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
  for (int points : {dailyLimit, dailyLimit + 1}) {
    Set("workDuringWeek", WorkToday(points));
    Open();
    TapNode("newThisWeek");
    app.Wait(0.5);
    const bool isOverLimit = points > dailyLimit;
    EXPECT_EQ(nextScene.empty(), isOverLimit);
    EXPECT_EQ(zone->pinModalManager->parentalGate->object->IsActive(), isOverLimit);
  }

  Finish(zone->OverrideHealthyUsage());
  EXPECT_FALSE(zone->DisplayHealthyUsageLimitDialogueIfRequired());
}
