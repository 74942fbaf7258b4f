// Asks which curriculum the child follows. Its code decides about content, language and school years. Without a child
// it makes a guest, who can use the app at once.
#pragma once

#include <string>
#include <vector>

#include "login/signup/ChoiceView.h"

class CurriculumSelectionView : public ChoiceView {
 public:
  static const std::vector<std::string> countryCodes;

  std::string selectedCountryCode;

  std::string ParameterName() const override { return "curriculum_selection_view"; }
  std::string ViewName() const override { return "Curriculum Selection"; }

  void Initialise() override;
  void Show() override;
  void NextButtonOnClick() override;

 private:
  Task<void> RenewMenu();
  Task<void> BeginAsGuest();
};
