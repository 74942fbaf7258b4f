// Tests that every kind of child gets from the first launch to the exercises in every product, and back there the next
// day. Each kind signs in differently.
#include "EveryProduct.h"
#include "app/SceneList.h"
#include "core/BuildSettings.h"
#include "engine/values/Random.h"
#include "support/GuestChild.h"

namespace {

class EveryChild;

struct KindOfChild {
  const char* name;
  void (EveryChild::*begin)();     // from the first screen to the learning zone
  void (EveryChild::*comeBack)();  // the next day
};

class EveryChild : public GuestChild, public testing::WithParamInterface<std::tuple<std::string, KindOfChild>> {
 public:
  void Guest() { GetStarted(); }
  void IsStillThere() { Open(product); }

  void ChildOfAParent() {
    GoOnline();
    GetStarted();
    if (product == "tables") {
      OpenSettings();
    } else {  // the placement asks for a parent's account
      TapNode("assessment");
      ConfirmIntroduction();
    }
    FillInSignUp();
  }
  void PicksItsTile() {
    Open(product);
    PickFirstChild();
  }

  void NewPupilWithClassCode() {
    GoOnline();
    OpenFirst("classCodeButton");
    Tap("newPupilButton");
    TypeInto("classCode", "hill3");
    for (int page = 0; page < 2; ++page) TapAndWait("classCodeView/form/goButton");
    TypeInto("firstNameField", "Zoe");
    Tap("dateOfBirthButton");
    Tap("year6");
    Tap("month3");
    TapAndWait("registerStudentView/form/goButton");
    password = TextOf("loginDetails/password/value");
    TapAndWait("registerStudentView/form/goButton");
    Next();         // chooses the curriculum
    WaitForLoad();  // the path is redrawn
  }
  void PupilOfTheSchool() {
    GoOnline();
    OpenFirst("loginOrGetStartedView/loginButton");
    Tap("studentButton");
    TypeInto("studentLoginView/form/card/content/fields/username", "kim8");
    password = "plums";
    LogIn();
  }
  void TypesItsPassword() {
    Open(product);
    LogIn();
  }

  void ChildWithAccessCode() {
    GoOnline();
    onFrame = [] {  // turns access codes on, as in the builds that have them
      if (BuildSettings::Instance->enableAccessCodes) return;
      BuildSettings::Instance->enableAccessCodes = true;
      Scenes::SetList(ScenesOfThisBuild());
    };
    TypesItsCode();
  }
  void TypesItsCode() {
    Open(product);
    ASSERT_EQ(Scenes::Active(), "AccessCodeLogin");
    Tap("loginWithAccessCodeButton");
    Tap("username");
    for (auto [letters, digit] : {std::pair("eve", "9"), {"owl", "7"}}) {
      TapKeys(letters);
      Tap("Symbols");
      TapKeys(digit);
      Tap("Symbols");
      Tap("Done");  // goes to the next field, and from the last one logs in
    }
    WaitForLoad();
  }

 protected:
  bool KnowsAnswer(const Question&) override { return true; }

  void AnswerAQuestionOf(const std::string& exercise) {
    OpenExercise(exercise);
    ASSERT_EQ(Scenes::Active(), "Questions");
    const auto screen = Stage::Scene().GetInSubtree<ExerciseManager>();
    PlayingChild(*app, PlayingChild::Hands::Finger).AnswerRight(*screen);
    app->Wait(2.5);
    ASSERT_EQ(screen->responses.size(), 1u);
    EXPECT_TRUE(screen->responses[0].IsCorrectOnFirstAttempt());
  }

 private:
  std::string password;

  void OpenFirst(const std::string& button) {
    Open(product);
    Tap(button);
    if (product == "maths") Next();  // chooses the region
  }
  void LogIn() {
    TypeInto("studentLoginView/form/card/content/fields/password", password);
    TapAndWait("studentLoginView/form/goButton");
  }
};

const KindOfChild kinds[] = {
    {"Guest", &EveryChild::Guest, &EveryChild::IsStillThere},  // without a network
    {"ChildOfAParent", &EveryChild::ChildOfAParent, &EveryChild::PicksItsTile},
    {"NewPupilWithClassCode", &EveryChild::NewPupilWithClassCode, &EveryChild::TypesItsPassword},
    {"PupilOfTheSchool", &EveryChild::PupilOfTheSchool, &EveryChild::TypesItsPassword},
    {"ChildWithAccessCode", &EveryChild::ChildWithAccessCode, &EveryChild::TypesItsCode},
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, EveryChild,
                         testing::Combine(testing::Values("maths", "english", "tables", "spell"),
                                          testing::ValuesIn(kinds)),
                         [](const auto& row) { return std::get<0>(row.param) + std::get<1>(row.param).name; });

TEST_P(EveryChild, GetsToTheExercisesOnTheFirstDayAndTheNext) {
  Random::Seed(7);
  const auto& [name, kind] = GetParam();
  product = name;
  const std::string exercise = ExerciseWithNewTopics(product);

  (this->*kind.begin)();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  app->UseLongFrames();
  ASSERT_NO_FATAL_FAILURE(product == "tables" ? DoFirstTable() : DoPlacement());
  FollowTour();
  ASSERT_NO_FATAL_FAILURE(AnswerAQuestionOf(exercise));

  CloseFor(std::chrono::hours(20));
  (this->*kind.comeBack)();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  app->UseLongFrames();
  FollowTour();
  ASSERT_NO_FATAL_FAILURE(AnswerAQuestionOf(exercise));
}
