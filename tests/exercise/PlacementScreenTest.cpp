#include <gmock/gmock.h>

#include "ExerciseFixture.h"
#include "exercise/results/ResultsBaselineManager.h"

class PlacementScreenTest : public ExerciseFixture {
 protected:
  void StartPlacement() {
    usesShippedContent = false;  // with the tests' fixed content, the placement test has two rounds
    SignIn("maths");
    CurrentStateManager::SetJsonProperty("dateOfBirth", ToUnixSeconds(MakeDateTime(2016, 1, 1)), "universal");
    Finish(AssessmentManager::StartAssessment(/*age=*/6, /*confidence=*/3, /*uuid=*/""));
  }
  void PlayRound() {
    Play("assessment", Schedule("assessment").questions);
    ASSERT_EQ(screen->questions.size(), 5);
  }
  // Submits a right or wrong answer directly, whatever the question is.
  void SubmitAnswer(bool isCorrect) { screen->questionStyle->SetSubmitStatus(isCorrect ? 1 : -1); }
  void SubmitAnswerAndGoOn(bool isCorrect) {
    SubmitAnswer(isCorrect);
    app.Wait(2);
  }
  static AssessmentData Stored() { return *CurrentStateManager::GetAssessmentData(true); }
  Ref<ResultsBaselineManager> Results() { return Stage::Scene().GetInSubtree<ResultsBaselineManager>(); }
};

TEST_F(PlacementScreenTest, TwoRoundsFindTheLevel) {
  StartPlacement();
  PlayRound();
  Picture("maths-placement");
  for (const bool isCorrect : {true, false, true, false, true}) SubmitAnswerAndGoOn(isCorrect);
  app.Wait(1);
  ASSERT_EQ(Scenes::Active(), "ResultsBaseline");
  Picture("maths-placement-results");

  std::vector<int> grades;
  for (const QuestionResponse& response : SceneParameters::responses) grades.push_back(response.grade);
  EXPECT_EQ(grades, (std::vector{0, 1, 0, 1, 0}));  // wrong answers count as wrong, although the child isn't told
  EXPECT_EQ(Stored().iterationScores.size(), 1);
  const std::vector<int32_t> conceptIds = Stored().usedConceptIds;
  EXPECT_EQ(std::set(conceptIds.begin(), conceptIds.end()).size(), 5);

  // The child must rate how hard the questions were, and can change their mind.
  EXPECT_FALSE(Results()->collectStars->Interactable());
  app.Tap("rating2");
  EXPECT_TRUE(Results()->collectStars->Interactable());
  app.Tap("rating4");
  Picture("maths-placement-rated");
  app.Tap("collectStars");
  app.Wait(0.5);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Stored().iterationDifficultyRatings, std::vector<int32_t>{4});

  // The second round is the last one.
  PlayRound();
  for (int i = 0; i < 5; ++i) SubmitAnswerAndGoOn(true);
  app.Wait(1);
  EXPECT_TRUE(CurrentStateManager::IsAssessmentDone());
  EXPECT_GT(CurrentStateManager::GetJsonProperty("kelvraAge", "versioned", Decimal()), 5);

  const std::vector<Decimal> scores = Stored().iterationScores;
  app.Tap("rating1");  // this rating can't change the score any more
  app.Tap("collectStars");
  app.Tap("rating2");
  EXPECT_FALSE(Results()->collectStars->Interactable()) << "the stars are already flying, and would start again";
  WaitForMainMenu();
  EXPECT_EQ(Stored().iterationScores, scores);
  EXPECT_EQ(Stored().iterationDifficultyRatings.size(), 1);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("starsThisWeek", "versioned", 0), 10) << "five for each round";
}

TEST_F(PlacementScreenTest, RoundOnlyCountsIfItsResultsFollowImmediately) {
  StartPlacement();
  PlayRound();
  for (int i = 0; i < 4; ++i) SubmitAnswerAndGoOn(true);
  SubmitAnswer(true);
  app.Wait(0.7);  // if the child closes the app now, the round doesn't count
  EXPECT_TRUE(Stored().iterationScores.empty());
  app.Wait(2.3);
  EXPECT_EQ(Stored().iterationScores.size(), 1);
  EXPECT_EQ(Scenes::Active(), "ResultsBaseline");
}

// A skipped question counts like one that was answered wrongly three times.
TEST_F(PlacementScreenTest, SkipCountsOnceAndNothingElseIsMarkedDuringIt) {
  StartPlacement();
  PlayRound();
  app.Tap("skipButton");
  app.Wait(0.5);
  app.Tap("choiceModal/modal/buttons/primaryButton");
  SubmitAnswer(true);
  screen->SkipQuestionButton();
  app.Wait(2);
  EXPECT_EQ(screen->questionIndex, 1);
  EXPECT_EQ(screen->responses[0].grade, 3);
  EXPECT_TRUE(screen->responses[0].skipped);
  EXPECT_EQ(screen->responses[0].attempts.size(), 3);
  EXPECT_NE(screen->questionData.id, 0);
}

TEST_F(PlacementScreenTest, WalkthroughOfTheSkipButtonDoesntAffectTheTimeTaken) {
  StartPlacement();
  BuildSettings::Instance->disableWalkthroughs = false;
  PlayRound();
  app.Wait(100);
  app.Tap(Vec2(300, 500));
  app.Wait(0.5);
  screen->SkipQuestionButton();
  app.Wait(2);
  EXPECT_GT(screen->responses.at(0).timeTaken, 0);
}

TEST_F(PlacementScreenTest, YoungerChildChoosesFromTwoFaces) {
  SignIn("maths");  // without a date of birth, the child counts as young
  SceneParameters::LoadScene("ResultsBaseline", {.exercise = "assessment"});
  app.Wait(0.5);
  Picture("maths-placement-young");
  for (int rating = 1; rating <= 5; ++rating) {
    const bool isOffered = rating == 1 || rating == 3;
    EXPECT_EQ(app.Find("rating" + std::to_string(rating))->ActiveSelf(), isOffered);
  }
  EXPECT_EQ(app.Get<CTAButton>("rating1")->leftIcon->GetPicture(), Assets::LoadPicture("ratings/2"));
  EXPECT_FALSE(Results()->confidenceLabels->ActiveSelf());
}

TEST_F(PlacementScreenTest, UnplayableQuestionCountsAsSkipped) {
  StartPlacement();
  std::vector<Question> questions = Schedule("assessment").questions;
  questions[0] = {.id = 7, .concept_id = questions[0].concept_id, .question_type = "multiple choice"};
  Play("assessment", questions);
  app.ExpectError("Question 7");
  app.Wait(2);
  EXPECT_EQ(screen->questionIndex, 1);
  ASSERT_EQ(screen->responses.size(), 1u);
  EXPECT_TRUE(screen->responses[0].skipped && !screen->responses[0].IsCorrectOnFirstAttempt());
  SubmitAnswerAndGoOn(true);
  EXPECT_EQ(screen->questionIndex, 2);
}
