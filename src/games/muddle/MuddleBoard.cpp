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
  constexpr std::string_view vowels = "AEIOU";
  return std::ranges::count_if(letters, [&](char letter) { return vowels.contains(letter); }) >= minNumVowels;
}

std::vector<int> MuddleBoard::Neighbours(int index) {
  std::vector<int> places;
  for (wordgames::Cell direction : wordgames::directions) {
    const wordgames::Cell cell = wordgames::Cell{index / numAcross, index % numAcross}.Stepped(direction);
    if (cell.IsWithin(numDown, numAcross)) places.push_back(cell.row * numAcross + cell.column);
  }
  return places;
}

size_t MuddleBoard::Match(std::string_view rest, int place) const {
  if (letters[place] == 'Q') return rest.starts_with("QU") ? 2 : 0;
  return rest.starts_with(letters[place]) ? 1 : 0;
}

bool MuddleBoard::CanTrace(std::string_view remainingLetters, int index, Visited visited) const {
  if (visited[index] || !remainingLetters.starts_with(letters[index])) return false;
  remainingLetters.remove_prefix(std::max<size_t>(1, Match(remainingLetters, index)));
  visited[index] = true;
  return remainingLetters.empty() ||
         std::ranges::any_of(Neighbours(index), [&](int next) { return CanTrace(remainingLetters, next, visited); });
}

bool MuddleBoard::BoardContainsBadWords(const Dictionaries::Index& badWords) const {
  for (int place = 0; place < int(letters.size()); ++place) {
    const auto found = badWords.find(std::string(1, letters[place]));
    if (found == badWords.end()) continue;
    for (const std::string& word : found->second)
      if (CanTrace(word, place, {})) return true;
  }
  return false;
}

WordSet MuddleBoard::GetTwoLetterCombosOnBoard() const {
  WordSet pairs;
  for (int place = 0; place < int(letters.size()); ++place)
    for (int next : Neighbours(place)) pairs.Add(letters[place] == 'Q' ? "QU" : Label(place) + Label(next));
  return pairs;
}

bool MuddleBoard::CheckWordOnBoard(std::string_view rest, int place, Visited& visited) const {
  visited[place] = true;
  rest.remove_prefix(Match(rest, place));
  if (rest.empty()) return true;
  for (int next : Neighbours(place))
    if (!visited[next] && Match(rest, next)) return CheckWordOnBoard(rest, next, visited);
  return false;
}

WordSet MuddleBoard::SolveBoard(const Dictionaries::Index& words) const {
  WordSet found;
  for (const std::string& pair : GetTwoLetterCombosOnBoard()) {
    const auto entry = words.find(pair);
    if (entry == words.end()) continue;
    for (const std::string& word : entry->second) {
      Visited visited{};
      for (int place = 0; place < int(letters.size()); ++place)
        if (Match(word, place) && CheckWordOnBoard(word, place, visited)) found.Add(word);
    }
  }
  return found;
}
