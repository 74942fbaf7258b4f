#include "questionstyles/wordparts/QSAnaPW.h"

#include <cmath>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"
#include "questionstyles/parts/Letters.h"

static QuestionTheme WheelsTheme(const Question&) { return ProductTheme(Terms::questionAnat()); }
QUESTION_STYLE(QSAnaPW, {"anapw", WheelsTheme}, {"anapwwe", WheelsTheme})

// Returns the background of a wheel and its two faded ends.
static std::vector<Ref<UIRoundedRect>> WheelBackgrounds(const PickerWheel& wheel) {
  return {wheel.pickerWheelBackgroundRR, wheel.object->Find("upperFade")->Get<UIRoundedRect>(),
          wheel.object->Find("lowerFade")->Get<UIRoundedRect>()};
}

static void CreateRoundedCorners(const PickerWheel& wheel, float leftRadius, float rightRadius) {
  for (const Ref<UIRoundedRect>& shape : WheelBackgrounds(wheel)) {
    shape->SetCornerRadii({rightRadius, leftRadius, leftRadius, rightRadius});  // counter-clockwise from the top right
  }
}

void QSAnaPW::LoadQuestion(const Question& question) {
  if (Chars::IsBlank(question.question)) throw std::invalid_argument("there is no word");
  std::vector<std::string> letters = SplitIntoLetters(question.question);
  AddWheels(letters);

  const bool hasExtraLetters = question.StyleCode() != "anapw";
  if (hasExtraLetters) AddRandomLetters(letters);
  Shuffle(letters);
  for (const Wheel& wheel : pickerWheels) {
    wheel.picker->InitialisePickerWheel(letters);
    wheel.picker->onSelectionCallback.Add(this, [this](const Ref<PickerWheel>&) { doneButton->SetInteractable(true); });
  }
  doneButton->SetInteractable(IsCorrect());  // disabled until a wheel is turned, unless the word is right already
}

// Adds one wheel for each letter of the word. They look like a single panel with rounded corners.
void QSAnaPW::AddWheels(const std::vector<std::string>& word) {
  constexpr int maxLengthAtFullSize = 9;
  constexpr float gap = 5, margins = 70, radius = 22;
  const int count = int(word.size());
  const float spacing = initialPickerWheel->object->Width() + gap;

  for (int i = 0; i < count; ++i) {
    const bool isFirst = i == 0;
    const bool isLast = i == count - 1;
    const Ref<PickerWheel> wheel = isFirst ? initialPickerWheel : Duplicate(initialPickerWheel);
    wheel->object->name = "pickerWheel" + std::to_string(i);
    TranslateLocally(*wheel->object, spacing * float(i));
    CreateRoundedCorners(*wheel, isFirst ? radius : 0, isLast ? radius : 0);
    pickerWheels.push_back({wheel, word[i]});
  }

  const int extraLength = std::max(0, count - maxLengthAtFullSize);
  pickerWheelBackground->SetWidth(float(count) * spacing + margins);
  pickerWheelBackground->SetScale(std::pow(0.92f, float(extraLength)));
}

// A wheel that is still spinning counts as turned, too.
void QSAnaPW::Update() {
  for (const Wheel& wheel : pickerWheels) {
    const bool isSpinning = wheel.picker->pickerWheelScrollView->Velocity() != Vec2();
    if (isSpinning) doneButton->SetInteractable(true);
  }
}

bool QSAnaPW::IsCorrect() const {
  return std::ranges::all_of(pickerWheels, [](const Wheel& wheel) {
    return wheel.picker->currentlySelectedItemText->GetText() == wheel.letter;
  });
}

void QSAnaPW::DoneButtonPressed() {
  for (const Wheel& wheel : pickerWheels) wheel.picker->FinishScrolling();
  if (IsCorrect()) {
    CorrectAnimation();
    return;
  }
  MarkAnswer(false);
  if (!InAssessment()) answerBox->ShowMistake();
}

Routine QSAnaPW::CorrectAnimation() {
  doneButton->SetInteractable(false);
  pickerWheelBackground->Get<Group>()->catchesTouches = false;
  for (const Wheel& wheel : pickerWheels) {
    Bounce(wheel.picker);
    co_await Seconds(0.5);
  }
  MarkAnswer(true);
}

// Moves the letter up and down, and then paints the wheel yellow.
void QSAnaPW::Bounce(const Ref<PickerWheel>& wheel) {
  constexpr float height = 50;
  SceneObject& content = *wheel->pickerWheelContent;
  const float restY = -wheel->currentlySelectedItem->LocalPosition().y;
  wheel->pickerWheelScrollView->SetEnabled(false);
  Tweens::StopTweensOf(content);
  auto paintYellow = [wheel] {
    for (const Ref<UIRoundedRect>& shape : WheelBackgrounds(*wheel)) shape->SetColor(BrandColor::Yellow);
  };

  TweenSequence(this)
      .Append(Tweens::MoveAnchoredYTo(content, restY + height, 0.1f))
      .Append(Tweens::MoveAnchoredYTo(content, restY - height, 0.2f))
      .Append(Tweens::MoveAnchoredYTo(content, restY, 0.2f))
      .Call(this, paintYellow);
}
