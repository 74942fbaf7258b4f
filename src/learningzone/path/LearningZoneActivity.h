// A finished exercise on the path, and the dialog it opens when tapped.
#pragma once

#include <string>

#include "engine/text/Text.h"
#include "ui/dialogs/ChoiceModal.h"

class ILearningZone;
class LearningZonePopup;

// Added to the node of each finished exercise.
class LearningZoneActivity : public Component {
 public:
  Ref<ILearningZone> learningZone;
  Ref<LearningZonePopup> popup;
  int activityType = 0;  // an ID from WorkRecordManager::exerciseIds
  std::string ActivityName;
  std::string topicTitle;      // may be empty
  std::string completionDate;  // "yyyy-MM-dd HH:mm:ss"
  float accuracy = 0;          // per cent
  int time = 0;                // seconds
  int stars = 0;
  int xADayValue = 0;  // number of questions in an X-a-day

  void ShowPopup();
  void Start() override;
};

class LearningZonePopup : public ChoiceModal {
 public:
  Ref<SceneObject> accuracyRow, starsRow;
  Ref<SceneObject> activityIcon;  // holds a copy of the node
  Ref<Text> accuracyText, timeText, starsText, completionDateText;

  using ChoiceModal::ShowPopup;
  void ShowPopup(LearningZoneActivity& activity);
  static std::string FormatTime(int seconds);  // "59s", "1m 1s"
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  FIELDS(accuracyRow, starsRow, activityIcon, accuracyText, timeText, starsText, completionDateText)

 private:
  Ref<SceneObject> instantiatedActivityIcon;
};
