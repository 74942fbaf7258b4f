// Shows how many stars the child has earned, spent and left. Tapping the star counter opens it if the scene's
// TargetGauge has one:  <use template="rewards/TotalStarsPopup" name="totalStarsPopup"/>
#pragma once

#include "ui/dialogs/ChoiceModal.h"

class TotalStarsPopup : public ChoiceModal {
 public:
  Ref<Text> earnedAllTimeLabel, last7DaysLabel, spentAllTimeLabel;

  void Show();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  FIELDS(earnedAllTimeLabel, last7DaysLabel, spentAllTimeLabel)
};
