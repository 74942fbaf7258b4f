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

  constexpr Cell steps[] = {{0, 1}, {1, 0}, {1, 1}, {-1, 1}};
  step = steps[random.Whole(0, 4)];
  firstLetter.column = random.Whole(0, numAcross - step.column * length);
  firstLetter.row = step.row < 0 ? random.Whole(length - 1, numDown - 1) : random.Whole(0, numDown - step.row * length);
  for (int i = 0; i < length; ++i) {
    const Cell cell = firstLetter.Stepped(step, i);
    letters[cell.row][cell.column] = word[i];
  }
}

bool WordSearchGrid::Spells(const std::u32string& word, Cell start, Cell direction) const {
  for (int i = 0; i < int(word.size()); ++i) {
    const Cell cell = start.Stepped(direction, i);
    if (!cell.IsWithin(numDown, numAcross) || letters[cell.row][cell.column] != word[i]) return false;
  }
  return true;
}

// Only replaces filler letters, so the hidden word stays intact.
bool WordSearchGrid::BreakUpWord(const std::u32string& word, Cell start, Cell direction) {
  bool changed = false;
  for (char32_t letter : word) {
    if (!alphabet.contains(letter)) continue;
    const Cell cell = start.Stepped(direction, int(word.find(letter)));
    letters[cell.row][cell.column] = Filler();
    changed = true;
  }
  return changed;
}

void WordSearchGrid::FindAndRemoveBadWords(const Dictionaries::Index& badWords) {
  std::map<char32_t, std::vector<std::u32string>> byFirstLetter;
  for (const auto& [letter, words] : badWords) {
    for (const std::string& word : words) {
      const std::u32string lower = Chars::ToCodePoints(Culture::Invariant().Lower(word));
      byFirstLetter[lower[0]].push_back(lower);
    }
  }
  for (bool changed = true; changed;) {
    changed = false;
    for (int row = 0; row < numDown; ++row)
      for (int column = 0; column < numAcross; ++column)
        for (const std::u32string& word : byFirstLetter[letters[row][column]])
          for (Cell direction : wordgames::directions)
            if (Spells(word, {row, column}, direction)) changed |= BreakUpWord(word, {row, column}, direction);
  }
}
