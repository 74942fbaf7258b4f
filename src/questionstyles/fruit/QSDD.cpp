#include "questionstyles/fruit/QSDD.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"

QUESTION_STYLE(QSDD, {"dd", [](const Question&) { return QuestionTheme{.textColor = BrandColor::Black}; }})

void QSDD::LoadQuestion(const Question& question) {
  correctNumFruit = ParseInt(question.a);
  scene->Load(question.b, 1);
  if (correctNumFruit < 1 || correctNumFruit > scene->FruitCount())
    throw std::invalid_argument("the answer must be from 1 to the number of fruit");
  scene->onDrop = {this, [this] { doneButton->SetInteractable(scene->FruitCountIn(0) > 0); }};
  doneButton->SetInteractable(false);
}
