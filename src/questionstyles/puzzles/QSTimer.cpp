#include "questionstyles/puzzles/QSTimer.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSTimer, {"timer", ProductTheme})

namespace curtain {

// Loads the items into the row's children and hides the remaining ones, so that the others share the row's width.
static void LoadItems(SceneObject& row, const std::string& items) {
  LoadContent(row, items, true);
  for (size_t i = Chars::Split(items, ",").size(); i < row.ChildCount(); ++i) row.Child(i)->SetActive(false);
}

static void FadeIn(Group& stage) {
  Tweens::StopTweensOf(stage);
  stage.object->SetActive(true);
  stage.SetOpacity(0);
  Tweens::FadeTo(stage, 1, 0.5f);
}

}  // namespace curtain

void QSTimer::LoadQuestion(const Question& question) {
  FillOptions(question);
  asked = QTemplate::ReadSecondPart(question);
  for (const std::string& seconds : QTemplate::Entries(question.c)) viewTimes.push_back(ParseInt(seconds, 4));
  maxViews = std::max(0, ParseInt(question.d, 2));

  const bool isContentWide = question.a.contains(',');
  contentArea->Find(isContentWide ? "Single" : "Plural")->SetActive(false);
  if (isContentWide) curtain::LoadItems(*contentArea->Find("Plural"), question.a);
  else LoadContent(*contentArea->Find("Single"), question.a);

  ExerciseManager()->SetQuestionText(Terms::labelPeekBehindTheCurtain());
  ExerciseManager()->SetAudioToRead("timer_questionA_" + QTemplate::SpeechLocale());
}

void QSTimer::FillOptions(const Question& question) {
  constexpr size_t tileCount = 4;
  std::vector<std::string> options = QTemplate::Entries(question.b);
  if (options.empty()) throw std::invalid_argument("there is no answer to choose");
  if (options.size() != tileCount) Log::Warning("Question {} has {} options, not four", question.id, options.size());
  options.resize(std::min(options.size(), tileCount));
  correctOption = options.front();
  Shuffle(options);

  const Color colour = question.b.contains('#') ? BrandColor::SetSaturation(BrandColor::Grey, 0.2f)
                                                : GetRandomIndex(BrandColor::tileColors);
  for (size_t i = 0; i < options.size(); ++i) {
    const std::string& option = options[i];
    const Ref<SceneObject> wideTile = mcStage->object->Find("Rect")->Child(i);
    const Ref<SceneObject> tile = option.contains(',') ? wideTile : mcStage->object->Find("Square")->Child(i);
    tile->SetActive(true);
    if (question.b.contains(',')) tile->SetPosition(wideTile->Position());
    curtain::LoadItems(*tile->Find("face/items"), option);
    tile->Get<AnswerBox>()->ring->SetColor(colour);
    tile->Get<Button>()->onClick.Add(this, [this, tile, option] { Choose(*tile, option); });
  }
}

// --- One view

void QSTimer::RevealButtonClicked() {
  if (!IsInteractionEnabled()) return;
  ++viewIndex;
  revealButton->object->SetActive(false);
  contentIndicator->SetActive(false);
  mcStage->object->SetActive(false);
  ExerciseManager()->SetQuestionText("");
  const Ref<SceneObject> speaker = ExerciseManager()->questionSpeaker->object;
  hasSpeaker = speaker->IsActive();
  speaker->SetActive(false);

  Tweens::StopTweensOf(*curtainPole);
  Tweens::StopTweensOf(*curtainsMain);
  curtainPole->SetOpacity(1);
  curtainsMain->SetScale(1);
  Tweens::ScaleTo(*curtainsMain, Vec2(1, 0), 1).Then(this, [this] { Tweens::FadeTo(*curtainPole, 0, 0.5f); });
  RunStopwatch();
}

Task<void> QSTimer::RunStopwatch() {
  curtain::FadeIn(*stopwatchStage);
  stopwatchFill->SetFill(1);
  stopwatchFill->object->Parent()->SetScale(Vec2(0.44f, 1));
  co_await Tweens::ScaleTo(*stopwatchFill->object->Parent(), 1, 0.5f);
  auto showLeft = [fill = stopwatchFill](float left) { fill->SetFill(left); };
  co_await Tweens::Number(*this, 1, 0, float(std::max(0, ViewSeconds())), showLeft).With(Ease::Linear);
  AskQuestion();
}

int QSTimer::ViewSeconds() const {
  if (viewTimes.empty()) return DefaultViewTime;
  return std::ssize(viewTimes) < maxViews ? viewTimes.front() : GetSafeIndex(viewTimes, std::min(viewIndex, maxViews));
}

void QSTimer::AskQuestion() {
  Input::IgnorePressesFor(0.4);  // the answers appear where the child may still be tapping to count things
  if (viewIndex >= maxViews && !InAssessment()) rewindButton->SetPressable(false);
  peekAgainLabel->SetText(GetTriesLeft());
  ExerciseManager()->SetQuestionText(asked.text);
  ExerciseManager()->questionSpeaker->object->SetActive(hasSpeaker);
  ExerciseManager()->SetAudioToRead(asked.audioKey);
  stopwatchStage->object->SetActive(false);
  curtain::FadeIn(*mcStage);
}

std::string QSTimer::GetTriesLeft() {
  const int left = maxViews - viewIndex;
  if (InAssessment() || (left != 1 && left != 2)) return Terms::labelPeekAgain();
  return Terms::labelPeekAgain() + "\n(" + (left == 1 ? Terms::labelOneTryLeft() : Terms::labelTwoTriesLeft()) + ")";
}

// In the placement test, the child may look as often as they like, but after too many views, the answer counts as
// wrong.
void QSTimer::Choose(SceneObject& tile, const std::string& option) {
  const bool hasLookedTooOften = InAssessment() && viewIndex > maxViews;
  submitStatus = option == correctOption && !hasLookedTooOften ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) tile.Get<AnswerBox>()->ShowMistake();
}
