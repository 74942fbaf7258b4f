// Generates a new puzzle: one long word across, words down that cross it, and more words across that cross those.
#pragma once

#include <string>
#include <vector>

#include "engine/values/Random.h"
#include "games/words/LetterGrid.h"
#include "games/words/WordTable.h"

class CrosswordPuzzle {
 public:
  struct WordInfo {
    bool isSolved = false;
    int startX = 0, startY = 0, clueNumber = 0;
    std::u32string answer = {};
    std::string clue = {}, direction = {};  // "across" or "down"

    wordgames::Cell Step() const { return direction == "down" ? wordgames::Cell{1, 0} : wordgames::Cell{0, 1}; }
    wordgames::Cell CellOfLetter(int letter) const { return wordgames::Cell{startY, startX}.Stepped(Step(), letter); }
  };
  struct Clue {
    std::string text;
    std::u32string answer;
  };

  std::vector<std::u32string> crossword;    // rows from the top; 0 where there is no letter
  std::vector<WordInfo> WordsAndLocations;  // the long word first
  std::vector<Clue> randomClues;            // for the next puzzle: the long word first, and then up to five short ones
  RandomGenerator random;

  // Returns false if 200 attempts haven't produced a puzzle with at least four words.
  bool Generate(const wordgames::WordTable& words, float age);
  char32_t LetterAt(wordgames::Cell cell) const;  // also 0 outside the board

  void GetRandomClues(const wordgames::WordTable& words, float age);
  void CreateCrossword();
  static std::u32string GetUniqueCommonLetters(const std::u32string& word1, const std::u32string& word2);
  bool LinkWordDown(const Clue& word, char32_t linkingLetter);
  void LinkWordAcross(const Clue& word);
  void AddClueNumbers();

 private:
  void CrossWithShortWords();
  bool CrossLongWord(const Clue& clue);  // returns false if the word doesn't fit
  bool WordFits(const WordInfo& word, int crossingIndex) const;
  void AddRowsAbove(int count);
  void Place(WordInfo word);
};
