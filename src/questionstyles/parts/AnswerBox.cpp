#include "questionstyles/parts/AnswerBox.h"

#include <cmath>
#include <numbers>

#include "core/colours/Palette.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"

COMPONENT(AnswerBox)

// Returns false if the object is already moving.
static bool ShakeIfStill(SceneObject& object) {
  if (Tweens::IsTweening(object)) return false;
  auto shake = [box = Ref<SceneObject>(&object), place = object.AnchoredPosition()](float times) {
    float swing = 16 * std::sin(times * 2 * std::numbers::pi_v<float>);
    box->SetAnchoredPosition(place + Vec2(swing, 0));
  };
  Tweens::Number(object, 0, 3, 0.3f, shake).With(Ease::Linear);
  return true;
}

void SubmitAndShakeIfWrong(QuestionStyle& style, bool isCorrect, SceneObject& objectToShake) {
  style.SetSubmitStatus(isCorrect ? 1 : -1);
  if (!isCorrect && !style.InAssessment()) ShakeIfStill(objectToShake);
}

void AnswerBox::ShowMistake() {
  if (!ShakeIfStill(*object)) return;
  Color before = ring->GetColor();
  ring->SetColor(Palette::error);
  After(0.6, this, [this, before] {
    if (ring->GetColor() == Palette::error) ring->SetColor(before);
  });
}
