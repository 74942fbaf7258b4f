#include <gmock/gmock.h>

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

using testing::Contains;
using testing::HasSubstr;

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
    if (hasAnswered) CurrentStateManager::SetJsonProperty("questionAnsweredArray", Json::List({1001001}), "versioned");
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

TEST_F(FirstScreenTest, DependsOnSignInTimeAwayAndLink) {
  Open();
  app->Wait(5);
  StudentDAO::Instance->UpdateParent(Pat());
  std::vector<Student> children = {Sam()};
  StudentDAO::Instance->InsertParentWithStudents(Pat(), children);

  enum Who { Nobody, Beginner, Child };  // a beginner hasn't answered any question yet
  struct Case {
    std::string loginState;
    Who who;
    int secondsAway;
    int64_t lastUserId;
    std::string link;
    std::string scene, view;  // where the app goes
    std::string newLoginState;
    std::string loggedOutUserType;  // empty if nobody is logged out automatically
  };
  const std::string stays = "MainMenu";
  constexpr int64_t noUser = -1, sam = 101, pat = 201, stranger = 999;
  const std::vector<Case> cases = {
      // Without a sign-in, only a beginner can go on.
      {"none", Nobody, 5, noUser, "", "Login", "", "none", "None"},
      {"none", Beginner, 900, noUser, "", stays, "", "none", ""},
      {"none", Child, 5, noUser, "", "Login", "", "none", "None"},

      // A child stays signed in for a minute.
      {"student", Child, 60, sam, "", stays, "", "student", ""},
      {"student", Child, 61, sam, "", "Login", "", "none", "Student"},
      {"student", Child, -7200, sam, "", "Login", "", "none", "Student"},  // the clock has been set back
      {"student", Nobody, 5, sam, "", "Login", "", "none", "None"},

      // After a minute, a parent's children have to pick their tile again.
      {"parent", Child, 60, pat, "", stays, "", "parent", ""},
      {"parent", Child, 61, pat, "", "Login", "studentTiles", "parent", "Parent"},
      {"parent", Nobody, 5, pat, "", "Login", "studentTiles", "parent", "Parent"},
      {"parent", Beginner, 900, pat, "", stays, "", "parent", ""},
      {"parent", Child, 61, noUser, "", "Login", "", "none", "SSO"},  // logged in through a web page
      {"parent", Child, 61, stranger, "", "Login", "", "none", "Student"},

      // Guests stay, and so does a child whose kind of sign-in is unknown.
      {"signup", Child, 900, noUser, "", stays, "", "signup", ""},
      {"signup", Nobody, 900, noUser, "", "Login", "", "none", ""},
      {"odd", Child, 900, noUser, "", stays, "", "odd", ""},
      {"odd", Nobody, 5, noUser, "", "Login", "", "none", "Student"},

      // Most links open the login scene, whoever is signed in.
      {"student", Child, 5, sam, "app://parentssologin?user_id=1", "Login", "", "student", ""},
      {"student", Child, 5, sam, "app://studentssologin?login_token=1", "Login", "", "student", ""},
      {"student", Child, 5, sam, "app://switchapp?user_type=parent", "Login", "", "student", ""},
      {"student", Child, 5, sam, "app://classcode", "Login", "classCode", "student", ""},
      {"student", Child, 5, sam, "https://maths.kelvra-uk.example/ZIVe?x=1", "Login", "studentLogin", "student", ""},
      {"parent", Child, 5, pat, "app://accountdeletion?account_deleted=1", "Login", "", "none", ""},
      {"parent", Child, 5, pat, "app://accountdeletion?account_deleted=0", stays, "", "parent", ""},
      {"student", Child, 5, sam, "app://nonsense", stays, "", "student", ""},
      {"student", Child, 5, sam, "https://maths.qa.kelvra-uk.example/ZIVe", stays, "", "student", ""}};

  for (const auto& [loginState, who, secondsAway, lastUserId, link, scene, view, newLoginState, loggedOutUserType] :
       cases) {
    SCOPED_TRACE(fmt::format("{} {} {} {}", loginState, int(who), secondsAway, link));
    SceneParameters::LoadScene("MainMenu");
    app->Wait(4);
    StoredSettings::SetText("loginState", loginState);
    StoredSettings::SetNumber("lastLoggedInUserID", lastUserId);
    SignIn(who == Nobody ? std::nullopt : std::optional(Sam()), /*hasAnswered=*/who == Child);
    AnalyticsService::Reset();

    app->MoveToBackground();
    Clock::Skip(std::chrono::seconds(secondsAway));
    app->MoveToForeground(link);
    app->Wait(4);

    ExpectAlive();
    EXPECT_EQ(Scenes::Active(), scene);
    EXPECT_EQ(SceneParameters::viewToShow, view);
    EXPECT_EQ(bool(SceneParameters::parent), view == "studentTiles");
    EXPECT_EQ(StoredSettings::GetText("loginState"), newLoginState);
    EXPECT_EQ(bool(UserManager::student), scene == stays && who != Nobody);
    EXPECT_EQ(CurrentStateManager::currentState.IsNull(), !UserManager::student);
    const AnalyticsService::Event logout = {"auto_logout", {{"user_type", loggedOutUserType}}};
    EXPECT_EQ(testing::Value(AnalyticsService::Events(), Contains(logout)), !loggedOutUserType.empty());
    ProcessDeepLinkManager::Reset();  // the login scene does this
  }
}

// If the last pupil stayed signed in, the next one to open the laptop would see their learning zone.
TEST_F(FirstScreenTest, PupilIsSignedOutAfterTheDeviceHasBeenAsleep) {
  Open();
  app->Wait(5);
  SignIn(Sam());
  StoredSettings::SetText("loginState", "student");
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
  CurrentStateManager::SetJsonProperty("totalStarsEarned", 7, "versioned");
  CurrentStateManager::SetJsonProperty(StateKeys::countryCode, "usa");
  app.reset();

  Open();
  app->Wait(5);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("totalStarsEarned", "versioned", 0), 7);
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

TEST_F(FirstScreenTest, APreviewOfQuestionsStoresNothing) {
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
