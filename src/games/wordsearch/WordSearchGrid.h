// The letters of a word search: the word once, among letters that it doesn't contain and that don't spell any bad
// words.
#pragma once

#include <string>
#include <vector>

#include "core/content/Dictionaries.h"
#include "engine/values/Random.h"
#include "games/words/LetterGrid.h"

class WordSearchGrid {
 public:
  int numAcross = 0, numDown = 0;
  std::vector<std::u32string> letters;  // rows from the top
  wordgames::Cell firstLetter, step;

  void Fill(const std::u32string& word);
  void FindAndRemoveBadWords(const Dictionaries::Index& badWords);

 private:
  std::u32string alphabet;  // the filler letters
  RandomGenerator random;

  char32_t Filler() { return alphabet[random.Whole(0, int(alphabet.size()))]; }
  bool Spells(const std::u32string& word, wordgames::Cell start, wordgames::Cell direction) const;
  bool BreakUpWord(const std::u32string& word, wordgames::Cell start, wordgames::Cell direction);
};
