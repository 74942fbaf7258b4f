#include "questionstyles/puzzles/WordSearchBoard.h"

#include <algorithm>

#include "engine/values/Chars.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"

WordSearchBoard::WordSearchBoard(const std::string& wordToFind) {
  const std::u32string allLetters = U"abcdefghijklmnopqrstuvwxyz";
  const std::u32string word = Chars::ToCodePoints(wordToFind);
  numAcross = std::max(numDown, int(word.size()));

  // Without the word's own letters in the other cells, the word can only be read once.
  alphabet = allLetters;
  std::erase_if(alphabet, [&](char32_t letter) { return word.contains(letter); });
  if (alphabet.size() < 2) alphabet = allLetters;  // a teacher's sentence may use the whole alphabet
  for (int i = 0; i < numAcross * numDown; ++i) letters += RandomLetter();
  AddWordToFind(word);
}

char32_t WordSearchBoard::RandomLetter() const { return alphabet[Random::Whole(0, int(alphabet.size()))]; }

std::string WordSearchBoard::LetterAt(Cell cell) const { return Chars::FromCodePoint(letters.at(IndexOf(cell))); }

void WordSearchBoard::AddWordToFind(const std::u32string& word) {
  // The word's first letter goes into a column from 0 and a row from `minRow`, up to but not including the limits.
  // Along the word's direction, these leave out the last position where it would still fit. If it only fits there, the
  // range is empty, and Random::Whole returns its lower end.
  struct Direction {
    Cell step;
    int columnLimit, minRow, rowLimit;
  };
  const int length = int(word.size());
  const Direction right = {{0, 1}, numAcross - length, 0, numDown};
  const Direction down = {{1, 0}, numAcross, 0, numDown - length};
  const Direction downRight = {{1, 1}, numAcross - length, 0, numDown - length};
  const Direction upRight = {{-1, 1}, numAcross - length, length - 1, numDown - 1};
  const Direction directions[] = {right, down, downRight, upRight};

  const bool onlyFitsAcross = length > numDown;
  const Direction& direction = onlyFitsAcross ? right : directions[Random::Whole(0, 4)];
  const int firstRow = Random::Whole(direction.minRow, direction.rowLimit);
  const int firstColumn = Random::Whole(0, direction.columnLimit);

  for (int i = 0; i < length; ++i) {
    const Cell cell = Cell{firstRow, firstColumn} + direction.step * i;
    wordCells.push_back(cell);
    letters.at(IndexOf(cell)) = word[i];
  }
}

// --- Bad words

// If there are very few letters to choose from, a clean board may be impossible, so the number of passes is limited.
void WordSearchBoard::FindAndRemoveBadWords(const Dictionaries::Index& badWordsBeginningWith) {
  constexpr int maxPasses = 200;
  for (int pass = 0; pass < maxPasses; ++pass) {
    const bool hasChanged = RemoveBadWordsOnce(badWordsBeginningWith);
    if (!hasChanged) return;
  }
}

std::u32string WordSearchBoard::CapitalLetters() const {
  std::u32string capitals;
  for (char32_t letter : letters) {
    const std::string capital = Culture::Invariant().Upper(Chars::FromCodePoint(letter));
    capitals += Chars::At(capital, 0).value();
  }
  return capitals;
}

// Replaces the word in each direction in which it can be read from this cell. Returns true if any letters were
// replaced.
bool WordSearchBoard::ReplaceWordFrom(Cell first, const std::u32string& word, const std::u32string& capitals) {
  static constexpr Cell steps[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, -1}, {0, 1}, {1, -1}, {1, 0}, {1, 1}};
  bool hasChanged = false;
  for (Cell step : steps) {
    if (!Spells(capitals, word, first, step)) continue;
    const bool wasReplaced = Replace(first, step, int(word.size()));
    hasChanged |= wasReplaced;
  }
  return hasChanged;
}

// Returns true if any letters were replaced. They may spell other bad words.
bool WordSearchBoard::RemoveBadWordsOnce(const Dictionaries::Index& badWordsBeginningWith) {
  const std::u32string capitals = CapitalLetters();
  bool hasChanged = false;
  for (int index = 0; index < std::ssize(capitals); ++index) {
    const auto badWords = badWordsBeginningWith.find(Chars::FromCodePoint(capitals[index]));
    if (badWords == badWordsBeginningWith.end()) continue;

    const Cell cell = {index / numAcross, index % numAcross};
    for (const std::string& badWord : badWords->second) {
      const bool wasReplaced = ReplaceWordFrom(cell, Chars::ToCodePoints(badWord), capitals);
      hasChanged |= wasReplaced;
    }
  }
  return hasChanged;
}

bool WordSearchBoard::Spells(const std::u32string& capitals, const std::u32string& word, Cell first, Cell step) const {
  for (int i = 0; i < std::ssize(word); ++i) {
    const Cell cell = first + step * i;
    const bool isOnBoard = cell.row >= 0 && cell.row < numDown && cell.column >= 0 && cell.column < numAcross;
    if (!isOnBoard || capitals[IndexOf(cell)] != word[i]) return false;
  }
  return true;
}

// Returns false if these are all letters of the hidden word, which never change.
bool WordSearchBoard::Replace(Cell first, Cell step, int count) {
  bool hasChanged = false;
  for (int i = 0; i < count; ++i) {
    const Cell cell = first + step * i;
    const bool isInHiddenWord = std::ranges::count(wordCells, cell) > 0;
    if (isInHiddenWord) continue;
    char32_t& letter = letters[IndexOf(cell)];
    const char32_t oldLetter = letter;
    while (letter == oldLetter) letter = RandomLetter();
    hasChanged = true;
  }
  return hasChanged;
}
