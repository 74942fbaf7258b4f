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

using CrosswordClues = std::vector<CrosswordPuzzle::Clue>;

// Returns the words that have as many letters as the child is old, or fewer if there are none, but at least five. From
// age ten on, words with nine letters are always included, because there are only a few longer ones.
static CrosswordClues LongWordsForAge(const CrosswordClues& clues, float age) {
  constexpr size_t minLength = 5;
  constexpr size_t longestCommonLength = 9;
  CrosswordClues longWords;
  for (size_t length = size_t(std::clamp(age, 5.f, 100.f)); length >= minLength; --length) {
    for (const CrosswordPuzzle::Clue& clue : clues)
      if (clue.answer.size() == length) longWords.push_back(clue);
    const bool hasEnoughWords = !longWords.empty() && length <= longestCommonLength;
    if (hasEnoughWords) break;
  }
  return longWords;
}

static CrosswordClues ShortWordsForAge(const CrosswordClues& clues, float age) {
  // Always allow words with four letters, because shorter ones alone would hardly ever make a puzzle.
  const float maxLength = std::clamp(age, 4.f, 6.f);
  CrosswordClues shortWords;
  for (const CrosswordPuzzle::Clue& clue : clues)
    if (float(clue.answer.size()) <= maxLength) shortWords.push_back(clue);
  return shortWords;
}

void CrosswordPuzzle::GetRandomClues(const wordgames::WordTable& words, float age) {
  randomClues.clear();
  std::vector<Clue> allClues;
  for (const auto& [clue, answer] : words) allClues.push_back({clue, Chars::ToCodePoints(answer)});

  const std::vector<Clue> longWords = LongWordsForAge(allClues, age);
  if (longWords.empty()) return;
  const int longWordIndex = random.Whole(0, int(longWords.size()));
  randomClues.push_back(longWords[longWordIndex]);

  const std::vector<Clue> shortWords = ShortWordsForAge(allClues, age);
  const int shortWordCount = int(shortWords.size());
  for (int index : Util::GenerateUniqueRandomNumbers(std::min(5, shortWordCount), 0, shortWordCount))
    randomClues.push_back(shortWords[index]);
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

  const Clue longWord = randomClues.front();
  randomClues.erase(randomClues.begin());
  crossword = {longWord.answer};
  WordsAndLocations = {{.answer = longWord.answer, .clue = longWord.text, .direction = "across"}};

  CrossWithShortWords();

  // Try to add the remaining words across, so that they cross the words down.
  for (const Clue& clue : randomClues)
    if (clue.answer != longWord.answer) LinkWordAcross(clue);
}

// Draws short words in random order. Those that fit go down through the long word, and leave the list. A word that
// doesn't fit may be drawn again, so the number of failures is limited.
void CrosswordPuzzle::CrossWithShortWords() {
  int failuresLeft = int(randomClues.size()) - 1;
  while (failuresLeft > 0 && !randomClues.empty()) {
    const auto clue = randomClues.begin() + random.Whole(0, int(randomClues.size()));
    const bool isLongWord = clue->answer == WordsAndLocations.front().answer;  // it may also be among the short ones
    const bool isDone = isLongWord || CrossLongWord(*clue);
    if (isDone) randomClues.erase(clue);
    else --failuresLeft;
  }
}

bool CrosswordPuzzle::CrossLongWord(const Clue& clue) {
  for (char32_t letter : GetUniqueCommonLetters(WordsAndLocations.front().answer, clue.answer)) {
    const bool isPlaced = LinkWordDown(clue, letter);
    if (isPlaced) return true;
  }
  return false;
}

// Tries each place where the long word has the letter. Returns false if the word doesn't fit anywhere.
bool CrosswordPuzzle::LinkWordDown(const Clue& clue, char32_t linkingLetter) {
  const WordInfo longWord = WordsAndLocations.front();
  const int crossingIndex = int(clue.answer.find(linkingLetter));
  WordInfo word{
      .startY = longWord.startY - crossingIndex, .answer = clue.answer, .clue = clue.text, .direction = "down"};
  for (int x = 0; x < int(longWord.answer.size()); ++x) {
    if (longWord.answer[x] != linkingLetter) continue;
    word.startX = x;
    if (!WordFits(word, crossingIndex)) continue;
    Place(word);
    return true;
  }
  return false;
}

// Adds the word where it first fits, if anywhere. It can't be wider than the board, because only rows are ever added.
void CrosswordPuzzle::LinkWordAcross(const Clue& clue) {
  const int width = int(crossword[0].size());
  for (int y = 0; y < int(crossword.size()); ++y) {
    for (int x = 0; x < width; ++x) {
      const char32_t letter = crossword[y][x];
      const size_t crossingIndex = clue.answer.find(letter);
      const bool canCross = letter != 0 && crossingIndex != std::u32string::npos;
      if (!canCross) continue;

      const WordInfo word{.startX = x - int(crossingIndex),
                          .startY = y,
                          .answer = clue.answer,
                          .clue = clue.text,
                          .direction = "across"};
      const bool isWithinBoard = word.startX >= 0 && word.startX + int(word.answer.size()) <= width;
      if (isWithinBoard && WordFits(word, int(crossingIndex))) return Place(word);
    }
  }
}

// Returns true if the word doesn't touch any letter except the one that it crosses. The caller has already matched that
// one.
bool CrosswordPuzzle::WordFits(const WordInfo& word, int crossingIndex) const {
  const int length = int(word.answer.size());
  const Cell sideways{word.Step().column, word.Step().row};
  for (int i = 0; i < length; ++i) {
    if (i == crossingIndex) continue;
    const Cell cell = word.CellOfLetter(i);
    const bool isFree = !LetterAt(cell) && !LetterAt(cell.Stepped(sideways)) && !LetterAt(cell.Stepped(sideways, -1));
    if (!isFree) return false;
  }

  const bool isStartFree = !LetterAt(word.CellOfLetter(-1));
  const bool isEndFree = !LetterAt(word.CellOfLetter(length));
  return isStartFree && isEndFree;
}

void CrosswordPuzzle::AddRowsAbove(int count) {
  const std::u32string emptyRow(crossword[0].size(), 0);
  crossword.insert(crossword.begin(), count, emptyRow);
  for (WordInfo& word : WordsAndLocations) word.startY += count;
}

// Adds the word to the puzzle, and new rows above and below if the word needs them.
void CrosswordPuzzle::Place(WordInfo word) {
  const int newRowsAbove = std::max(0, -word.startY);
  AddRowsAbove(newRowsAbove);
  word.startY += newRowsAbove;

  const std::u32string emptyRow(crossword[0].size(), 0);
  for (int i = 0; i < int(word.answer.size()); ++i) {
    const Cell cell = word.CellOfLetter(i);
    const bool isBelowBoard = cell.row == int(crossword.size());
    if (isBelowBoard) crossword.push_back(emptyRow);
    crossword[cell.row][cell.column] = word.answer[i];
  }
  WordsAndLocations.push_back(std::move(word));
}

// Numbers the cells where words begin, row by row. A word across and a word down can share a number.
void CrosswordPuzzle::AddClueNumbers() {
  int number = 1;
  for (int y = 0; y < int(crossword.size()); ++y) {
    for (int x = 0; x < int(crossword[y].size()); ++x) {
      bool isUsed = false;
      for (WordInfo& word : WordsAndLocations) {
        const bool beginsHere = word.startX == x && word.startY == y;
        if (!beginsHere) continue;
        word.clueNumber = number;
        isUsed = true;
      }
      if (isUsed) ++number;
    }
  }
}
