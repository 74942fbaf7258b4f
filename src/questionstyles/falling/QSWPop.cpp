#include "questionstyles/falling/QSWPop.h"

#include <stdexcept>

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/text/Text.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "questionstyles/parts/Entries.h"

static QuestionTheme WordPopTheme(const Question& question) {
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return ProductTheme(question);
  return ProductTheme(Format(Terms::questionWPop(), question.question));
}
QUESTION_STYLE(QSWPop, {"wpop", WordPopTheme})

void QSWPop::LoadQuestion(const Question& question) {
  if (BuildSettings::IsCurrentProduct(Constants::ENGLISH)) ReadEnglishWords(question);
  else ReadSpellings(question);
  if (correctAnswers.empty()) throw std::invalid_argument("there is no word to pop");
  ApplyProductColours();
  MakeTiles();
}

void QSWPop::ReadEnglishWords(const Question& question) {
  constexpr int tilesOfSingleWord = 4;
  correctAnswers = SplitList(question.a, "|");
  incorrectAnswers = SplitList(question.b, "|");
  const bool isSingleWord = correctAnswers.size() == 1;
  if (isSingleWord) correctAnswers = std::vector(tilesOfSingleWord, correctAnswers[0]);
}

// The word gets four tiles, two of them with capitals.
void QSWPop::ReadSpellings(const Question& question) {
  const std::string& word = question.question;
  if (Chars::IsBlank(word)) return;
  correctAnswers = {word, word, FirstToUpper(word), Culture::Invariant().Upper(word)};
  incorrectAnswers = SplitList(question.a, "|");
}

void QSWPop::ApplyProductColours() {
  const Color colour = BrandColor::GetBackgroundColor();
  fallingTiles->startPoint->Get<Graphic>()->SetColor(colour);
  tileTemplate->Get<Graphic>()->SetColor(BrandColor::SetSaturation(colour, 0.1f));
  tileTemplate->Get<Shadow>()->SetColor(colour);
}

Task<void> QSWPop::MakeTiles() {
  if (incorrectAnswers.size() < 2) co_await GenerateMisspellings();
  std::vector<std::string> words = correctAnswers;
  std::ranges::copy(incorrectAnswers, std::back_inserter(words));
  Shuffle(words);

  for (const std::string& word : words) {
    const bool isCorrect = std::ranges::count(correctAnswers, word) > 0;
    if (isCorrect) ++tilesLeft;
    const int xOffset = Random::Whole(-2, 2);
    auto pop = [this, isCorrect] { Pop(isCorrect, correctSelection); };
    const Ref<SceneObject> tile = fallingTiles->Add(*tileTemplate, word, xOffset, pop);
    const Ref<Text> label = tile->GetInSubtree<Text>();
    label->SetText(word);
    label->SetFont(GetRandomIndex(fonts));
  }
  fallingTiles->BeginTileAnimations(waitTime);
}

// Changes one random letter of the first word. With a very short word, nearly every change may give another real word,
// so the number of tries is limited.
Task<void> QSWPop::GenerateMisspellings() {
  constexpr int maxTries = 1000;
  co_await dictionaries->LoadBadWords(/*loadForbiddenWords=*/false);  // misspellings are only compared as a whole
  dictionaries->words = co_await dictionaries->LoadDictionaryAsset("WordDictionary");
  for (int tries = 0; tries < maxTries && incorrectAnswers.size() < correctAnswers.size(); ++tries) {
    std::u32string letters = Chars::ToCodePoints(correctAnswers[0]);
    const char32_t newLetter = U'a' + Random::Whole(0, 26);
    const int changedIndex = Random::Whole(0, int(letters.size()));
    letters[changedIndex] = newLetter;
    const std::string spelling = Chars::FromCodePoints(letters);
    if (IsUsableMisspelling(spelling)) incorrectAnswers.push_back(spelling);
  }
}

bool QSWPop::IsUsableMisspelling(const std::string& spelling) const {
  const std::string upper = Culture::Invariant().Upper(spelling);
  auto isSame = [&](const std::string& word) { return Culture::Invariant().Upper(word) == upper; };
  const bool isBadWord = dictionaries->badWords.Contains(upper);
  const bool isRealWord = dictionaries->IsWordValid(upper);
  const bool isCorrect = std::ranges::any_of(correctAnswers, isSame);
  return !isBadWord && !isRealWord && !isCorrect;
}
