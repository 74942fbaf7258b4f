#include "questionstyles/counting/QSTenFrame.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "localisation/Terms.h"
#include "questionstyles/counting/AnswerOptions.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSTenFrame, {"tenframe"})

void QSTenFrame::LoadQuestion(const Question& question) {
  constexpr int maxCounters = 20;
  questionData = question;
  targetCounters = std::clamp(ParseInt(question.a), 0, maxCounters);
  startingCounters = std::clamp(ParseInt(question.b, 10), 0, maxCounters);
  const bool fillAcross = question.c != "down";
  tenframes->SetUp(std::max(targetCounters, startingCounters), fillAcross);
  for (int i = 0; i < startingCounters; ++i) tenframes->AddCopyToNextSlot(*counterSource);

  tenframes->EnableDragFromPile(*counterSource);
  tenframes->onLanded = {this, [this](const Ref<SceneObject>& counter, int slot) { ChangeColor(*counter, slot); }};
  tenframes->onCountChanged = {this, [this] { OnCountChanged(); }};
  tenframes->onCountChanged.Call();
}

// Done is disabled until the child changes the number of counters, unless it was right from the start.
void QSTenFrame::OnCountChanged() {
  const int count = tenframes->Count();
  const bool hasChanged = count != startingCounters;
  const bool wasRightAtStart = startingCounters == targetCounters;
  ChangeColor(*counterSource, count);  // the pile shows the colour of the next counter
  doneButton->SetInteractable(hasChanged || wasRightAtStart);
}

// The colour depends on the slot: red if the slot was filled at the start, otherwise yellow.
void QSTenFrame::ChangeColor(SceneObject& counter, int slot) {
  const bool isStartingSlot = slot < startingCounters;
  counter.Get<Graphic>()->SetColor(isStartingSlot ? redBorder : yellowBorder);
  counter.GetInDirectChild<Graphic>()->SetColor(isStartingSlot ? BrandColor::Red : BrandColor::Yellow);
}

// If a counting question follows, only the child's answer to that is marked. So with a wrong number of counters, Done
// does nothing, and the child can carry on.
void QSTenFrame::DoneButtonPressed() {
  const bool isReached = tenframes->Count() == targetCounters;
  const bool asksCountingQuestion = questionData.d != "skipmc";
  if (!asksCountingQuestion) SubmitAndShakeIfWrong(*this, isReached, *tenframes->object);
  else if (isReached) StartCountingQuestion();
}

void QSTenFrame::StartCountingQuestion() {
  doneButton->object->SetActive(false);
  const QTemplate::SecondPart prompt = CountingPrompt();
  ExerciseManager()->SetQuestionText(prompt.text);
  ExerciseManager()->SetAudioToRead(prompt.audioKey);
  ShowAnswers();

  // The frames shrink to make room for the answers.
  Tweens::FadeTo(*pile, 0, 0.5f);
  DOLocalTranslate(*counterStage->object, {120, 90}, 0.5f);
  Tweens::ScaleTo(*counterStage->object, 0.6f, 0.5f);
  counterStage->catchesTouches = false;
}

void QSTenFrame::ShowAnswers() {
  const std::vector<std::string> answers = counting::NumberAnswers(targetCounters, tenframes->MaxCounters());
  mcStage->object->SetActive(true);
  mcStage->Fill(answers, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});

  // An answer appears where Done was, and a double tap on Done mustn't choose it.
  Input::IgnorePressesFor(0.5);
  counting::FadeIn(*mcStage, 1);
}

// Returns the question's second prompt, or a general one.
QTemplate::SecondPart QSTenFrame::CountingPrompt() const {
  const bool hasSecondPrompt = questionData.question.contains('|');
  if (hasSecondPrompt) return QTemplate::ReadSecondPart(questionData);
  return {Terms::questionTenframe(), "tenframe_questionB_" + QTemplate::SpeechLocale()};
}
