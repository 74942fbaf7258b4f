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
  void StartRound() {
    Play("assessment", Schedule("assessment").questions);
    ASSERT_EQ(screen->questions.size(), 5);
  }
  // Answers all questions of a round right or wrong, and waits for the results.
  void AnswerRound(const std::vector<bool>& isCorrect) {
    for (const bool isAnswerCorrect : isCorrect) SubmitAnswerAndGoOn(isAnswerCorrect);
    app.Wait(1);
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
  StartRound();
  Picture("maths-placement");
  AnswerRound({true, false, true, false, true});
  ASSERT_EQ(Scenes::Active(), "ResultsBaseline");
  Picture("maths-placement-results");

  std::vector<int> grades;
  for (const QuestionResponse& response : SceneParameters::responses) grades.push_back(response.grade);
  EXPECT_EQ(grades, (std::vector{0, 1, 0, 1, 0})) << "wrong answers count as wrong, although the child isn't told";
  EXPECT_EQ(Stored().iterationScores.size(), 1);
  const std::vector<int32_t> conceptIds = Stored().usedConceptIds;
  EXPECT_EQ(std::set(conceptIds.begin(), conceptIds.end()).size(), 5);
  app.Tap("rating4");
  app.Tap("collectStars");
  WaitForMainMenu();

  // The second round is the last one.
  StartRound();
  AnswerRound({true, true, true, true, true});
  EXPECT_TRUE(CurrentStateManager::IsAssessmentDone());
  EXPECT_GT(CurrentStateManager::GetJsonProperty("kelvraAge", productSection, Decimal()), 5);
  app.Tap("rating1");
  app.Tap("collectStars");
  WaitForMainMenu();
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("starsThisWeek", productSection, 0), 10) << "five for each round";
}

TEST_F(PlacementScreenTest, ChildMustRateTheFirstRoundAndCanChangeTheRating) {
  StartPlacement();
  StartRound();
  AnswerRound({true, false, true, false, true});
  EXPECT_FALSE(Results()->collectStars->Interactable());
  app.Tap("rating2");
  EXPECT_TRUE(Results()->collectStars->Interactable());
  app.Tap("rating4");
  Picture("maths-placement-rated");
  app.Tap("collectStars");
  app.Wait(0.5);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Stored().iterationDifficultyRatings, std::vector<int32_t>{4});
}

TEST_F(PlacementScreenTest, RatingTheLastRoundChangesNothing) {
  StartPlacement();
  StartRound();
  AnswerRound({true, false, true, false, true});
  app.Tap("rating4");
  app.Tap("collectStars");
  WaitForMainMenu();

  StartRound();
  AnswerRound({true, true, true, true, true});
  const std::vector<Decimal> scores = Stored().iterationScores;
  app.Tap("rating1");
  app.Tap("collectStars");
  app.Tap("rating2");
  EXPECT_FALSE(Results()->collectStars->Interactable()) << "the stars are already flying, and would start again";
  WaitForMainMenu();
  EXPECT_EQ(Stored().iterationScores, scores);
  EXPECT_EQ(Stored().iterationDifficultyRatings.size(), 1) << "only that of the first round is stored";
}

// After the last answer, the progress bar fills for a second before the results open. If the round was stored earlier,
// and the child closed the app in that second, the finished round would never earn its stars.
TEST_F(PlacementScreenTest, RoundIsOnlyStoredOnceTheProgressBarIsFull) {
  StartPlacement();
  StartRound();
  for (int i = 0; i < 4; ++i) SubmitAnswerAndGoOn(true);
  SubmitAnswer(true);
  app.Wait(0.7);
  EXPECT_TRUE(Stored().iterationScores.empty()) << "the bar is still filling";

  app.Wait(2.3);
  EXPECT_EQ(Scenes::Active(), "ResultsBaseline");
  EXPECT_EQ(Stored().iterationScores.size(), 1);
}

// A skipped question counts like one that was answered wrongly three times.
TEST_F(PlacementScreenTest, SkipCountsOnceAndNothingElseIsMarkedDuringIt) {
  StartPlacement();
  StartRound();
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
  EXPECT_NE(screen->questionData.id, 0) << "no question was chosen for the next slot";
}

// A skipped question gets the average time of its concept, which doesn't include the walkthrough.
TEST_F(PlacementScreenTest, WalkthroughOfTheSkipButtonIsntSubtractedFromTheAverageTime) {
  StartPlacement();
  BuildSettings::Instance->disableWalkthroughs = false;
  StartRound();
  app.Wait(100);  // longer than the average time
  const Vec2 besideTheTip(300, 500);
  app.Tap(besideTheTip);  // closes the walkthrough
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
  EXPECT_EQ(app.Get<CTAButton>("rating1")->leftIcon->GetPicture(), Assets::LoadPicture("ratings/2"))
      << "each of the two buttons has the face of the next higher rating";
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
