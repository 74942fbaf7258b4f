#include "games/spaceman/Spaceman.h"
#include "games/words/WordGameTest.h"

class SpacemanTest : public WordGameTest {
 protected:
  Ref<Spaceman> game;

  static std::string KeyOf(char letter) { return std::string(1, char(letter - 'a' + 'A')); }
  void Guess(char letter) { Tap(KeyOf(letter)); }
  void GuessWrong(int times) {
    for (char letter = 'z'; times > 0; --letter) {
      const bool isRight = game->wordToFind.contains(letter);
      const bool isUsed = !app->Get<Button>(KeyOf(letter))->IsPressable();
      if (isRight || isUsed) continue;
      Guess(letter);
      --times;
    }
  }
  std::set<char> LettersToFind() { return {game->wordToFind.begin(), game->wordToFind.end()}; }
};

TEST_F(SpacemanTest, CanBeWonAndLost) {
  game = Enter<Spaceman>("spell", "spaceman");
  TakePicture("spaceman-intro");
  Tap("playButton");
  GuessWrong(2);
  const std::set<char> letters = LettersToFind();
  for (const char letter : letters) {
    const bool isLast = letter == *letters.rbegin();
    if (isLast) TakePicture("spaceman");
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
  TakePicture("spaceman-lost");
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
  for (const char letter : LettersToFind()) Guess(letter);
  app->Tap("quitButton");
  ExpectBackInGames();
  ExpectStars(1);
  constexpr int tenSpacemanStars = 443;
  EXPECT_TRUE(HasBadge(tenSpacemanStars));
}

// Younger children get words with pictures, which the lessons don't have.
TEST_F(SpacemanTest, WordComesFromTheLessonsFromAgeNine) {
  game = Enter<Spaceman>("spell", "spaceman", 9);
  Tap("playButton");
  EXPECT_GE(game->wordToFind.size(), 5u);
  EXPECT_FALSE(game->wordToFindImage->object->IsActive());
}
