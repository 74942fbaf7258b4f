#include <gtest/gtest.h>

#include "core/colours/BrandColor.h"
#include "engine/values/Random.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/puzzles/QSWordSearch.h"

static std::vector<Ref<QSWordSearchTile>> SearchTiles(StyleDriver& child) {
  return child.style->object->GetAllInSubtree<QSWordSearchTile>();
}

// Returns the selected letters in alphabetical order.
static std::string SelectedLetters(StyleDriver& child) {
  std::string letters;
  for (const Ref<QSWordSearchTile>& tile : SearchTiles(child)) {
    const bool isSelected = tile->tileLabel->GetColor() == BrandColor::EmergencyBlack;
    if (isSelected) letters += tile->object->name;
  }
  std::ranges::sort(letters);
  return letters;
}

TEST(QSWordSearchTest, BadWordsAreReplacedButTheHiddenWordStays) {
  // The hidden words begin with "CA", so that bad word must stay. The others may appear by chance next to the "C".
  Dictionaries::Index badWords = {{"C", {"CA"}}};
  for (char letter : std::string("BDEFGH")) badWords["C"].push_back({'C', letter});
  for (int round = 0; round < 100; ++round) {
    const std::string hiddenWord = round % 2 ? "Cat" : "Capital";
    WordSearchBoard board(hiddenWord);
    board.FindAndRemoveBadWords(badWords);
    std::string word;
    for (WordSearchBoard::Cell cell : board.WordCells()) word += board.LetterAt(cell);
    EXPECT_EQ(word, hiddenWord);

    // Check the letters around the "C".
    constexpr int last = 5;
    const WordSearchBoard::Cell first = board.WordCells().front();
    for (int row = std::max(first.row - 1, 0); row <= std::min(first.row + 1, last); ++row) {
      for (int column = std::max(first.column - 1, 0); column <= std::min(first.column + 1, last); ++column) {
        EXPECT_FALSE(std::string("bdefgh").contains(board.LetterAt({row, column})));
      }
    }
  }
}

TEST(QSWordSearchTest, OnlyAStraightLineCanBeSelected) {
  StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
  child.Tap("g");
  child.Tap("d");  // not next to the "g", so the selection starts again
  EXPECT_EQ(SelectedLetters(child), "d");
  child.Tap("o");
  child.Tap("d");  // ignored, because only the last letter can be deselected
  EXPECT_EQ(SelectedLetters(child), "do");

  // Taps all other letters next to the "o", which aren't in line with "do".
  for (const Ref<QSWordSearchTile>& tile : SearchTiles(child)) {
    const auto offset = tile->cell - child.Get<QSWordSearchTile>("o")->cell;
    const bool isNeighbour = std::abs(offset.row) <= 1 && std::abs(offset.column) <= 1;
    const bool isInWord = std::string("dog").contains(tile->object->name);
    if (isNeighbour && !isInWord) child.Tap(tile);
  }
  EXPECT_EQ(SelectedLetters(child), "do");

  child.Tap("g");
  child.Tap("doneButton");
  child.Wait(0.3);
  child.Picture("ws-found");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSWordSearchTest, WordCanBeSelectedFromEitherEnd) {
  for (const std::string letters : {"dog", "god"}) {
    StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
    for (char letter : letters) child.Tap(letter);
    child.Tap("doneButton");
    child.Wait(0.3);
    EXPECT_TRUE(child.IsCorrect()) << letters;
  }
}

TEST(QSWordSearchTest, TapsAreIgnoredWhileTheHelpMenuIsOpen) {
  StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
  child.Tap("d");
  child.screen->helpMenuIsOpen = true;
  child.Tap("o");
  EXPECT_EQ(SelectedLetters(child), "d");
}

TEST(QSWordSearchTest, DoubleTappedLetterStaysSelected) {
  StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
  for (const char* letter : {"d", "o", "g"}) {
    child.Tap(letter);
    child.TapAt(child.Find(letter)->CanvasBounds().Centre());
  }
  child.Tap("doneButton");
  child.Wait(0.3);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSWordSearchTest, LineCanContinueFromASelectedLetter) {
  StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
  child.Tap("d");
  child.Stroke({"d", "o"});
  child.Stroke({"o", "g"});
  child.Tap("doneButton");
  child.Wait(0.3);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSWordSearchTest, SlidingBackShortensTheLineAndASingleLetterIsNotMarked) {
  StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
  child.Stroke({"d", "g", "d"});
  child.Tap("doneButton");
  child.Wait(0.3);
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_FALSE(child.Get<CTAButton>("resetButton")->Interactable());
}

TEST(QSWordSearchTest, QuickSlideSkipsNoLetters) {
  StyleDriver child({.question = "hippopotamus", .question_type = "ws"}, "spell");
  child.Drag("h", "s");
  child.Tap("doneButton");
  child.Wait(0.3);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSWordSearchTest, LineCanBeSlightlySlanted) {
  StyleDriver child({.question = "hippopotamus", .question_type = "ws"}, "spell");
  const Rect first = child.Find("h")->CanvasBounds();
  const Rect last = child.Find("s")->CanvasBounds();
  const Vec2 nearBottomEdge = last.Centre() - Vec2(0, (last.Top() - last.Bottom()) * 0.42f);
  child.Drag(first.Centre(), nearBottomEdge);
  child.Tap("doneButton");
  child.Wait(0.3);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSWordSearchTest, SlidingSlightlyTooFarSelectsNoOtherLetter) {
  for (int round = 0; round < 8; ++round) {
    StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
    const Vec2 first = child.Find("d")->CanvasBounds().Centre();
    const Vec2 last = child.Find("g")->CanvasBounds().Centre();
    child.Drag(first, last + (last - first) * 0.3f);  // just past the tile's edge
    child.Tap("doneButton");
    child.Wait(0.3);
    EXPECT_TRUE(child.IsCorrect());
  }
}

TEST(QSWordSearchTest, LeavingTheLineBrieflyLosesNoLetters) {
  StyleDriver child({.question = "hippopotamus", .question_type = "ws"}, "spell");
  const int row = child.Get<QSWordSearchTile>("h")->cell.row;
  const WordSearchBoard::Cell besideLine = {row == 0 ? 1 : row - 1, 5};
  const auto tiles = SearchTiles(child);
  const auto strayTile = std::ranges::find(tiles, besideLine, [](const auto& tile) { return tile->cell; });
  child.Stroke({"h", *strayTile, "s"});
  child.Tap("doneButton");
  child.Wait(0.3);
  EXPECT_TRUE(child.IsCorrect());
}

// Taps one or two other letters first, and then slides over the word.
TEST(QSWordSearchTest, NewSlideDoesntSelectTheLettersInBetween) {
  for (int strayTaps : {1, 2}) {
    StyleDriver child({.question_type = "ws", .a = "cat"}, "english");
    const auto tiles = SearchTiles(child);
    auto isFarFromWord = [&](const Ref<QSWordSearchTile>& tile) {
      return std::ranges::all_of(std::string("cat"), [&](char letter) {
        const auto offset = tile->cell - child.Get<QSWordSearchTile>(std::string(1, letter))->cell;
        return std::max(std::abs(offset.row), std::abs(offset.column)) > 1;
      });
    };
    // Finds two tiles next to each other in the same row.
    const auto stray = std::ranges::adjacent_find(tiles, [&](const auto& tile, const auto& next) {
      return tile->cell.row == next->cell.row && isFarFromWord(tile) && isFarFromWord(next);
    });
    ASSERT_NE(stray, tiles.end());
    for (int i = 0; i < strayTaps; ++i) {
      child.Tap(stray[i]);
      child.Wait(0.5);
    }

    child.Stroke({"c", "t"});
    const size_t selectedCount = SelectedLetters(child).size();
    EXPECT_EQ(selectedCount, strayTaps == 1 ? 3u : 2u) << "a slide replaces a single selected letter, but not a line";
  }
}

TEST(QSWordSearchTest, HintEnlargesTheFirstLetterBriefly) {
  StyleDriver child({.question_type = "ws", .a = "dog"}, "english");
  const Vec2 place = child.Find("d")->Position();
  child.screen->hintOverride.Call();
  child.Wait(1);
  EXPECT_NEAR(child.Find("d")->Scale().x, 1.5, 0.01);
  EXPECT_EQ(child.Find("d")->Position(), place);
  child.screen->hintOverride.Call();
  child.Wait(4.1);
  EXPECT_EQ(child.Find("d")->Scale().x, 1);
}

TEST(QSWordSearchTest, AnyWordSetByATeacherCanBeFound) {
  for (const char* word : {"I", "the quick brown fox jumps over a lazy dog", "café"}) {
    StyleDriver child({.question = word, .question_type = "ws"}, "spell");
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect()) << word;
  }
}
