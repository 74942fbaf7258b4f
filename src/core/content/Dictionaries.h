// The word lists of word games and of name checks. A screen that needs them has this component and loads what it needs
// when it opens. All words are in upper case.
#pragma once

#include <map>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

// Different words, in the order in which they came.
class WordSet {
 public:
  void Add(const std::string& word) {
    if (known.insert(word).second) words.push_back(word);
  }
  bool Contains(const std::string& word) const { return known.contains(word); }
  bool IsEmpty() const { return words.empty(); }
  size_t Size() const { return words.size(); }
  auto begin() const { return words.begin(); }
  auto end() const { return words.end(); }

 private:
  std::vector<std::string> words;
  std::unordered_set<std::string> known;
};

class Dictionaries : public Component {
 public:
  using Index = std::map<std::string, std::vector<std::string>>;

  WordSet words;                // of the language
  WordSet badWords;             // refused when they stand alone
  WordSet forbiddenWords;       // refused inside of others, too
  WordSet realNames;            // of children, though a refused word is in them: alone they are let through
  Index wordsBeginningWith;     // by their first two letters, or the only one
  Index badWordsBeginningWith;  // by their first letter

  Task<void> LoadBadWords(bool loadForbiddenWords);
  bool IsWordValid(const std::string& word) const { return words.Contains(word); }

  Task<void> CreateDictionaryOfBadWordsBeginningWith(int maxLength);
  // Leaves out the bad words that are loaded.
  Task<void> CreateDictionaryOfWordsBeginningWith(int minLength, int maxLength);

  // The words of a text asset, parted by CR LF.
  static constexpr char delimiter[] = "\r\n";
  Task<WordSet> LoadDictionaryAsset(std::string catalogueKey);
};
