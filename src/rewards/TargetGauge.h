// The child's stars, wherever they are earned or spent: a dial of the week's target, or in the reward worlds the plain
// number of stars to spend.
//
//   gauge->onStarsCollected.Add(this, [this] { LoadMainMenu(); });
//   gauge->AddStarsToGaugeOrHUD(9, true, 1);   // nine stars fly onto the dial
//
// It only shows. What is spent, the caller takes off the stored "points" itself.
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
  Event<> onStarsCollected;  // the last star has landed

  Ref<Group> canvasGroup;
  Ref<SceneObject> targetGauge;  // the dial; the stars land on it
  Ref<TargetGaugeNeedle> targetGaugeNeedle;
  Ref<Text> fullTargetText, halfTargetText, starText;  // the dial's labels
  bool showTargetLabels = true;
  Ref<SceneObject> starsHUD;    // the counter
  Ref<Text> pointsText;         // its number
  Ref<SceneObject> kelvraStar;  // pattern of a flying star: it stands where they set out
  std::vector<Ref<AudioSource>> coinDropSounds;
  std::vector<Ref<SceneObject>> sparkles;
  Optional<TotalStarsPopup> totalStarsPopup;

  bool updateHUDOnStart = true;
  std::array<std::string, 4> starCounterScenes = {"Wizard", "Pet", "Panda", "MyTravels"};
  int points = 0;                     // as shown
  bool starsFinishedFalling = false;  // since the last AddStarsToGaugeOrHUD

  bool ShowTargetGauge() const;  // the dial, not the counter

  // --- Adding stars. `starsAlreadyAdded`: the child's document has them. Shows a hidden gauge.
  void AddStarsToGaugeOrHUD(int numberOfStarsToAdd, bool starsAlreadyAdded, int speedFactor);
  // For a caller who sets needle and counter himself before that.
  void SetActiveWithoutUpdate();
  void PointNeedleAtStarsValue(int starsValue);

  // --- Spending stars
  void RemoveStarsFromHUD(int numberOfStarsToRemove);
  // Shows the counter for 1.5 seconds, or for good with `keep`; `callback` runs after them.
  void ShowHUDAndRemoveStars(int numberOfStarsToRemove, Callback<> callback, bool keep);
  void ShowStarsToSpendPopup();

  // --- What is shown
  Task<void> UpdateHUD();
  Task<void> UpdateLabelValues();
  void SetLabelVisibility(bool visibility);
  Task<bool> InGreenZone();  // the week's target is reached, without working too much
  void SetSparkleEffectsActive(bool active);
  Routine PlaySparkleEffect();  // a handful with each shine that passes over the dial

  void Start() override;
  void Update() override;
  void OnEnable() override;

  FIELDS(onStarsCollected, canvasGroup, targetGauge, targetGaugeNeedle, fullTargetText, halfTargetText, starText,
         showTargetLabels, starsHUD, pointsText, kelvraStar, coinDropSounds, sparkles, totalStarsPopup)
  ACTIONS(ShowStarsToSpendPopup)

 private:
  Routine sparkling;

  void ChooseFace();
  void ShowPoints();
  Task<void> ShowTargets();
  Task<void> SparkleInGreenZone();
  void FireSparkle(SceneObject& sparkle);
  Routine AddStars(int count, bool alreadyAdded, float speedFactor);
  void FlyStar(float seconds, std::shared_ptr<int> starsThisWeek);
  void LandStar(int starsThisWeek);
};
