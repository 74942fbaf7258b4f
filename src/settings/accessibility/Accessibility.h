// The tab with the child's settings for sounds, reading aloud, the tint, a game's timer and challenges. Each change is
// stored straight away in the child's document, where the rest of the app reads it.
#pragma once

#include <vector>

#include "engine/ui/ScrollView.h"
#include "engine/widgets/DropDown.h"
#include "engine/widgets/Toggle.h"
#include "settings/accessibility/OverlaySelection.h"

class Accessibility : public Component {
 public:
  std::vector<Ref<Toggle>> toggleButtons;  // named after their setting: "MusicToggle" changes "muteMusic"
  Ref<SceneObject> textToSpeechRow, timerRow, seasonalChallengeRow, overlayPopup;
  Ref<DropDown> timerDropdown;
  Ref<Text> timerLabel, seasonalChallengeTooltip;
  Ref<Image> timerPicture;
  Ref<Toggle> seasonalChallengeToggle;
  Ref<ScrollView> scrollView;
  Ref<OverlaySelection> overlaySelection;

  void InitValues();
  void OnShow();
  void OnHide();
  void SaveToggleValue(Ref<SceneObject> toggle);
  void SaveChallengeMessagingValue();
  void SaveSixtySecondTime();
  void SaveMonkeyManiaTime();

  FIELDS(toggleButtons, textToSpeechRow, timerRow, seasonalChallengeRow, overlayPopup, timerDropdown, timerLabel,
         seasonalChallengeTooltip, timerPicture, seasonalChallengeToggle, scrollView, overlaySelection)
  ACTIONS(OnShow, OnHide, SaveToggleValue, SaveChallengeMessagingValue)

 private:
  struct TimeRange {
    int first, last, step;  // in seconds
  };

  void InitChallenges();
  void InitTimer();
  void InitSixtySecondTimer();
  void InitMonkeyManiaTimer();
  void FillTimerDropdown(TimeRange times, int chosen);
};
