#include "questionstyles/fruit/QSDM.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSDM, {"dm", [](const Question&) { return QuestionTheme{.textColor = BrandColor::Black}; }})

void QSDM::LoadQuestion(const Question& question) {
  numBaskets = ParseInt(question.a);
  scene->Load(question.b, numBaskets);
  scene->PrepareSecondPart(question, {this, [this](bool isCorrect) { submitStatus = isCorrect ? 1 : -1; }});
  scene->onLanded = {this, [this] { CheckAllFruitPlaced(); }};
  doneButton->SetInteractable(false);
}

void QSDM::CheckAnswer() {
  bool isFair = true;
  for (int basket = 0; basket < numBaskets; ++basket)
    isFair &= scene->FruitCountIn(basket) == scene->FruitCount() / numBaskets;
  if (isFair) ShowMCOptions();
  else SubmitAndShakeIfWrong(*this, false, *doneButton->object);
}

void QSDM::ShowMCOptions() {
  doneButton->object->SetActive(false);
  scene->AttachFruitToBaskets();
  const bool areTwo = numBaskets == 2;
  scene->ShowSecondPart(
      {.treeScale = 0.7f, .basketScale = 0.7f, .grassRise = areTwo ? 150.f : 200, .optionsRise = areTwo ? 250.f : 230});
}
