#include "SchedulingFixture.h"
#include "engine/objects/Stage.h"
#include "network/AnalyticsManager.h"
#include "scheduling/QuestionScheduler.h"
#include "support/AppDriver.h"

namespace {

class ExerciseIntro : public SchedulingFixture {
 protected:
  AppDriver app;
  Ref<QuestionScheduler> screen;
  std::string nextScene;

  ExerciseIntro() {
    SceneParameters::loader = [this](const std::string& scene) { nextScene = scene; };
  }
  ~ExerciseIntro() {
    SceneParameters::loader = nullptr;
    SceneParameters::sceneLoading = false;
  }

  void Open(const std::string& exercise) {
    SceneParameters::sceneLoading = false;
    SceneParameters::exercise = ExerciseKind::Called(exercise);
    Scenes::SetList({{"ExerciseIntro", "scheduling/ExerciseIntro"}});
    Scenes::Load("ExerciseIntro");
    app.Wait(1);
    screen = Stage::Scene().GetInSubtree<QuestionScheduler>();
    app.Picture(CurrentStateManager::GetProduct() + "-" + exercise);
  }
  // Returns "" if the button is hidden.
  static std::string CaptionOf(const Ref<CTAButton>& button) {
    if (!button->object->IsActive()) return "";
    return button->label->GetText() + (button->Interactable() ? "" : " (off)");
  }
};

}  // namespace

TEST_F(ExerciseIntro, LeadsIntoTheExercise) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.1"})");
  Open("newThisWeek");
  EXPECT_EQ(screen->titleText->GetText(), "New this week");
  EXPECT_EQ(screen->messageText->GetText(), "Maths 12");

  app.Tap("primaryButton");
  while (nextScene.empty()) app.Wait(0.1);
  EXPECT_EQ(nextScene, "ConceptExplanation");
  EXPECT_EQ(SceneParameters::questions.size(), 10);
  EXPECT_EQ(SceneParameters::conceptId, 1012);
  EXPECT_EQ(SceneParameters::exercise.Name(), "newThisWeek");
}

TEST_F(ExerciseIntro, CanBeStartedByKeyboard) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.1"})");
  Open("newThisWeek");
  for (Key key : {Key::Tab, Key::Return}) app.PressKey(key);
  app.Wait(2);
  EXPECT_TRUE(nextScene.ends_with("ConceptExplanation")) << nextScene;
}

TEST_F(ExerciseIntro, PlacementTestComesFirst) {
  SignIn("maths");
  Finish(AssessmentManager::StartAssessment(/*age=*/6, /*confidence=*/3, ""));
  Open("xADay");
  EXPECT_EQ(screen->titleText->GetText(), "5 questions")
      << "each part of the placement test shows its own number of questions";
  app.Tap("primaryButton");
  EXPECT_EQ(nextScene, "Questions");
  EXPECT_EQ(SceneParameters::exercise.Name(), "assessment");
  EXPECT_EQ(SceneParameters::questions.size(), 5);

  AssessmentData record = *CurrentStateManager::GetAssessmentData();
  record.iterationScores.push_back(Decimal(6));
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, record);
  Open("xADay");
  EXPECT_EQ(screen->titleText->GetText(), "5 questions");
}

TEST_F(ExerciseIntro, SpellingOffersPracticeAndTest) {
  SignIn("spell", R"({"assessmentDone":true,"kelvraAge":"6.1"})");
  struct {
    int quarter;
    std::string primary, secondary;
  } cases[] = {{1, "Test (off)", "Practise"}, {4, "Test", "Practise"}, {5, "Test", "Practise (off)"}};
  for (auto& [quarter, primary, secondary] : cases) {
    Set("currentQuarter", quarter);
    Open("words");
    EXPECT_EQ(CaptionOf(screen->primaryButton), primary);
    EXPECT_EQ(CaptionOf(screen->secondaryButton), secondary);
  }
  app.Tap("primaryButton");
  EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "Questions wordsTest");
  EXPECT_EQ(SceneParameters::questions.size(), 5);
}

TEST_F(ExerciseIntro, AnotherSpellingAssignmentStartsWithItsFirstWords) {
  // The child has practised all words of assignment 5010, and now opens 5012.
  SignIn("spell", R"({"assessmentDone":true,"currentAddedExtraId":5010,"currentQuarterAddedExtras":5})");
  SceneParameters::conceptId = 5012;
  SceneParameters::viewToShow = "PracticeTest";
  Open("addedExtra");
  EXPECT_EQ(CaptionOf(screen->primaryButton), "Test (off)");

  app.Tap("secondaryButton");
  ASSERT_EQ(SceneParameters::questions.size(), 5);
  EXPECT_EQ(SceneParameters::questions[0].question_number, 1);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("currentQuarterAddedExtras", productSection, 0), 1);
}

TEST_F(ExerciseIntro, TimesTableCanBeChosenAndPlayed) {
  SignIn("tables", R"({"timesTablesData":{}})");
  Open("learn");
  EXPECT_EQ(CaptionOf(screen->primaryButton), "");
  app.Tap("7");
  EXPECT_EQ(nextScene, "Questions");
  EXPECT_EQ(SceneParameters::conceptId, 7);
  EXPECT_EQ(SceneParameters::questions.size(), 15);
}

TEST_F(ExerciseIntro, OnlyLeadsBackIfThereAreNoQuestions) {
  SignIn("maths", R"({"assessmentDone":true})");
  Open("trickyQuestions");
  EXPECT_EQ(CaptionOf(screen->primaryButton), "Start (off)");
  app.Tap("backButton");
  EXPECT_EQ(nextScene, "MainMenu");
  EXPECT_EQ(SceneParameters::exercise.Name(), "");
}

TEST_F(ExerciseIntro, DevelopersCanPlayAnyQuestion) {
  SignIn("maths");
  Open("questionTester");
  app.Tap("QuestionNumber");
  app.Type("4");
  EXPECT_EQ(screen->errorLog->GetText(), "No concept given.");
  app.Tap("ConceptId");
  app.Type("7");
  EXPECT_EQ(screen->errorLog->GetText(), "Invalid concept id.");

  app.Tap("QuestionIds");
  app.Type("1001002,1001003");
  screen->conceptId->SetText("");
  app.Tap("primaryButton");
  EXPECT_EQ(nextScene, "Questions");
  EXPECT_EQ(SceneParameters::questions.size(), 2);

  Open("questionTester");
  screen->questionType->Choose(1);
  app.Tap("primaryButton");
  EXPECT_EQ(SceneParameters::questions[0].question_type, screen->questionType->ChosenText());
}
