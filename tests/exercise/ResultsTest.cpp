#include <gmock/gmock.h>

#include "ExerciseFixture.h"
#include "engine/scenes/FrameLoop.h"
#include "exercise/results/ResultsManager.h"
#include "support/backend/TestBackend.h"

class ResultsTest : public ExerciseFixture {
 protected:
  Ref<ResultsManager> results;

  void LoadResults(const std::string& exercise, int right, int wrong, int conceptStars = 0) {
    std::vector<QuestionResponse> responses(right + wrong);
    for (int i = 0; i < right + wrong; ++i) {
      responses[i].question = Question{.id = i + 1, .concept_id = 1001, .question_number = i + 1};
      responses[i].grade = i < right ? 0 : 1;
      responses[i].timeTaken = 4;
    }
    SceneParameters::LoadScene(
        "Results", {.responses = responses, .conceptStars = conceptStars, .exercise = ExerciseKind::Called(exercise)});
  }
  void ShowResults(const std::string& exercise, int right, int wrong, int conceptStars = 0) {
    LoadResults(exercise, right, wrong, conceptStars);
    app.Wait(0.5);
    results = Stage::Scene().GetInSubtree<ResultsManager>();
  }
  std::string TextOf(const char* label) { return app.Get<Text>(label)->GetText(); }
};

TEST_F(ResultsTest, TooManyMistakesMustBeImprovedFirst) {
  struct Case {
    std::string what, product, exercise;
    int right, wrong;
    bool canCollect;
  };
  const Case cases[] = {
      {"no mistakes", "maths", "xADay", 15, 0, true},
      {"tricky questions may all be wrong", "maths", "trickyQuestions", 0, 4, true},
      {"one sample question must be right", "maths", "sampleQuestions", 0, 3, false},
      {"exactly 70 % of custom questions", "maths", "customAddedExtra", 7, 3, false},
      {"more than 70 % of them", "maths", "customAddedExtra", 8, 3, true},
      {"few mistakes, but nothing right", "maths", "xADay", 0, 1, false},
      {"slightly more than a third of the words wrong", "english", "words", 12, 8, true},
      {"more than that", "english", "words", 11, 9, false},
  };
  for (const auto& [what, product, exercise, right, wrong, canCollect] : cases) {
    SCOPED_TRACE(what);
    SignIn(product, placed);
    ShowResults(exercise, right, wrong);
    EXPECT_EQ(results->collectStars->Interactable(), canCollect);
    EXPECT_EQ(results->improveScore->Interactable(), wrong > 0);
  }

  app.Tap("collectStars");  // the button is disabled, but explains why when tapped
  app.Wait(0.5);
  EXPECT_THAT(results->noticeModal->title->GetText(), testing::StartsWith("Improve your score"));
}

TEST_F(ResultsTest, ShowsTheScoreTimeAndStars) {
  SignIn("maths", placed);
  UserManager::student->first_name = "Maya";
  struct {
    int right, wrong, conceptStars;
    std::string accuracy, header, points, prize;
  } cases[] = {{29, 11, 0, "72%", "Great work, Maya!", "29", "silverCup"},  // 72.5 is rounded to the even number
               {2, 1, 3, "67%", "Super, Maya!", "5", "silverCup"},
               {3, 0, 0, "100%", "Amazing, Maya!", "3", "trophy"},
               {1, 3, 0, "25%", "Keep going, Maya!", "1", "seedling"}};
  for (auto& [right, wrong, conceptStars, accuracy, header, points, prize] : cases) {
    ShowResults("trickyQuestions", right, wrong, conceptStars);
    EXPECT_EQ(TextOf("labelAccuracy"), accuracy);
    EXPECT_EQ(TextOf("performanceHeader"), header);
    EXPECT_EQ(TextOf("trophyScore"), points);
    EXPECT_EQ(results->prize->GetPicture(), Assets::LoadPicture(prize));
    const bool isCelebrated = right >= wrong;
    EXPECT_EQ(results->character->isCheering, isCelebrated);
    EXPECT_EQ(results->confetti->IsActive(), isCelebrated);
    app.Wait(2);
    app.PictureInAllShapes("results-" + prize);
  }
  EXPECT_EQ(results->collectStars->label->GetText(), "Collect my star");
  EXPECT_EQ(TextOf("labelTime"), "16s");
}

TEST_F(ResultsTest, FullNameFitsUnderTheTrophy) {
  SignIn("maths", placed);
  UserManager::student->first_name = "Mohammed Abdullah Rahman";  // some children type more than their first name
  ShowResults("xADay", 3, 0);
  const Ref<Text> name = app.Get<Text>("trophyName");
  EXPECT_LE(name->TextBounds().width, name->object->Width());
}

TEST_F(ResultsTest, StarsAreOnlyCollectedOnce) {
  SignIn("maths", placed);
  ShowResults("xADay", 3, 0);
  app.Wait(2);
  app.Tap("collectStars");
  results->CollectStarsPressed();
  WaitForMainMenu();
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("starsThisWeek", productSection, 0), 3);
}

TEST_F(ResultsTest, NeedleDoesntJumpBackWhenStarsAreCollected) {
  SignIn("maths", placed);
  ShowResults("xADay", 3, 0);
  app.Wait(2);
  const float needle = app.Find("needle")->Rotation();
  app.Tap("collectStars");
  EXPECT_EQ(app.Find("needle")->Rotation(), needle) << "it has waited for the stars";
}

TEST_F(ResultsTest, SlowClockDoesntCountAsALongAbsence) {
  const int64_t tomorrow = Clock::UnixSeconds() + 86400;
  SignIn("maths", placed);
  CurrentStateManager::SetJsonProperty(StateKeys::lastExerciseCompletedTimestamp, tomorrow);
  ShowResults("xADay", 3, 0);
  app.Wait(2);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty(StateKeys::lastExerciseCompletedTimestamp), tomorrow);
}

TEST_F(ResultsTest, NeedleWaitsForTheStarsIfTheBackendIsSlow) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.5","targetStars":40})");
  TestBackend backend;
  backend.server.AnswerNext("POST", "/api/updatestudent", {.kind = HttpAnswer::Kind::Hang});
  SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>()->internetIsAvailable = true;
  Instantiate({"flow/AppDelegate"}, &Stage::Lasting());
  LoadResults("xADay", 10, 0);
  // Not app.Wait, which would also wait for the backend's answer.
  for (int frame = 0; frame < 120; ++frame) FrameLoop::Run(1 / 60.0);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("starsThisWeek", productSection, 0), 10);
  EXPECT_FALSE(app.Get<CTAButton>("collectStars")->Interactable());
  constexpr float needleWithoutStars = 170;
  EXPECT_NEAR(app.Find("needle")->Rotation(), needleWithoutStars, 1) << "the new stars are not on the dial yet";
}

TEST_F(ResultsTest, EmptyExerciseLeadsBackToTheMenu) {
  SignIn("maths", placed);
  Play("xADay", {});
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}
