#include "games/crossword/Crossword.h"
#include "games/words/WordGameTest.h"

class CrosswordTest : public WordGameTest {
 protected:
  Ref<Crossword> game;

  using Word = CrosswordPuzzle::WordInfo;

  // Drags the word's missing letters to their spaces.
  void Fill(const Word& word) {
    for (int i = 0; i < int(word.answer.size()); ++i) {
      const Ref<CrosswordBoardSpace> space = game->SpaceAt(word.CellOfLetter(i));
      for (const Ref<CrosswordTile>& tile : game->Tiles) {
        const bool isInTray = tile->interactable && !tile->currentBoardSpace;
        if (space->active && isInTray && tile->letter == word.answer[i]) app->Drag(tile, space);
      }
    }
  }
  std::optional<Word> HintedWord() {
    const std::vector<Word>& words = game->puzzle.WordsAndLocations;
    const auto word = std::ranges::find(words, game->CurrentHint, &Word::answer);
    return word == words.end() ? std::nullopt : std::optional(*word);
  }
  void BuyHint(int index) {
    Tap(fmt::format("hint{}", index));
    Tap("yesButton");
  }
  long TilesInTray() {
    return std::ranges::count_if(game->Tiles, [](const auto& tile) { return !tile->currentBoardSpace; });
  }
};

TEST_F(CrosswordTest, CanBePlayedToTheEndWithAHint) {
  game = Enter<Crossword>("english", "crossword", 9);
  TakePicture("crossword-intro");
  Tap("playButton");
  const int stars = game->possibleStars - 1;
  const auto words = game->puzzle.WordsAndLocations;
  app->Drag(game->Tiles[0], "starsText");
  app->Wait(1);
  EXPECT_EQ(game->Tiles[0]->object->LocalPosition(), Vec2());

  Tap("hint0");
  TakePicture("crossword-buy-hint");
  Tap("yesButton");
  Tap("hint1");
  Tap("cannotUseHintPopup/card/okButton");
  TakePicture("crossword-hint");
  Fill(HintedWord().value());
  EXPECT_TRUE(game->CurrentHint.empty());
  TakePicture("crossword");
  for (const Word& word : words) Fill(word);
  ExpectStars(stars);  // the stars are already saved, before any has landed

  app->Wait(2.2);
  app->Picture("games-crossword-fireworks");
  const Vec2 playAgain = app->Find("playAgainButton")->Position();
  for (int tap = 0; tap < 2; ++tap) app->TapAt(playAgain);  // the second tap mustn't skip the stars
  EXPECT_TRUE(game->resultsView->IsShown());
  app->Wait(1.2);
  app->Picture("games-crossword-stars");

  app->Wait(6);
  Tap("playAgainButton");
  Tap("quitButton");
  ExpectBackInGames();
  ExpectStars(stars);
  EXPECT_EQ(State::GetJsonProperty("starsEarnedXWords", "english", 0), stars);
}

TEST_F(CrosswordTest, AlwaysHasAPuzzleForTheYoungest) {
  game = Enter<Crossword>("english", "crossword");
  for (int puzzle = 0; puzzle < 1000; ++puzzle)
    ASSERT_TRUE(CrosswordPuzzle().Generate(game->crosswordWords->words, 4)) << puzzle;
}

TEST_F(CrosswordTest, WordsSuitTheAge) {
  game = Enter<Crossword>("english", "crossword");
  struct Case {
    float age;
    size_t minFirstLength, maxFirstLength, maxOtherLength;
  };
  for (const Case& expected : {Case{0, 5, 5, 4}, {5.5f, 5, 5, 5}, {7.9f, 7, 7, 6}, {12, 9, 10, 6}}) {
    CrosswordPuzzle puzzle;
    ASSERT_TRUE(puzzle.Generate(game->crosswordWords->words, expected.age));
    EXPECT_GE(puzzle.crossword[0].size(), expected.minFirstLength);
    EXPECT_LE(puzzle.crossword[0].size(), expected.maxFirstLength);
    for (size_t i = 1; i < puzzle.WordsAndLocations.size(); ++i)
      EXPECT_LE(puzzle.WordsAndLocations[i].answer.size(), expected.maxOtherLength);
  }
}

TEST_F(CrosswordTest, HintForTheLastWordPutsOneOfItsLettersInPlace) {
  game = Enter<Crossword>("english", "crossword");
  Tap("playButton");
  const std::vector<Word> words = game->puzzle.WordsAndLocations;
  for (size_t i = 0; i + 1 < words.size(); ++i) Fill(words[i]);
  const long tilesBefore = TilesInTray();
  BuyHint(0);
  EXPECT_EQ(TilesInTray(), tilesBefore - 1);
  EXPECT_TRUE(game->CurrentHint.empty());
}

TEST_F(CrosswordTest, StillEarnsOneStarAfterAllHints) {
  game = Enter<Crossword>("english", "crossword", 4);
  Tap("playButton");
  for (int hint = 0; game->possibleStars > 1 && hint < 3; ++hint) {
    BuyHint(hint);
    const std::optional<Word> word = HintedWord();
    if (word) Fill(*word);
  }
  EXPECT_TRUE(game->starsText->GetText().ends_with("1</color> star!")) << game->starsText->GetText();
}

// After a hint, the child can only move the tiles that the hinted word needs, and the others are grey. If they put one
// into another word, a grey tile with the same letter must become movable, or the hinted word could never be completed.
TEST_F(CrosswordTest, LetterFromAHintIsOfferedAgainIfItWasUsedInAnotherWord) {
  game = Enter<Crossword>("english", "crossword", 9);
  Tap("playButton");
  BuyHint(0);
  const Word hintedWord = HintedWord().value();

  auto hasGreyTwin = [&](const Ref<CrosswordTile>& tile) {
    auto isGreyTwin = [&](const auto& other) { return !other->interactable && other->letter == tile->letter; };
    return tile->interactable && std::ranges::any_of(game->Tiles, isGreyTwin);
  };
  auto isInAnotherWord = [&](const Ref<CrosswordBoardSpace>& space) {
    for (int i = 0; i < int(hintedWord.answer.size()); ++i)
      if (game->SpaceAt(hintedWord.CellOfLetter(i)) == space) return false;
    return space->active;
  };
  const auto tile = std::ranges::find_if(game->Tiles, hasGreyTwin);
  const auto space = std::ranges::find_if(game->board, isInAnotherWord);
  ASSERT_TRUE(tile != game->Tiles.end() && space != game->board.end());
  app->Drag(*tile, *space);
  Fill(hintedWord);
  EXPECT_TRUE(game->CurrentHint.empty()) << "the hint ends once its word is complete";
}

TEST_F(CrosswordTest, FullBoardWithAMistakeShowsAMessage) {
  game = Enter<Crossword>("english", "crossword", 4);
  Tap("playButton");
  // Fills the board with the tiles in the order of the tray, which isn't the solution.
  for (const auto& space : game->board) {
    for (const Ref<CrosswordTile>& tile : game->Tiles)
      if (space->active && !tile->currentBoardSpace) app->Drag(tile, space);
  }
  app->Wait(1);
  EXPECT_TRUE(game->notSolvedMessage->IsActive());
  TakePicture("crossword-not-yet");

  app->Drag(game->Tiles[0], "starsText");
  app->Wait(1);
  EXPECT_FALSE(game->notSolvedMessage->IsActive());
}

TEST_F(CrosswordTest, AsksBeforeLeavingAnUnfinishedPuzzle) {
  game = Enter<Crossword>("english", "crossword");
  Tap("playButton");
  const auto word = game->puzzle.WordsAndLocations.front();
  Fill(word);
  Tap("quitButton");
  TakePicture("crossword-quit");
  Choose("quitModal", "secondaryButton");
  app->Wait(1);
  EXPECT_TRUE(game->SpaceAt(word.CellOfLetter(0))->currentCrosswordTile);

  Tap("quitButton");
  Choose("quitModal", "primaryButton");
  ExpectBackInGames();
}
