// Asks how confident the child is in the subject, from 1 to 5. The answer affects the placement's first question.
#pragma once

#include <vector>

#include "ui/dialogs/ChoiceModal.h"

class ILearningZone;

class CalibrationConfidence : public ChoiceModal {
 public:
  std::vector<Ref<CTAButton>> segments;  // the lowest first
  Ref<SceneObject> hoverArrow, selectionArrow;

  void Show();
  void SetCalibrationDifficulty(int segmentIndex);
  void UpdateHoverArrow(const Ref<CTAButton>& segment);
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  void Awake() override;

  FIELDS(segments, hoverArrow, selectionArrow)
  ACTIONS(SetCalibrationDifficulty)

 private:
  void HighlightSegment(const Ref<CTAButton>& chosen);  // null if nothing has been chosen yet
};
