#include "questionstyles/caret/QSDictation.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "engine/values/Chars.h"
#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSDictation, {"dictation", ProductTheme})

void QSDictation::LoadQuestion(const Question& question) {
  for (const std::string& answer : Chars::Split(question.a, "|"))
    if (!Chars::IsBlank(answer)) possibleAnswers.push_back(Chars::Trim(answer));
  if (possibleAnswers.empty()) throw std::invalid_argument("there is no sentence");

  hiddenContent->GetInSubtree<Text>(true)->SetText(possibleAnswers[0]);
  sentence->ConnectKeyboard(*keyboard);
  keyboard->backspaceOverride = {this, [this] { Delete(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  SetTab(0);
  sentenceKey = std::to_string(question.id) + "_answer";
  LoadSentenceAudio();
}

// --- Listening

Task<void> QSDictation::LoadSentenceAudio() {
  if (!AssetManager::IsQuestionAudioLoaded(sentenceKey)) co_await AssetManager::LoadOnDemandQuestionAudio(sentenceKey);
  answerAudioSource->clip = AssetManager::GetQuestionAudio(sentenceKey);
}

// Loads the clip if it's still missing, because the device may have been offline when the question was loaded.
Task<void> QSDictation::Listen() {
  if (!answerAudioSource->clip) co_await LoadSentenceAudio();
  if (answerAudioSource->clip && !answerAudioSource->IsPlaying() && !ExerciseManager()->IsReadingAloud())
    answerAudioSource->Play();
}

// --- Tabs

void QSDictation::ToggleHint() {
  SetTab(hiddenContent->ActiveSelf() ? 0 : 1);
  Input::IgnorePressesFor(0.4);  // a double tap would use up a hint before the child can read it
}

void QSDictation::SetTab(int index) {
  const bool showsHint = index == 1;
  keyboard->confirmationOverlay->SetActive(false);
  showsHint ? keyboard->Disable() : keyboard->Enable();
  if (showsHint) hintButton->SetPressable(++helpIndex < hints);
  hiddenContent->SetActive(showsHint);
  sentence->object->SetActive(!showsHint);
  ColourTabs(showsHint);
}

void QSDictation::ColourTabs(bool showsHint) {
  auto colour = [](bool isYellow) { return isYellow ? BrandColor::Yellow : Palette::surface; };
  myAnswerButton->object->Find("face")->Get<Image>()->SetColor(colour(!showsHint));
  hintButton->object->Find("face")->Get<Image>()->SetColor(colour(showsHint));
  for (int number = 1; number <= hints; ++number) {
    Ref<SceneObject> circle = hintButton->object->Find("face/Circle" + std::to_string(number));
    circle->Get<Image>()->SetColor(colour(!showsHint));
    circle->Get<Group>()->SetOpacity(helpIndex < number ? 1 : 0.4f);
  }
}

// --- Typing and marking

// If only one letter is left, deletes it even if the caret is in front of it.
void QSDictation::Delete() {
  if (Chars::Length(sentence->GetText()) == 1) sentence->SetText("", -1);
  else sentence->Delete();
}

void QSDictation::CheckAnswer() {
  const std::string typed = GapText::NormaliseSentence(sentence->GetText());
  const bool isCorrect = std::ranges::count(possibleAnswers, typed, GapText::NormaliseSentence) > 0;
  if (InAssessment()) {
    keyboard->Disable();
    submitStatus = isCorrect ? 1 : -1;
  } else if (isCorrect) {
    keyboard->FadeOutAsCorrect();
    sentence->Finish();
    submitStatus = 1;
  } else {
    keyboard->ShowConfirmationOverlay({this, [this] { SubmitMistake(); }});
  }
}

void QSDictation::SubmitMistake() {
  submitStatus = -1;
  answerBox->ShowMistake();
}
