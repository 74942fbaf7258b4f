// Asks which curriculum the child follows. Its code decides about content, language and school years. Without a child
// it makes a guest, who can use the app at once.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "login/signup/ChoiceView.h"

class CurriculumSelectionView : public ChoiceView {
 public:
  using CountryList = std::vector<std::pair<std::string, std::string>>;  // name and code
  static const CountryList countriesAndCountryCodes;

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
