// A child's first day with the app and the day after, as a guest without a backend or with the local services. If the
// environment variable PICTURES names a folder, saves a picture of each screen on the way.
#include <gmock/gmock.h>

#include "data/QuestionDAO.h"
#include "flow/overlays/OfflineFlag.h"
#include "support/Finish.h"
#include "support/GuestChild.h"

namespace {

struct Day {
  std::string product;
  std::string first;         // the exercise on the first day
  std::string second;        // the exercise on the next day; new words are practised for several days
  bool hasPlacement = true;  // if false, the child rates the times tables they know instead
};

const Day allDays[] = {{"maths", "newThisWeek", "xADay"},
                       {"english", "newThisWeek", "xADay"},
                       {"tables", "learn", "learn", false},
                       {"spell", "words", "words"}};

class ChildsDay : public GuestChild, public testing::WithParamInterface<Day> {
 protected:
  ChildsDay() { product = GetParam().product; }
  void Picture(const std::string& name) override {
    app->PictureInAllShapes(fmt::format("{}-{:02}-{}", GetParam().product, ++pictures, name));
  }
  // Gets the fifth question wrong, and then every sixth.
  bool KnowsAnswer(const Question&) override {
    ++answered;
    return answered % 6 != 5;
  }
  static int Stars() { return State::GetJsonProperty("points", productSection, 0); }

 private:
  int pictures = 0, answered = 0;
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
    EXPECT_THAT(OfferedExercises(), testing::Contains(day.first));
    FollowTour();
    ASSERT_NO_FATAL_FAILURE(DoExercise(day.first));
  } else {
    ASSERT_NO_FATAL_FAILURE(DoFirstTable());
  }
  Picture("zone");
  FollowTour();
  Picture("zone-after-tour");

  const size_t finished = CompletedExerciseCount();
  const std::vector<std::string> offered = OfferedExercises();
  const int stars = Stars();
  EXPECT_GE(finished, 1);
  EXPECT_GT(stars, 0);

  CloseFor(std::chrono::hours(20));
  Open(day.product);
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  Picture("next-morning");
  EXPECT_EQ(CompletedExerciseCount(), finished);
  EXPECT_EQ(OfferedExercises(), offered);
  EXPECT_EQ(Stars(), stars);

  ASSERT_NO_FATAL_FAILURE(DoExercise(day.second));
  Picture("zone");
  EXPECT_EQ(CompletedExerciseCount(), finished + 1);
  EXPECT_GT(Stars(), stars);
}

// --- A child's first minutes with the local services, which `run` starts with the app

namespace {

class FirstFiveMinutes : public ChildsDay {
 protected:
  int framesOffline = 0;  // in which the offline badge was visible

  FirstFiveMinutes() {
    onFrame = [this] {
      if (IsOfflineBadgeVisible()) ++framesOffline;
    };
  }

  void SignUp() {
    GoOnline();
    GetStarted();
    if (GetParam().hasPlacement) {
      TapNode("assessment");
      ConfirmIntroduction();
    } else {
      // The other apps ask for an account before the placement test. Times tables has no such test, but its settings
      // ask.
      OpenSettings();
    }
    ASSERT_NO_FATAL_FAILURE(FillInSignUp());
    ASSERT_EQ(Scenes::Active(), "MainMenu");
    ASSERT_NE(UserManager::student->id, 0);
  }
  void EarnFirstStars() {
    if (GetParam().hasPlacement) {
      ASSERT_NO_FATAL_FAILURE(DoPlacement());
      Picture("first-streak-saver");
      Tap("LearnView/choiceModal/modal/buttons/primaryButton");
    } else {
      ASSERT_NO_FATAL_FAILURE(DoFirstTable());
    }
    FollowTour();
    EXPECT_GT(Stars(), 0);
  }
  void SignInAsParent() {
    Tap("loginOrGetStartedView/loginButton");
    Tap("parentButton");
    FillInParentLogin("jo@no-such-host.example", "Otters-42");
    TapAndWait("parentLoginView/form/goButton");
  }

 private:
  static bool IsOfflineBadgeVisible() {
    const Ref<OfflineFlag> flag = OfflineFlag::Instance;
    return flag && flag->offlineFlagButton->object->IsActive() && flag->offlineFlagButton->Opacity() > 0;
  }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, FirstFiveMinutes, testing::ValuesIn(allDays),
                         [](const auto& day) { return day.param.product; });

TEST_P(FirstFiveMinutes, LeadThroughTheSignUpToThePathAndTheSettings) {
  ASSERT_NO_FATAL_FAILURE(SignUp());
  EXPECT_EQ(TextOf("studentNameText"), "Mia");
  const std::string workSetByAnAdult = "addedExtra";
  EXPECT_THAT(OfferedExercises(), testing::Not(testing::Contains(workSetByAnAdult)));
  EXPECT_FALSE(Zone()->okPopup->object->IsActive()) << "a warning that the clock is wrong?";

  ASSERT_NO_FATAL_FAILURE(EarnFirstStars());
  OpenSettings();
  Picture("settings");
  EXPECT_TRUE(app->Find("views/SettingsView")->IsActive()) << "only guests are asked to sign up first";
  EXPECT_EQ(framesOffline, 0) << "the backend could be reached all the time";
}

TEST_P(FirstFiveMinutes, CreateAnAccountThatWorksInAllProducts) {
  ASSERT_NO_FATAL_FAILURE(SignUp());
  ASSERT_NO_FATAL_FAILURE(EarnFirstStars());
  EXPECT_FALSE(backend->ReceivedBodies("recordexerciseattempt").empty());
  const int child = UserManager::student->id;
  const int stars = Stars();

  // The child comes back an hour later.
  CloseFor(std::chrono::hours(1));
  Open(GetParam().product);
  PickFirstChild();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Stars(), stars);

  // The parent signs in on another device, and in another app.
  TakeOtherDevice();
  Open(GetParam().product == "english" ? "spell" : "english");
  SignInAsParent();
  PickFirstChild();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->id, child);
  EXPECT_EQ(State::currentState[GetParam().product].Get("points", 0), stars);

  EXPECT_EQ(framesOffline, 0) << "the backend could be reached all the time";
}

TEST_P(FirstFiveMinutes, OfflineGuestStaysAGuestUntilTheySignUp) {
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

// --- A child who is called away

namespace {

class CalledAway : public GuestChild {
 protected:
  bool knowsAnswers = true;

  CalledAway() { product = "maths"; }
  bool KnowsAnswer(const Question&) override { return knowsAnswers; }
  void ComeBackAfter(int days) {
    CloseFor(std::chrono::days(days));
    Open(product);
    FollowTour();
  }
};

}  // namespace

TEST_F(CalledAway, OnlyRepeatsAFinishedLessonAfterALongTime) {
  GetStarted();
  ASSERT_NO_FATAL_FAILURE(DoPlacement());
  FollowTour();
  const int requiredXADays = Finish(Zone()->learningZoneManager->GetRequiredForNTW());
  ASSERT_NO_FATAL_FAILURE(OpenExercise("newThisWeek"));
  const int lessonStars = SceneParameters::conceptStars;
  EXPECT_GT(lessonStars, 0);

  // From now on, the path also has the X-a-day, and homework with the same lesson.
  State::SetJsonProperty("xADayCountBeforeNTW", requiredXADays, productSection);
  QuestionDAO::Instance->InsertAssignments({{.id = 1,
                                             .concept_id = SceneParameters::conceptId,
                                             .user_id = UserManager::student->id,
                                             .date_to_show = "2026-03-01 00:00:00"}});
  ComeBackAfter(1);
  ASSERT_NO_FATAL_FAILURE(DoExercise("xADay"));  // its results mustn't bring back the lesson

  const std::tuple<int, std::string, std::string> visits[] = {{1, "newThisWeek", "Questions"},
                                                              {1, "addedExtra", "Questions"},
                                                              {9, "newThisWeek", "ScrollingConceptExplanation"}};
  for (const auto& [days, exercise, scene] : visits) {
    SCOPED_TRACE(exercise);
    ComeBackAfter(days);
    TapNode(exercise);
    if (exercise == "addedExtra") Tap("assignmentsGrid/LZAssignmentCell/letsGoButton");
    WaitForLoad();
    EXPECT_EQ(Scenes::Active(), scene);
    EXPECT_EQ(SceneParameters::conceptStars, scene == "Questions" ? lessonStars : 0);
  }
}

TEST_F(CalledAway, RepeatsALessonWhoseQuestionsWentWrong) {
  GetStarted();
  ASSERT_NO_FATAL_FAILURE(DoPlacement());
  FollowTour();
  ASSERT_NO_FATAL_FAILURE(OpenExercise("newThisWeek"));
  knowsAnswers = false;
  ASSERT_NO_FATAL_FAILURE(Play());
  EXPECT_FALSE(CanPress("collectStars"));
  // This must be saved by now, because Safari saves nothing while the page is being closed.
  EXPECT_EQ(Saved()[product], State::currentState[product]);

  ComeBackAfter(1);
  TapNode("newThisWeek");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "ScrollingConceptExplanation");
}
