#include "questionstyles/typing/QSTypeThree.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/parts/keys/TypedAnswer.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSTypeThree, {"type", [](const Question&) { return ThemeWithQuestionText(Terms::questionTypeTe()); }})

void QSTypeThree::LoadQuestion(const Question& question) {
  // The keyboard only has a straight apostrophe.
  answer = Chars::ReplaceAll(Chars::Trim(question.question), "’", "'");

  sliderTab->SetWord(answer);
  sliderTab->onTouched = {this, [this] { keyboard->Disable(); }};
  sliderTab->onReleased = {this, [this](bool isCovered) { OnCoverReleased(isCovered); }};
  keyboard->letterExtension = {this, [this] { RefreshTextDisplay(); }};
  keyboard->backspaceExtension = {this, [this] { RefreshTextDisplay(); }};
  keyboard->doneExtension = {this, [this] { AdvanceQuestion(); }};

  keyboard->Disable();
  SetNextBoxesEnabled(false);
  SetAnswerColors();
}

void QSTypeThree::OnCoverReleased(bool isCovered) {
  const std::string prompt = isCovered ? "lcwc_type_word" : "lcwc_cover";
  ExerciseManager()->SetAudioToRead({prompt, QTemplate::SpokenWordKey(answer)});
  if (isCovered) keyboard->Enable();
  else keyboard->Disable();
  SetNextBoxesEnabled(isCovered);
}

void QSTypeThree::SetNextBoxesEnabled(bool on) {
  secondAnswer->SetPressable(on && answerIndex < 1);
  thirdAnswer->SetPressable(on && answerIndex < 2);
}

// A trailing space must match a space in the word, unless the word is complete.
bool QSTypeThree::IsCorrectSoFar() const {
  const std::string& text = keyboard->target->GetText();
  const std::string word = NormaliseAnswer(answer);
  const std::string typed = NormaliseAnswer(text);
  const bool isComplete = typed == word;
  const bool endsInSpace = text.ends_with(' ') && !Chars::IsBlank(text);
  return isComplete || word.starts_with(endsInSpace ? typed + " " : typed);
}

void QSTypeThree::SetAnswerColors() {
  const bool isCorrect = IsCorrectSoFar();
  const bool showsMistakes = !InAssessment();
  const Color colour = isCorrect ? Palette::success : Palette::error;
  for (int i = 0; i < std::ssize(answers); ++i) {
    const bool isActive = i == answerIndex;
    const bool isCompleted = i < answerIndex;
    answers[i]->UpdateColours(colour, isActive, isCompleted && showsMistakes);
    answers[i]->SetCrossVisible(isActive && !isCorrect && showsMistakes);
  }
  cursor->SetColor(showsMistakes ? colour : BrandColor::Grey);
}

void QSTypeThree::RefreshTextDisplay() {
  SetNextBoxesEnabled(true);
  SetAnswerColors();
}

void QSTypeThree::AdvanceQuestion() {
  const std::string typed = keyboard->target->GetText();
  const bool isCorrect = NormaliseAnswer(typed) == NormaliseAnswer(answer);
  if (!isCorrect) {
    SetNextBoxesEnabled(false);  // until the child changes the text
    keyboard->ShowConfirmationOverlay({this, [this] { SubmitMistake(); }});
    return;
  }

  ++answerIndex;
  SetNextBoxesEnabled(true);
  const bool hasNextBox = answerIndex < std::ssize(answers);
  if (hasNextBox) return GoToNextBox();
  keyboard->FadeOutAsCorrect();
  MarkAnswer(true);
}

void QSTypeThree::SubmitMistake() {
  MarkAnswer(false);
  answerBox->ring = answers[answerIndex]->backImage;
  answerBox->ShowMistake();
}

void QSTypeThree::GoToNextBox() {
  keyboard->target = answers[answerIndex]->labelText;
  cursor->object->SetParent(keyboard->target->object.Get(), SceneObject::Keep::LocalTransform);
  SetAnswerColors();
  Input::IgnoreSecondTap();  // otherwise, a double tap on Done would mark the empty box

  const bool isSecondBox = answerIndex == 1;
  const std::string prompt = isSecondBox ? "type3_type_again" : "type3_type_last";
  if (AssetManager::IsQuestionAudioLoaded(prompt)) type3AudioSource->clip = AssetManager::GetQuestionAudio(prompt);
  if (type3AudioSource->clip) type3AudioSource->Play();
}
