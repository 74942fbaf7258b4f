#include "questionstyles/wordparts/QSAnaPW.h"

#include <cmath>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"

static QuestionTheme WheelsTheme(const Question&) { return ProductTheme(Terms::questionAnat()); }
QUESTION_STYLE(QSAnaPW, {"anapw", WheelsTheme}, {"anapwwe", WheelsTheme})

// Returns the background of a wheel and its two faded ends.
static std::vector<Ref<UIRoundedRect>> WheelBackgrounds(const PickerWheel& wheel) {
  return {wheel.pickerWheelBackgroundRR, wheel.object->Find("upperFade")->Get<UIRoundedRect>(),
          wheel.object->Find("lowerFade")->Get<UIRoundedRect>()};
}

static void CreateRoundedCorners(const PickerWheel& wheel, float leftRadius, float rightRadius) {
  for (const Ref<UIRoundedRect>& shape : WheelBackgrounds(wheel))
    shape->SetCornerRadii({rightRadius, leftRadius, leftRadius, rightRadius});
}

void QSAnaPW::LoadQuestion(const Question& question) {
  constexpr int extraLetters = 3, maxLengthAtFullSize = 9;
  constexpr float gap = 5, margins = 70, radius = 22;
  if (Chars::IsBlank(question.question)) throw std::invalid_argument("there is no word");

  const float step = initialPickerWheel->object->Width() + gap;
  std::vector<std::string> pickerWheelOptions;
  for (char32_t code : Chars::ToCodePoints(question.question)) {
    const size_t place = pickerWheels.size();
    Ref<PickerWheel> wheel = place == 0 ? initialPickerWheel : Duplicate(initialPickerWheel);
    wheel->object->name = "pickerWheel" + std::to_string(place);
    TranslateLocally(*wheel->object, step * float(place));
    pickerWheels.push_back({wheel, pickerWheelOptions.emplace_back(Chars::FromCodePoint(code))});
  }
  const int count = int(pickerWheels.size());
  for (int i = 0; i < count; ++i)
    CreateRoundedCorners(*pickerWheels[i].wheel, i == 0 ? radius : 0, i == count - 1 ? radius : 0);
  pickerWheelBackground->SetWidth(float(count) * step + margins);
  pickerWheelBackground->SetScale(std::pow(0.92f, float(std::max(0, count - maxLengthAtFullSize))));

  if (question.StyleCode() != "anapw")
    for (int i = 0; i < extraLetters; ++i) pickerWheelOptions.emplace_back(1, char('a' + Random::Whole(0, 26)));
  Shuffle(pickerWheelOptions);
  for (const Wheel& one : pickerWheels) {
    one.wheel->InitialisePickerWheel(pickerWheelOptions);
    one.wheel->onSelectionCallback.Add(this, [this](const Ref<PickerWheel>&) { doneButton->SetInteractable(true); });
  }
  doneButton->SetInteractable(IsCorrect());  // disabled until a wheel is turned, unless the word is right already
}

// A wheel that is still spinning counts as turned, too.
void QSAnaPW::Update() {
  for (const Wheel& one : pickerWheels)
    if (one.wheel->pickerWheelScrollView->Velocity() != Vec2()) doneButton->SetInteractable(true);
}

bool QSAnaPW::IsCorrect() const {
  return Every(pickerWheels,
               [](const Wheel& one, int) { return one.wheel->currentlySelectedItemText->GetText() == one.letter; });
}

void QSAnaPW::DoneButtonPressed() {
  for (const Wheel& one : pickerWheels) one.wheel->FinishScrolling();
  if (IsCorrect()) {
    CorrectAnimation();
    return;
  }
  submitStatus = -1;
  if (!InAssessment()) answerBox->ShowMistake();
}

Routine QSAnaPW::CorrectAnimation() {
  doneButton->SetInteractable(false);
  pickerWheelBackground->Get<Group>()->catchesTouches = false;
  for (const Wheel& one : pickerWheels) {
    Bounce(one.wheel);
    co_await Seconds(0.5);
  }
  submitStatus = 1;
}

void QSAnaPW::Bounce(const Ref<PickerWheel>& wheel) {
  constexpr float height = 50;
  SceneObject& content = *wheel->pickerWheelContent;
  const float rest = -wheel->currentlySelectedItem->LocalPosition().y;
  wheel->pickerWheelScrollView->SetEnabled(false);
  Tweens::StopTweensOf(content);
  TweenSequence(this)
      .Append(Tweens::MoveAnchoredYTo(content, rest + height, 0.1f))
      .Append(Tweens::MoveAnchoredYTo(content, rest - height, 0.2f))
      .Append(Tweens::MoveAnchoredYTo(content, rest, 0.2f))
      .Call(this, [wheel] {
        for (const Ref<UIRoundedRect>& shape : WheelBackgrounds(*wheel)) shape->SetColor(BrandColor::Yellow);
      });
}
