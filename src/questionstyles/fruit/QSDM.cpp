#include "questionstyles/fruit/QSDM.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSDM, {"dm", [](const Question&) { return QuestionTheme{.textColor = BrandColor::Black}; }})

void QSDM::LoadQuestion(const Question& question) {
  numBaskets = ParseInt(question.a);
  scene->Load(question.b, numBaskets);
  scene->PrepareSecondPart(question, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
  scene->onLanded = {this, [this] { CheckAllFruitPlaced(); }};
  doneButton->SetInteractable(false);
}

void QSDM::CheckAnswer() {
  const int fairShare = scene->FruitCount() / numBaskets;
  bool isFair = true;
  for (int basket = 0; basket < numBaskets; ++basket) {
    if (scene->FruitCountIn(basket) != fairShare) isFair = false;
  }
  if (isFair) ShowMCOptions();
  else SubmitAndShakeIfWrong(*this, /*isCorrect=*/false, *doneButton->object);
}

void QSDM::ShowMCOptions() {
  doneButton->object->SetActive(false);
  scene->AttachFruitToBaskets();
  FruitScene::Scenery scenery = {.treeScale = 0.7f, .basketScale = 0.7f, .grassRise = 200, .optionsRise = 230};
  const bool hasTwoBaskets = numBaskets == 2;
  if (hasTwoBaskets) {
    scenery.grassRise = 150;
    scenery.optionsRise = 250;
  }
  scene->ShowSecondPart(scenery);
}
