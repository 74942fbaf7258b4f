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
  for (const std::string& answer : answers)
    if (!Chars::IsBlank(answer) && shown.size() < object->ChildCount()) shown.push_back(Chars::Trim(answer));
  if (shown.empty()) throw std::invalid_argument("there is no answer to choose");

  QTemplate::AddMultipleChoice(*object, shown, this,
                               [this, onAnswer, right = shown.front()](const std::string& answer) {
                                 chosen = answer;
                                 if (answer != right) ShowMistake();
                                 onAnswer.Call(answer == right);
                               });
  LayoutNow(*object);
  Util::SetFontSizeToSmallestInChildren(*object);
}

void AnswerPanel::ShowMistake() {
  Ref<QuestionScreen> screen = object->GetInParents<QuestionScreen>();
  if (!screen || !screen->InAssessment()) FindButton(chosen)->Get<AnswerBox>()->ShowMistake();
}

Ref<SceneObject> AnswerPanel::FindButton(const std::string& answer) const {
  auto found = std::ranges::find(shown, answer);
  return found == shown.end() ? Ref<SceneObject>() : object->Child(found - shown.begin());
}

void AnswerPanel::SetBorderColor(const Color& color) {
  for (const Ref<AnswerBox>& box : object->GetAllInSubtree<AnswerBox>(true)) box->ring->SetColor(color);
}
