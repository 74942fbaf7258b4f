#include "questionstyles/caret/QSDictation.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "engine/values/Chars.h"
#include "questionstyles/parts/Entries.h"
#include "questionstyles/parts/keys/TypedAnswer.h"

QUESTION_STYLE(QSDictation, {"dictation", ProductTheme})

void QSDictation::LoadQuestion(const Question& question) {
  possibleAnswers = SplitList(question.a, "|");
  if (possibleAnswers.empty()) throw std::invalid_argument("there is no sentence");

  hiddenContent->GetInSubtree<Text>(true)->SetText(possibleAnswers[0]);
  sentence->ConnectKeyboard(*keyboard);
  keyboard->backspaceOverride = {this, [this] { Delete(); }};  // instead of the sentence's own Delete
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  SetTab(answerTab);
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
  if (!answerAudioSource->clip) co_return;
  const bool isSpeaking = answerAudioSource->IsPlaying() || ExerciseManager()->IsReadingAloud();
  if (!isSpeaking) answerAudioSource->Play();
}

// --- Tabs

void QSDictation::ToggleHint() {
  const bool isHintOpen = hiddenContent->ActiveSelf();
  SetTab(isHintOpen ? answerTab : hintTab);
  Input::IgnorePressesFor(0.4);  // a double tap would use up a hint before the child can read it
}

void QSDictation::SetTab(int index) {
  const bool showsHint = index == hintTab;
  keyboard->confirmationOverlay->SetActive(false);
  if (showsHint) {
    keyboard->Disable();
    UseUpHint();
  } else {
    keyboard->Enable();
  }

  hiddenContent->SetActive(showsHint);
  sentence->object->SetActive(!showsHint);
  ColourTabs(showsHint);
}

void QSDictation::UseUpHint() {
  ++helpIndex;
  hintButton->SetPressable(helpIndex < std::ssize(hintCircles));
}

void QSDictation::ColourTabs(bool showsHint) {
  const Color answerColour = showsHint ? Palette::surface : BrandColor::Yellow;
  const Color hintColour = showsHint ? BrandColor::Yellow : Palette::surface;
  answerFace->SetColor(answerColour);
  hintFace->SetColor(hintColour);
  ShowHintsLeft(answerColour);  // the circles are on the hint's tab, so they need the other colour
}

// The circles of used hints are faint.
void QSDictation::ShowHintsLeft(const Color& circleColour) {
  const int usedHints = helpIndex;
  for (int i = 0; i < std::ssize(hintCircles); ++i) {
    const bool isUsed = i < usedHints;
    hintCircles[i]->object->Get<Graphic>()->SetColor(circleColour);
    hintCircles[i]->SetOpacity(isUsed ? 0.4f : 1);
  }
}

// --- Typing and marking

// If only one letter is left, deletes it even if the caret is in front of it.
void QSDictation::Delete() {
  const bool isLastLetter = Chars::Length(sentence->GetText()) == 1;
  if (isLastLetter) sentence->SetText("", 0);
  else sentence->Delete();
}

void QSDictation::CheckAnswer() {
  const std::string typed = NormaliseSentence(sentence->GetText());
  const bool isCorrect = std::ranges::count(possibleAnswers, typed, NormaliseSentence) > 0;
  SubmitTypedAnswer(*this, isCorrect, *keyboard, *answerBox);
  if (isCorrect && !InAssessment()) sentence->Finish();
}
