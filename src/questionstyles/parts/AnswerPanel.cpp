#include "questionstyles/parts/AnswerPanel.h"

#include <algorithm>
#include <stdexcept>

#include "core/Util.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"

COMPONENT(AnswerPanel)

void AnswerPanel::Fill(const std::string& field, Callback<bool> onAnswer) { Fill(Chars::Split(field, "|"), onAnswer); }

void AnswerPanel::Fill(std::vector<std::string> answers, Callback<bool> onAnswer) {
  for (const std::string& answer : answers) {
    const bool hasFreeButton = shown.size() < object->ChildCount();
    if (!Chars::IsBlank(answer) && hasFreeButton) shown.push_back(Chars::Trim(answer));
  }
  if (shown.empty()) throw std::invalid_argument("there is no answer to choose");

  const std::string rightAnswer = shown.front();
  auto choose = [this, onAnswer, rightAnswer](const std::string& answer) {
    const bool isCorrect = answer == rightAnswer;
    chosen = answer;
    if (!isCorrect) ShowMistake();
    onAnswer.Call(isCorrect);
  };
  QTemplate::AddMultipleChoice(*object, shown, this, choose);  // also puts `shown` into the order of the buttons
  LayoutNow(*object);
  Util::SetFontSizeToSmallestInChildren(*object);
}

void AnswerPanel::ShowMistake() {
  const Ref<QuestionScreen> screen = object->GetInParents<QuestionScreen>();
  const bool isInAssessment = screen && screen->InAssessment();
  if (!isInAssessment) FindButton(chosen)->Get<AnswerBox>()->ShowMistake();
}

Ref<SceneObject> AnswerPanel::FindButton(const std::string& answer) const {
  const auto found = std::ranges::find(shown, answer);
  if (found == shown.end()) return {};
  return object->Child(found - shown.begin());
}

void AnswerPanel::SetBorderColor(const Color& color) {
  for (const Ref<AnswerBox>& box : object->GetAllInSubtree<AnswerBox>(true)) box->ring->SetColor(color);
}
