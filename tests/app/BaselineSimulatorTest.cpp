#include "app/developer/BaselineSimulator.h"
#include "exercise/ExerciseFixture.h"

class BaselineSimulatorTest : public ExerciseFixture {
 protected:
  Ref<BaselineSimulator> simulator;

  void OpenIn(const std::string& productName) {
    SignIn(productName, R"({"kelvraAge":"9.5"})");
    Scenes::SetList({{"BaselineSimulator", "app/BaselineSimulator"}});
    SceneParameters::LoadScene("BaselineSimulator");
    app.Wait(1);
    simulator = Stage::Scene().GetInSubtree<BaselineSimulator>();
  }
  void Continue() {
    app.Tap(simulator->continueButton);
    app.Wait(0.5);
  }
};

TEST_F(BaselineSimulatorTest, RunsAPlacementTestAndRecordsEachRound) {
  OpenIn("maths");
  simulator->chronologicalAgeInput->SetText("6");
  simulator->confidenceInput->SetText("7");
  Continue();
  const int rounds = AssessmentManager::GetMaxIterations();
  for (int round = 0; round < rounds; ++round) {
    simulator->iterationInputs.at(round)->iterationScoreInput->SetText("2");
    Continue();
  }
  app.Picture("baseline-simulator");

  const AssessmentData record = *CurrentStateManager::GetAssessmentData();
  EXPECT_EQ(record.confidence, 5) << "the highest confidence";
  const std::vector<int32_t> lowestRatings(rounds, 1);
  EXPECT_EQ(record.iterationDifficultyRatings, lowestRatings) << "the ratings were left empty";
  ASSERT_EQ(std::ssize(record.iterationScores), rounds + 1)
      << "the final age is calculated as if there had been one more round, with the last round's score";
  EXPECT_EQ(record.iterationScores.back(), 2);
  EXPECT_GT(record.iterationStartAge, record.startAge);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("kelvraAge", productSection, ""), "9.5")
      << "the child keeps their level";
  EXPECT_FALSE(simulator->continueButton->Interactable());

  app.Tap(simulator->recordButton);
  const Json resultsByTime = CurrentStateManager::GetJsonProperty("baselineSimulatorResults", productSection);
  const Json lines = resultsByTime.Members().at(0).second;
  EXPECT_EQ(int(lines.Size()), 1 + rounds) << "one line for the start, and one for each round";
  EXPECT_TRUE(lines.Items().back().As<std::string>().contains("Final age: "));

  app.Tap(simulator->resetButton);
  EXPECT_TRUE(simulator->continueButton->Interactable());
}

TEST_F(BaselineSimulatorTest, IsDisabledInTimesTables) {
  OpenIn("tables");
  EXPECT_FALSE(simulator->continueButton->Interactable());
}
