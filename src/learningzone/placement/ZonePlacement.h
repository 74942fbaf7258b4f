// Starts the placement: introduction, date of birth, confidence and first question. Repeats a finished placement if the
// backend asks for it, or after two months without work.
#pragma once

#include <memory>
#include <string>

#include "flow/session/InitialData.h"
#include "learningzone/placement/BaselineIntroductionPopup.h"
#include "learningzone/placement/CalibrationConfidence.h"
#include "learningzone/placement/CalibrationDateOfBirth.h"
#include "scheduling/tables/TablesCalibrationDifficulty.h"

class ILearningZone;

class ZonePlacement : public Component {
 public:
  Ref<ILearningZone> zone;
  Ref<BaselineIntroductionPopup> baselineIntroPopup;
  Ref<CalibrationDateOfBirth> calibrationDateOfBirthPopup;
  Ref<CalibrationConfidence> calibrationConfidencePopup;
  Ref<TablesCalibrationDifficulty> calibrationDifficultyTablesPopup;

  std::string AssessmentUuid;  // of the placement that the child is about to start

  // --- Starting the placement (PlacementStart.cpp)
  void DisplayBaselineIntroductionModal();
  Task<void> DisplayPreAssessmentModal(bool requireDifficulty);
  void ShowCalibrationDifficulty();
  Task<void> StartCalibration();

  // --- Steps of a load (Reassessment.cpp)
  // Tells the backend that a placement is finished or has to start. Returns true if this has changed the start data.
  Task<bool> CheckReassessment(std::shared_ptr<const InitialData::Data> initialData);
  void UpdateAssessmentJsonPropertiesFromInitialData(const InitialData::Data& data);

  FIELDS(zone, baselineIntroPopup, calibrationDateOfBirthPopup, calibrationConfidencePopup,
         calibrationDifficultyTablesPopup)

 private:
  Task<void> ContinueCalibration(bool askForDifficulty);
  Task<bool> ReportFinishedPlacement(bool inReassessment);
  Task<bool> EnterPlacementAfterLongAbsence(int64_t serverTime);
};
