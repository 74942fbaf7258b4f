#include <gtest/gtest.h>

#include <algorithm>

#include "games/crossword/CrosswordPuzzle.h"
#include "games/muddle/MuddleBoard.h"
#include "games/wordsearch/WordSearchGrid.h"

namespace {
MuddleBoard BoardOf(std::string_view letters) {
  MuddleBoard board;
  std::ranges::copy(letters, board.letters.begin());
  return board;
}

// Returns a random grid in which the child has to find "cat". Some bad words have been replaced.
WordSearchGrid GridWithCat() {
  WordSearchGrid grid;
  grid.Fill(U"cat");
  grid.FindAndRemoveBadWords({{"C", {"CO"}}, {"A", {"AT"}}, {"E", {"EX"}}});
  return grid;
}
}  // namespace

TEST(MuddleBoard, SolverMissesSomeWordsButBadWordsAreAlwaysFound) {
  struct Case {
    std::string letters, word;
    bool isSolved, isFoundAsBadWord;
  };
  const Case cases[] = {{"TEAXXXXXXXXXXXXX", "TEA", true, true},
                        // The solver only tries the first E, which is a dead end.
                        {"EXXXXTXXXXEAXXXX", "TEA", false, true},
                        {"TEXXXXXXXXXXXXXX", "TET", false, false},
                        {"XXXTEAXXXXXXXXXX", "TEA", false, false},
                        // A Q tile stands for "Qu".
                        {"QITXXXXXXXXXXXXX", "QUIT", true, true},
                        // The solver looks up words by their first two letters, but the first two tiles have three.
                        {"SQIDXXXXXXXXXXXX", "SQUID", false, true}};
  for (const auto& [letters, word, isSolved, isFoundAsBadWord] : cases) {
    SCOPED_TRACE(letters);
    const MuddleBoard board = BoardOf(letters);
    // Both lists are indexed by the first letters of their words.
    EXPECT_EQ(board.SolveBoard({{word.substr(0, 2), {word}}}).Contains(word), isSolved);
    EXPECT_EQ(board.BoardContainsBadWords({{word.substr(0, 1), {word}}}), isFoundAsBadWord);
  }
}

TEST(WordSearchGrid, KeepsItsWordWhileBadWordsAreReplaced) {
  for (int round = 0; round < 200; ++round) {
    const WordSearchGrid grid = GridWithCat();
    for (int i = 0; i < 3; ++i) {
      const wordgames::Cell cell = grid.firstLetter.Stepped(grid.step, i);
      ASSERT_EQ(grid.letters.at(cell.row).at(cell.column), U"cat"[i]);
    }
    for (const std::u32string& row : grid.letters) {
      for (const char32_t* bad : {U"co", U"oc", U"ex", U"xe"}) ASSERT_FALSE(row.contains(bad));
    }
  }
}

TEST(WordSearchGrid, HasTheLettersOfItsWordOnlyOnce) {
  for (int round = 0; round < 200; ++round) {
    int lettersOfWord = 0;
    for (const std::u32string& row : GridWithCat().letters) {
      for (char32_t letter : row) lettersOfWord += std::u32string_view(U"cat").contains(letter);
    }
    ASSERT_EQ(lettersOfWord, 3);
  }
}

//   C O W
//   A
//   T I G E R
TEST(CrosswordPuzzle, GrowsUpwardsRefusesNeighboursAndSharesNumbers) {
  CrosswordPuzzle puzzle;
  puzzle.randomClues = {{"", U"TIGER"}};
  puzzle.CreateCrossword();
  EXPECT_TRUE(puzzle.LinkWordDown({"", U"CAT"}, 'T'));
  EXPECT_FALSE(puzzle.LinkWordDown({"", U"PIN"}, 'I')) << "its P would touch the A of CAT";
  puzzle.LinkWordAcross({"", U"COWBOY"});  // too wide to fit
  puzzle.LinkWordAcross({"", U"ANT"});     // would touch TIGER
  puzzle.LinkWordAcross({"", U"COW"});
  puzzle.AddClueNumbers();

  std::vector<std::pair<int, int>> rowsAndNumbers;
  for (const auto& word : puzzle.WordsAndLocations) rowsAndNumbers.emplace_back(word.startY, word.clueNumber);
  const std::pair tiger = {2, 2}, cat = {0, 1}, cow = {0, 1};
  EXPECT_EQ(rowsAndNumbers, (std::vector{tiger, cat, cow}));
}

TEST(CrosswordPuzzle, NeedsMoreThanOneWord) { EXPECT_FALSE(CrosswordPuzzle().Generate({{"Not down.", "UP"}}, 7)); }
