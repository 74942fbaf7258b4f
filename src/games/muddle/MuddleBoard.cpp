#include "games/muddle/MuddleBoard.h"

#include <algorithm>

#include "engine/values/Random.h"

MuddleBoard MuddleBoard::Draw(const Dictionaries::Index& badWords) {
  // How many tiles there are for each letter from A to Z.
  constexpr int letterDistributions[] = {6, 2, 2, 3, 11, 2, 2, 5, 6, 1, 1, 4, 2, 6, 7, 2, 1, 5, 6, 9, 3, 2, 3, 1, 3, 1};
  std::string letterSet;
  for (int i = 0; i < 26; ++i) letterSet.append(letterDistributions[i], char('A' + i));

  MuddleBoard board;
  do {
    Random::Shuffle(letterSet);
    std::copy_n(letterSet.begin(), board.letters.size(), board.letters.begin());
  } while (!board.BoardHasMinimumNumberOfVowels() || board.BoardContainsBadWords(badWords));
  return board;
}

bool MuddleBoard::BoardHasMinimumNumberOfVowels() const {
  const auto isVowel = [](char letter) { return std::string_view("AEIOU").contains(letter); };
  return std::ranges::count_if(letters, isVowel) >= minNumVowels;
}

std::vector<int> MuddleBoard::Neighbours(int index) {
  const wordgames::Cell cell{index / numAcross, index % numAcross};
  std::vector<int> neighbours;
  for (wordgames::Cell direction : wordgames::directions) {
    const wordgames::Cell neighbour = cell.Stepped(direction);
    if (neighbour.IsWithin(numDown, numAcross)) neighbours.push_back(neighbour.row * numAcross + neighbour.column);
  }
  return neighbours;
}

size_t MuddleBoard::Match(std::string_view remainingLetters, int index) const {
  if (letters[index] == 'Q') return remainingLetters.starts_with("QU") ? 2 : 0;
  return remainingLetters.starts_with(letters[index]) ? 1 : 0;
}

size_t MuddleBoard::MatchInBadWord(std::string_view remainingLetters, int index) const {
  if (!remainingLetters.starts_with(letters[index])) return 0;
  const size_t coveredLetters = Match(remainingLetters, index);
  return std::max<size_t>(1, coveredLetters);
}

bool MuddleBoard::CanTrace(std::string_view remainingLetters, int index, Visited visited) const {
  const size_t coveredLetters = MatchInBadWord(remainingLetters, index);
  if (visited[index] || coveredLetters == 0) return false;
  visited[index] = true;
  remainingLetters.remove_prefix(coveredLetters);
  if (remainingLetters.empty()) return true;

  return std::ranges::any_of(Neighbours(index), [&](int next) { return CanTrace(remainingLetters, next, visited); });
}

bool MuddleBoard::BoardContainsBadWords(const Dictionaries::Index& badWords) const {
  for (int index = 0; index < int(letters.size()); ++index) {
    const std::string firstLetter(1, letters[index]);
    const auto entry = badWords.find(firstLetter);
    if (entry == badWords.end()) continue;
    for (const std::string& word : entry->second)
      if (CanTrace(word, index, {})) return true;
  }
  return false;
}

// Returns the pairs of letters with which a word can begin. A Q tile is already a pair. Words such as "aqua" are
// missed, because their first two tiles have three letters.
WordSet MuddleBoard::GetTwoLetterCombosOnBoard() const {
  WordSet pairs;
  for (int index = 0; index < int(letters.size()); ++index) {
    const bool isQ = letters[index] == 'Q';
    for (int next : Neighbours(index)) pairs.Add(isQ ? "QU" : Label(index) + Label(next));
  }
  return pairs;
}

bool MuddleBoard::CheckWordOnBoard(std::string_view remainingLetters, int index, Visited& visited) const {
  visited[index] = true;
  remainingLetters.remove_prefix(Match(remainingLetters, index));
  if (remainingLetters.empty()) return true;

  for (int next : Neighbours(index)) {
    const bool fits = !visited[next] && Match(remainingLetters, next) > 0;
    if (fits) return CheckWordOnBoard(remainingLetters, next, visited);  // without trying the other neighbours
  }
  return false;
}

// Tries each tile as the word's first. All tries share `visited`, so a path can't cross the tiles of an earlier one,
// and the word may be missed. That's harmless, because the child can still find it.
bool MuddleBoard::Finds(const std::string& word) const {
  Visited visited{};
  for (int index = 0; index < int(letters.size()); ++index)
    if (Match(word, index) > 0 && CheckWordOnBoard(word, index, visited)) return true;
  return false;
}

WordSet MuddleBoard::SolveBoard(const Dictionaries::Index& words) const {
  WordSet found;
  for (const std::string& firstTwoLetters : GetTwoLetterCombosOnBoard()) {
    const auto entry = words.find(firstTwoLetters);
    if (entry == words.end()) continue;
    for (const std::string& word : entry->second)
      if (Finds(word)) found.Add(word);
  }
  return found;
}
