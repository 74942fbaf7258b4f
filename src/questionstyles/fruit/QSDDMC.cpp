#include "questionstyles/fruit/QSDDMC.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"

QUESTION_STYLE(QSDDMC, {"ddmc", [](const Question&) { return QuestionTheme{.textColor = BrandColor::Black}; }})

void QSDDMC::LoadQuestion(const Question& question) {
  scene->Load(question.b, /*numBaskets=*/1);
  const int countAtStart = ParseInt(question.a);
  const int64_t total = int64_t(countAtStart) + ParseInt(question.d);
  const bool isPossible = total >= 0 && total <= scene->FruitCount();
  if (!isPossible) throw std::invalid_argument("there is not enough fruit to reach the answer");
  correctNumFruit = int(total);

  scene->PrepareSecondPart(question, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
  scene->PlaceFruitInBasket(countAtStart);
  scene->onLanded = {this, [this] { CheckFruitInBasketCorrect(); }};
  CheckFruitInBasketCorrect();  // if there's nothing to add, the basket is already right
}

void QSDDMC::CheckFruitInBasketCorrect() {
  if (scene->FruitCountIn(0) != correctNumFruit) return;
  scene->ShowSecondPart({.treeScale = 0.85f, .basketScale = 0.9f, .grassRise = 100, .optionsRise = 120});
}
