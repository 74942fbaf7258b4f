#include "questionstyles/parts/keys/TypedAnswer.h"

void SubmitTypedAnswer(QuestionStyle& style, bool isCorrect, Keyboard& keyboard, AnswerBox& box) {
  const bool needsConfirmation = !isCorrect && !style.InAssessment();
  if (needsConfirmation) {
    auto submitMistake = [&style, answerBox = Ref<AnswerBox>(&box)] {
      style.MarkAnswer(false);
      answerBox->ShowMistake();
    };
    keyboard.ShowConfirmationOverlay({&style, submitMistake});
    return;
  }

  if (style.InAssessment()) keyboard.Disable();
  else keyboard.FadeOutAsCorrect();
  style.MarkAnswer(isCorrect);
}
