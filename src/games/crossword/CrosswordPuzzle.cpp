#include "games/crossword/CrosswordPuzzle.h"

#include <algorithm>

#include "core/Util.h"
#include "engine/values/Chars.h"

using wordgames::Cell;

bool CrosswordPuzzle::Generate(const wordgames::WordTable& words, float age) {
  // Try many times, because with the short words for the youngest children, four out of five attempts fail.
  for (int attempt = 0; attempt < 200; ++attempt) {
    GetRandomClues(words, age);
    CreateCrossword();
    if (WordsAndLocations.size() < 4) continue;
    AddClueNumbers();
    return true;
  }
  return false;
}

char32_t CrosswordPuzzle::LetterAt(Cell cell) const {
  if (crossword.empty() || !cell.IsWithin(int(crossword.size()), int(crossword[0].size()))) return 0;
  return crossword[cell.row][cell.column];
}

void CrosswordPuzzle::GetRandomClues(const wordgames::WordTable& words, float age) {
  randomClues.clear();
  std::vector<Clue> all, longWords, shortWords;
  for (const auto& [clue, answer] : words) all.push_back({clue, Chars::ToCodePoints(answer)});
  for (size_t length = size_t(std::clamp(age, 5.f, 100.f)); length > 4; --length) {
    for (const Clue& clue : all)
      if (clue.answer.size() == length) longWords.push_back(clue);
    if (!longWords.empty() && length < 10) break;
  }
  if (longWords.empty()) return;
  randomClues.push_back(longWords[random.Whole(0, int(longWords.size()))]);

  // Always allow words with four letters, because shorter ones alone would hardly ever make a puzzle.
  for (const Clue& clue : all)
    if (float(clue.answer.size()) <= std::clamp(age, 4.f, 6.f)) shortWords.push_back(clue);
  const int pool = int(shortWords.size());
  for (int place : Util::GenerateUniqueRandomNumbers(std::min(5, pool), 0, pool))
    randomClues.push_back(shortWords[place]);
}

std::u32string CrosswordPuzzle::GetUniqueCommonLetters(const std::u32string& word1, const std::u32string& word2) {
  std::u32string common;
  for (char32_t letter : word1)
    if (word2.contains(letter) && !common.contains(letter)) common += letter;
  return common;
}

void CrosswordPuzzle::CreateCrossword() {
  crossword.clear();
  WordsAndLocations.clear();
  if (randomClues.empty()) return;
  const Clue longest = randomClues.front();
  randomClues.erase(randomClues.begin());
  crossword = {longest.answer};
  WordsAndLocations = {{.answer = longest.answer, .clue = longest.text, .direction = "across"}};

  for (int failuresLeft = int(randomClues.size()) - 1; failuresLeft > 0 && !randomClues.empty();) {
    const auto clue = randomClues.begin() + random.Whole(0, int(randomClues.size()));
    auto links = [&](char32_t letter) { return LinkWordDown(*clue, letter); };
    if (clue->answer == longest.answer ||
        std::ranges::any_of(GetUniqueCommonLetters(longest.answer, clue->answer), links))
      randomClues.erase(clue);
    else --failuresLeft;
  }
  for (const Clue& clue : randomClues)
    if (clue.answer != longest.answer) LinkWordAcross(clue);
}

bool CrosswordPuzzle::LinkWordDown(const Clue& clue, char32_t linkingLetter) {
  const WordInfo longest = WordsAndLocations.front();
  const int crossing = int(clue.answer.find(linkingLetter));
  WordInfo word{.startY = longest.startY - crossing, .answer = clue.answer, .clue = clue.text, .direction = "down"};
  for (word.startX = 0; word.startX < int(longest.answer.size()); ++word.startX) {
    if (longest.answer[word.startX] != linkingLetter || !WordFits(word, crossing)) continue;
    Place(word);
    return true;
  }
  return false;
}

void CrosswordPuzzle::LinkWordAcross(const Clue& clue) {
  const int width = int(crossword[0].size());
  for (int y = 0; y < int(crossword.size()); ++y) {
    for (int x = 0; x < width; ++x) {
      if (!clue.answer.contains(crossword[y][x])) continue;
      const int crossing = int(clue.answer.find(crossword[y][x]));
      WordInfo word{
          .startX = x - crossing, .startY = y, .answer = clue.answer, .clue = clue.text, .direction = "across"};
      if (word.startX >= 0 && word.startX + int(word.answer.size()) <= width && WordFits(word, crossing))
        return Place(word);
    }
  }
}

// Returns true if the word doesn't touch any letter except the one that it crosses.
bool CrosswordPuzzle::WordFits(const WordInfo& word, int crossingIndex) const {
  const int length = int(word.answer.size());
  const Cell aside{word.Step().column, word.Step().row};
  for (int i = 0; i < length; ++i) {
    const Cell cell = word.CellOfLetter(i);
    if (i != crossingIndex && (LetterAt(cell) || LetterAt(cell.Stepped(aside)) || LetterAt(cell.Stepped(aside, -1))))
      return false;
  }
  return !LetterAt(word.CellOfLetter(-1)) && !LetterAt(word.CellOfLetter(length));
}

// Adds the word to the puzzle, and new rows above and below if the word needs them.
void CrosswordPuzzle::Place(WordInfo word) {
  const std::u32string emptyRow(crossword[0].size(), 0);
  const int above = std::max(0, -word.startY);
  crossword.insert(crossword.begin(), above, emptyRow);
  WordsAndLocations.push_back(std::move(word));
  for (WordInfo& each : WordsAndLocations) each.startY += above;
  const WordInfo& placed = WordsAndLocations.back();
  for (int i = 0; i < int(placed.answer.size()); ++i) {
    const Cell cell = placed.CellOfLetter(i);
    if (cell.row == int(crossword.size())) crossword.push_back(emptyRow);
    crossword[cell.row][cell.column] = placed.answer[i];
  }
}

void CrosswordPuzzle::AddClueNumbers() {
  int number = 1;
  for (int y = 0; y < int(crossword.size()); ++y) {
    for (int x = 0; x < int(crossword[y].size()); ++x) {
      bool isUsed = false;
      for (WordInfo& word : WordsAndLocations) {
        if (word.startX != x || word.startY != y) continue;
        word.clueNumber = number;
        isUsed = true;
      }
      if (isUsed) ++number;
    }
  }
}
