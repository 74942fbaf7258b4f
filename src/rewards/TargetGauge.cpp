#include "rewards/TargetGauge.h"

#include <algorithm>

#include "engine/drawing/graphics/Effects.h"
#include "engine/scenes/Scenes.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Random.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(TargetGauge)

static float RandomBetween(float min, float max) { return Lerp(min, max, float(Random::Fraction())); }

bool TargetGauge::ShowTargetGauge() const { return std::ranges::count(starCounterScenes, Scenes::Active()) == 0; }

void TargetGauge::Start() {
  if (updateHUDOnStart) UpdateHUD();
  updateHUDOnStart = false;
  ShowDialOrCounter();
  kelvraStar->SetActive(false);
}

// While the gauge is faded out, touches go to whatever is behind it.
void TargetGauge::Update() { canvasGroup->catchesTouches = canvasGroup->Opacity() > 0.1f; }

void TargetGauge::OnEnable() { SparkleIfInGreenZone(); }

void TargetGauge::ShowDialOrCounter() {
  targetGauge->SetActive(ShowTargetGauge());
  starsHUD->SetActive(!ShowTargetGauge());
}

// --- Display

Task<void> TargetGauge::UpdateHUD() {
  co_await UpdateLabelValues();
  ShowDialOrCounter();
  if (ShowTargetGauge()) co_await targetGaugeNeedle->UpdateRotation();
}

Task<void> TargetGauge::UpdateLabelValues() {
  co_await UpdateTargetLabels();
  points = StarBalance();
  UpdatePointsTexts();
}

void TargetGauge::UpdatePointsTexts() {
  pointsText->SetText(std::to_string(points));
  starText->SetText(std::to_string(points));
}

Task<void> TargetGauge::UpdateTargetLabels() {
  const int target = co_await CurrentStateManager::GetTargetStars();
  const int halfRoundedUp = (target + 1) / 2;
  halfTargetText->SetText(std::to_string(halfRoundedUp));
  fullTargetText->SetText(std::to_string(target));
  SetLabelVisibility(showTargetLabels);
}

void TargetGauge::SetLabelVisibility(bool visibility) {
  for (auto& label : {fullTargetText, halfTargetText, starText}) label->object->SetActive(visibility);
}

void TargetGauge::ShowStarsToSpendPopup() {
  if (totalStarsPopup) totalStarsPopup->Show();
}

// --- Adding stars

void TargetGauge::SetActiveWithoutUpdate() {
  updateHUDOnStart = false;
  points = StarBalance();
  UpdatePointsTexts();
  UpdateTargetLabels();
  object->SetActive(true);
}

void TargetGauge::PointNeedleAtStarsValue(int starsValue) { targetGaugeNeedle->PointNeedleToStarValue(starsValue); }

void TargetGauge::AddStarsToGaugeOrHUD(int numberOfStarsToAdd, bool starsAlreadyAdded, int speedFactor) {
  // Show a hidden gauge first, because stars only fly while it's visible. Skip its first update, which would also move
  // the needle.
  if (updateHUDOnStart || !object->ActiveSelf()) SetActiveWithoutUpdate();
  AddStars(numberOfStarsToAdd, starsAlreadyAdded, float(speedFactor));
}

Routine TargetGauge::AddStars(int count, bool alreadyAdded, float speedFactor) {
  constexpr double longestFlight = 1.3;
  starsFinishedFalling = false;

  // The stars count this up as they land. If calls overlap, each call starts from the weekly total before its own stars
  // were added.
  auto starsThisWeek = std::make_shared<int>(CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek));
  if (alreadyAdded) *starsThisWeek -= count;
  else CurrentStateManager::AddStars(count);
  PointNeedleAtStarsValue(*starsThisWeek);

  for (int i = 0; i < count; ++i) {
    const float flightSeconds = RandomBetween(0.9f, float(longestFlight)) / speedFactor;
    FlyStarToGauge(flightSeconds, starsThisWeek);
    co_await Seconds(RandomBetween(0.2f, 0.4f) / speedFactor);
  }

  co_await Seconds(longestFlight);  // until the last star has landed
  starsFinishedFalling = true;
  onStarsCollected.Call();
}

void TargetGauge::FlyStarToGauge(float seconds, std::shared_ptr<int> starsThisWeek) {
  Ref<SceneObject> star = Duplicate(*kelvraStar);
  star->SetSiblingIndex(1);  // in front of the dial, but behind the counter
  star->SetPosition(kelvraStar->Position() + Vec2(RandomBetween(-100, 100), 0));
  star->SetRotation(0);
  star->SetScale(RandomBetween(0.1f, 0.6f));

  const float spin = float(Random::Whole(-480, 480));
  Tweens::RotateBy(*star, spin, seconds);
  Tweens::ScaleTo(*star, 1, seconds);
  Tweens::MoveLocalTo(*star, targetGauge->LocalPosition(), seconds).With(Ease::Linear).Then(this, [=, this] {
    Destroy(star);
    ++*starsThisWeek;
    OnStarLanded(*starsThisWeek);
  });
}

// On the dial, only the needle moves. Its number already includes the new stars, because screens with a dial store them
// before they fly. The counter counts them one by one.
void TargetGauge::OnStarLanded(int starsThisWeek) {
  for (auto& sound : coinDropSounds) sound->PlayOneShot(sound->clip);

  if (ShowTargetGauge()) {
    targetGaugeNeedle->RotateNeedleToStarValue(starsThisWeek);
  } else {
    ++points;
    pointsText->SetText(std::to_string(points));
  }
}

// --- Spending stars

void TargetGauge::RemoveStarsFromHUD(int numberOfStarsToRemove) {
  points -= numberOfStarsToRemove;
  pointsText->SetText(std::to_string(points));
}

void TargetGauge::ShowHUDAndRemoveStars(int numberOfStarsToRemove, Callback<> callback, bool keep) {
  object->SetActive(true);
  TweenSequence(this)
      .Wait(0.5f)
      .Call(this, [=, this] { RemoveStarsFromHUD(numberOfStarsToRemove); })
      .Wait(1)
      .Call(this, [=, this] {
        object->SetActive(keep);
        callback.Call();
      });
}

// --- Sparkles

Task<bool> TargetGauge::InGreenZone() {
  if (!CurrentStateManager::Instance) co_return false;

  const bool isHealthy = !CurrentStateManager::IsHealthyUsageExceeded();
  const int missingStars = co_await CurrentStateManager::StarsRequiredToReachGreenZone();
  co_return missingStars < 1 && isHealthy;
}

Task<void> TargetGauge::SparkleIfInGreenZone() {
  SetSparkleEffectsActive(false);
  Ref<Shine> shine = object->GetInSubtree<Shine>(/*includeInactive=*/true);
  if (shine) shine->SetEnabled(false);

  const bool isInGreenZone = co_await InGreenZone();
  if (!isInGreenZone || !object->ActiveSelf()) co_return;

  if (shine) shine->SetEnabled(true);
  sparkling.Stop();
  sparkling = PlaySparkleEffect();
}

void TargetGauge::SetSparkleEffectsActive(bool active) {
  for (auto& sparkle : sparkles) sparkle->SetActive(active);
}

Routine TargetGauge::PlaySparkleEffect() {
  Ref<Shine> shine = object->GetInSubtree<Shine>(/*includeInactive=*/true);
  if (sparkles.empty() || !shine) co_return;

  const int endIndex = int(sparkles.size()) - 1;  // the last sparkle always stays hidden
  while (true) {
    // Show a few sparkles from left to right, until the shine has passed.
    int index = 0;
    while (shine->Progress() > 0 && index < endIndex) {
      AnimateSparkle(*sparkles[index]);
      // Even if none of the sparkles is skipped, they only take 80% of the shine's time.
      const float secondsPerStep = shine->Duration() / (float(sparkles.size()) * 1.25f);
      co_await Seconds(secondsPerStep);
      index += Random::Whole(1, 4);
    }
    co_await Until([shine] { return shine->Progress() <= 0; });
    co_await Until([shine] { return shine->Progress() > 0; });
  }
}

void TargetGauge::AnimateSparkle(SceneObject& sparkle) {
  sparkle.SetScale(0);
  sparkle.SetActive(true);
  Tweens::RotateTo(sparkle, float(Random::Whole(-180, 180)), RandomBetween(0.3f, 0.6f));
  TweenSequence(&sparkle)
      .Append(Tweens::ScaleTo(sparkle, RandomBetween(0.8f, 1.4f), RandomBetween(0.2f, 0.4f)))
      .Append(Tweens::ScaleTo(sparkle, 0, RandomBetween(0.1f, 0.2f)));
}
