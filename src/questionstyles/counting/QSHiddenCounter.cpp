#include "questionstyles/counting/QSHiddenCounter.h"

#include <stdexcept>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"
#include "questionstyles/counting/AnswerOptions.h"

QUESTION_STYLE(QSHiddenCounter, {"hiddencounter"})

namespace hiddencounter {
constexpr float sliderTranslateDistance = 140, sliderPadding = 20;
constexpr Vec2 counterSpacing(188, 173);
constexpr int maxCounters = 10;
constexpr int maxOutside = 6;  // outside the box, there's no place for a seventh counter
}  // namespace hiddencounter

void QSHiddenCounter::LoadQuestion(const Question& question) {
  using hiddencounter::maxCounters;
  constexpr int fallbackViews = 2;
  for (const std::string& prompt : Chars::Split(question.question, "|")) questionParts.push_back(Chars::Trim(prompt));
  if (questionParts.empty()) questionParts.emplace_back();

  questionId = question.id;
  numCounters = std::clamp(ParseInt(question.b, maxCounters), 0, maxCounters);
  numLeft = std::clamp(ParseInt(question.a), 0, numCounters);
  viewsLeft = std::max(ParseInt(question.d, fallbackViews), 0);
  const int slidingCounters = numCounters - numLeft;
  if (slidingCounters > hiddencounter::maxOutside) throw std::invalid_argument("too many counters slide out");

  FillAnswers();
  for (const Ref<SceneObject>& counter : counterLayoutGroup->object->Children()) {
    counter->SetActive(counter->SiblingIndex() < numCounters);
  }
  LayoutNow(*object);
  counterLayoutGroup->SetEnabled(false);  // otherwise, the layout would undo the counters' moves
  ListenToTab();
}

void QSHiddenCounter::FillAnswers() {
  const std::vector<std::string> answers = counting::NumberAnswers(numLeft, hiddencounter::maxCounters);
  mcStage->Fill(answers, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
  counting::PaintInTileColours(*mcStage);
  mcStage->object->GetOrAdd<Group>()->SetOpacity(0);
  mcStage->object->SetActive(false);
}

// --- The tab

float QSHiddenCounter::MaxTabX() const { return cover->object->Width() - hiddencounter::sliderPadding; }

void QSHiddenCounter::ListenToTab() {
  auto xOnTrack = [this](Vec2 finger) { return sliderTab->Parent()->CanvasToLocal(finger).x; };
  ListenToPointer(*sliderTab, PointerKind::Click, this, [this](const PointerEvent&) { TapTab(); });
  ListenToPointer(*sliderTab, PointerKind::BeginDrag, this, [this, xOnTrack](const PointerEvent& event) {
    if (sliderEnabled && !shifted) dragOffset = sliderTab->LocalPosition().x - xOnTrack(event.pressPosition);
  });
  ListenToPointer(*sliderTab, PointerKind::Drag, this, [this, xOnTrack](const PointerEvent& event) {
    if (dragOffset) SetTabX(std::clamp(xOnTrack(event.position) + *dragOffset, 0.f, MaxTabX()));
  });
  ListenToPointer(*sliderTab, PointerKind::EndDrag, this, [this](const PointerEvent&) { ReleaseTab(); });
}

void QSHiddenCounter::TapTab() {
  if (!sliderEnabled) return;
  const bool isBoxClosed = shifted;
  if (isBoxClosed) HideMultipleChoice();
  else ShowMultipleChoice();
}

// If the box is nearly closed, closes it.
void QSHiddenCounter::ReleaseTab() {
  constexpr float closeEnough = 40;
  const bool wasDragged = dragOffset.has_value();
  dragOffset = {};
  const bool isNearlyClosed = MaxTabX() - sliderTab->LocalPosition().x < closeEnough;
  if (wasDragged && isNearlyClosed) ShowMultipleChoice();
}

void QSHiddenCounter::SetTabX(float x) {
  sliderTab->SetLocalPosition({x, sliderTab->LocalPosition().y});
  cover->SetFill(x / MaxTabX());
}

Tween QSHiddenCounter::SlideTabTo(float x) {
  return Tweens::Number(*this, sliderTab->LocalPosition().x, x, 0.5f, [this](float now) { SetTabX(now); });
}

// --- Closing and opening

void QSHiddenCounter::Ask(const std::string& prompt, const std::string& clipSuffix) {
  ExerciseManager()->SetQuestionText(prompt);
  ExerciseManager()->SetAudioToRead(std::to_string(questionId) + clipSuffix);
}

// Closes the box. Some counters slide out, and the child chooses how many are left inside.
void QSHiddenCounter::ShowMultipleChoice() {
  sliderEnabled = false;
  shifted = true;
  mcStage->object->SetActive(true);
  Tweens::FadeTo(*mcStage->object->Get<Group>(), 1, 1);
  const bool canOpenAgain = viewsLeft > 0;
  --viewsLeft;
  if (canOpenAgain) Tweens::RotateTo(*sliderArrow->object, 0, 0.5f);
  else Tweens::ColorTo(*sliderArrow, BrandColor::SetSaturation(BrandColor::Grey, 0.8f), 1);

  PositionCounters(/*outsideBox=*/true);
  SlideTabTo(MaxTabX());
  DOLocalTranslateX(*sliderGroup, -hiddencounter::sliderTranslateDistance, 1).Then(this, [this, canOpenAgain] {
    Ask(questionParts.back(), "_questionB");
    sliderEnabled = canOpenAgain;
    if (!canOpenAgain) Tweens::FadeTo(*padlock, 1, 1);
  });
}

// Opens the box again.
void QSHiddenCounter::HideMultipleChoice() {
  sliderEnabled = false;
  shifted = false;
  PositionCounters(/*outsideBox=*/false);
  Tweens::RotateTo(*sliderArrow->object, 180, 0.5f);
  Tweens::FadeTo(*mcStage->object->Get<Group>(), 0, 0.5f).Then(this, [this] {
    mcStage->object->SetActive(false);
    Ask(questionParts.front(), "_questionA");
    DOLocalTranslateX(*sliderGroup, hiddencounter::sliderTranslateDistance, 0.5f);
    SlideTabTo(0).Then(this, [this] { sliderEnabled = true; });
  });
}

// The counters slide out in pairs, and form a block of two by three.
void QSHiddenCounter::PositionCounters(bool outsideBox) {
  constexpr Vec2 pairOffsets[] = {{0, 0}, {-2, -1}, {-4, 1}};  // added to the first pair's move, in columns and rows
  const Vec2 boxWidth(cover->object->Width(), 0);
  const int slidingCounters = numCounters - numLeft;
  for (int i = 0; i < slidingCounters; ++i) {
    const Vec2 wayOut = boxWidth + pairOffsets[i / 2] * hiddencounter::counterSpacing;
    DOLocalTranslate(*counterLayoutGroup->object->Child(i), outsideBox ? wayOut : -wayOut, 0.8f);
  }
}
