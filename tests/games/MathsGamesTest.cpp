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
  void TapExplosive(bool right) {
    Ref<ExplosionGame> game = The<ExplosionGame>();
    for (auto& explosive : game->Explosives) {
      if (!explosive->IsBurning() || (explosive->label->GetText() == game->CurrentAnswer()) != right) continue;
      app->Tap(explosive);
      return app->Wait(0.1);
    }
    FAIL() << "nothing to tap";
  }
  void ClearRound() {
    for (int i = 0; i < 6; ++i) TapExplosive(true);
  }
  void AnswerMonkey(bool right) {
    Ref<MonkeyMania> game = The<MonkeyMania>();
    auto isCorrect = [&](const Ref<Button>& button) {
      return button->object->GetInSubtree<Text>()->GetText() == game->currentAnswer;
    };
    EXPECT_EQ(std::ranges::count_if(game->mcButtons, isCorrect), 1);
    for (auto& button : game->mcButtons) {
      if (isCorrect(button) != right) continue;
      app->Tap(button);
      return app->Wait(0.6);
    }
    FAIL() << "nothing to tap";
  }
  void Feed(bool tooMuch = false) {
    Ref<HungryDonkey> game = The<HungryDonkey>();
    for (auto [piece, carrots] : game->bunches) {
      if (!piece || !piece->IsEnabled() || (game->troughCarrots + carrots > game->targetCarrots) != tooMuch) continue;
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
  Keep("cakes-intro");
  Tap("startButton");
  Ref<ExplosionGame> game = The<ExplosionGame>();
  EXPECT_TRUE(game->questionLabel->GetText().contains(" - "));
  Keep("cakes");
  for (int round = 1; round <= 5; ++round) {
    ClearRound();
    ExpectStars(round);  // the star is already saved, before it has landed
    app->Wait(1.2);
    if (round == 1) Keep("cakes-star");
    app->Wait(1.7);
  }
  app->Wait(60);  // nothing may burn while the dialog is open
  EXPECT_EQ(game->level, 6);
  Keep("cakes-level");
  Choose("choiceModal", "secondaryButton");
  app->Wait(game->MaxTime);
  EXPECT_EQ(game->level, 5);
  Keep("cakes-burst");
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
  Keep("bombs");
  TapExplosive(false);
  TapExplosive(false);
  Tap("quitButton");
  app->Wait(40);
  Choose("choiceModal", "secondaryButton");
  app->Wait(12);
  EXPECT_EQ(game->level, 9);
  app->Wait(2.8);
  EXPECT_EQ(game->level, 8);

  app->Wait(3);
  for (int i = 0; i < 3; ++i) TapExplosive(false);
  EXPECT_EQ(game->level, 7);
  app->Wait(0.4);
  Keep("bombs-bang");
  app->Wait(2.5);
  ClearRound();
  Tap("quitButton");
  Choose("choiceModal", "primaryButton");
  ExpectBackInGames();
  ExpectStars(1);
  EXPECT_EQ(State::GetJsonProperty("bombGamePlusHighestLevel", "maths", 0), 9);
}

TEST_F(MathsGames, DoubleTapOnABombIsOneMistakeAndSleepDoesntCountAsPlaying) {
  Arrive("maths");
  OpenGame("mathsExplosion");
  Ref<ExplosionGame> game = The<ExplosionGame>();
  Tap("startButton");
  auto wrong = std::ranges::find_if(
      game->Explosives, [&](auto& explosive) { return explosive->label->GetText() != game->CurrentAnswer(); });
  const Vec2 place = (*wrong)->label->object->Position();
  app->TapAt(place);
  app->Wait(0.25);
  app->TapAt(place);
  EXPECT_EQ(game->TimeScale, 0.75f);

  Clock::Skip(std::chrono::hours(9));  // the laptop was closed overnight
  app->Wait(5);
  Tap("quitButton");
  Choose("choiceModal", "primaryButton");
  ExpectBackInGames();
  const int seconds = WorkDays::Of(Days::TodayStart()).Get("secondsOnGames", 0);
  EXPECT_GE(seconds, 5);
  EXPECT_LT(seconds, 20);
}

TEST_F(MathsGames, MonkeyGameCanBePlayedToTheEnd) {
  Arrive("maths");
  State::SetJsonProperty("monkeyGamePlusHighestLevel", 3, "maths");
  OpenGame("monkeyMania");
  Keep("monkey-intro");
  Tap("startButton");
  Ref<MonkeyMania> game = The<MonkeyMania>();
  app->Wait(10.5);
  EXPECT_EQ(game->monkeyStep, 4) << "the coconut";
  app->Wait(1);
  for (int i = 0; i < 5; ++i) AnswerMonkey(false);
  EXPECT_EQ(game->monkeyStep, 1);
  for (int i = 0; i < 9 + 5 + 4; ++i) AnswerMonkey(true);
  Keep("monkey");
  for (int i = 0; i < 1 + 5; ++i) AnswerMonkey(true);
  app->Wait(20);  // no coconut may fall while the dialog about the new record is open
  EXPECT_EQ(game->level, 5);
  EXPECT_EQ(game->monkeyStep, 5);
  EXPECT_EQ(game->choiceModal->messageText->GetText(), "Your best level is now 5.");
  Choose("choiceModal", "secondaryButton");
  for (int i = 0; i < 11 * 5; ++i) AnswerMonkey(true);
  Keep("monkey-fifteen");
  Choose("choiceModal", "secondaryButton");
  for (int i = 0; i < 5; ++i) AnswerMonkey(true);
  EXPECT_EQ(game->tempStarsEarned, 1);
  Tap("homeButton");
  Choose("choiceModal", "primaryButton");
  ExpectStars(16);
  app->TapAt(game->homeButton->object->Position());
  ExpectBackInGames();
  ExpectStars(16);
  EXPECT_EQ(RecordManager::GetRecord<int>("monkeyGameLevel", "maths"), 17);
}

TEST_F(MathsGames, MonkeyWaitsIfTheTimerIsOffAndStarsAreKeptAfterARestart) {
  Arrive("maths");
  State::SetJsonProperty("monkeyManiaTimerEnabled", false, "maths");
  OpenGame("monkeyMania");
  Tap("startButton");
  app->Wait(12);
  EXPECT_EQ(The<MonkeyMania>()->monkeyStep, 5);
  for (int i = 0; i < 5; ++i) AnswerMonkey(true);
  CloseFor(std::chrono::minutes(5));
  Open("maths");
  ExpectStars(1);
  EXPECT_EQ(State::GetJsonProperty("monkeyGamePlusHighestLevel", "maths", 0), 2);
}

TEST_F(MathsGames, DonkeyGameCanBePlayedToTheEnd) {
  Arrive("maths", 5);
  OpenGame("hungryDonkey");
  Keep("donkey-intro");
  Tap("startButton");
  Ref<HungryDonkey> game = The<HungryDonkey>();
  app->Wait(2.5);
  Feed(true);
  EXPECT_EQ(game->questionLabel->GetText(), "That's too many!");
  app->Wait(3.6);
  EXPECT_EQ(game->troughCarrots, 0);
  Keep("donkey");
  for (int i = 0; i < 5; ++i) FeedDonkeyAndWater();
  ExpectStars(5);
  EXPECT_GE(game->targetCarrots, 6);
  Feed();
  app->Wait(0.3);
  Keep("donkey-eats");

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
