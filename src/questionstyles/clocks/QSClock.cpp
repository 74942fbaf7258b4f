#include "questionstyles/clocks/QSClock.h"

#include "engine/text/Text.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSClock, {"clock"})

void QSClock::LoadQuestion(const Question& question) {
  target = clocks::Time::Read(question.a);
  current = clocks::Time::Read(question.b);
  const bool isRoman = question.c == "roman";
  if (isRoman) {
    for (size_t i = 0; i < clocks::romanValues.size(); ++i) {
      labels->Child(i)->Get<Text>()->SetText(clocks::romanValues[i]);
    }
  }

  clock->Show(current);
  doneButton->SetInteractable(false);
  ListenToMinuteHand();
}

// If a finger goes down next to the hand and then slides onto it, the finger drags the hand.
void QSClock::ListenToMinuteHand() {
  SceneObject& hand = *clock->minuteHand;
  ListenToPointer(*ground, PointerKind::Down, this, [this](const PointerEvent&) { pressMissedHand = true; });
  ListenToPointer(*ground, PointerKind::Up, this, [this](const PointerEvent&) { pressMissedHand = false; });
  ListenToPointer(hand, PointerKind::Enter, this, [this](const PointerEvent& event) {
    const bool isSlide = pressMissedHand && Input::IsFingerDown();
    pressMissedHand = false;
    if (isSlide) event.TransferGestureTo(clock->minuteHand);
  });
  ListenToPointer(hand, PointerKind::Drag, this,
                  [this](const PointerEvent& event) { TurnMinuteHandTo(event.position); });
  ListenToPointer(hand, PointerKind::EndDrag, this,
                  [this](const PointerEvent&) { doneButton->SetInteractable(IsInteractionEnabled()); });
}

// Returns 1 if the minute hand has passed twelve, -1 if it has gone back past twelve, and otherwise 0. A quick finger,
// or one near the centre, skips some minutes, so this assumes that the hand went the shorter way round.
static int HoursPassed(int oldMinutes, int newMinutes) {
  const int change = newMinutes - oldMinutes;
  if (change < -30) return 1;
  if (change > 30) return -1;
  return 0;
}

// Returns the rotation of a hand that points in this direction, in degrees counter-clockwise from twelve, 0 to 360.
static float RotationTowards(Vec2 direction) {
  const float degrees = std::atan2(direction.x, direction.y) * -180 / std::numbers::pi_v<float>;
  return std::fmod(degrees + 360, 360.f);
}

void QSClock::TurnMinuteHandTo(Vec2 finger) {
  if (!IsInteractionEnabled()) return;
  const float rotation = RotationTowards(finger - clock->minuteHand->Position());
  const int minutesUntilTwelve = int(rotation / 6);
  const int minutes = (60 - minutesUntilTwelve) % 60;
  const int hours = current.hours + HoursPassed(current.minutes, minutes);

  current = {clocks::AbsMod(hours, 12), minutes};
  clock->Show(current);
  clock->minuteHand->SetRotation(rotation);  // the hand moves smoothly, although the time is in whole minutes
}

void QSClock::CheckAnswer() {
  constexpr int minutesOfGrace = 4;
  const bool isCorrect = current.DistanceInMinutes(target) <= minutesOfGrace;
  SubmitAndShakeIfWrong(*this, isCorrect, *doneButton->object);
  if (isCorrect) doneButton->SetInteractable(false);
}
