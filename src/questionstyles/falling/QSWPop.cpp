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
#include "questionstyles/pieces/Entries.h"

static QuestionTheme WordPopTheme(const Question& question) {
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return ProductTheme(question);
  return ProductTheme(Format(Terms::questionWPop(), question.question));
}
QUESTION_STYLE(QSWPop, {"wpop", WordPopTheme})

void QSWPop::LoadQuestion(const Question& question) {
  ReadWords(question);
  if (correctAnswers.empty()) throw std::invalid_argument("there is no word to pop");
  ApplyProductColours();
  MakeTiles();
}

void QSWPop::ReadWords(const Question& question) {
  if (BuildSettings::IsCurrentProduct(Constants::ENGLISH)) {
    correctAnswers = SplitList(question.a, "|");
    incorrectAnswers = SplitList(question.b, "|");
    if (correctAnswers.size() == 1) correctAnswers = std::vector(4, correctAnswers[0]);
  } else if (const std::string& word = question.question; !Chars::IsBlank(word)) {
    correctAnswers = {word, word, FirstToUpper(word), Culture::Invariant().Upper(word)};
    incorrectAnswers = SplitList(question.a, "|");
  }
}

void QSWPop::ApplyProductColours() {
  const Color colour = BrandColor::GetBackgroundColor();
  fallingTiles->startPoint->Get<Graphic>()->SetColor(colour);
  tileTemplate->Get<Graphic>()->SetColor(BrandColor::SetSaturation(colour, 0.1f));
  tileTemplate->Get<Shadow>()->SetColor(colour);
}

Task<void> QSWPop::MakeTiles() {
  if (incorrectAnswers.size() < 2) co_await GenerateMisspellings();
  std::vector<std::string> totalAnswers = correctAnswers;
  std::ranges::copy(incorrectAnswers, std::back_inserter(totalAnswers));

  for (const std::string& word : Shuffle(totalAnswers)) {
    const bool isCorrect = std::ranges::count(correctAnswers, word) > 0;
    tilesLeft += isCorrect;
    auto tile = fallingTiles->Add(*tileTemplate, word, Random::Whole(-2, 2), [this, isCorrect] { Pop(isCorrect); });
    tile->GetInSubtree<Text>()->SetText(word);
    tile->GetInSubtree<Text>()->SetFont(GetRandomIndex(fonts));
  }
  fallingTiles->BeginTileAnimations(waitTime);
}

// Changes one random letter of the first word. With a very short word, nearly every change may give another real word,
// so the number of tries is limited.
Task<void> QSWPop::GenerateMisspellings() {
  co_await dictionaries->LoadBadWords(false);
  dictionaries->words = co_await dictionaries->LoadDictionaryAsset("WordDictionary");
  for (int tries = 0; tries < 1000 && incorrectAnswers.size() < correctAnswers.size(); ++tries) {
    std::u32string letters = Chars::ToCodePoints(correctAnswers[0]);
    letters[Random::Whole(0, int(letters.size()))] = U'a' + Random::Whole(0, 26);
    if (std::string spelling = Chars::FromCodePoints(letters); IsUsableMisspelling(spelling))
      incorrectAnswers.push_back(spelling);
  }
}

bool QSWPop::IsUsableMisspelling(const std::string& spelling) const {
  const std::string upper = Culture::Invariant().Upper(spelling);
  auto isSame = [&](const std::string& word) { return Culture::Invariant().Upper(word) == upper; };
  return !dictionaries->badWords.Contains(upper) && !dictionaries->IsWordValid(upper) &&
         !ListQuery::Any(correctAnswers, isSame);
}

void QSWPop::Pop(bool isCorrect) {
  if (isCorrect) {
    correctSelection->Play();
    tilesLeft--;
  } else {
    submitStatus = -1;
  }
  if (tilesLeft < 1) submitStatus = 1;
}
