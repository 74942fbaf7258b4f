#include "rewards/TargetGauge.h"

#include <algorithm>

#include "engine/drawing/graphics/Effects.h"
#include "engine/scenes/Scenes.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Random.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(TargetGauge)

static int StoredPoints() { return CurrentStateManager::GetJsonProperty(StateKeys::points); }
static float Between(float least, float most) { return Lerp(least, most, float(Random::Fraction())); }

bool TargetGauge::ShowTargetGauge() const { return std::ranges::count(starCounterScenes, Scenes::Active()) == 0; }

void TargetGauge::Start() {
  if (updateHUDOnStart) UpdateHUD();
  updateHUDOnStart = false;
  ShowDialOrCounter();
  kelvraStar->SetActive(false);
}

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
  points = StoredPoints();
  UpdatePointsTexts();
}

void TargetGauge::UpdatePointsTexts() {
  pointsText->SetText(std::to_string(points));
  starText->SetText(std::to_string(points));
}

Task<void> TargetGauge::UpdateTargetLabels() {
  int target = co_await CurrentStateManager::GetTargetStars();
  halfTargetText->SetText(std::to_string((target + 1) / 2));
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
  points = StoredPoints();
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
  starsFinishedFalling = false;
  // If calls overlap, each call counts up from the weekly total before its own stars were added.
  auto starsThisWeek = std::make_shared<int>(CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek));
  if (alreadyAdded) *starsThisWeek -= count;
  else CurrentStateManager::AddStars(count);
  PointNeedleAtStarsValue(*starsThisWeek);
  for (int i = 0; i < count; ++i) {
    FlyStarToGauge(Between(0.9f, 1.3f) / speedFactor, starsThisWeek);
    co_await Seconds(Between(0.2f, 0.4f) / speedFactor);
  }
  co_await Seconds(1.3);
  starsFinishedFalling = true;
  onStarsCollected.Call();
}

void TargetGauge::FlyStarToGauge(float seconds, std::shared_ptr<int> starsThisWeek) {
  Ref<SceneObject> star = Duplicate(*kelvraStar);
  star->SetSiblingIndex(1);  // in front of the dial, but behind the parts on it
  star->SetPosition(kelvraStar->Position() + Vec2(Between(-100, 100), 0));
  star->SetRotation(0);
  star->SetScale(Between(0.1f, 0.6f));

  Tweens::RotateBy(*star, float(Random::Whole(-480, 480)), seconds);
  Tweens::ScaleTo(*star, 1, seconds);
  Tweens::MoveLocalTo(*star, targetGauge->LocalPosition(), seconds).With(Ease::Linear).Then(this, [=, this] {
    Destroy(star);
    OnStarLanded(++*starsThisWeek);
  });
}

void TargetGauge::OnStarLanded(int starsThisWeek) {
  for (auto& sound : coinDropSounds) sound->PlayOneShot(sound->clip);
  if (ShowTargetGauge()) {
    starText->SetText(std::to_string(points));
    targetGaugeNeedle->RotateNeedleToStarValue(starsThisWeek);
  } else {
    pointsText->SetText(std::to_string(++points));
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
  bool isHealthy = !CurrentStateManager::IsHealthyUsageExceeded();
  int missing = co_await CurrentStateManager::StarsRequiredToReachGreenZone();
  co_return missing < 1 && isHealthy;
}

Task<void> TargetGauge::SparkleIfInGreenZone() {
  SetSparkleEffectsActive(false);
  Ref<Shine> shine = object->GetInSubtree<Shine>(true);
  if (shine) shine->SetEnabled(false);
  bool isInGreenZone = co_await InGreenZone();
  if (!isInGreenZone || !object->ActiveSelf()) co_return;
  if (shine) shine->SetEnabled(true);
  sparkling.Stop();
  sparkling = PlaySparkleEffect();
}

void TargetGauge::SetSparkleEffectsActive(bool active) {
  for (auto& sparkle : sparkles) sparkle->SetActive(active);
}

Routine TargetGauge::PlaySparkleEffect() {
  Ref<Shine> shine = object->GetInSubtree<Shine>(true);
  if (sparkles.empty() || !shine) co_return;
  while (true) {
    for (int i = 0; shine->Progress() > 0 && i < int(sparkles.size()) - 1; i += Random::Whole(1, 4)) {
      AnimateSparkle(*sparkles[i]);
      co_await Seconds(shine->Duration() / (float(sparkles.size()) * 1.25f));
    }
    co_await Until([shine] { return shine->Progress() <= 0; });
    co_await Until([shine] { return shine->Progress() > 0; });
  }
}

void TargetGauge::AnimateSparkle(SceneObject& sparkle) {
  sparkle.SetScale(0);
  sparkle.SetActive(true);
  Tweens::RotateTo(sparkle, float(Random::Whole(-180, 180)), Between(0.3f, 0.6f));
  TweenSequence(&sparkle)
      .Append(Tweens::ScaleTo(sparkle, Between(0.8f, 1.4f), Between(0.2f, 0.4f)))
      .Append(Tweens::ScaleTo(sparkle, 0, Between(0.1f, 0.2f)));
}
