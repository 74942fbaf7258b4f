#include "questionstyles/typing/QSTypeThree.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSTypeThree, {"type", [](const Question&) { return ThemeWithQuestionText(Terms::questionTypeTe()); }})

void QSTypeThree::LoadQuestion(const Question& question) {
  answer = Chars::ReplaceAll(Chars::Trim(question.question), "’", "'");
  sliderTab->SetWord(answer);
  sliderTab->onTouched = {this, [this] { keyboard->Disable(); }};
  sliderTab->onReleased = {this, [this](bool isCovered) { OnCoverReleased(isCovered); }};
  keyboard->letterExtension = {this, [this] { RefreshTextDisplay(); }};
  keyboard->backspaceExtension = {this, [this] { SetAnswerColors(); }};
  keyboard->doneExtension = {this, [this] { AdvanceQuestion(); }};
  keyboard->Disable();
  SetNextBoxesEnabled(false);
  SetAnswerColors();
}

void QSTypeThree::OnCoverReleased(bool isCovered) {
  std::string prompt = isCovered ? "lcwc_type_word" : "lcwc_cover";
  ExerciseManager()->SetAudioToRead({prompt, QTemplate::SpokenWordKey(answer)});
  isCovered ? keyboard->Enable() : keyboard->Disable();
  SetNextBoxesEnabled(isCovered);
}

void QSTypeThree::SetNextBoxesEnabled(bool on) {
  secondAnswer->SetPressable(on && answerIndex < 1);
  thirdAnswer->SetPressable(on && answerIndex < 2);
}

// A trailing space must match a space in the word, unless the word is complete.
bool QSTypeThree::IsCorrectSoFar() const {
  const std::string &text = keyboard->target->GetText(), word = QTemplate::NormaliseAnswer(answer);
  bool endsInSpace = text.ends_with(' ') && !Chars::IsBlank(text);
  std::string typed = QTemplate::NormaliseAnswer(text);
  return typed == word || word.starts_with(typed + (endsInSpace ? " " : ""));
}

void QSTypeThree::SetAnswerColors() {
  const bool isCorrect = IsCorrectSoFar();
  const Color colour = isCorrect ? Palette::success : Palette::error;
  for (int i = 0; i < std::ssize(answers); ++i) {
    answers[i]->UpdateColours(colour, i == answerIndex, i < answerIndex && !InAssessment());
    answers[i]->SetCrossVisible(i == answerIndex && !isCorrect && !InAssessment());
  }
  cursor->SetColor(InAssessment() ? BrandColor::Grey : colour);
}

void QSTypeThree::RefreshTextDisplay() {
  SetNextBoxesEnabled(true);
  SetAnswerColors();
}

void QSTypeThree::AdvanceQuestion() {
  if (QTemplate::NormaliseAnswer(keyboard->target->GetText()) != QTemplate::NormaliseAnswer(answer)) {
    SetNextBoxesEnabled(false);
    keyboard->ShowConfirmationOverlay({this, [this] { SubmitMistake(); }});
    return;
  }
  ++answerIndex;
  SetNextBoxesEnabled(true);
  if (answerIndex < std::ssize(answers)) return GoToNextBox();
  keyboard->FadeOutAsCorrect();
  submitStatus = 1;
}

void QSTypeThree::SubmitMistake() {
  submitStatus = -1;
  answerBox->ring = answers[answerIndex]->backImage;
  answerBox->ShowMistake();
}

void QSTypeThree::GoToNextBox() {
  keyboard->target = answers[answerIndex]->labelText;
  cursor->object->SetParent(keyboard->target->object.Get(), SceneObject::Keep::LocalTransform);
  SetAnswerColors();
  Input::IgnoreSecondTap();  // otherwise, a double tap on Done would mark the empty box

  std::string prompt = answerIndex == 1 ? "type3_type_again" : "type3_type_last";
  if (AssetManager::IsQuestionAudioLoaded(prompt)) type3AudioSource->clip = AssetManager::GetQuestionAudio(prompt);
  if (type3AudioSource->clip) type3AudioSource->Play();
}
