#include "games/words/WordGameTest.h"
#include "games/wordsearch/WordSearch.h"
#include "state/progress/RecordManager.h"

class WordSearchTest : public WordGameTest {
 protected:
  Ref<WordSearch> game;

  // Traces the word in one quick stroke, which skips tiles.
  void FindWord(bool backwards = false) {
    const auto first = game->TileOfLetter(0);
    const auto last = game->TileOfLetter(int(game->wordToFind.size()) - 1);
    if (backwards) app->Drag(last, first);
    else app->Drag(first, last);
  }
};

TEST_F(WordSearchTest, CanBePlayedToTheEndAgainstTheClock) {
  game = Enter<WordSearch>("english", "wordsearch");
  TakePicture("wordsearch-intro");
  Tap("timedButton");
  TakePicture("wordsearch");
  for (int word = 1; word <= 5; ++word) {
    FindWord(/*backwards=*/word % 2 == 0);
    if (word == 1) FindWord();  // has no effect, because the next word hasn't appeared yet
    if (word == 5) app->Picture("games-wordsearch-found");
    app->Wait(0.7);
  }
  EXPECT_EQ(game->wordsFound, 5);

  Tap("quitButton");
  const std::string time = game->timerText->GetText();
  app->Wait(5);
  EXPECT_EQ(game->timerText->GetText(), time);
  Tap("continueButton");
  ExpectStars(1);  // already saved, because the child may close the app at any time
  EXPECT_EQ(RecordManager::GetRecord<int>("wordsearchMostWordsFoundTimed", "english"), 5);

  app->Wait(60);
  TakePicture("wordsearch-over");
  ExpectStars(1);
  Tap("continueButton");
  app->Wait(6);
  EXPECT_EQ(game->mostWordsText->GetText(), "5");
  EXPECT_EQ(game->wordsFound, 0);

  Tap("quitButton");
  Tap("gameOver/popup/card/quitButton");
  ExpectBackInGames();
  ExpectStars(1);
  EXPECT_EQ(State::GetJsonProperty("starsEarnedWordsearch", "english", 0), 1);
  EXPECT_EQ(RecordManager::GetRecord<int>("wordsearchMostWordsFoundRelaxed", "english"), 0);
}

TEST_F(WordSearchTest, GivesOneHintPerWordAndThreeRefreshesUnlessAHintIsPending) {
  game = Enter<WordSearch>("english", "wordsearch");
  Tap("relaxedButton");
  Tap("hint0");
  app->Picture("games-wordsearch-hint");
  app->Wait(3);
  for (const char* refused : {"hint1", "refreshButton"}) {  // until the child has found the word of the first hint
    Tap(refused);
    Tap("messagePopup/card/okButton");
  }

  FindWord();
  app->Wait(1);
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(game->refreshButton->IsPressable());
    Tap("refreshButton");
  }
  EXPECT_FALSE(game->refreshButton->IsPressable());
  EXPECT_EQ(game->wordsFound, 1);
}

TEST_F(WordSearchTest, StarEarnedBeforeTheAppWasClosedStillEarnsItsBadge) {
  game = Enter<WordSearch>("english", "wordsearch");
  State::SetJsonProperty("starsEarnedWordsearch", 10, "english");
  Tap("relaxedButton");
  Tap("quitButton");
  Tap("gameOver/popup/card/quitButton");
  ExpectBackInGames();
  constexpr int tenWordSearchStars = 435;
  EXPECT_TRUE(HasBadge(tenWordSearchStars));
}
