#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "data/StudentDAO.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Clock.h"
#include "flow/AppDelegate.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "network/AnalyticsManager.h"
#include "network/RemoteConfigManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/WorkRecordManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"
#include "support/backend/TestBackend.h"

class FirstScreenTest : public testing::Test {
 protected:
  FirstScreenTest() {
    Clock::SetUtc(MakeDateTime(2026, 1, 5, 9));
    Platform::OverrideReachability(Platform::Reachability::None);
  }
  ~FirstScreenTest() {
    app.reset();
    Clock::Reset();
    Platform::ResetReachability();
  }

  void Open() {
    app.emplace(AppOptions{.dataFolder = folder.path});
    app->EmptyScenesExcept({"Splash"});
  }

  static Parent Pat() {
    return {.id = 201, .email = "pat@example.org", .first_name = "Pat", .family_id = 11, .api_token = "token-201"};
  }
  static Student Sam() {
    return {.id = 101, .username = "sam7", .first_name = "Sam", .api_token = "token-101", .family_id = 11};
  }

  static Student Guest() { return {.username = "Guest", .first_name = "", .api_token = " "}; }

  void SignIn(std::optional<Student> student, bool hasAnswered = true) {
    UserManager::student = student;
    CurrentStateManager::currentState = student ? CurrentStateManager::GenerateNewCurrentState() : Json();
    if (hasAnswered)
      CurrentStateManager::SetJsonProperty("questionAnsweredArray", Json::List({1001001}), productSection);
  }

  // --- Leaving the app and coming back
  static constexpr int64_t noUser = -1, sam = 101, pat = 201, stranger = 999;
  enum Who { Nobody, Beginner, Child };  // a beginner hasn't answered any question yet

  struct Visit {
    std::string loginState;  // the kind of sign-in
    Who who = Child;
    int secondsAway = 5;
    int64_t lastUserId = sam;
    std::string link = {};  // brings the child back, if it isn't empty
  };
  struct Outcome {
    std::string scene = "Login", view = {};
    std::string newLoginState = {};      // empty if it stays the same
    std::string loggedOutUserType = {};  // for the analytics; empty if nobody is logged out automatically
  };
  const Outcome stays = {.scene = "MainMenu"};
  const Outcome familyTiles = {.view = "studentTiles", .loggedOutUserType = "Parent"};
  static Outcome SignedOut(const std::string& userType) {
    return {.newLoginState = "none", .loggedOutUserType = userType};
  }

  void OpenWithFamilyOnDevice() {
    Open();
    app->Wait(5);
    StudentDAO::Instance->UpdateParent(Pat());
    std::vector<Student> children = {Sam()};
    StudentDAO::Instance->InsertParentWithStudents(Pat(), children);
  }
  void LeaveAndReturn(const Visit& visit) {
    SceneParameters::LoadScene("MainMenu");
    app->Wait(4);
    StoredSettings::SetText("loginState", visit.loginState);
    StoredSettings::SetNumber("lastLoggedInUserID", visit.lastUserId);
    SignIn(visit.who == Nobody ? std::nullopt : std::optional(Sam()), /*hasAnswered=*/visit.who == Child);
    AnalyticsService::Reset();

    app->MoveToBackground();
    Clock::Skip(std::chrono::seconds(visit.secondsAway));
    app->MoveToForeground(visit.link);
    app->Wait(4);
  }
  void ExpectOutcome(const Visit& visit, const Outcome& outcome) {
    ExpectAlive();
    EXPECT_EQ(Scenes::Active(), outcome.scene);
    EXPECT_EQ(SceneParameters::viewToShow, outcome.view);
    EXPECT_EQ(bool(SceneParameters::parent), outcome.view == "studentTiles");
    const bool keepsLoginState = outcome.newLoginState.empty();
    EXPECT_EQ(StoredSettings::GetText("loginState"), keepsLoginState ? visit.loginState : outcome.newLoginState);
    const bool staysSignedIn = outcome.scene == "MainMenu" && visit.who != Nobody;
    EXPECT_EQ(bool(UserManager::student), staysSignedIn);
    EXPECT_EQ(CurrentStateManager::currentState.IsNull(), !UserManager::student);
    std::string loggedOutUserTypes;
    for (const AnalyticsService::Event& event : AnalyticsService::Events()) {
      if (event.name == "auto_logout") loggedOutUserTypes += event.parameters.at(0).second;
    }
    EXPECT_EQ(loggedOutUserTypes, outcome.loggedOutUserType);
    ProcessDeepLinkManager::Reset();  // the login scene does this
  }

  // Checks that the app works and nothing covers it.
  static void ExpectAlive() {
    EXPECT_FALSE(SceneParameters::sceneLoading);
    EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
    EXPECT_NE(Scenes::Active(), "Splash");
  }

  TemporaryFolder folder;
  std::optional<WholeApp> app;
};

TEST_F(FirstScreenTest, DependsOnTheSignInAndTheTimeAway) {
  OpenWithFamilyOnDevice();
  const struct {
    std::string what;
    Visit visit;
    Outcome outcome;
  } cases[] = {
      {"nobody has signed in", {.loginState = "none", .who = Nobody}, SignedOut("None")},
      {"beginner without a sign-in", {.loginState = "none", .who = Beginner, .secondsAway = 900}, stays},
      {"work without a sign-in", {.loginState = "none"}, SignedOut("None")},

      {"pupil away for a minute", {.loginState = "student", .secondsAway = 60}, stays},
      {"pupil away for longer", {.loginState = "student", .secondsAway = 61}, SignedOut("Student")},
      {"pupil whose clock was set back", {.loginState = "student", .secondsAway = -7200}, SignedOut("Student")},
      {"pupil's data is missing", {.loginState = "student", .who = Nobody}, SignedOut("None")},

      {"family away for a minute", {.loginState = "parent", .secondsAway = 60, .lastUserId = pat}, stays},
      {"family away for longer", {.loginState = "parent", .secondsAway = 61, .lastUserId = pat}, familyTiles},
      {"no child chosen yet", {.loginState = "parent", .who = Nobody, .lastUserId = pat}, familyTiles},
      {"beginner of the family",
       {.loginState = "parent", .who = Beginner, .secondsAway = 900, .lastUserId = pat},
       stays},
      {"parent has logged in through a web page",
       {.loginState = "parent", .secondsAway = 61, .lastUserId = noUser},
       SignedOut("SSO")},
      {"parent isn't on this device",
       {.loginState = "parent", .secondsAway = 61, .lastUserId = stranger},
       SignedOut("Student")},

      {"guest", {.loginState = "signup", .secondsAway = 900}, stays},
      {"guest's data is missing",
       {.loginState = "signup", .who = Nobody, .secondsAway = 900},
       {.newLoginState = "none"}},
      {"unknown kind of sign-in", {.loginState = "odd", .secondsAway = 900}, stays},
      {"unknown kind of sign-in, without any data", {.loginState = "odd", .who = Nobody}, SignedOut("Student")},
  };
  for (const auto& [what, visit, outcome] : cases) {
    SCOPED_TRACE(what);
    LeaveAndReturn(visit);
    ExpectOutcome(visit, outcome);
  }
}

TEST_F(FirstScreenTest, LinkInterruptsThePupilAndOpensItsLoginPage) {
  OpenWithFamilyOnDevice();
  const std::pair<std::string, std::string> pagesOfLinks[] = {
      {"app://parentssologin?user_id=1", ""},
      {"app://studentssologin?login_token=1", ""},
      {"app://switchapp?user_type=parent", ""},
      {"app://classcode", "classCode"},
      {"https://maths.kelvra-uk.example/ZIVe?x=1", "studentLogin"}};
  for (const auto& [link, page] : pagesOfLinks) {
    SCOPED_TRACE(link);
    const Visit visit = {.loginState = "student", .link = link};
    LeaveAndReturn(visit);
    ExpectOutcome(visit, {.view = page});
  }
}

TEST_F(FirstScreenTest, OtherLinksAreIgnored) {
  OpenWithFamilyOnDevice();
  constexpr char onlyForDevelopers[] = "https://maths.qa.kelvra-uk.example/ZIVe";
  for (const char* link : {"app://nonsense", onlyForDevelopers}) {
    SCOPED_TRACE(link);
    const Visit visit = {.loginState = "student", .link = link};
    LeaveAndReturn(visit);
    ExpectOutcome(visit, stays);
  }
}

TEST_F(FirstScreenTest, FamilyIsForgottenIfItsAccountWasDeleted) {
  OpenWithFamilyOnDevice();
  for (const bool isDeleted : {true, false}) {
    SCOPED_TRACE(isDeleted);
    const std::string link = fmt::format("app://accountdeletion?account_deleted={}", int(isDeleted));
    const Visit visit = {.loginState = "parent", .lastUserId = pat, .link = link};
    LeaveAndReturn(visit);
    ExpectOutcome(visit, isDeleted ? Outcome{.newLoginState = "none"} : stays);
  }
}

// If the last pupil stayed signed in, the next one to open the laptop would see their learning zone.
TEST_F(FirstScreenTest, PupilIsSignedOutAfterTheDeviceHasBeenAsleep) {
  Open();
  app->Wait(5);
  SignIn(Sam());
  StoredSettings::SetText("loginState", "student");
  // The platform only notices the sleep afterwards. It then reports a pause that began 61 seconds ago and ends now.
  Platform::secondsSincePause = 61;
  app->MoveToBackground();
  Platform::secondsSincePause = 0;
  app->MoveToForeground();
  app->Wait(4);
  EXPECT_FALSE(UserManager::student);
  ExpectAlive();
}

// Guests find their work again at the next launch, unless they have signed out.
TEST_F(FirstScreenTest, GuestContinuesAfterARestart) {
  Open();
  app->Wait(5);
  StoredSettings::SetText("loginState", "signup");
  SignIn(Guest());
  CurrentStateManager::SetJsonProperty("totalStarsEarned", 7, productSection);
  CurrentStateManager::SetJsonProperty(StateKeys::countryCode, "usa");
  app.reset();

  Open();
  app->Wait(5);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("totalStarsEarned", productSection, 0), 7);
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "en-US");
  // Resets the locale, or it would still apply in the next test.
  AppDelegate::Instance->NullCurrentUserAsync();
}

// While the clock is a week ahead, the streak looks lost. The recorded days of work bring it back.
TEST_F(FirstScreenTest, GuestGetsTheirStreakBackAfterTheClockWasAhead) {
  Open();
  app->Wait(5);
  StoredSettings::SetText("loginState", "signup");
  SignIn(Guest());
  auto doExercise = [&] {
    SceneParameters::exerciseTimestamp = -1;
    WorkRecordManager::RecordExerciseInWorkRecords(ExerciseNames::xADay, 1, {{.question = Question{.id = 1}}}, {}, 0);
    app->Wait(1);
  };
  for (int day = 1; day <= 4; ++day) {
    doExercise();
    ASSERT_EQ(StreakManager::GetCurrentStreak(), day);
    Clock::Skip(std::chrono::days(1));
  }
  Clock::Skip(std::chrono::days(7));
  StreakManager::GetCurrentStreak();  // resets the streak
  Clock::Skip(-std::chrono::days(7));
  doExercise();
  app.reset();

  Open();
  app->Wait(5);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 5);
}

// The database may be readable again at the next launch, so the app mustn't forget who was signed in.
TEST_F(FirstScreenTest, StartWithoutTheChildrensDatabaseKeepsTheSignIn) {
  Open();
  app->Wait(5);
  StoredSettings::SetText("loginState", "signup");
  SignIn(Guest());
  app.reset();

  const std::filesystem::path database = folder.path / "studentRecords.db";
  const std::filesystem::path backup = folder.path / "backup";
  std::filesystem::rename(database, backup);
  std::filesystem::create_directory(database);  // a folder can't be opened as a database
  Open();
  app->Wait(5);
  app->ExpectError("No work can be saved");
  EXPECT_EQ(Scenes::Active(), "Login");
  app.reset();

  std::filesystem::remove(database);
  std::filesystem::rename(backup, database);
  Open();
  app->Wait(5);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_TRUE(UserManager::student);
}

// If the app goes to the background while it starts, it must still show its first screen and follow its link. The link
// may come at launch, or while the app is in the background.
TEST_F(FirstScreenTest, AppearsEvenIfTheAppGoesToTheBackgroundAtAnyMoment) {
  struct Links {
    std::string atLaunch, inBackground;
  };
  const Links allLinks[] = {{"", ""}, {"app://classcode", ""}, {"", "app://classcode"}};
  // In Iceland, the app doesn't load its remote configuration, but still waits a second for it at startup.
  TestBackend backend;
  backend.server.On("GET", "/prod/userlocation",
                    [](const HttpRequest&) { return HttpAnswer{.body = R"({"country":"IS"})"}; });
  for (int frames : {0, 1, 2, 5, 30, 70, 100, 130, 200}) {
    for (const auto& [atLaunch, inBackground] : allLinks) {
      SCOPED_TRACE(fmt::format("{} {} {}", frames, atLaunch, inBackground));
      Platform::ThisDevice().launchLink = atLaunch;
      RemoteConfigManager::isRemoteConfigInitialized = false;
      Open();
      for (int i = 0; i < frames; ++i) app->Frame();
      app->MoveToBackground();
      app->MoveToForeground(inBackground);
      app->Wait(8);

      ExpectAlive();
      EXPECT_EQ(Scenes::Active(), "Login");
      const bool hasLink = !atLaunch.empty() || !inBackground.empty();
      EXPECT_EQ(SceneParameters::viewToShow, hasLink ? "classCode" : "");
      app.reset();
    }
  }
  AnalyticsService::Reset();
}

// If the app decides to sign out while a scene is loading, it must wait, or its request for the login scene would be
// dropped.
TEST_F(FirstScreenTest, SignOutWaitsForTheSceneThatIsLoading) {
  Open();
  app->Wait(5);
  SignIn(Sam());
  StoredSettings::SetText("loginState", "student");
  SceneParameters::LoadScene("Results");
  AppDelegate::Instance->DetermineLoginState();
  EXPECT_TRUE(UserManager::student);
  app->Wait(5);
  EXPECT_FALSE(UserManager::student);
  EXPECT_EQ(Scenes::Active(), "Login");
}

// In this small flavour, nobody signs in, so the time doesn't matter.
TEST_F(FirstScreenTest, PreviewOfQuestionsDoesntStoreWhenItWasClosed) {
  Open();
  BuildSettings::Instance->sampleQuestionsBuild = true;
  app->Wait(5);
  app->MoveToBackground();
  EXPECT_FALSE(StoredSettings::Has("appClosedTimestamp"));
}

TEST_F(FirstScreenTest, LaunchLinkIsOnlyFollowedOnce) {
  Platform::ThisDevice().launchLink = "app://classcode?region=us";
  Open();
  app->Wait(5);
  EXPECT_EQ(SceneParameters::viewToShow, "classCode");
  EXPECT_EQ(StoredSettings::GetText("region"), "us");
  EXPECT_TRUE(Platform::ThisDevice().launchLink.empty());
}
