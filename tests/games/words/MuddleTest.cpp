#include "data/QuestionDAO.h"
#include "engine/values/culture/Culture.h"
#include "games/muddle/Muddle.h"
#include "games/words/WordGameTest.h"
#include "state/progress/RecordManager.h"
#include "support/Finish.h"

class MuddleTest : public WordGameTest {
 protected:
  Ref<Muddle> game;

  void Start(const std::string& button, std::string_view letters) {
    game = Enter<Muddle>("spell", "muddle", 9);
    Keep("muddle-intro");
    Tap(button);
    app->Wait(2);
    std::ranges::copy(letters, game->letters.letters.begin());
    for (int place = 0; place < 16; ++place) game->board[place]->tileLabel->SetText(game->letters.Label(place));
    game->WordsFoundBySolver = game->letters.SolveBoard(game->dictionaries->wordsBeginningWith);
  }
  void Trace(const std::vector<int>& places, const std::string& picture = "") {
    app->Press(game->board[places[0]]);
    for (size_t i = 1; i < places.size(); ++i) app->MoveTo(game->board[places[i]]);
    if (!picture.empty()) Keep(picture);
    app->Release();
  }
};

TEST_F(MuddleTest, CanBePlayedToTheEndAgainstTheClock) {
  Start("timedButton", "STARQITEPLANDOGM");
  struct Case {
    std::vector<int> trace;
    int points;
  };
  for (const Case& each : {Case{{0, 3}, 2},  // traces "star" in one quick stroke
                           {{0, 3}, 2},
                           {{5, 6}, 2},  // for a nine-year-old, "it" is too short
                           {{12, 13, 14, 15}, 2},
                           {{12, 13, 14, 15, 14}, 4},  // traces "dogm", then goes back to "dog"
                           {{4, 5, 6, 7}, 7}}) {
    Trace(each.trace);
    EXPECT_EQ(game->points, each.points);
  }
  // The record must be saved by now, because the child may close the app at any time.
  EXPECT_EQ(RecordManager::GetRecord<int>("muddleHighestPointsTimed", "spell"), 7);
  Trace({8, 9, 10, 11, 7}, "muddle");
  app->Wait(122);
  Keep("muddle-over");
  Tap("gameOver/popup/card/quitButton");
  ExpectBackInGames();
  ExpectStars(2);
  EXPECT_EQ(RecordManager::GetRecord<int>("muddleHighestPointsTimed", "spell"), 10);
}

TEST_F(MuddleTest, CompleteBoardIsReplacedEvenWithAHintPending) {
  Start("relaxedButton", "DOGXXXXXXXXXCATX");
  game->WordsFoundBySolver = {};
  game->WordsFoundBySolver.Add("CAT");
  Tap("hint0");
  EXPECT_EQ(game->currentHintText->GetText(), "cat");
  Tap("reshuffleButton");
  Keep("muddle-message");
  Tap("messagePopup/card/okButton");
  Trace({0, 2});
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
  for (const Question& taught : Finish(QuestionDAO::Instance->GetAllQuestions())) {
    const std::string& word = taught.question;
    if (word.size() < 2 || word.size() > MuddleBoard::maxWordLength) continue;
    if (!std::ranges::all_of(word, [](char letter) { return letter >= 'a' && letter <= 'z'; })) continue;
    EXPECT_TRUE(game->dictionaries->IsWordValid(Culture::Invariant().Upper(word))) << word;
  }
}
