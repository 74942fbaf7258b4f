// The first day that a child spends with the app, as a guest without a backend or with the local services, and the day
// after. With PICTURES=folder in the environment, each screen on the way is kept as a picture.
#include <gmock/gmock.h>

#include "concepts/LessonPlayer.h"
#include "exercise/PlayingChild.h"
#include "flow/overlays/OfflineFlag.h"
#include "learningzone/LearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "login/LoginTest.h"

namespace {

struct Day {
  std::string product;
  std::string first;         // the exercise that the first day leads to
  std::string second;        // and the one of the next day: new words are practised for several days
  bool hasPlacement = true;  // otherwise the child rates the tables it knows
};

const Day allDays[] = {{"maths", "newThisWeek", "xADay"},
                       {"english", "newThisWeek", "xADay"},
                       {"tables", "learn", "learn", false},
                       {"spell", "words", "words"}};

class ChildsDay : public LoginTest, public testing::WithParamInterface<Day> {
 protected:
  void Picture(const std::string& name) {
    app->PictureInAllShapes(fmt::format("{}-{:02}-{}", GetParam().product, ++pictures, name));
  }
  void TapAndWait(const std::string& name) {
    Tap(name);
    WaitForLoad();
  }

  void GetStarted() {
    Open(GetParam().product);
    Picture("first-screen");
    Tap("getStartedButton");
    if (GetParam().product == "maths") {
      Picture("region");
      Next();
    }
    Picture("curriculum");
    Next();
    WaitForLoad();
  }

  // --- In the learning zone
  Ref<LearningZone> Zone() { return Stage::Scene().GetBelow<LearningZone>(); }
  std::vector<std::string> Offered() {
    std::vector<std::string> keys;
    for (const Ref<SceneObject>& node : Zone()->availableExercises)
      keys.push_back(node->Get<LZUpcomingExercise>()->exercise);
    return keys;
  }
  size_t FinishedWork() {
    return size_t(std::ranges::count_if(Zone()->completedExercises, [](const Ref<SceneObject>& node) {
      return bool(node->Get<LearningZoneActivity>());
    }));
  }
  void TapNode(const std::string& exercise) {
    for (const Ref<SceneObject>& node : Zone()->availableExercises) {
      if (node->Get<LZUpcomingExercise>()->exercise != exercise) continue;
      app->TapAt(node->Position());
      app->Wait(1);
      return;
    }
    FAIL() << exercise << " is not offered";
  }
  // The tour of the first visits, as far as it goes.
  void FollowTour() {
    for (int step = 0; step < 6; ++step) {
      app->Wait(2);
      if (Zone()->targetOverviewPopup->view->object->IsActive()) Tap("targetOverviewPopup/view/card/closeButton");
      else if (Zone()->walkthrough->object->IsActive()) {
        Picture("tour");
        Tap("walkthrough/tooltip/nextButton");
      }
    }
    if (app->Find("drawer")->IsActive()) {  // the last step opens the menu
      Picture("menu");
      Tap("overlayButton");
    }
  }

  void EnterBirthDate() {
    Picture("birth-date");
    Tap("openPicker");
    Picture("years");
    Tap("year7");
    Picture("months");
    Tap("month3");
    Picture("birth-date-entered");
    Tap("calibrationDateOfBirthPopup/modal/buttons/primaryButton");
  }
  void LetsGo() {
    Picture("introduction");
    Tap("baselineIntroPopup/content/buttons/primaryButton");
  }
  void EnterPlacement() {
    LetsGo();
    EnterBirthDate();
    Tap("segment4");
    Picture("confidence");
    TapAndWait("calibrationConfidencePopup/modal/buttons/primaryButton");
  }
  void RateTables() {
    EnterBirthDate();
    for (int page = 0; page < 3; ++page) {
      Picture("tables");
      Tap("turning/nextButton");
      app->Wait(0.5);
    }
    TapAndWait("turning/confirmButton");
  }

  // --- In an exercise. Every sixth answer is wrong at first.
  void Play() {
    ASSERT_EQ(Scenes::Active(), "Questions");
    PlayingChild child(*app, PlayingChild::Hands::Finger);
    for (int answers = 0; answers < 60 && Scenes::Active() == "Questions"; ++answers) {
      Ref<ExerciseManager> screen = Stage::Scene().GetBelow<ExerciseManager>();
      SCOPED_TRACE(fmt::format("question {}: {}", screen->questionData.id, screen->questionData.question_type));
      const int question = screen->questionIndex;
      Picture("question-" + screen->questionData.question_type);
      if (++answered % 6 != 5 || !child.AnswerWrong(*screen)) child.AnswerRight(*screen);
      app->Wait(2.5);
      if (screen && screen->questionIndex == question) {
        Picture("second-try");
        child.AnswerRight(*screen);
        app->Wait(2.5);
      }
      if (screen)
        ASSERT_NE(screen->questionIndex, question) << screen->questionData.question << " " << screen->questionData.a;
    }
    WaitForLoad();
  }
  void CollectStars() {
    Picture("results");
    if (Scenes::Active() == "ResultsBaseline") Tap("rating3");
    Tap("collectStars");
    app->Wait(1);
    Picture("stars");
    for (int i = 0; i < 10 && Scenes::Active() != "MainMenu"; ++i) app->Wait(1);
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }
  void StartFromIntro() {
    ASSERT_EQ(Scenes::Active(), "ExerciseIntro");
    app->Wait(1);
    Picture("intro");
    if (!GetParam().hasPlacement) return TapAndWait("learnView/card/tablesSelection/2");
    const std::string buttons = "exerciseView/card/buttons/";
    const bool comesWithTest = app->Find(buttons + "secondaryButton")->ActiveSelf();  // new words: practice comes first
    TapAndWait(buttons + (comesWithTest ? "secondaryButton" : "primaryButton"));
  }
  void DoPlacement() {
    TapNode("assessment");
    EnterPlacement();
    for (int round = 0; round < 5 && !HasFatalFailure(); ++round) {
      Play();
      CollectStars();
      Picture("zone");
      if (State::IsAssessmentDone()) return;
      FollowTour();
      TapNode("assessment");
      WaitForLoad();
      StartFromIntro();
    }
    FAIL() << "the placement does not end";
  }
  void DoFirstTable() {
    TapNode("learn");
    RateTables();
    ASSERT_NO_FATAL_FAILURE(StartFromIntro());
    ASSERT_NO_FATAL_FAILURE(Play());
    ASSERT_NO_FATAL_FAILURE(CollectStars());
  }
  // For a concept that has no lesson yet.
  void PlaySampleLesson() {
    const std::vector<ListedLesson> lessons = LessonPlayer::AllLessons();
    const int product = BuildSettings::Instance->productId;
    if (product == Constants::TABLES) return;  // it has no lessons
    const bool isPaged = product == Constants::SPELL;
    const auto sample = std::ranges::find_if(lessons, [&](const ListedLesson& lesson) {
      return lesson.product == product && (lesson.form == "paged") == isPaged;
    });
    ASSERT_NE(sample, lessons.end());
    const int conceptId = std::exchange(SceneParameters::conceptId, sample->id);
    SceneParameters::LoadSceneWithExistingParameters(isPaged ? "ConceptExplanation" : "ScrollingConceptExplanation");
    WaitForLoad();
    LessonPlayer::Play({*app});
    SceneParameters::conceptId = conceptId;
    app->Wait(4);  // its stars fly to their badge
  }
  void DoExercise(const std::string& exercise) {
    TapNode(exercise);
    WaitForLoad();
    if (!LessonPlayer::IsInLesson()) StartFromIntro();  // a scrolling lesson is its own intro
    if (LessonPlayer::IsInLesson()) LessonPlayer::Play({*app});
    else if (exercise == GetParam().first && !hasHadLesson) PlaySampleLesson();
    hasHadLesson = true;
    WaitForLoad();
    Play();
    CollectStars();
  }

 private:
  int pictures = 0, answered = 0;
  bool hasHadLesson = false;
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, ChildsDay, testing::ValuesIn(allDays),
                         [](const auto& day) { return day.param.product; });

TEST_P(ChildsDay, LeadsFromTheFirstScreenToTheNextMorning) {
  const Day day = GetParam();
  GetStarted();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  Picture("zone");
  if (day.hasPlacement) {
    ASSERT_NO_FATAL_FAILURE(DoPlacement());
    EXPECT_THAT(Offered(), testing::Contains(day.first));
    FollowTour();
    ASSERT_NO_FATAL_FAILURE(DoExercise(day.first));
  } else {
    ASSERT_NO_FATAL_FAILURE(DoFirstTable());
  }
  Picture("zone");
  FollowTour();
  Picture("zone-after-tour");
  const size_t finished = FinishedWork();
  const std::vector<std::string> offered = Offered();
  const int stars = State::GetJsonProperty("points", "versioned", 0);
  EXPECT_GE(finished, 1);
  EXPECT_GT(stars, 0);

  CloseFor(std::chrono::hours(20));
  Open(day.product);
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  Picture("next-morning");
  EXPECT_EQ(FinishedWork(), finished);
  EXPECT_EQ(Offered(), offered);
  EXPECT_EQ(State::GetJsonProperty("points", "versioned", 0), stars);
  ASSERT_NO_FATAL_FAILURE(DoExercise(day.second));
  Picture("zone");
  EXPECT_EQ(FinishedWork(), finished + 1);
  EXPECT_GT(State::GetJsonProperty("points", "versioned", 0), stars);
}

// --- The same with the local services, as `run` starts the app

namespace {

class FirstFiveMinutes : public ChildsDay {
 protected:
  FirstFiveMinutes() {
    eachFrame = [this] {
      const Ref<OfflineFlag> flag = OfflineFlag::Instance;
      if (flag && flag->offlineFlagButton->object->IsActive() && flag->offlineFlagButton->Opacity() > 0)
        ++framesOffline;
    };
  }

  void FillInSignUp() {
    Picture("sign-up-child");
    TypeInto("createChildView/form/content/firstNameInput", "mia");
    Next();
    Picture("sign-up-parent");
    TypeInto("createParentView/form/content/names/firstNameInput", "jo");
    TypeInto("createParentView/form/content/names/lastNameInput", "moss");
    Next();
    TypeInto("createParentOptionsView/form/content/account/emailInput", "jo@no-such-host.example");
    TypeInto("createParentOptionsView/form/content/account/passwordInput", "Otters-42");
    Tap("termsAgreementToggle/box");
    Picture("sign-up-account");
    Next();
    WaitForLoad();
    Picture("signed-up");
  }
  void OpenSettings() {
    Tap("mainMenuButton");
    Tap("settingsMenuButton");
    app->Wait(1);
  }
  void PickFirstChild() {
    Picture("family");
    TapAndWait("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  }
  int Stars() { return State::GetJsonProperty("points", "versioned", 0); }

  int framesOffline = 0;
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, FirstFiveMinutes, testing::ValuesIn(allDays),
                         [](const auto& day) { return day.param.product; });

TEST_P(FirstFiveMinutes, LeadThroughTheSignUpToAnAccountThatAllProductsKnow) {
  GoOnline();
  GetStarted();
  if (GetParam().hasPlacement) {
    TapNode("assessment");
    LetsGo();
  } else {
    OpenSettings();  // times tables begin without an introduction, and so without asking for an account
  }
  ASSERT_NO_FATAL_FAILURE(FillInSignUp());
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  ASSERT_NE(UserManager::student->id, 0);
  EXPECT_EQ(TextOf("studentNameText"), "Mia");
  EXPECT_THAT(Offered(), testing::Not(testing::Contains("addedExtra")));
  EXPECT_FALSE(Zone()->okPopup->object->IsActive());  // where a warning about the clock would stand

  if (GetParam().hasPlacement) {
    ASSERT_NO_FATAL_FAILURE(DoPlacement());
    Picture("first-streak-saver");
    Tap("LearnView/choiceModal/modal/buttons/primaryButton");
  } else {
    ASSERT_NO_FATAL_FAILURE(DoFirstTable());
  }
  FollowTour();
  const int child = UserManager::student->id, stars = Stars();
  EXPECT_GT(stars, 0);
  EXPECT_FALSE(backend->Received("recordexerciseattempt").empty());

  OpenSettings();
  Picture("settings");
  EXPECT_TRUE(app->Find("views/SettingsView")->IsActive());

  CloseFor(std::chrono::hours(1));
  Open(GetParam().product);
  PickFirstChild();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Stars(), stars);

  TakeOtherDevice();  // each product has a data folder of its own
  Open(GetParam().product == "english" ? "spell" : "english");
  Tap("loginOrGetStartedView/loginButton");
  Tap("parentButton");
  TypeInto("parentLoginView/form/card/content/fields/email", "jo@no-such-host.example");
  TypeInto("parentLoginView/form/card/content/fields/password", "Otters-42");
  TapAndWait("parentLoginView/form/goButton");
  PickFirstChild();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->id, child);
  EXPECT_EQ(State::GetJsonProperty("points", GetParam().product, 0), stars);
  EXPECT_EQ(framesOffline, 0);
}

TEST_P(FirstFiveMinutes, AGuestOfAnOfflineDayStaysOneUntilItSignsUp) {
  GetStarted();
  State::AddStars(9);
  EXPECT_GT(framesOffline, 0);
  CloseFor(std::chrono::days(1));
  GoOnline();
  Open(GetParam().product);
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->username, "Guest");
  for (const HttpRequest& request : backend->server.Requests()) EXPECT_EQ(request.method, "GET") << request.path;

  OpenSettings();
  ASSERT_NO_FATAL_FAILURE(FillInSignUp());
  EXPECT_EQ(Json::Parse(backend->StateOf(UserManager::student->id))[GetParam().product].Get("points", 0), 9);
}
