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

  void PlaceWord(const std::u32string& word);
  char32_t Filler() { return alphabet[random.Whole(0, int(alphabet.size()))]; }
  bool Spells(const std::u32string& word, wordgames::Cell start, wordgames::Cell direction) const;
  // Returns true if it has replaced a letter.
  bool BreakUpWord(const std::u32string& word, wordgames::Cell start, wordgames::Cell direction);
  bool BreakUpWordsFrom(wordgames::Cell start, const std::vector<std::u32string>& words);
};
