#include "questionstyles/parts/keys/TypedAnswer.h"

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "ui/keys/TypedText.h"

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

std::string NormaliseAnswer(const std::string& text) {
  static const Pattern spaces(R"(\s+)");
  const std::string answer = Culture::TransliterateToLatin(TypedText::WithoutPlaceholder(text));
  return Culture::Invariant().Lower(Chars::Trim(spaces.Replace(answer, " ")));
}

std::string NormaliseText(const std::string& text) {
  std::string typed = TypedText::WithoutPlaceholder(text);
  for (auto [printed, key] : {std::pair("–", "-"), {"‘", "'"}, {"’", "'"}, {"“", "\""}, {"”", "\""}})
    typed = Chars::ReplaceAll(typed, printed, key);
  return typed;
}

std::string NormaliseSentence(const std::string& text) {
  static const Pattern blanks(" +");
  return Chars::Trim(blanks.Replace(NormaliseText(text), " "));
}
