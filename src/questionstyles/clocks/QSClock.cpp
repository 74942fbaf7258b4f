#include "questionstyles/clocks/QSClock.h"

#include "engine/text/Text.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSClock, {"clock"})

void QSClock::LoadQuestion(const Question& question) {
  target = clocks::Time::Read(question.a);
  current = clocks::Time::Read(question.b);
  if (question.c == "roman")
    for (size_t i = 0; i < clocks::romanValues.size(); ++i)
      labels->Child(i)->Get<Text>()->SetText(clocks::romanValues[i]);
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
    if (std::exchange(pressMissedHand, false) && Input::IsFingerDown()) event.TransferGestureTo(clock->minuteHand);
  });
  ListenToPointer(hand, PointerKind::Drag, this,
                  [this](const PointerEvent& event) { TurnMinuteHandTo(event.position); });
  ListenToPointer(hand, PointerKind::EndDrag, this,
                  [this](const PointerEvent&) { doneButton->SetInteractable(IsInteractionEnabled()); });
}

void QSClock::TurnMinuteHandTo(Vec2 finger) {
  if (!IsInteractionEnabled()) return;
  const Vec2 way = finger - clock->minuteHand->Position();
  const float rotation = std::fmod(std::atan2(way.x, way.y) * -180 / std::numbers::pi_v<float> + 360, 360.f);
  const int minutes = (60 - int(rotation / 6)) % 60;
  const int carry = current.minutes >= 51 && minutes <= 9 ? 1 : minutes >= 51 && current.minutes <= 9 ? -1 : 0;
  current = {clocks::AbsMod(current.hours + carry, 12), minutes};
  clock->Show(current);
  clock->minuteHand->SetRotation(rotation);  // the hand moves smoothly, although the time is in whole minutes
}

void QSClock::CheckAnswer() {
  constexpr int minutesOfGrace = 4;
  SubmitAndShakeIfWrong(*this, current.DistanceInMinutes(target) <= minutesOfGrace, *doneButton->object);
  if (submitStatus == 1) doneButton->SetInteractable(false);
}
