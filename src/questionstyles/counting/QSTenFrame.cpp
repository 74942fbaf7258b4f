#include "questionstyles/counting/QSTenFrame.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSTenFrame, {"tenframe"})

void QSTenFrame::LoadQuestion(const Question& question) {
  questionData = question;
  targetCounters = std::clamp(ParseInt(question.a), 0, 20);
  startingCounters = std::clamp(ParseInt(question.b, 10), 0, 20);
  tenframes->SetUp(std::max(targetCounters, startingCounters), question.c != "down");
  for (int i = 0; i < startingCounters; ++i) tenframes->AddCopyToNextSlot(*counterSource);

  tenframes->EnableDragFromPile(*counterSource);
  tenframes->onLanded = {this, [this](const Ref<SceneObject>& counter, int slot) { ChangeColor(*counter, slot); }};
  tenframes->onCountChanged = {this, [this] { OnCountChanged(); }};
  tenframes->onCountChanged.Call();
}

// Done is disabled until the child changes the number of counters, unless it was right from the start.
void QSTenFrame::OnCountChanged() {
  ChangeColor(*counterSource, tenframes->Count());
  doneButton->SetInteractable(tenframes->Count() != startingCounters || startingCounters == targetCounters);
}

// The colour depends on the slot: red if the slot was filled at the start, otherwise yellow.
void QSTenFrame::ChangeColor(SceneObject& counter, int slot) {
  const bool isStartingSlot = slot < startingCounters;
  counter.Get<Graphic>()->SetColor(isStartingSlot ? redBorder : yellowBorder);
  counter.GetInDirectChild<Graphic>()->SetColor(isStartingSlot ? BrandColor::Red : BrandColor::Yellow);
}

void QSTenFrame::DoneButtonPressed() {
  const bool isReached = tenframes->Count() == targetCounters;
  if (questionData.d == "skipmc") SubmitAndShakeIfWrong(*this, isReached, *tenframes->object);
  else if (isReached) StartCountingQuestion();
}

void QSTenFrame::StartCountingQuestion() {
  doneButton->object->SetActive(false);
  const QTemplate::SecondPart second =
      questionData.question.contains('|')
          ? QTemplate::ReadSecondPart(questionData)
          : QTemplate::SecondPart{Terms::questionTenframe(), "tenframe_questionB_" + QTemplate::SpeechLocale()};
  ExerciseManager()->SetQuestionText(second.text);
  ExerciseManager()->SetAudioToRead(second.audioKey);

  std::vector<int> values = {targetCounters};
  std::vector<std::string> answers;
  for (int value : QTemplate::PopulateValues(values, 4, 0, tenframes->MaxCounters()))
    answers.push_back(std::to_string(value));
  mcStage->object->SetActive(true);
  mcStage->Fill(answers, {this, [this](bool isCorrect) { submitStatus = isCorrect ? 1 : -1; }});

  // An answer appears where Done was, and a double tap on Done mustn't choose it.
  Input::IgnorePressesFor(0.5);
  Ref<Group> options = mcStage->object->GetOrAdd<Group>();
  options->SetOpacity(0);
  Tweens::FadeTo(*options, 1, 1);
  Tweens::FadeTo(*pile, 0, 0.5f);
  DOLocalTranslate(*counterStage->object, {120, 90}, 0.5f);
  Tweens::ScaleTo(*counterStage->object, 0.6f, 0.5f);
  counterStage->catchesTouches = false;
}
