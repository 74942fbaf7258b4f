// Shows the child's stars: as a dial with the weekly target, or in the reward worlds, as the number of stars left to
// spend.
//
//   gauge->onStarsCollected.Add(this, [this] { LoadMainMenu(); });
//   gauge->AddStarsToGaugeOrHUD(9, true, 1);   // nine stars fly onto the dial
//
// It doesn't spend stars: the caller has to subtract them from the stored "points", see SpendStars.h.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/text/Text.h"
#include "rewards/TargetGaugeNeedle.h"
#include "rewards/TotalStarsPopup.h"
#include "ui/Callback.h"

class TargetGauge : public Component {
 public:
  Event<> onStarsCollected;  // called when the last star has landed

  Ref<Group> canvasGroup;
  Ref<SceneObject> targetGauge;  // the dial; the stars land on it
  Ref<TargetGaugeNeedle> targetGaugeNeedle;
  Ref<Text> fullTargetText, halfTargetText, starText;  // the dial's labels
  bool showTargetLabels = true;
  Ref<SceneObject> starsHUD;    // the counter
  Ref<Text> pointsText;         // its number
  Ref<SceneObject> kelvraStar;  // template for the flying stars, at the position where they start
  std::vector<Ref<AudioSource>> coinDropSounds;
  std::vector<Ref<SceneObject>> sparkles;
  OptionalRef<TotalStarsPopup> totalStarsPopup;

  bool updateHUDOnStart = true;
  std::array<std::string, 4> starCounterScenes = {"Wizard", "Pet", "Panda", "MyTravels"};
  int points = 0;                     // the number on the screen
  bool starsFinishedFalling = false;  // since the last AddStarsToGaugeOrHUD

  bool ShowTargetGauge() const;  // true for the dial, false for the counter

  // --- Adding stars. Also shows a hidden gauge. `starsAlreadyAdded` means that the child's document includes them.
  // Only use it with the dial, because a hidden counter would count them twice.
  void AddStarsToGaugeOrHUD(int numberOfStarsToAdd, bool starsAlreadyAdded, int speedFactor);
  // Shows the gauge with the current numbers, but leaves the needle to the caller.
  void SetActiveWithoutUpdate();
  void PointNeedleAtStarsValue(int starsValue);

  // --- Spending stars
  void RemoveStarsFromHUD(int numberOfStarsToRemove);
  // Shows the counter for 1.5 seconds, or permanently with `keep`. Calls `callback` after the 1.5 seconds.
  void ShowHUDAndRemoveStars(int numberOfStarsToRemove, Callback<> callback, bool keep);
  void ShowStarsToSpendPopup();

  // --- Display
  Task<void> UpdateHUD();
  Task<void> UpdateLabelValues();
  void SetLabelVisibility(bool visibility);
  Task<bool> InGreenZone();  // returns true if the weekly target is met and the healthy limit isn't exceeded
  void SetSparkleEffectsActive(bool active);
  Routine PlaySparkleEffect();  // shows a few sparkles each time the shine passes over the dial

  void Start() override;
  void Update() override;
  void OnEnable() override;

  FIELDS(onStarsCollected, canvasGroup, targetGauge, targetGaugeNeedle, fullTargetText, halfTargetText, starText,
         showTargetLabels, starsHUD, pointsText, kelvraStar, coinDropSounds, sparkles, totalStarsPopup)
  ACTIONS(ShowStarsToSpendPopup)

 private:
  Routine sparkling;

  void ShowDialOrCounter();
  void UpdatePointsTexts();
  Task<void> UpdateTargetLabels();
  Task<void> SparkleIfInGreenZone();
  void AnimateSparkle(SceneObject& sparkle);
  Routine AddStars(int count, bool alreadyAdded, float speedFactor);
  void FlyStarToGauge(float seconds, std::shared_ptr<int> starsThisWeek);
  void OnStarLanded(int starsThisWeek);
};
