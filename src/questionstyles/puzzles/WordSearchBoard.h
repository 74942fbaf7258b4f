// The letters of a word search: one hidden word among random letters.
#pragma once

#include <string>
#include <vector>

#include "core/content/Dictionaries.h"

class WordSearchBoard {
 public:
  // A position on the board, or a step between two positions. Row 0 is at the top.
  struct Cell {
    int row = 0, column = 0;
    Cell operator+(Cell other) const { return {row + other.row, column + other.column}; }
    Cell operator-(Cell other) const { return {row - other.row, column - other.column}; }
    Cell operator*(int times) const { return {row * times, column * times}; }
    bool operator==(const Cell&) const = default;
  };
  static constexpr int numDown = 6;

  WordSearchBoard() = default;
  explicit WordSearchBoard(const std::string& wordToFind);

  int NumAcross() const { return numAcross; }
  std::string LetterAt(Cell cell) const;
  const std::vector<Cell>& WordCells() const { return wordCells; }  // in the order of the word's letters

  // Replaces letters until no bad word can be read in any direction, if possible. Never changes the hidden word.
  void FindAndRemoveBadWords(const Dictionaries::Index& badWordsBeginningWith);

 private:
  int numAcross = 0;
  std::u32string alphabet;  // the letters that fill the other cells
  std::u32string letters;   // row by row
  std::vector<Cell> wordCells;

  size_t IndexOf(Cell cell) const { return size_t(cell.row) * numAcross + cell.column; }
  char32_t RandomLetter() const;
  void AddWordToFind(const std::u32string& word);
  std::u32string CapitalLetters() const;
  bool Spells(const std::u32string& capitals, const std::u32string& word, Cell first, Cell step) const;
  bool Replace(Cell first, Cell step, int count);
  bool ReplaceWordFrom(Cell first, const std::u32string& word, const std::u32string& capitals);
  bool RemoveBadWordsOnce(const Dictionaries::Index& badWordsBeginningWith);
};
