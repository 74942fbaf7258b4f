#include "games/NumberGameTest.h"
#include "games/challenge/SixtySecondChallengeResults.h"
#include "state/FeatureFlags.h"
#include "state/progress/Days.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"
#include "state/progress/WorkRecordManager.h"

namespace {

class SixtySeconds : public NumberGameTest {
 protected:
  Ref<SixtySecondChallenge> game;

  void OpenChallenge() {
    Arrive("tables");
    State::SetJsonProperty(StateKeys::timesTablesData, Json::Parse(R"({"2": {"locked": false}})"));
    OpenDrawer();
    TapAndWait("sixtySecondMenuButton");
    game = The<SixtySecondChallenge>();
  }
  // Taps the right bomb, or the one after it, and waits for the next question.
  void Answer(AnswerKind answer) {
    const bool isRight = answer == RightAnswer;
    const size_t bomb = isRight ? game->currentCorrectIndex : game->currentCorrectIndex + 1;
    app->Tap(game->bombs[bomb % game->bombs.size()]);
    app->Wait(isRight ? 0.4 : 1.4);
  }
  void WaitForEnd() {
    while (game->timeLeft > 0) app->Wait(0.5);
    app->Wait(0.5);
  }
  int PerfectChallenges() {
    const std::string typeId = std::to_string(WorkRecordManager::GetExerciseId("challenge"));
    const Json counts = State::GetJsonProperty("exercisesCompletedPerfectlyByTypeId", "tables", Json::Object());
    return counts.Get(typeId, 0);
  }
  void LeaveAppBriefly() {
    app->MoveToBackground();
    app->Frame();
    app->MoveToForeground();
  }
};

}  // namespace

TEST_F(SixtySeconds, CanBePlayedToTheEnd) {
  OpenChallenge();
  Tap("divideButton");
  TakePicture("challenge-intro");
  Tap("startButton");
  EXPECT_TRUE(game->questionText->GetText().contains("÷"));
  for (int i = 0; i < 12; ++i) Answer(RightAnswer);
  app->Wait(3);
  TakePicture("challenge");
  Answer(WrongAnswer);
  WaitForEnd();
  TakePicture("challenge-results");
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 2) << "a star for every five right answers";

  Tap("collectStars");
  app->Wait(4);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 2) << "the stars had already been stored";
}

TEST_F(SixtySeconds, ScoreCountsMistakesAndBurntFusesAsQuestions) {
  OpenChallenge();
  Tap("startButton");
  for (int i = 0; i < 12; ++i) Answer(RightAnswer);
  Answer(WrongAnswer);
  game->timeLeft = StateKeys::maxFuseLength + 5;  // enough for one more fuse to burn down, but not for two
  WaitForEnd();
  EXPECT_EQ(TextOf("labelScore"), "12 / 14");
  EXPECT_EQ(RecordManager::GetRecord<int>("best60Score", "tables"), 12);
}

TEST_F(SixtySeconds, ArePerfectWithoutAMistakeOrABurntFuse) {
  OpenChallenge();
  Tap("startButton");
  for (int i = 0; i < 12; ++i) Answer(RightAnswer);
  Answer(WrongAnswer);
  WaitForEnd();
  EXPECT_EQ(PerfectChallenges(), 0);

  Tap("playAgain");
  app->Wait(4);
  Tap("startButton");
  for (int i = 0; i < 12; ++i) {
    Answer(RightAnswer);
    app->Wait(4.5);  // spreads the answers over the minute, so that no fuse burns down
  }
  WaitForEnd();
  EXPECT_EQ(PerfectChallenges(), 1);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 4) << "two stars from each game";
}

TEST_F(SixtySeconds, HaveTheLongestFuseIfItsStoredLengthIsDamaged) {
  OpenChallenge();
  State::SetJsonProperty("fuseLength", 1e12, "tables");
  Tap("startButton");
  app->Wait(StateKeys::maxFuseLength - 1);
  EXPECT_EQ(game->score.totalQuestionsAnswered, 0);
  app->Wait(2);
  EXPECT_EQ(game->score.totalQuestionsAnswered, 1) << "a burnt fuse counts as a mistake";
}

TEST_F(SixtySeconds, IgnoreDoubleTapsAndLateTapsAtTheEnd) {
  OpenChallenge();
  Tap("startButton");
  for (int question = 1; question <= 5; ++question) {
    const Vec2 bomb = game->bombs[game->currentCorrectIndex]->object->GetInSubtree<Text>()->object->Position();
    app->TapAt(bomb);
    app->Wait(0.3);
    app->TapAt(bomb);
    EXPECT_EQ(game->score.totalQuestionsAnswered, question);
    app->Wait(0.5);
  }
  EXPECT_EQ(game->score.totalAnswersCorrect, 5);

  while (game->timeLeft > 0) app->Frame();
  for (auto& bomb : game->bombs) {
    app->Wait(0.15);
    app->TapAt(bomb->object->GetInSubtree<Text>(true)->object->Position());
  }
  app->Wait(5);
  EXPECT_TRUE(game->resultsView->IsVisible());
  EXPECT_TRUE(The<SixtySecondChallengeResults>()->collectStars->Interactable());
}

TEST_F(SixtySeconds, MakeUpForAMissedDayOnceAndThenCountForToday) {
  OpenChallenge();
  FeatureFlags::SetStreakSaverEnabled(true);
  const int64_t lastDay = Days::Today() - 2;
  const Json fiveDays = Json::Object({{"currentStreak", 5}, {"start", lastDay - 4}, {"workLastDone", lastDay}});
  State::SetJsonProperty("streakMaths", fiveDays, "universal");
  for (int streak : {6, 7}) {
    Tap("startButton");
    for (int i = 0; i < 10; ++i) Answer(RightAnswer);
    WaitForEnd();
    EXPECT_EQ(StreakManager::GetCurrentStreak(), streak);
    EXPECT_EQ(StreakSaverManager::Exercises().size(), 1u) << "it counts as one of the five days for a streak saver";
    Tap("playAgain");
    app->Wait(4);
  }
  FeatureFlags::SetStreakSaverEnabled(false);
}

TEST_F(SixtySeconds, StopWhileTheyArePaused) {
  OpenChallenge();
  Tap("startButton");
  app->Tap(game->bombs[(game->currentCorrectIndex + 1) % 5]);  // a mistake, so the bombs explode
  Tap("pauseButton");
  LeaveAppBriefly();  // the pause goes on afterwards
  app->Wait(20);
  EXPECT_EQ(game->timeLeft, 60);

  Choose("quitModal", "secondaryButton");  // plays on
  app->Wait(5);
  EXPECT_LT(game->timeLeft, 60);
}

// A child could otherwise work out the answer in the meantime.
TEST_F(SixtySeconds, DropTheQuestionWhenTheChildLeavesTheApp) {
  OpenChallenge();
  Tap("startButton");
  app->Wait(5);
  game->questionText->SetText("old question");  // the next one may have the same numbers
  LeaveAppBriefly();
  app->Wait(5);
  EXPECT_NE(game->questionText->GetText(), "old question");
  EXPECT_EQ(game->score.totalQuestionsAnswered, 0) << "it isn't a mistake";
}

TEST_F(SixtySeconds, RecordNothingWithoutAStar) {
  OpenChallenge();
  Tap("startButton");
  Answer(WrongAnswer);
  WaitForEnd();
  Tap("collectStars");
  TakePicture("challenge-no-star");
  Choose("choiceModal", "primaryButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_TRUE(RecordManager::GetRecordEntry("best60Score", "tables").IsNull());
}

TEST(SixtySecondsTables, AreTheTablesThatTheChildHasLearned) {
  const struct {
    const char *what, *childsTables;
    std::vector<int> expected;
  } cases[] = {
      {"easy ones need no practice", R"({"2": {}, "3": {"locked": false}, "7": {"locked": false}})", {2}},
      {"without any others, all easy ones", R"({"3": {"locked": false}, "5": {"locked": true}})", {1, 2, 5, 10}},
      {"a practised one, but none above 12",
       R"({"7": {"accuracyLearn": {"answered": 1}}, "13": {"accuracyLearn": {"answered": 1}}})",
       {7}}};
  for (const auto& [what, childsTables, expected] : cases)
    EXPECT_EQ(SixtySecondChallenge::TablesToDrawFrom(Json::Parse(childsTables)), expected) << what;
}
