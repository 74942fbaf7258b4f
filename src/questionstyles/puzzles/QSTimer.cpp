#include "questionstyles/puzzles/QSTimer.h"

#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/Entries.h"
#include "questionstyles/parts/TileColour.h"

QUESTION_STYLE(QSTimer, {"timer", ProductTheme})

namespace curtain {

// Loads the items into the row's children and hides the remaining ones, so that the others share the row's width.
static void LoadItems(SceneObject& row, const std::string& items) {
  LoadContent(row, items, /*hasChildren=*/true);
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
  constexpr int secondsIfUnreadable = 4, viewsIfUnreadable = 2;
  const std::string& content = question.a;
  const std::string& secondsOfEachView = question.c;
  const std::string& viewsAfterFirst = question.d;

  FillOptions(question);
  asked = QTemplate::ReadSecondPart(question);
  for (const std::string& seconds : SplitList(secondsOfEachView, "|")) {
    viewTimes.push_back(ParseInt(seconds, secondsIfUnreadable));
  }
  maxViews = std::max(0, ParseInt(viewsAfterFirst, viewsIfUnreadable));

  const bool hasSeveralItems = content.contains(',');
  singleItem->SetActive(!hasSeveralItems);
  itemRow->SetActive(hasSeveralItems);
  if (hasSeveralItems) curtain::LoadItems(*itemRow, content);
  else LoadContent(*singleItem, content);

  ExerciseManager()->SetQuestionText(Terms::labelPeekBehindTheCurtain());
  ExerciseManager()->SetAudioToRead("timer_questionA_" + QTemplate::SpeechLocale());
}

void QSTimer::FillOptions(const Question& question) {
  constexpr size_t tileCount = 4;
  const std::string& optionList = question.b;
  std::vector<std::string> options = SplitList(optionList, "|");
  if (options.empty()) throw std::invalid_argument("there is no answer to choose");
  if (options.size() != tileCount) Log::Warning("Question {} has {} options, not four", question.id, options.size());
  options.resize(std::min(options.size(), tileCount));
  correctOption = options.front();
  Shuffle(options);

  const Color colour = ChooseTileColour(optionList);
  const bool hasWideOptions = optionList.contains(',');
  for (size_t i = 0; i < options.size(); ++i) {
    const std::string& option = options[i];
    const bool hasSeveralItems = option.contains(',');
    const Ref<SceneObject> tile = (hasSeveralItems ? wideOptions : squareOptions)->Child(i);
    tile->SetActive(true);
    if (hasWideOptions) tile->SetPosition(wideOptions->Child(i)->Position());  // leaves room for the wide tiles
    curtain::LoadItems(*tile->Find("face/items"), option);
    tile->Get<AnswerBox>()->ring->SetColor(colour);
    tile->Get<Button>()->onClick.Add(this, [this, tile, option] { Choose(*tile, option); });
  }
}

// --- One view

void QSTimer::RevealButtonClicked() {
  if (!IsInteractionEnabled()) return;
  ++viewIndex;
  HideQuestion();
  OpenCurtain();
  RunStopwatch();
}

void QSTimer::HideQuestion() {
  revealButton->object->SetActive(false);
  contentIndicator->SetActive(false);
  mcStage->object->SetActive(false);

  ExerciseManager()->SetQuestionText("");
  const Ref<SceneObject> speaker = ExerciseManager()->questionSpeaker->object;
  hasSpeaker = speaker->IsActive();  // if so, it comes back with the question
  speaker->SetActive(false);
}

void QSTimer::OpenCurtain() {
  Tweens::StopTweensOf(*curtainPole);
  Tweens::StopTweensOf(*curtainsMain);
  curtainPole->SetOpacity(1);
  curtainsMain->SetScale(1);
  auto hidePole = [this] { Tweens::FadeTo(*curtainPole, 0, 0.5f); };
  Tweens::ScaleTo(*curtainsMain, Vec2(1, 0), 1).Then(this, hidePole);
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

// If only the last view has no time of its own, it's as long as the one before. If more times are missing, every view
// is as long as the first.
int QSTimer::ViewSeconds() const {
  if (viewTimes.empty()) return DefaultViewTime;
  const int timesAfterFirst = int(viewTimes.size()) - 1;
  const int missingTimes = maxViews - timesAfterFirst;
  if (missingTimes > 1) return viewTimes.front();
  return GetSafeIndex(viewTimes, std::min(viewIndex, maxViews));  // the placement test allows more views
}

void QSTimer::AskQuestion() {
  Input::IgnorePressesFor(0.4);  // the answers appear where the child may still be tapping to count things
  const bool isLastView = viewIndex >= maxViews;
  if (isLastView && !InAssessment()) rewindButton->SetPressable(false);
  peekAgainLabel->SetText(GetTriesLeft());

  ExerciseManager()->SetQuestionText(asked.text);
  ExerciseManager()->questionSpeaker->object->SetActive(hasSpeaker);
  ExerciseManager()->SetAudioToRead(asked.audioKey);
  stopwatchStage->object->SetActive(false);
  curtain::FadeIn(*mcStage);
}

std::string QSTimer::GetTriesLeft() {
  const std::string label = Terms::labelPeekAgain();
  if (InAssessment()) return label;
  const int triesLeft = maxViews - viewIndex;
  if (triesLeft == 1) return label + "\n(" + Terms::labelOneTryLeft() + ")";
  if (triesLeft == 2) return label + "\n(" + Terms::labelTwoTriesLeft() + ")";
  return label;  // there are no texts for other numbers
}

// In the placement test, the child may look as often as they like, but after too many views, the answer counts as
// wrong.
void QSTimer::Choose(SceneObject& tile, const std::string& option) {
  const bool hasLookedTooOften = InAssessment() && viewIndex > maxViews;
  const bool isRightOption = option == correctOption;
  MarkAnswer(isRightOption && !hasLookedTooOften);
  if (ShouldShowMistake()) tile.Get<AnswerBox>()->ShowMistake();
}
