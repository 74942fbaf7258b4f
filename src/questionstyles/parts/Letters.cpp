#include "questionstyles/parts/Letters.h"

#include <algorithm>

#include "core/content/Dictionaries.h"
#include "engine/assets/Catalogue.h"
#include "engine/values/Chars.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"

std::vector<std::string> SplitIntoLetters(const std::string& word) {
  std::vector<std::string> letters;
  for (char32_t letter : Chars::ToCodePoints(word)) letters.push_back(Chars::FromCodePoint(letter));
  return letters;
}

void AddRandomLetters(std::vector<std::string>& letters) {
  constexpr int count = 3;
  for (int i = 0; i < count; ++i) letters.emplace_back(1, char('a' + Random::Whole(0, 26)));
}

std::vector<std::string> LoadBadWordsInCapitals() {
  const std::string list = Culture::Invariant().Upper(Assets::LoadText("BadWords").text);
  return Chars::Split(list, Dictionaries::delimiter);
}

bool SpellsBadWord(const std::string& letters) {
  const std::string capitals = Culture::Invariant().Upper(letters);
  const auto isInLetters = [&](const std::string& word) { return !word.empty() && capitals.contains(word); };
  return std::ranges::any_of(LoadBadWordsInCapitals(), isInLetters);
}
