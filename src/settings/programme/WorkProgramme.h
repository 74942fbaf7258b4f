// The tab that shows how the child's questions are chosen, and whether their work is saved. An adult can change the
// curriculum, turn the healthy usage limit on or off, have the child's level set again, and update the questions.
#pragma once

#include "engine/widgets/Toggle.h"
#include "flow/menu/MainMenuView.h"
#include "login/signup/CountrySelection.h"
#include "scheduling/tables/TablesCalibrationDifficulty.h"
#include "scheduling/tables/TablesSelection.h"
#include "settings/UpdateDatabase.h"
#include "ui/dialogs/YesOrNoPopup.h"

class WorkProgramme : public Component {
 public:
  Ref<Text> modeText, modeTooltip, healthyUsageTooltip, recalibrateLabel;
  Ref<SceneObject> recalibrateButton, restrictedTablesField, countrySelectionPopup, questionDatabaseField;
  Ref<Toggle> healthyUsageField;
  Ref<Image> deviceSyncIcon, serverSyncIcon;
  Picture successfulSyncSprite, unsuccessfulSyncSprite;
  Color successfulSyncColor, unsuccessfulSyncColor;
  Ref<CTAButton> syncButton;
  Ref<OkPopup> connectivityPopup;
  Ref<CountrySelection> countrySelection;
  Ref<TablesSelectionModal> tablesSelectionModal;
  Ref<TablesCalibrationDifficulty> tablesCalibrationPopup;
  Ref<MainMenuView> learningZone;
  Ref<UpdateDatabase> updateDatabase;
  Ref<YesOrNoPopup> yesOrNoPopup;

  void OnShow();
  void SetQuestionSchedulingMode();  // shows the current mode
  Task<void> SaveCurriculum();
  Task<void> UpdateLayouts();  // call this after changing the language
  void ToggleHealthyUsage();   // stores what the switch shows
  void RecalibrateButtonOnClick();
  void UpdateQuestionDatabaseButtonOnClick();
  void UpdateSyncIcons();
  void SyncInformationOnClick();
  Task<void> RetrySyncOnClick();

  FIELDS(modeText, modeTooltip, healthyUsageTooltip, recalibrateLabel, recalibrateButton, restrictedTablesField,
         countrySelectionPopup, questionDatabaseField, healthyUsageField, deviceSyncIcon, serverSyncIcon,
         successfulSyncSprite, unsuccessfulSyncSprite, successfulSyncColor, unsuccessfulSyncColor, syncButton,
         connectivityPopup, countrySelection, tablesSelectionModal, tablesCalibrationPopup, learningZone,
         updateDatabase, yesOrNoPopup)
  ACTIONS(OnShow, SaveCurriculum, ToggleHealthyUsage, RecalibrateButtonOnClick, UpdateQuestionDatabaseButtonOnClick,
          SyncInformationOnClick)

 private:
  Task<void> SaveStudent();
  void OpenTablesCalibration();
};
