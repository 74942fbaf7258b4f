#include "games/wordsearch/WordSearchGrid.h"

#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"

using wordgames::Cell;

void WordSearchGrid::Fill(const std::u32string& word) {
  const int length = int(word.size());
  numAcross = length + 3;
  numDown = length + 2;

  alphabet = U"abcdefghijklmnopqrstuvwxyz";
  std::erase_if(alphabet, [&](char32_t letter) { return word.contains(letter); });
  letters.assign(numDown, std::u32string(numAcross, 0));
  for (std::u32string& row : letters)
    for (char32_t& letter : row) letter = Filler();
  PlaceWord(word);
}

// Chooses a direction, and a first letter from which the whole word is inside the grid.
void WordSearchGrid::PlaceWord(const std::u32string& word) {
  const int length = int(word.size());
  constexpr Cell steps[] = {{0, 1}, {1, 0}, {1, 1}, {-1, 1}};
  step = steps[random.Whole(0, 4)];
  const bool goesUp = step.row < 0;
  firstLetter.column = random.Whole(0, numAcross - step.column * length);
  firstLetter.row = goesUp ? random.Whole(length - 1, numDown - 1) : random.Whole(0, numDown - step.row * length);
  for (int i = 0; i < length; ++i) {
    const Cell cell = firstLetter.Stepped(step, i);
    letters[cell.row][cell.column] = word[i];
  }
}

bool WordSearchGrid::Spells(const std::u32string& word, Cell start, Cell direction) const {
  for (int i = 0; i < int(word.size()); ++i) {
    const Cell cell = start.Stepped(direction, i);
    if (!cell.IsWithin(numDown, numAcross)) return false;
    if (letters[cell.row][cell.column] != word[i]) return false;
  }
  return true;
}

// Only replaces filler letters, so the hidden word stays intact.
bool WordSearchGrid::BreakUpWord(const std::u32string& word, Cell start, Cell direction) {
  bool changed = false;
  for (char32_t letter : word) {
    if (!alphabet.contains(letter)) continue;
    const int index = int(word.find(letter));  // the first one, if the letter is repeated
    const Cell cell = start.Stepped(direction, index);
    letters[cell.row][cell.column] = Filler();
    changed = true;
  }
  return changed;
}

bool WordSearchGrid::BreakUpWordsFrom(Cell start, const std::vector<std::u32string>& words) {
  bool changed = false;
  for (const std::u32string& word : words) {
    for (Cell direction : wordgames::directions)
      if (Spells(word, start, direction)) changed |= BreakUpWord(word, start, direction);
  }
  return changed;
}

using WordsByFirstLetter = std::map<char32_t, std::vector<std::u32string>>;

// Returns the words in lower case, like the letters of the grid.
static WordsByFirstLetter IndexByFirstLetter(const Dictionaries::Index& badWords) {
  WordsByFirstLetter wordsByFirstLetter;
  for (const auto& [letter, words] : badWords) {
    for (const std::string& word : words) {
      const std::u32string lower = Chars::ToCodePoints(Culture::Invariant().Lower(word));
      wordsByFirstLetter[lower[0]].push_back(lower);
    }
  }
  return wordsByFirstLetter;
}

void WordSearchGrid::FindAndRemoveBadWords(const Dictionaries::Index& badWords) {
  WordsByFirstLetter wordsByFirstLetter = IndexByFirstLetter(badWords);

  // New filler letters can spell other bad words, so repeat this until nothing changes.
  bool hasChanged = true;
  while (hasChanged) {
    hasChanged = false;
    for (int row = 0; row < numDown; ++row) {
      for (int column = 0; column < numAcross; ++column) {
        const char32_t letter = letters[row][column];
        hasChanged |= BreakUpWordsFrom({row, column}, wordsByFirstLetter[letter]);
      }
    }
  }
}
