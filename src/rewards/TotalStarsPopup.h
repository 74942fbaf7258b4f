// How many stars the child has earned, spent and left to spend. A tap on the star counter opens it, where the scene
// gives its TargetGauge one:  <use template="rewards/TotalStarsPopup" name="totalStarsPopup"/>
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
