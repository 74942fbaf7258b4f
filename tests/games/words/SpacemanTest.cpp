#include "games/spaceman/Spaceman.h"
#include "games/words/WordGameTest.h"

class SpacemanTest : public WordGameTest {
 protected:
  Ref<Spaceman> game;

  void Guess(char letter) { Tap(std::string(1, char(letter - 'a' + 'A'))); }
  void GuessWrong(int times) {
    for (char letter = 'z'; times > 0; --letter) {
      if (game->wordToFind.contains(letter) || !app->Get<Button>({char(letter - 'a' + 'A')})->IsPressable()) continue;
      Guess(letter);
      --times;
    }
  }
};

TEST_F(SpacemanTest, CanBeWonAndLost) {
  game = Enter<Spaceman>("spell", "spaceman");
  Keep("spaceman-intro");
  Tap("playButton");
  GuessWrong(2);
  const std::set<char> letters(game->wordToFind.begin(), game->wordToFind.end());
  for (char letter : letters) {
    if (letter == *letters.rbegin()) Keep("spaceman");
    Guess(letter);
  }
  app->Tap("giveUpButton");  // has no effect, because the word has been found
  app->Wait(2);
  app->Picture("games-spaceman-won");
  EXPECT_TRUE(game->spacemanGameOver->success->IsActive());

  Tap("playAgainButton");
  GuessWrong(5);
  EXPECT_TRUE(game->interactionEnabled);
  GuessWrong(1);
  app->Wait(2);
  Keep("spaceman-lost");
  EXPECT_TRUE(game->spacemanGameOver->failureMessageText->GetText().contains(game->wordToFind));
  Tap("leaveButton");
  ExpectBackInGames();
  ExpectStars(1);
  EXPECT_EQ(State::GetJsonProperty("starsEarnedSpaceman", "spell", 0), 1);
}

TEST_F(SpacemanTest, LeavingBeforeTheStarHasLandedStillEarnsItsBadge) {
  game = Enter<Spaceman>("spell", "spaceman");
  State::SetJsonProperty("starsEarnedSpaceman", 9, "spell");
  Tap("playButton");
  for (char letter : std::set(game->wordToFind.begin(), game->wordToFind.end())) Guess(letter);
  app->Tap("quitButton");
  ExpectBackInGames();
  ExpectStars(1);
  EXPECT_TRUE(HasBadge(443));
}

TEST_F(SpacemanTest, WordComesFromTheLessonsFromAgeNine) {
  game = Enter<Spaceman>("spell", "spaceman", 9);
  Tap("playButton");
  EXPECT_GE(game->wordToFind.size(), 5u);
  EXPECT_FALSE(game->wordToFindImage->object->IsActive());
}
