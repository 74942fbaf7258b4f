// A finished exercise on the path, and the dialog that a tap on it opens.
#pragma once

#include <string>

#include "engine/text/Text.h"
#include "ui/dialogs/ChoiceModal.h"

class ILearningZone;
class LearningZonePopup;

// Is added to a copy of the exercise's node.
class LearningZoneActivity : public Component {
 public:
  Ref<ILearningZone> learningZone;
  Ref<LearningZonePopup> popup;
  int activityType = 0;  // WorkRecordManager::exerciseIds
  std::string ActivityName;
  std::string topicTitle;      // may be empty
  std::string completionDate;  // "yyyy-MM-dd HH:mm:ss"
  float accuracy = 0;          // per cent
  int time = 0;                // seconds
  int stars = 0;
  int xADayValue = 0;  // questions of an X-a-day

  void ShowPopup();
  void Start() override;
};

class LearningZonePopup : public ChoiceModal {
 public:
  Ref<SceneObject> accuracyRow, starsRow;
  Ref<SceneObject> activityIcon;  // the frame for a copy of the node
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
