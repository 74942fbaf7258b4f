// An overview of the child's week. It opens from the star gauge above the path, and leads to the streak savers.
#pragma once

#include "rewards/TargetGauge.h"
#include "ui/dialogs/ChoiceModal.h"

class StreakSaverButton : public Component {
 public:
  Ref<Button> button;
  Ref<Image> icon;
  Ref<Text> label;
  Picture streakSaverActiveSprite, streakSaverSprite;

  void UpdateContent();

  FIELDS(button, icon, label, streakSaverActiveSprite, streakSaverSprite)
};

class LZTargetTab : public ChoiceModal {
 public:
  Ref<TargetGauge> targetGauge;
  Ref<Text> targetStatusText, starsSevenDaysValue, totalPointsValue, totalStarsValue;
  Ref<Text> currentStreakValue, streakSaverCurrentStreakValue;
  Ref<SceneObject> currentStreakContent, streakSaverContent;  // shown before and after the first streak saver
  Ref<StreakSaverButton> streakSaverButton;
  bool inStreakSaverWalkthrough = false;

  Task<void> Show();
  void LogClose(const std::string& source);

  void CloseButtonPressed() override;
  void BackgroundPressed() override;
  void StreakSaverButtonPressed();

  FIELDS(targetGauge, targetStatusText, starsSevenDaysValue, totalPointsValue, totalStarsValue, currentStreakValue,
         streakSaverCurrentStreakValue, currentStreakContent, streakSaverContent, streakSaverButton)
  ACTIONS(StreakSaverButtonPressed)
};
