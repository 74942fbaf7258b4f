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

  constexpr int lastAngle = -150;  // just below `maxStars`, from where the needle jumps to the end
  const double logOfStars = std::log(stars - target + 1.0);
  const double logOfMaxStars = std::log(maxStars + 1.0 - target);
  return float(lastAngle * logOfStars / logOfMaxStars);
}

Task<float> TargetGaugeNeedle::CalculateNeedleAngle(int starsToRepresent) {
  const int target = co_await CurrentStateManager::GetTargetStars();
  co_return NeedleAngle(starsToRepresent, target);
}

Task<std::optional<float>> TargetGaugeNeedle::NewestAngleFor(int stars) {
  const int thisOrder = ++orders;
  const float angle = co_await CalculateNeedleAngle(stars);
  if (thisOrder != orders) co_return std::nullopt;
  co_return angle;
}

Task<void> TargetGaugeNeedle::PointNeedleToStarValue(int starValue) {
  const std::optional<float> angle = co_await NewestAngleFor(starValue);
  if (!angle) co_return;
  Tweens::StopTweensOf(*object);
  object->SetRotation(*angle);
}

Task<void> TargetGaugeNeedle::RotateNeedleToStarValue(int starValue) {
  const std::optional<float> angle = co_await NewestAngleFor(starValue);
  if (!angle) co_return;
  Tweens::StopTweensOf(*object);
  Tweens::RotateTo(*object, *angle, 0.2f);
}

Task<void> TargetGaugeNeedle::UpdateRotation() {
  Tweens::StopTweensOf(*object);
  object->SetRotation(0);

  const int starsThisWeek = CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek);
  const std::optional<float> angle = co_await NewestAngleFor(starsThisWeek);
  if (angle) SwingTo(*angle);
}

void TargetGaugeNeedle::SwingTo(float angle) {
  if (!needleShouldBounce) {
    // With this ID, the needle goes on moving while another scene is being loaded.
    Tweens::RotateTo(*object, angle, 0.6f).With(Ease::OutQuad).Id("targetGaugeNeedle");
    return;
  }
  if (angle == full) {  // bounces back, because the dial ends here
    Tweens::RotateTo(*object, angle, 1.8f).With(Ease::OutBounce);
    return;
  }
  const bool isFarBeyondTarget = angle < -90;
  if (!isFarBeyondTarget) {
    Tweens::RotateTo(*object, angle, 1.8f).With(Ease::OutElastic);
    return;
  }

  // Cover most of the way first, and only then swing to and fro.
  const float angleBeforeSwing = angle + 30;
  Tweens::RotateTo(*object, angleBeforeSwing, 0.2f).Then(this, [this, angle] {
    Tweens::RotateTo(*object, angle, 1.2f).With(Ease::OutElastic);
  });
}
