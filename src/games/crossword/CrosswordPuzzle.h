// A fresh puzzle: one long word across, words down through its letters, and more across through theirs.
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
    wordgames::Cell CellOf(int letter) const { return wordgames::Cell{startY, startX}.Stepped(Step(), letter); }
  };
  struct Clue {
    std::string text;
    std::u32string answer;
  };

  std::vector<std::u32string> crossword;    // rows from the top; 0 where there is no letter
  std::vector<WordInfo> WordsAndLocations;  // the long word first
  std::vector<Clue> randomClues;
  RandomNumbers random;

  // False when twenty attempts have not placed four words.
  bool Generate(const wordgames::WordTable& words, float age);
  char32_t LetterAt(wordgames::Cell cell) const;  // 0 outside too

  void GetRandomClues(const wordgames::WordTable& words, float age);
  void CreateCrossword();
  static std::u32string GetUniqueCommonLetters(const std::u32string& word1, const std::u32string& word2);
  bool LinkWordDown(const Clue& word, char32_t linkingLetter);
  void LinkWordAcross(const Clue& word);
  void AddClueNumbers();

 private:
  bool Fits(const WordInfo& word, int crossing) const;
  void Place(WordInfo word);
};
