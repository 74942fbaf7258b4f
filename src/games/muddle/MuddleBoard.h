// The sixteen letters of a muddle, and the words that can be traced on them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/content/Dictionaries.h"
#include "games/words/LetterGrid.h"

class MuddleBoard {
 public:
  static constexpr int numAcross = 4, numDown = 4, maxWordLength = 6, minNumVowels = 3;

  std::array<char, numAcross * numDown> letters{};  // capitals, row by row; Q stands for QU

  // Returns a random board with enough vowels and no bad words.
  static MuddleBoard Draw(const Dictionaries::Index& badWords);
  std::string Label(int index) const { return letters[index] == 'Q' ? "Qu" : std::string(1, letters[index]); }

  bool BoardHasMinimumNumberOfVowels() const;
  bool BoardContainsBadWords(const Dictionaries::Index& badWords) const;  // looks along all paths
  // Returns the words that can be traced on the board. May miss some, because it always follows the first neighbour
  // that fits, and never backtracks. Those still score if the child finds them.
  WordSet SolveBoard(const Dictionaries::Index& words) const;

 private:
  using Visited = std::array<bool, numAcross * numDown>;

  static std::vector<int> Neighbours(int index);
  // Returns how many of the remaining letters this tile covers: 0 if it doesn't match, or 2 if it's a Q before a U.
  size_t Match(std::string_view remainingLetters, int index) const;
  size_t MatchInBadWord(std::string_view remainingLetters, int index) const;  // here, a Q doesn't need a U
  WordSet GetTwoLetterCombosOnBoard() const;
  bool Finds(const std::string& word) const;
  bool CheckWordOnBoard(std::string_view remainingLetters, int index, Visited& visited) const;  // for Finds
  bool CanTrace(std::string_view remainingLetters, int index, Visited visited) const;           // tries all paths
};
