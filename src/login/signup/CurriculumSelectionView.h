// Asks which curriculum the child follows. It determines the language, and the questions if there are any for that
// country. If there's no child yet, creates a guest, who can use the app straight away.
#pragma once

#include <string>
#include <vector>

#include "login/signup/SignUpListView.h"

class CurriculumSelectionView : public SignUpListView {
 public:
  static const std::vector<std::string> countryCodes;

  std::string selectedCountryCode;

  std::string ParameterName() const override { return "curriculum_selection_view"; }
  std::string ViewName() const override { return "Curriculum Selection"; }

  void Initialise() override;
  void Show() override;
  void NextButtonOnClick() override;

 private:
  Task<void> RefreshMainMenu();
  Task<void> BeginAsGuest();
};
