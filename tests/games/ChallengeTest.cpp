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
  void Answer(bool right) {
    app->Tap(game->bombs[(game->currentCorrectIndex + !right) % game->bombs.size()]);
    app->Wait(right ? 0.4 : 1.4);
  }
  void WaitForEnd() {
    while (game->timeLeft > 0) app->Wait(0.5);
    app->Wait(0.5);
  }
  int PerfectChallenges() {
    return State::GetJsonProperty("exercisesCompletedPerfectlyByTypeId", "tables", Json::Object())
        .Get(std::to_string(WorkRecordManager::GetExerciseId("challenge")), 0);
  }
};

}  // namespace

TEST_F(SixtySeconds, CanBePlayedToTheEnd) {
  OpenChallenge();
  State::SetJsonProperty("fuseLength", 1e12, "tables");  // a damaged value counts as the longest fuse
  Tap("divideButton");
  Keep("challenge-intro");
  Tap("startButton");
  EXPECT_TRUE(game->questionText->GetText().contains("÷"));
  for (int i = 0; i < 12; ++i) Answer(true);
  app->Wait(3);
  Keep("challenge");
  Answer(false);
  WaitForEnd();
  Keep("challenge-results");
  EXPECT_EQ(TextOf("labelScore"), "12 / 18");  // 12 right answers, 1 mistake, and 5 fuses that burnt down
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 2);
  EXPECT_EQ(RecordManager::GetRecord<int>("best60Score", "tables"), 12);
  EXPECT_EQ(PerfectChallenges(), 0);

  Tap("playAgain");
  app->Wait(4);
  Tap("startButton");
  for (int i = 0; i < 12; ++i) {
    Answer(true);
    app->Wait(4.5);
  }
  WaitForEnd();
  EXPECT_EQ(PerfectChallenges(), 1);
  Tap("collectStars");
  app->Wait(4);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 4);
}

TEST_F(SixtySeconds, IgnoreDoubleTapsAndLateTapsAtTheEnd) {
  OpenChallenge();
  Tap("startButton");
  Vec2 place;
  for (int i = 1; i <= 5; ++i) {
    place = game->bombs[game->currentCorrectIndex]->object->GetInSubtree<Text>()->object->Position();
    app->TapAt(place);
    app->Wait(0.3);
    app->TapAt(place);
    EXPECT_EQ(game->score.totalQuestionsAnswered, i);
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
  State::SetJsonProperty("streakMaths",
                         Json::Object({{"currentStreak", 5}, {"start", lastDay - 4}, {"workLastDone", lastDay}}),
                         "universal");
  for (int streak : {6, 7}) {
    Tap("startButton");
    for (int i = 0; i < 10; ++i) Answer(true);
    WaitForEnd();
    EXPECT_EQ(StreakManager::GetCurrentStreak(), streak);
    EXPECT_EQ(StreakSaverManager::Exercises().size(), 1u) << "it counts as one of the five days for a streak saver";
    Tap("playAgain");
    app->Wait(4);
  }
  FeatureFlags::SetStreakSaverEnabled(false);
}

TEST_F(SixtySeconds, CanBePausedAndRecordNothingWithoutAStar) {
  OpenChallenge();
  Tap("startButton");
  app->Tap(game->bombs[(game->currentCorrectIndex + 1) % 5]);
  Tap("pauseButton");
  app->MoveToBackground();
  app->Frame();
  app->MoveToForeground();
  app->Wait(20);
  EXPECT_EQ(game->timeLeft, 60);
  Choose("quitModal", "secondaryButton");
  app->Wait(5);
  app->MoveToBackground();
  app->Frame();
  app->MoveToForeground();
  app->Wait(5);
  EXPECT_EQ(game->score.totalQuestionsAnswered, 1);

  WaitForEnd();
  Tap("collectStars");
  Keep("challenge-no-star");
  Choose("choiceModal", "primaryButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_TRUE(RecordManager::GetRecordEntry("best60Score", "tables").IsNull());
}

TEST(SixtySecondsTables, AreTheTablesThatTheChildHasLearned) {
  const std::pair<const char*, std::vector<int>> cases[] = {
      {R"({"2": {}, "3": {"locked": false}, "7": {"locked": false}})", {2}},
      {R"({"3": {"locked": false}, "5": {"locked": true}})", {1, 2, 5, 10}},
      {R"({"7": {"accuracyLearn": {"answered": 1}}, "13": {"accuracyLearn": {"answered": 1}}})", {7}}};
  for (const auto& [tables, pool] : cases) EXPECT_EQ(SixtySecondChallenge::TablesToDrawFrom(Json::Parse(tables)), pool);
}
