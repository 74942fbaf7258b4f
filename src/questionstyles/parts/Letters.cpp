#include "questionstyles/parts/Letters.h"

#include "engine/values/Chars.h"
#include "engine/values/Random.h"

std::vector<std::string> SplitIntoLetters(const std::string& word) {
  std::vector<std::string> letters;
  for (char32_t letter : Chars::ToCodePoints(word)) letters.push_back(Chars::FromCodePoint(letter));
  return letters;
}

void AddRandomLetters(std::vector<std::string>& letters) {
  constexpr int count = 3;
  for (int i = 0; i < count; ++i) letters.emplace_back(1, char('a' + Random::Whole(0, 26)));
}
