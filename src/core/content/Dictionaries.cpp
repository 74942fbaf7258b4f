#include "core/content/Dictionaries.h"

#include "engine/assets/Catalogue.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"

COMPONENT(Dictionaries)

Task<void> Dictionaries::LoadBadWords(bool loadForbiddenWords) {
  badWords = co_await LoadDictionaryAsset("BadWords");
  if (!loadForbiddenWords) co_return;
  forbiddenWords = co_await LoadDictionaryAsset("ForbiddenWords");
  allowedNames = co_await LoadDictionaryAsset("RealNames");
}

Task<void> Dictionaries::CreateDictionaryOfBadWordsBeginningWith(int maxLength) {
  static const Pattern lettersOnly(R"(^\p{L}+$)");
  co_await LoadBadWords(/*loadForbiddenWords=*/false);
  badWordsBeginningWith.clear();
  for (const std::string& word : badWords) {
    if (Chars::Length(word) > maxLength || !lettersOnly.IsFoundIn(word)) continue;
    const std::string firstLetter = Chars::Part(word, 0, 1);
    badWordsBeginningWith[firstLetter].push_back(word);
  }
}

Task<void> Dictionaries::CreateDictionaryOfWordsBeginningWith(int minLength, int maxLength) {
  if (words.IsEmpty()) words = co_await LoadDictionaryAsset("WordDictionary");
  if (badWords.IsEmpty()) co_await LoadBadWords(/*loadForbiddenWords=*/false);
  wordsBeginningWith.clear();
  for (const std::string& word : words) {
    const int length = Chars::Length(word);
    if (length < minLength || length > maxLength || badWords.Contains(word)) continue;
    const std::string firstTwoLetters = Chars::Part(word, 0, 2);
    wordsBeginningWith[firstTwoLetters].push_back(word);
  }
}

Task<WordSet> Dictionaries::LoadDictionaryAsset(std::string catalogueKey) {
  WordSet result;
  TextAsset asset = co_await Assets::LoadTextAsync(catalogueKey);
  if (Chars::IsBlank(asset.text)) co_return result;
  for (const std::string& word : Chars::Split(Culture::Invariant().Upper(asset.text), delimiter))
    if (!word.empty()) result.Add(word);
  co_return result;
}
