// Times tables: a grown-up rates each table as easy, OK or tricky. That decides with which question it begins.
#pragma once

#include <string>
#include <vector>

#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "ui/ChoiceModal.h"

class TablesCalibrationSelector : public Component {
 public:
  int timesTable = 0;
  Ref<Text> tablesText;
  Ref<CTAButton> easyButton, okButton, trickyButton;  // named "Easy", "OK" and "Tricky"
  std::string Setting;                                // the name of the chosen one

  void SelectOption(const Ref<CTAButton>& option);
  void ResetSelector();  // to "OK"
  void Awake() override;
  void Start() override;

  FIELDS(timesTable, tablesText, easyButton, okButton, trickyButton)
};

class TablesCalibrationDifficulty : public ChoiceModal {
 public:
  std::vector<Ref<TablesCalibrationSelector>> tablesSelectors;
  std::vector<Ref<SceneObject>> pages;  // one is shown at a time
  Ref<CTAButton> previousButton, nextButton;
  Ref<Text> paginationLabel;

  // Recalibration: from the grown-ups' settings, no exercise follows.
  void Show(bool recalibration);
  Task<void> ConfirmPressed();
  Task<void> SaveCalibrationData();
  void ResetCalibrationSelectors();
  void NextPage() { ShowPage(page + 1); }
  void PreviousPage() { ShowPage(page - 1); }
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  FIELDS(tablesSelectors, pages, previousButton, nextButton, paginationLabel)
  ACTIONS(NextPage, PreviousPage)

 private:
  bool recalibration = false;
  int page = 0;

  void ShowPage(int newPage);
  void Log(const std::string& ending);
};
