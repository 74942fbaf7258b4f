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
}  // namespace

TEST(MuddleBoard, SolverOnlyTriesTheFirstPathButBadWordsAreFoundOnAnyPath) {
  struct Case {
    std::string letters, word;
    bool isSolved, isFoundAsBadWord;
  };
  const Case cases[] = {{"TEAXXXXXXXXXXXXX", "TEA", true, true},
                        // The solver only tries the first E, which is a dead end.
                        {"EXXXXTXXXXEAXXXX", "TEA", false, true},
                        {"TEXXXXXXXXXXXXXX", "TET", false, false},
                        {"XXXTEAXXXXXXXXXX", "TEA", false, false},
                        {"QITXXXXXXXXXXXXX", "QUIT", true, true},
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
    WordSearchGrid grid;
    grid.Fill(U"cat");
    grid.FindAndRemoveBadWords({{"C", {"CO"}}, {"A", {"AT"}}, {"E", {"EX"}}});
    for (int i = 0; i < 3; ++i) {
      const wordgames::Cell cell = grid.firstLetter.Stepped(grid.step, i);
      ASSERT_EQ(grid.letters.at(cell.row).at(cell.column), U"cat"[i]);
    }
    int ownLetters = 0;
    for (const std::u32string& row : grid.letters) {
      for (const char32_t* bad : {U"co", U"oc", U"ex", U"xe"}) ASSERT_FALSE(row.contains(bad));
      for (char32_t letter : row) ownLetters += std::u32string_view(U"cat").contains(letter);
    }
    ASSERT_EQ(ownLetters, 3);
  }
}

TEST(CrosswordPuzzle, GrowsUpwardsRefusesNeighboursAndSharesNumbers) {
  CrosswordPuzzle puzzle;
  puzzle.randomClues = {{"", U"TIGER"}};
  puzzle.CreateCrossword();
  EXPECT_TRUE(puzzle.LinkWordDown({"", U"CAT"}, 'T'));
  EXPECT_FALSE(puzzle.LinkWordDown({"", U"PIN"}, 'I'));
  puzzle.LinkWordAcross({"", U"COWBOY"});  // too wide to fit
  puzzle.LinkWordAcross({"", U"ANT"});     // would overlap TIGER
  puzzle.LinkWordAcross({"", U"COW"});
  puzzle.AddClueNumbers();

  std::vector<std::pair<int, int>> rowsAndNumbers;
  for (const auto& word : puzzle.WordsAndLocations) rowsAndNumbers.emplace_back(word.startY, word.clueNumber);
  EXPECT_EQ(rowsAndNumbers, (std::vector<std::pair<int, int>>{{2, 2}, {0, 1}, {0, 1}}));
  EXPECT_FALSE(puzzle.Generate({{"Not down.", "UP"}}, 7));
}
