#include "questionstyles/puzzles/WordSearchBoard.h"

#include <algorithm>

#include "engine/values/Chars.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"

WordSearchBoard::WordSearchBoard(const std::string& wordToFind) {
  const std::u32string word = Chars::ToCodePoints(wordToFind), alphabetLetters = U"abcdefghijklmnopqrstuvwxyz";
  numAcross = std::max(numDown, int(word.size()));
  alphabet = alphabetLetters;
  std::erase_if(alphabet, [&](char32_t letter) { return word.contains(letter); });
  if (alphabet.size() < 2) alphabet = alphabetLetters;  // a teacher's sentence may use the whole alphabet
  for (int i = 0; i < numAcross * numDown; ++i) letters += RandomLetter();
  AddWordToFind(word);
}

char32_t WordSearchBoard::RandomLetter() const { return alphabet[Random::Whole(0, int(alphabet.size()))]; }

std::string WordSearchBoard::LetterAt(Cell cell) const { return Chars::FromCodePoint(letters.at(IndexOf(cell))); }

void WordSearchBoard::AddWordToFind(const std::u32string& word) {
  struct Direction {
    Cell step;
    int maxXPos, minYPos, maxYPos;
  };
  const int length = int(word.size());
  const Direction directions[] = {{{0, 1}, numAcross - length, 0, numDown},
                                  {{1, 0}, numAcross, 0, numDown - length},
                                  {{1, 1}, numAcross - length, 0, numDown - length},
                                  {{-1, 1}, numAcross - length, length - 1, numDown - 1}};
  const Direction& direction = directions[length > numDown ? 0 : Random::Whole(0, 4)];
  const Cell first = {Random::Whole(direction.minYPos, direction.maxYPos), Random::Whole(0, direction.maxXPos)};
  for (int i = 0; i < length; ++i) {
    wordCells.push_back(first + direction.step * i);
    letters.at(IndexOf(wordCells.back())) = word[i];
  }
}

// --- Bad words

// If there are very few letters to choose from, a clean board may be impossible, so the number of passes is limited.
void WordSearchBoard::FindAndRemoveBadWords(const Dictionaries::Index& badWordsBeginningWith) {
  constexpr int maxPasses = 200;
  for (int pass = 0; pass < maxPasses; ++pass)
    if (!RemoveBadWordsOnce(badWordsBeginningWith)) return;
}

bool WordSearchBoard::RemoveBadWordsOnce(const Dictionaries::Index& badWordsBeginningWith) {
  static constexpr Cell steps[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, -1}, {0, 1}, {1, -1}, {1, 0}, {1, 1}};
  std::u32string capitals;
  for (char32_t letter : letters)
    capitals += Chars::At(Culture::Invariant().Upper(Chars::FromCodePoint(letter)), 0).value();

  bool hasChanged = false;
  for (int place = 0; place < std::ssize(capitals); ++place) {
    const auto listed = badWordsBeginningWith.find(Chars::FromCodePoint(capitals[place]));
    if (listed == badWordsBeginningWith.end()) continue;
    const Cell cell = {place / numAcross, place % numAcross};
    for (const std::string& badWord : listed->second) {
      const std::u32string word = Chars::ToCodePoints(badWord);
      for (Cell step : steps)
        if (Spells(capitals, word, cell, step)) hasChanged |= Replace(cell, step, int(word.size()));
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

bool WordSearchBoard::Replace(Cell first, Cell step, int count) {
  bool hasChanged = false;
  for (int i = 0; i < count; ++i) {
    const Cell cell = first + step * i;
    if (std::ranges::count(wordCells, cell)) continue;
    char32_t& letter = letters[IndexOf(cell)];
    for (const char32_t before = letter; letter == before;) letter = RandomLetter();
    hasChanged = true;
  }
  return hasChanged;
}
