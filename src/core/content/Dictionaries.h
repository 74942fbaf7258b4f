// Word lists for word games and for checking names. A screen that needs them has this component, and loads the lists
// when it opens. All words are in upper case.
#pragma once

#include <map>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

// A set of words that keeps the order in which they were added.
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

  WordSet words;                // the language's word list
  WordSet badWords;             // rejected as whole words
  WordSet forbiddenWords;       // rejected inside other words, too
  WordSet allowedNames;         // children's names that contain a rejected word; allowed on their own
  Index wordsBeginningWith;     // by their first two letters, or their only one
  Index badWordsBeginningWith;  // by their first letter

  Task<void> LoadBadWords(bool loadForbiddenWords);
  bool IsWordValid(const std::string& word) const { return words.Contains(word); }

  Task<void> CreateDictionaryOfBadWordsBeginningWith(int maxLength);
  // Leaves out bad words.
  Task<void> CreateDictionaryOfWordsBeginningWith(int minLength, int maxLength);

  // Loads the words of a text asset, which are separated by CR LF.
  static constexpr char delimiter[] = "\r\n";
  Task<WordSet> LoadDictionaryAsset(std::string catalogueKey);
};
