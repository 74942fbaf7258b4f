#include "rewards/TargetGaugeNeedle.h"

#include <algorithm>
#include <cmath>

#include "engine/tweens/Tween.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(TargetGaugeNeedle)

static constexpr float empty = 170, full = -170;  // at 180, both ends would meet
static constexpr int maxStars = 1400;             // the dial ends here

// The scale is linear up to the target, and logarithmic beyond it.
static float NeedleAngle(int stars, int target) {
  if (stars <= 0) return empty;
  if (stars <= target) return std::min(empty, 180 - float(stars) / float(target) * 180);
  if (stars >= maxStars) return full;
  return std::min(empty, float(-150 * std::log(stars - target + 1.0) / std::log(maxStars + 1.0 - target)));
}

Task<float> TargetGaugeNeedle::CalculateNeedleAngle(int starsToRepresent) {
  int target = co_await CurrentStateManager::GetTargetStars();
  co_return NeedleAngle(starsToRepresent, target);
}

Task<void> TargetGaugeNeedle::PointNeedleToStarValue(int starValue) {
  int order = ++orders;
  float angle = co_await CalculateNeedleAngle(starValue);
  if (order != orders) co_return;
  Tweens::StopTweensOf(*object);
  object->SetRotation(angle);
}

Task<void> TargetGaugeNeedle::RotateNeedleToStarValue(int starValue) {
  int order = ++orders;
  float angle = co_await CalculateNeedleAngle(starValue);
  if (order != orders) co_return;
  Tweens::StopTweensOf(*object);
  Tweens::RotateTo(*object, angle, 0.2f);
}

Task<void> TargetGaugeNeedle::UpdateRotation() {
  int order = ++orders;
  Tweens::StopTweensOf(*object);
  object->SetRotation(0);
  float angle = co_await CalculateNeedleAngle(CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek));
  if (order == orders) SwingTo(angle);
}

void TargetGaugeNeedle::SwingTo(float angle) {
  if (!needleShouldBounce) {
    Tweens::RotateTo(*object, angle, 0.6f).With(Ease::OutQuad).Id("targetGaugeNeedle");
  } else if (angle == full) {
    Tweens::RotateTo(*object, angle, 1.8f).With(Ease::OutBounce);
  } else if (angle >= -90) {
    Tweens::RotateTo(*object, angle, 1.8f).With(Ease::OutElastic);
  } else {
    Tweens::RotateTo(*object, std::min(0.f, angle + 30), 0.2f).Then(this, [this, angle] {
      Tweens::RotateTo(*object, angle, 1.2f).With(Ease::OutElastic);
    });
  }
}
