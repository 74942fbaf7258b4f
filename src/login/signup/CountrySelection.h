// The child's country in the grown-ups' settings, with its flag, and the choice of another one. All countries' content
// is packaged, so nothing is loaded for a new one.
#pragma once

#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/widgets/TextField.h"
#include "login/account/CreateChildView.h"

class CountrySelection : public Component {
 public:
  Optional<CreateChildView> createChildProfileModal;
  Optional<Image> countryFieldImage;
  Ref<TextField> countryField;
  std::string currentCountryCode;  // "eng"

  void InitialiseSelectionButton();  // shows the stored country
  void UpdateCountryFieldTextAndImage(const std::string& countryCode);
  void ShowPopup();
  void HidePopup();

  // The country of a new child.
  void SaveStudentDetails(const std::string& countryCode);
  void SaveStudentDetailsExistingParent(const std::string& countryCode);

  FIELDS(createChildProfileModal, countryFieldImage, countryField)
  ACTIONS(ShowPopup, HidePopup, SaveStudentDetails)
};
