#include "questionstyles/counting/QSHiddenCounter.h"

#include <stdexcept>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/counting/TileColours.h"

QUESTION_STYLE(QSHiddenCounter, {"hiddencounter"})

namespace hiddencounter {
constexpr float sliderTranslateDistance = 140, sliderPadding = 20;
constexpr Vec2 counterSpacing(188, 173);
constexpr int maxOutside = 6;  // a seventh counter would end up under the cover
}  // namespace hiddencounter

void QSHiddenCounter::LoadQuestion(const Question& question) {
  for (const std::string& part : Chars::Split(question.question, "|")) questionParts.push_back(Chars::Trim(part));
  if (questionParts.empty()) questionParts.emplace_back();
  questionId = question.id;
  numCounters = std::clamp(ParseInt(question.b, 10), 0, 10);
  numLeft = std::clamp(ParseInt(question.a), 0, numCounters);
  viewsLeft = std::max(ParseInt(question.d, 2), 0);
  if (numCounters - numLeft > hiddencounter::maxOutside) throw std::invalid_argument("too many counters slide out");

  FillAnswers();
  for (const Ref<SceneObject>& counter : counterLayoutGroup->object->Children())
    counter->SetActive(counter->SiblingIndex() < numCounters);
  LayoutNow(*object);
  counterLayoutGroup->SetEnabled(false);
  ListenToTab();
}

void QSHiddenCounter::FillAnswers() {
  std::vector<int> values = {numLeft};
  std::vector<std::string> answers;
  for (int value : QTemplate::PopulateValues(values, 4, 0, 10)) answers.push_back(std::to_string(value));
  mcStage->Fill(answers, {this, [this](bool isCorrect) { submitStatus = isCorrect ? 1 : -1; }});
  counting::PaintInTileColours(*mcStage);
  mcStage->object->GetOrAdd<Group>()->SetOpacity(0);
  mcStage->object->SetActive(false);
}

// --- The tab

float QSHiddenCounter::MaxTabX() const { return cover->object->Width() - hiddencounter::sliderPadding; }

void QSHiddenCounter::ListenToTab() {
  auto across = [this](Vec2 finger) { return sliderTab->Parent()->CanvasToLocal(finger).x; };
  ListenToPointer(*sliderTab, PointerKind::Click, this, [this](const PointerEvent&) {
    if (sliderEnabled) shifted ? HideMultipleChoice() : ShowMultipleChoice();
  });
  ListenToPointer(*sliderTab, PointerKind::BeginDrag, this, [this, across](const PointerEvent& event) {
    if (sliderEnabled && !shifted) dragOffset = sliderTab->LocalPosition().x - across(event.pressPosition);
  });
  ListenToPointer(*sliderTab, PointerKind::Drag, this, [this, across](const PointerEvent& event) {
    if (dragOffset) SetTabX(std::clamp(across(event.position) + *dragOffset, 0.f, MaxTabX()));
  });
  ListenToPointer(*sliderTab, PointerKind::EndDrag, this, [this](const PointerEvent&) {
    if (std::exchange(dragOffset, {}) && MaxTabX() - sliderTab->LocalPosition().x < 40) ShowMultipleChoice();
  });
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

void QSHiddenCounter::ShowMultipleChoice() {
  sliderEnabled = false;
  shifted = true;
  mcStage->object->SetActive(true);
  Tweens::FadeTo(*mcStage->object->Get<Group>(), 1, 1);
  if (viewsLeft > 0) Tweens::RotateTo(*sliderArrow->object, 0, 0.5f);
  else Tweens::ColorTo(*sliderArrow, BrandColor::SetSaturation(BrandColor::Grey, 0.8f), 1);
  PositionCounters(true);
  SlideTabTo(MaxTabX());
  DOLocalTranslateX(*sliderGroup, -hiddencounter::sliderTranslateDistance, 1).Then(this, [this] {
    Ask(questionParts.back(), "_questionB");
    sliderEnabled = viewsLeft-- > 0;
    if (!sliderEnabled) Tweens::FadeTo(*padlock, 1, 1);
  });
}

void QSHiddenCounter::HideMultipleChoice() {
  sliderEnabled = shifted = false;
  PositionCounters(false);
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
  constexpr Vec2 steps[] = {{0, 0}, {-2, -1}, {-4, 1}};
  for (int i = 0; i < numCounters - numLeft; ++i) {
    const Vec2 way = Vec2(cover->object->Width(), 0) + steps[i / 2] * hiddencounter::counterSpacing;
    DOLocalTranslate(*counterLayoutGroup->object->Child(i), outsideBox ? way : -way, 0.8f);
  }
}
