#include "games/NumberGameTest.h"
#include "games/donkey/HungryDonkey.h"
#include "games/explosion/ExplosionGame.h"
#include "games/monkey/MonkeyMania.h"
#include "localisation/ILocalizationManager.h"
#include "state/progress/Days.h"
#include "state/progress/RecordManager.h"
#include "state/progress/WorkDays.h"

namespace {

class MathsGames : public NumberGameTest {
 protected:
  void TapExplosive(AnswerKind answer) {
    const Ref<ExplosionGame> game = The<ExplosionGame>();
    for (const auto& explosive : game->Explosives) {
      const bool isRight = explosive->label->GetText() == game->CurrentAnswer();
      if (!explosive->IsBurning() || isRight != (answer == RightAnswer)) continue;
      app->Tap(explosive);
      return app->Wait(0.1);
    }
    FAIL() << "nothing to tap";
  }
  void ClearRound() {
    for (int i = 0; i < 6; ++i) TapExplosive(RightAnswer);
  }
  void AnswerMonkey(AnswerKind answer) {
    const Ref<MonkeyMania> game = The<MonkeyMania>();
    auto isRight = [&](const Ref<Button>& button) {
      return button->object->GetInSubtree<Text>()->GetText() == game->currentAnswer;
    };
    EXPECT_EQ(std::ranges::count_if(game->mcButtons, isRight), 1);
    for (const Ref<Button>& button : game->mcButtons) {
      if (isRight(button) != (answer == RightAnswer)) continue;
      app->Tap(button);
      return app->Wait(0.6);
    }
    FAIL() << "nothing to tap";
  }
  void ClimbSteps(int count) {
    for (int i = 0; i < count; ++i) AnswerMonkey(RightAnswer);
  }
  // Each level starts in the middle of the palm tree, and ends with a star at its top.
  void ClimbLevels(int count) { ClimbSteps(count * (MonkeyMania::topStep - MonkeyMania::firstStep)); }
  // Drags the first bunch that still fits, or that would be too much, into the trough.
  void Feed(bool tooMuch = false) {
    const Ref<HungryDonkey> game = The<HungryDonkey>();
    for (const auto& [piece, carrots] : game->bunches) {
      const bool isAvailable = piece && piece->IsEnabled();
      const bool isTooMuch = game->troughCarrots + carrots > game->targetCarrots;
      if (!isAvailable || isTooMuch != tooMuch) continue;
      return app->Drag({*piece->object, {0, 60}}, game->trough);
    }
  }
  void FeedDonkeyAndWater() {
    Ref<HungryDonkey> game = The<HungryDonkey>();
    for (int i = 0; i < 60 && !game->wateringCan->object->IsActive(); ++i) {
      Feed();
      app->Wait(0.5);
    }
    app->Wait(1.2);
    app->Drag("wateringCan", Vec2(900, 400));
    app->Wait(2.7);
  }
};

}  // namespace

TEST_F(MathsGames, CakeGameCanBePlayedToTheEnd) {
  Arrive("maths");
  OpenGame("bakeryBlast");
  Tap("minusSign");
  TakePicture("cakes-intro");
  Tap("startButton");
  Ref<ExplosionGame> game = The<ExplosionGame>();
  EXPECT_TRUE(game->questionLabel->GetText().contains(" - "));
  TakePicture("cakes");
  for (int round = 1; round <= 5; ++round) {
    ClearRound();
    ExpectStars(round);  // the star is already saved, before it has landed
    app->Wait(1.2);
    if (round == 1) TakePicture("cakes-star");
    app->Wait(1.7);
  }

  // After the fifth star, a dialog offers to stop.
  app->Wait(60);  // nothing may burn while the dialog is open
  EXPECT_EQ(game->level, 6);
  TakePicture("cakes-level");
  Choose("choiceModal", "secondaryButton");  // plays on
  app->Wait(game->MaxTime);
  EXPECT_EQ(game->level, 5) << "the time is up, which costs a level";
  TakePicture("cakes-burst");

  Tap("quitButton");
  Choose("choiceModal", "primaryButton");
  ExpectBackInGames();
  ExpectStars(5);
  EXPECT_EQ(State::GetJsonProperty("cakeGameMinusHighestLevel", "maths", 0), 6);
  EXPECT_EQ(RecordManager::GetRecord<int>("bakeryGameLevel", "maths"), 6);
}

TEST_F(MathsGames, BombGameCanBePlayedToTheEndAndWrongTapsSpeedUpTheFuses) {
  Arrive("maths");
  State::SetJsonProperty("bombGamePlusHighestLevel", 9, "maths");
  OpenGame("mathsExplosion");
  Tap("startButton");
  Ref<ExplosionGame> game = The<ExplosionGame>();
  TakePicture("bombs");
  TapExplosive(WrongAnswer);
  TapExplosive(WrongAnswer);
  Tap("quitButton");
  app->Wait(40);                             // the fuses don't burn while the dialog is open
  Choose("choiceModal", "secondaryButton");  // plays on

  // The two mistakes have halved the time, from 30 seconds to 15.
  app->Wait(12);
  EXPECT_EQ(game->level, 9);
  app->Wait(2.8);
  EXPECT_EQ(game->level, 8);

  app->Wait(3);
  for (int i = 0; i < 3; ++i) TapExplosive(WrongAnswer);
  EXPECT_EQ(game->level, 7) << "the third mistake ends the round";
  app->Wait(0.4);
  TakePicture("bombs-bang");
  app->Wait(2.5);
  ClearRound();

  Tap("quitButton");
  Choose("choiceModal", "primaryButton");
  ExpectBackInGames();
  ExpectStars(1);
  EXPECT_EQ(State::GetJsonProperty("bombGamePlusHighestLevel", "maths", 0), 9);
}

TEST_F(MathsGames, DoubleTapOnABombIsOneMistake) {
  Arrive("maths");
  OpenGame("mathsExplosion");
  Ref<ExplosionGame> game = The<ExplosionGame>();
  Tap("startButton");
  auto isWrong = [&](const auto& explosive) { return explosive->label->GetText() != game->CurrentAnswer(); };
  const auto wrongBomb = std::ranges::find_if(game->Explosives, isWrong);
  const Vec2 position = (*wrongBomb)->label->object->Position();
  app->TapAt(position);
  app->Wait(0.25);
  app->TapAt(position);
  constexpr float afterOneMistake = 0.75f;
  EXPECT_EQ(game->TimeScale, afterOneMistake);
}

TEST_F(MathsGames, SleepOfTheDeviceDoesntCountAsPlaying) {
  Arrive("maths");
  OpenGame("mathsExplosion");
  Tap("startButton");
  Clock::Skip(std::chrono::hours(9));  // the laptop was closed overnight
  app->Wait(5);
  Tap("quitButton");
  Choose("choiceModal", "primaryButton");
  ExpectBackInGames();
  const int seconds = WorkDays::Of(Days::TodayStart()).Get("secondsOnGames", 0);
  EXPECT_GE(seconds, 5);
  EXPECT_LT(seconds, 20);
}

TEST_F(MathsGames, MonkeyFallsAfterMistakesAndCoconutsButNotBelowItsFirstStepInLevelOne) {
  Arrive("maths");
  OpenGame("monkeyMania");
  Tap("startButton");
  const Ref<MonkeyMania> game = The<MonkeyMania>();
  EXPECT_EQ(game->monkeyStep, 5);
  app->Wait(10.5);  // until a coconut has fallen
  EXPECT_EQ(game->monkeyStep, 4);
  app->Wait(1);
  for (int i = 0; i < 5; ++i) AnswerMonkey(WrongAnswer);
  EXPECT_EQ(game->monkeyStep, 1);
}

TEST_F(MathsGames, MonkeyGameCanBePlayedToTheEnd) {
  Arrive("maths");
  const int bestLevelBefore = 3;
  State::SetJsonProperty("monkeyGamePlusHighestLevel", bestLevelBefore, "maths");
  OpenGame("monkeyMania");
  TakePicture("monkey-intro");
  Tap("startButton");
  Ref<MonkeyMania> game = The<MonkeyMania>();
  EXPECT_EQ(game->level, 1) << "a visit begins at a third of the best level";

  ClimbLevels(2);
  ClimbSteps(4);
  TakePicture("monkey");
  ClimbSteps(1);
  ClimbLevels(1);
  app->Wait(20);  // no coconut may fall while the dialog about the new record is open
  EXPECT_EQ(game->level, 5);
  EXPECT_EQ(game->monkeyStep, 5);
  EXPECT_EQ(game->choiceModal->messageText->GetText(), "Your best level is now 5.");

  Choose("choiceModal", "secondaryButton");  // plays on
  ClimbLevels(11);                           // with the four before, 15 stars, which fill the row
  TakePicture("monkey-fifteen");
  Choose("choiceModal", "secondaryButton");
  ClimbLevels(1);
  EXPECT_EQ(game->tempStarsEarned, 1) << "the 16th star begins a new row";

  Tap("homeButton");
  Choose("choiceModal", "primaryButton");
  ExpectStars(16);
  app->TapAt(game->homeButton->object->Position());  // does nothing, because the child is already leaving
  ExpectBackInGames();
  ExpectStars(16);
  EXPECT_EQ(RecordManager::GetRecord<int>("monkeyGameLevel", "maths"), 17);
}

TEST_F(MathsGames, NoCoconutFallsIfTheTimerIsOff) {
  Arrive("maths");
  State::SetJsonProperty("monkeyManiaTimerEnabled", false, "maths");
  OpenGame("monkeyMania");
  Tap("startButton");
  app->Wait(12);
  EXPECT_EQ(The<MonkeyMania>()->monkeyStep, 5) << "the monkey is still on its first step";
}

TEST_F(MathsGames, MonkeysStarAndLevelAreKeptIfTheAppIsClosed) {
  Arrive("maths");
  OpenGame("monkeyMania");
  Tap("startButton");
  ClimbLevels(1);

  CloseFor(std::chrono::minutes(5));
  Open("maths");
  ExpectStars(1);
  EXPECT_EQ(State::GetJsonProperty("monkeyGamePlusHighestLevel", "maths", 0), 2);
}

TEST_F(MathsGames, DonkeyGameCanBePlayedToTheEnd) {
  Arrive("maths", 5);
  OpenGame("hungryDonkey");
  TakePicture("donkey-intro");
  Tap("startButton");
  Ref<HungryDonkey> game = The<HungryDonkey>();
  app->Wait(2.5);
  Feed(/*tooMuch=*/true);
  EXPECT_EQ(game->questionLabel->GetText(), "That's too many!");
  app->Wait(3.6);
  EXPECT_EQ(game->troughCarrots, 0);
  TakePicture("donkey");

  for (int i = 0; i < 5; ++i) FeedDonkeyAndWater();
  ExpectStars(5);
  EXPECT_GE(game->targetCarrots, 6) << "after five stars, level 2 asks for 6 to 10 carrots";
  Feed();
  app->Wait(0.3);
  TakePicture("donkey-eats");

  for (int i = 0; i < 200 && !game->wateringCan->object->IsActive(); ++i) app->Wait(1);
  EXPECT_EQ(game->questionLabel->GetText(), "Oh no, the rabbit ate the carrots!");
  app->Wait(1.2);
  app->Press("wateringCan");
  app->MoveTo(Vec2(700, 500));
  app->Wait(1.2);
  app->Picture("games-donkey-water");
  app->Release();

  Tap("quitButton");
  Choose("quitModal", "primaryButton");
  ExpectBackInGames();
  ExpectStars(5);
  EXPECT_EQ(State::GetJsonProperty("starsEarnedHungryDonkey", "maths", 0), 5);
  EXPECT_EQ(State::GetJsonProperty("currentLevelHungryDonkey", "maths", 0), 2);
}

// Wales uses the English texts and clips until there's a translation. Children who play this game can't read yet.
TEST_F(MathsGames, DonkeyAlsoSpeaksInWales) {
  Arrive("maths", 5);
  State::SetJsonProperty(StateKeys::countryCode, "wal");
  ILocalizationManager::SetLocaleForCurrentUserAsync();
  OpenGame("hungryDonkey");
  const Ref<HungryDonkey> game = The<HungryDonkey>();
  // Stands in for the numbers' clips, which don't exist here.
  for (const Ref<AudioSource>& number : game->numbers) number->clip = game->heeHaw->clip;
  Tap("startButton");
  const Ref<AudioSource> number = game->numbers.at(game->targetCarrots - 1);
  for (int i = 0; i < 30 && !number->IsPlaying(); ++i) app->Wait(0.1);
  EXPECT_TRUE(number->IsPlaying());
}
