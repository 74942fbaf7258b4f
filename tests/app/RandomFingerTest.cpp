// Taps, drags and types at random, on every page and in every scene. Nothing may crash or log an error, and every
// screen must have something that takes a tap.
#include "DemoChild.h"
#include "core/BuildSettings.h"
#include "engine/scenes/Siblings.h"
#include "flow/AppDelegate.h"
#include "support/WildFinger.h"

namespace {

// Says when the finger may leave a place: after this many actions, and once it has touched something below each object
// in `depths`.
struct Stay {
  int actions;
  std::vector<std::string> depths = {};  // parts of object paths
};

class RandomFinger : public DemoChild {
 protected:
  WildFinger finger{Seed()};

  RandomFinger() {
    Siblings::OverrideProgramFolder(nowhere.path);
    finger.pin = pin;
  }
  ~RandomFinger() { Siblings::OverrideProgramFolder({}); }

  void Become(const std::string& child) {
    username = child;
    if (UserManager::student) {
      AppDelegate::Instance->NullCurrentUser();
      Enter("Login");
    }
    SignInAgain();
    BuildSettings::Instance->enableGamesAccess = BuildSettings::Instance->enableMyPagesAccess = true;
  }

  void ActInScene(const std::string& scene, const Stay& stay) {
    auto enter = [&] {
      SignInAgain();
      Enter(scene);
    };
    ActIn(scene, stay, enter, [&] { return Scenes::Active() == scene; });
  }
  void ActOnPage(const std::string& entry, const Stay& stay) {
    Ref<SceneObject> highlight;  // only active while the menu shows this page
    auto open = [&] {
      GoToMenu();
      Menu()->drawer->Show();  // some entries are only set up when they're first shown
      app->Wait(0.5);
      app->Get<Button>(entry)->Press();
      app->Wait(1);
      highlight = app->Find(entry + "/highlight");
    };
    ActIn(entry, stay, open, [&] { return highlight && highlight->ActiveSelf(); });
  }
  void ActFromNode(const std::string& exercise, int actions) {
    SCOPED_TRACE("from the node " + exercise);
    SignInAgain();
    Enter("MainMenu");
    for (const Ref<SceneObject>& nodeObject : Zone()->availableExercises) {
      const auto node = nodeObject->Get<LZUpcomingExercise>();
      if (node->exercise.Name() == exercise) node->OnPress();
    }
    Act(actions);
    WaitForLastTap();
  }
  // Opens the app on a new device, presses this button, and acts wherever it leads. Repeats this until everything in
  // `depths` has been touched.
  void ActOnNewDevice(const std::string& button, const Stay& stay) {
    SCOPED_TRACE("behind " + button);
    for (int done = 0; ContinueStay(stay, done); done += stay.actions) {
      TakeNewDevice();
      Open(product);
      app->UseLongFrames();
      Tap("loginOrGetStartedView/" + button);
      Act(stay.actions);
    }
  }
  void ActAsGuest(const std::string& place, const Stay& stay, std::function<void()> open) {
    auto enter = [&] {
      TakeNewDevice();
      GetStarted();
      app->UseLongFrames();
      open();
    };
    ActIn(place, stay, enter, [] { return Scenes::Active() == "MainMenu"; });
  }

 private:
  TemporaryFolder nowhere;
  std::string username;

  void Act(int actions) {
    for (; actions > 0 && !HasFailure(); --actions) {
      finger.Act(*app);
      if (UserManager::student && UserManager::HasAccount())
        username = UserManager::student->username;  // the username may change
    }
  }
  // Returns false if the finger may leave after this many actions, or if something has failed. If the finger has to try
  // again because it has missed one of the `depths`, first prepares it for that.
  bool ContinueStay(const Stay& stay, int done) {
    const auto missed = std::ranges::find_if(stay.depths, [&](const auto& depth) { return !finger.HasTouched(depth); });
    const bool isLongEnough = done >= stay.actions;
    if (isLongEnough) {
      if (missed == stay.depths.end()) return false;
      const bool startsNextTry = done % stay.actions == 0;
      if (startsNextTry) finger.ResetTouchCounts();  // or it would avoid what it has used a lot
      EXPECT_LT(done, 3000) << "the random finger never reached " << *missed;
    }
    return !HasFailure();
  }
  // Only counts actions in this place. If the finger finds a way out, it acts three more times, and then `enter` brings
  // it back.
  void ActIn(const std::string& place, const Stay& stay, std::function<void()> enter, std::function<bool()> isThere) {
    SCOPED_TRACE("in " + place);
    for (int done = 0; ContinueStay(stay, done);) {
      enter();
      ASSERT_TRUE(isThere()) << "the screen didn't open";
      for (; ContinueStay(stay, done) && isThere(); ++done) Act(1);
      if (!isThere()) {
        finger.AvoidLastTouched();
        Act(3);
      }
      WaitForLastTap();
    }
  }

  void WaitForLastTap() {
    app->Wait(1);  // the last tap may be about to load a scene
    WaitForLoad();
  }
  void SignInAgain() {
    if (UserManager::student && UserManager::HasAccount()) return;
    if (Scenes::Active() != "Login") Enter("Login");
    LogIn(username);
  }
  void GoToMenu() {
    SignInAgain();
    if (Scenes::Active() != "MainMenu") Enter("MainMenu");
  }
};

}  // namespace

FOR_EVERY_PRODUCT(RandomFinger)

TEST_P(RandomFinger, BreaksNothingOnThePagesOfTheMenu) {
  StartDemo();
  ASSERT_NO_FATAL_FAILURE(Become(familyChild));
  ActOnPage("learnMenuButton", {60, {"previousExerciseRecordPopup", "targetOverviewPopup"}});
  ActOnPage("rewardsMenuButton", {40});
  ActOnPage("badgesMenuButton", {40});
  ActOnPage("friendsMenuButton", {60});
  ActOnPage("settingsMenuButton",
            {200, {"accessibilityPanel", "childPanel", "parentPanel", "workProgrammePanel", "aboutPanel"}});
  ActOnPage("starsMenuButton", {3});
  if (product != "tables") ActOnPage("gamesMenuButton", {3});

  ASSERT_NO_FATAL_FAILURE(Become(pupil));
  ActOnPage("badgesMenuButton", {30, {"/BadgesView/"}});  // the older badges page
  ActOnPage("settingsMenuButton", {80});
}

TEST_P(RandomFinger, BreaksNothingInExercisesGamesAndWorlds) {
  StartDemo();
  ASSERT_NO_FATAL_FAILURE(Become(familyChild));
  for (const std::string& exercise : OfferedExercises()) ActFromNode(exercise, 60);
  // Scenes with little to tap need fewer actions than usual, and those with many things need more.
  const Stay usual{70};
  const Stay skipped{0};
  const std::map<std::string, Stay> stays = {
      {"Splash", skipped},    // ends by itself
      {"Login", skipped},     // see BreaksNothingFromTheFirstScreenOn
      {"MainMenu", skipped},  // see BreaksNothingOnThePagesOfTheMenu
      {"NetworkDiagnostics", {3}},
      {"ExerciseIntro", {5}},
      {"Questions", {150, {"/Sidebar/", "exitToolsButton", "reportQuestionModal"}}},
      {"Results", {12}},
      {"ResultsBaseline", {10}},
      {"Pet", {150, {"buyAccessoryPopup", "jukebox/panel"}}},
      {"Panda", {100, {"buyAccessoryPopup", "jukebox/panel"}}},
      {"Wizard", {150, {"buyAccessoryOverlay"}}},
      {"MyTravels", {150, {"passport/panel", "suitcase/panel", "pinSelection", "jukebox/panel"}}}};
  for (const SceneEntry& scene : ScenesOfThisBuild())
    ActInScene(scene.name, stays.contains(scene.name) ? stays.at(scene.name) : usual);

  const bool hasWinterCalendar = product == "maths" || product == "english";
  if (!hasWinterCalendar) return;
  Clock::SetUtc(MakeDateTime(2026, 12, 10, 15));
  ActInScene(product == "maths" ? "Pet" : "MyTravels", {50, {"Calendar/"}});
}

TEST_P(RandomFinger, BreaksNothingFromTheFirstScreenOn) {
  Random::Seed(Seed());
  product = GetParam();
  GoOnline();
  Services::People::Read("tests/app/demo.txt").AddTo(backend->Service());
  finger.entries = {{"/classcode/", "LAKE5"}, {"/email/", "lund@example.org"}, {"/emailinput/", "jo@example.org"},
                    {"/firstname", "Mia"},    {"/lastname", "Moss"},           {"/password", "Otters-42"},
                    {"/username", "ida8"}};
  ActOnNewDevice("getStartedButton", {30});
  ActOnNewDevice("loginButton", {80, {"studentLoginView", "studentTilesView"}});
  ActOnNewDevice("classCodeButton", {60, {"registerStudentView"}});
  ActAsGuest("the sign-up", {60, {"createParentOptionsView"}}, [&] { OpenSettings(); });
}

// Offline, because with a backend the sign-up comes first.
TEST_P(RandomFinger, BreaksNothingOnTheWayToThePlacement) {
  Random::Seed(Seed());
  product = GetParam();
  const bool isTables = product == "tables";
  auto openBirthDate = [&] {
    TapNode(isTables ? "learn" : "assessment");
    if (!isTables) ConfirmIntroduction();
  };
  auto openConfidence = [&] {
    openBirthDate();
    EnterBirthDate();
  };
  ActAsGuest("the birth date", {30, {"calibrationDateOfBirthPopup"}}, openBirthDate);
  ActAsGuest("the confidence", {30, {isTables ? "DifficultyTablesPopup" : "calibrationConfidencePopup"}},
             openConfidence);
}

// On a web site without accounts, there are no web pages for parents, so the app mustn't try to open one.
TEST_P(RandomFinger, OpensNoWebPagesOnASiteWithoutAccounts) {
  Random::Seed(Seed());
  product = GetParam();
  Deployment::Get().hasAccounts = false;
  Platform::lastOpenedUrl.clear();
  ActAsGuest("the grown-ups' tabs", {100, {"workProgrammePanel"}}, [&] {
    State::SetJsonProperty(StateKeys::assessmentDone, true);
    OpenSettings();
  });
  EXPECT_EQ(Platform::lastOpenedUrl, "");
}
