#include "questionstyles/parts/AnswerBox.h"

#include <cmath>
#include <numbers>

#include "core/colours/Palette.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"

COMPONENT(AnswerBox)

bool ShakeIfStill(SceneObject& object) {
  constexpr float distance = 16, swings = 3, seconds = 0.3f;
  if (Tweens::IsTweening(object)) return false;
  auto shake = [box = Ref<SceneObject>(&object), restPosition = object.AnchoredPosition()](float swing) {
    const float offset = distance * std::sin(swing * 2 * std::numbers::pi_v<float>);
    box->SetAnchoredPosition(restPosition + Vec2(offset, 0));
  };
  Tweens::Number(object, 0, swings, seconds, shake).With(Ease::Linear);
  return true;
}

void SubmitAndShakeIfWrong(QuestionStyle& style, bool isCorrect, SceneObject& objectToShake) {
  style.MarkAnswer(isCorrect);
  if (!isCorrect && !style.InAssessment()) ShakeIfStill(objectToShake);
}

void AnswerBox::ShowMistake() {
  const bool hasStarted = ShakeIfStill(*object);
  if (!hasStarted) return;  // the previous mistake is still being shown
  const Color normalColour = ring->GetColor();
  ring->SetColor(Palette::error);
  After(0.6, this, [this, normalColour] {
    const bool isStillRed = ring->GetColor() == Palette::error;  // the style may have changed the colour
    if (isStillRed) ring->SetColor(normalColour);
  });
}
