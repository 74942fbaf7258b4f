#include "../exercise/ExerciseFixture.h"
#include "rewards/TargetGauge.h"

class CollectedStarsTest : public ExerciseFixture {
 protected:
  // Returns the number of the dial's parts. Each flying star adds one.
  static size_t DialPartCount() {
    return Stage::Scene().GetInSubtree<TargetGauge>(/*includeInactive=*/true)->object->ChildCount();
  }
  static std::vector<QuestionResponse> RightAnswers(int count) {
    std::vector<QuestionResponse> responses;
    for (const Question& question : Sevens(count)) {
      QuestionResponse response;
      response.question = question;
      response.grade = 0;
      response.timeTaken = 8;
      responses.push_back(response);
    }
    return responses;
  }
};

TEST_F(CollectedStarsTest, FlyOntoTheDialBeforeTheMenuOpens) {
  SignIn("maths", R"({"targetStars": 60, "starsThisWeek": 0, "points": 128})");
  Layouts::SetSourceFolder("src");
  SceneParameters::LoadScene("Results", {.responses = RightAnswers(9), .exercise = "xADay"});
  app.Wait(3);
  Picture("results");
  const size_t partCount = DialPartCount();
  app.Tap("collectStars");
  app.Wait(2);
  EXPECT_GT(DialPartCount(), partCount);
  Picture("collecting");
  app.Wait(8);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(CollectedStarsTest, AlsoFlyOntoTheDialAfterThePlacementTest) {
  SignIn("maths", R"({"assessmentDone": true, "assessmentData": {"iterationScores": ["6.5", "6.6"]}})");
  Layouts::SetSourceFolder("src");
  SceneParameters::LoadScene("ResultsBaseline", {.responses = RightAnswers(4), .exercise = "assessment"});
  app.Wait(3);
  app.Tap("rating3");
  app.Wait(0.2);
  const size_t partCount = DialPartCount();
  app.Tap("collectStars");
  app.Wait(1.5);
  EXPECT_GT(DialPartCount(), partCount);
  Picture("placement");
  app.Wait(6);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}
