#include "data/QuestionDAO.h"
#include "engine/values/culture/Culture.h"
#include "games/muddle/Muddle.h"
#include "games/words/WordGameTest.h"
#include "state/progress/RecordManager.h"
#include "support/Finish.h"

class MuddleTest : public WordGameTest {
 protected:
  Ref<Muddle> game;

  // Starts the game, and replaces its letters with these sixteen.
  void Start(const std::string& button, std::string_view letters) {
    game = Enter<Muddle>("spell", "muddle", 9);
    TakePicture("muddle-intro");
    Tap(button);
    app->Wait(2);

    std::ranges::copy(letters, game->letters.letters.begin());
    for (int tile = 0; tile < 16; ++tile) game->board[tile]->tileLabel->SetText(game->letters.Label(tile));
    game->WordsFoundBySolver = game->letters.SolveBoard(game->dictionaries->wordsBeginningWith);
  }
  void Trace(const std::vector<int>& tiles, const std::string& picture = "") {
    app->Press(game->board[tiles[0]]);
    for (size_t i = 1; i < tiles.size(); ++i) app->MoveTo(game->board[tiles[i]]);
    if (!picture.empty()) TakePicture(picture);
    app->Release();
  }
};

TEST_F(MuddleTest, CanBePlayedToTheEndAgainstTheClock) {
  Start("timedButton", "STARQITEPLANDOGM");
  const std::pair<std::vector<int>, int> tracesAndPoints[] = {
      {{0, 3}, 2},                // "star", in one quick stroke, gives 2 points, as all words of three or four letters
      {{0, 3}, 2},                // a word only counts once
      {{5, 6}, 2},                // "it" is too short for a nine-year-old
      {{12, 13, 14, 15}, 2},      // "dogm" isn't a word
      {{12, 13, 14, 15, 14}, 4},  // "dogm", then back to "dog", which gives 2 points
      {{4, 5, 6, 7}, 7},          // "quite" gives 3 points, as all words of five letters
  };
  for (const auto& [tiles, points] : tracesAndPoints) {
    Trace(tiles);
    EXPECT_EQ(game->points, points);
  }
  // The record must be saved by now, because the child may close the app at any time.
  EXPECT_EQ(RecordManager::GetRecord<int>("muddleHighestPointsTimed", "spell"), 7);
  const std::vector<int> plane = {8, 9, 10, 11, 7};
  Trace(plane, "muddle");
  app->Wait(122);
  TakePicture("muddle-over");
  Tap("gameOver/popup/card/quitButton");
  ExpectBackInGames();
  EXPECT_EQ(RecordManager::GetRecord<int>("muddleHighestPointsTimed", "spell"), 10);
  ExpectStars(2);  // one for every five points
}

// The child can't reshuffle the board while a hint is pending. But once it's complete, the game replaces it anyway.
TEST_F(MuddleTest, CompleteBoardIsReplacedEvenWithAHintPending) {
  Start("relaxedButton", "DOGXXXXXXXXXCATX");
  game->WordsFoundBySolver = {};
  game->WordsFoundBySolver.Add("CAT");
  Tap("hint0");
  EXPECT_EQ(game->currentHintText->GetText(), "cat");

  Tap("reshuffleButton");
  TakePicture("muddle-message");
  Tap("messagePopup/card/okButton");

  // The solver has found one word, so the board is complete with any one word, even one that the solver has missed.
  const std::vector<int> dog = {0, 2};
  Trace(dog);
  app->Wait(1);
  EXPECT_EQ(game->gameOver->titleText->GetText(), "Well done!") << "guests don't have a name";
  EXPECT_EQ(game->gameOver->resultsText->GetText(), "You found all the words!");

  Tap("continueButton");
  app->Wait(2);
  EXPECT_TRUE(game->interactionEnabled);
  EXPECT_TRUE(game->wordsFoundByPlayer.IsEmpty());
  EXPECT_EQ(game->wordsText->GetText(), "1");
}

TEST_F(MuddleTest, AcceptsTheShortWordsThatAreTaught) {
  game = Enter<Muddle>("spell", "muddle", 9);
  app->Wait(1);
  for (const Question& question : Finish(QuestionDAO::Instance->GetAllQuestions())) {
    const std::string& word = question.question;
    const bool isShort = word.size() >= 2 && word.size() <= MuddleBoard::maxWordLength;
    const bool hasOnlyLetters = std::ranges::all_of(word, [](char letter) { return letter >= 'a' && letter <= 'z'; });
    if (!isShort || !hasOnlyLetters) continue;
    EXPECT_TRUE(game->dictionaries->IsWordValid(Culture::Invariant().Upper(word))) << word;
  }
}
