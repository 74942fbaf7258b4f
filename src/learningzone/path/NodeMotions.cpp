#include "learningzone/path/NodeMotions.h"

#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "engine/values/Random.h"

COMPONENT(LZDashedLine)
COMPONENT(Pulse)
COMPONENT(Breath)

// --- LZDashedLine

void LZDashedLine::Start() {
  if (!gradient) gradient = object->Get<Gradient>();
  if (gradient) Shimmer();
}

Routine LZDashedLine::Shimmer() {
  gradient->SetColors({1, 1, 1, 1}, {1, 1, 1, 0});
  float offset = -1;
  float direction = 1;
  while (gradient->IsEnabled()) {
    gradient->SetOffset(offset);
    co_await NextFrame();
    offset += direction * float(Clock::DeltaTime()) * fadeSpeed;
    // Uses the sign, because after a long frame, the offset may be so far beyond the end that one step back isn't
    // enough.
    const bool isAtEnd = std::abs(offset) >= 1;
    if (isAtEnd) direction = offset > 0 ? -1 : 1;
  }
}

// --- Pulse

Routine Pulse::Begin() {
  co_await NextFrame();
  TweenSequence sequence(object.Get());
  sequence.Append(Tweens::ScaleTo(*object, MaxScale, FadeTime).With(Ease::InSine));
  sequence.Append(Tweens::ScaleTo(*object, MinScale, FadeTime).With(Ease::OutSine));
  sequence.Loop(-1);
  mySequence = sequence;
}

void Pulse::EndAnimation() {
  mySequence.Stop();
  SetEnabled(false);
}

// --- Breath

void Breath::Update() {
  if (!doesRotate) return;
  object->SetRotation(object->Rotation() + float(Clock::DeltaTime()) * float(direction * rotationSpeed));
}

Routine Breath::Begin() {
  rotationSpeed = Random::Whole(2, 9);
  direction = Random::Fraction() < 0.5 ? -1 : 1;
  co_await Seconds(3 + Random::Fraction() * 7);
  Tweens::ScaleTo(*object, 1.3f, 3).With(Ease::Linear).Loop(-1, true);

  const Ref<Text> text = object->GetInSubtree<Text>();
  if (!text) co_return;
  const Color paleBlue(0.9137255f, 1, 1, 0.6f);
  auto getColor = [text] { return text->GetColor(); };
  auto setColor = [text](Color color) { text->SetColor(color); };
  Tweens::ValueTo<Color>(*text, getColor, setColor, paleBlue, 3).With(Ease::Linear).Loop(-1, true);
}
