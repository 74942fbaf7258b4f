#include "games/crossword/Crossword.h"
#include "games/words/WordGameTest.h"

class CrosswordTest : public WordGameTest {
 protected:
  Ref<Crossword> game;

  void Fill(const CrosswordPuzzle::WordInfo& word) {
    for (int i = 0; i < int(word.answer.size()); ++i) {
      Ref<CrosswordBoardSpace> space = game->SpaceAt(word.CellOfLetter(i));
      for (const Ref<CrosswordTile>& tile : game->Tiles)
        if (space->active && tile->interactable && !tile->currentBoardSpace && tile->letter == word.answer[i])
          app->Drag(tile, space);
    }
  }
};

TEST_F(CrosswordTest, CanBePlayedToTheEndWithAHint) {
  game = Enter<Crossword>("english", "crossword", 9);
  Keep("crossword-intro");
  Tap("playButton");
  const int stars = game->possibleStars - 1;
  const auto words = game->puzzle.WordsAndLocations;
  app->Drag(game->Tiles[0], "starsText");
  app->Wait(1);
  EXPECT_EQ(game->Tiles[0]->object->LocalPosition(), Vec2());

  Tap("hint0");
  Keep("crossword-buy-hint");
  Tap("yesButton");
  Tap("hint1");
  Tap("cannotUseHintPopup/card/okButton");
  Keep("crossword-hint");
  Fill(*std::ranges::find(words, game->CurrentHint, &CrosswordPuzzle::WordInfo::answer));
  EXPECT_TRUE(game->CurrentHint.empty());
  Keep("crossword");
  for (const auto& word : words) Fill(word);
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

TEST_F(CrosswordTest, WordsSuitTheAgeAndTheHintGivesALetterOfTheLastWord) {
  game = Enter<Crossword>("english", "crossword");
  for (auto [age, shortest, longest, others] :
       {std::tuple{0.f, 5u, 5u, 4u}, {5.5f, 5u, 5u, 5u}, {7.9f, 7u, 7u, 6u}, {12.f, 9u, 10u, 6u}}) {
    CrosswordPuzzle puzzle;
    ASSERT_TRUE(puzzle.Generate(game->crosswordWords->words, age));
    EXPECT_GE(puzzle.crossword[0].size(), shortest);
    EXPECT_LE(puzzle.crossword[0].size(), longest);
    for (size_t i = 1; i < puzzle.WordsAndLocations.size(); ++i)
      EXPECT_LE(puzzle.WordsAndLocations[i].answer.size(), others);
  }
  Tap("playButton");
  const auto words = game->puzzle.WordsAndLocations;
  for (size_t i = 0; i + 1 < words.size(); ++i) Fill(words[i]);
  auto inTray = [&] { return std::ranges::count_if(game->Tiles, [](auto& tile) { return !tile->currentBoardSpace; }); };
  const auto before = inTray();
  Tap("hint0");
  Tap("yesButton");
  EXPECT_EQ(inTray(), before - 1);
  EXPECT_TRUE(game->CurrentHint.empty());
}

TEST_F(CrosswordTest, StillEarnsOneStarAfterAllHints) {
  game = Enter<Crossword>("english", "crossword", 4);
  Tap("playButton");
  for (int hint = 0; game->possibleStars > 1 && hint < 3; ++hint) {
    Tap(fmt::format("hint{}", hint));
    Tap("yesButton");
    const auto words = game->puzzle.WordsAndLocations;
    const auto hinted = std::ranges::find(words, game->CurrentHint, &CrosswordPuzzle::WordInfo::answer);
    if (hinted != words.end()) Fill(*hinted);
  }
  EXPECT_TRUE(game->starsText->GetText().ends_with("1</color> star!")) << game->starsText->GetText();
}

TEST_F(CrosswordTest, LetterFromAHintIsOfferedAgainIfItWasUsedInAnotherWord) {
  game = Enter<Crossword>("english", "crossword", 9);
  Tap("playButton");
  Tap("hint0");
  Tap("yesButton");
  const auto words = game->puzzle.WordsAndLocations;
  const auto hinted = *std::ranges::find(words, game->CurrentHint, &CrosswordPuzzle::WordInfo::answer);
  const auto tile = std::ranges::find_if(game->Tiles, [&](auto& each) {
    auto isGreyTwin = [&](auto& other) { return !other->interactable && other->letter == each->letter; };
    return each->interactable && std::ranges::any_of(game->Tiles, isGreyTwin);
  });
  const auto elsewhere = std::ranges::find_if(game->board, [&](auto& space) {
    for (int i = 0; i < int(hinted.answer.size()); ++i)
      if (game->SpaceAt(hinted.CellOfLetter(i)) == space) return false;
    return space->active;
  });
  ASSERT_TRUE(tile != game->Tiles.end() && elsewhere != game->board.end());
  app->Drag(*tile, *elsewhere);
  Fill(hinted);
  EXPECT_TRUE(game->CurrentHint.empty());
}

TEST_F(CrosswordTest, FullBoardWithAMistakeShowsAMessage) {
  game = Enter<Crossword>("english", "crossword", 4);
  Tap("playButton");
  // Fills the board with the tiles in the order of the tray, which isn't the solution.
  for (const auto& space : game->board)
    for (const Ref<CrosswordTile>& tile : game->Tiles)
      if (space->active && !tile->currentBoardSpace) app->Drag(tile, space);
  app->Wait(1);
  EXPECT_TRUE(game->notSolvedMessage->IsActive());
  Keep("crossword-not-yet");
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
  Keep("crossword-quit");
  Choose("quitModal", "secondaryButton");
  app->Wait(1);
  EXPECT_TRUE(game->SpaceAt(word.CellOfLetter(0))->currentCrosswordTile);
  Tap("quitButton");
  Choose("quitModal", "primaryButton");
  ExpectBackInGames();
}
