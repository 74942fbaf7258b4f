// In times tables, a grown-up rates each table as easy, OK or tricky. The rating decides which question the table
// starts with.
#pragma once

#include <string>
#include <vector>

#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/ui/PagedScrollView.h"
#include "ui/dialogs/ChoiceModal.h"

class TablesCalibrationSelector : public Component {
 public:
  int timesTable = 0;
  Ref<Text> tablesText;
  Ref<CTAButton> easyButton, okButton, trickyButton;  // named "Easy", "OK" and "Tricky"
  std::string Setting;                                // the name of the selected button

  void SelectOption(const Ref<CTAButton>& option);
  void ResetSelector();  // to "OK"
  void Awake() override;
  void Start() override;

  FIELDS(timesTable, tablesText, easyButton, okButton, trickyButton)
};

class TablesCalibrationDifficulty : public ChoiceModal {
 public:
  std::vector<Ref<TablesCalibrationSelector>> tablesSelectors;
  Ref<PagedScrollView> horizontalScrollSnap;
  Ref<Text> paginationLabel;
  Callback<> onFirstRating;  // called after the first rating

  // `recalibration` means that the dialog is opened from the grown-ups' settings, and no exercise follows.
  void Show(bool recalibration);
  Task<void> ConfirmPressed();
  Task<void> SaveCalibrationData();  // a new rating restarts all tables, even mastered and locked ones
  void ResetCalibrationSelectors();
  void PageChanged();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  FIELDS(tablesSelectors, horizontalScrollSnap, paginationLabel)
  ACTIONS(PageChanged)

 private:
  bool recalibration = false;

  void Log(const std::string& ending);
};
