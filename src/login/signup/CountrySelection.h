// The child's country in the grown-ups' settings, with its flag, and the choice of another one. All countries' content
// is packaged, so nothing is loaded for a new one.
#pragma once

#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/widgets/TextField.h"
#include "login/account/CreateChildView.h"

class CountrySelection : public Component {
 public:
  Optional<CreateChildView> createChildProfileModal;
  Optional<Image> countryFieldImage;
  Ref<TextField> countryField;
  Optional<SceneObject> popup, countries;  // the dialog, and where its rows stand
  Template rowTemplate;
  std::string currentCountryCode;  // "eng"

  void InitialiseSelectionButton();  // shows the stored country
  void UpdateCountryFieldTextAndImage(const std::string& countryCode);
  void ShowPopup();
  void HidePopup();  // a choice that was not stored is forgotten

  // The country of a new child.
  void SaveStudentDetails(const std::string& countryCode);
  void SaveStudentDetailsExistingParent(const std::string& countryCode);

  FIELDS(createChildProfileModal, countryFieldImage, countryField, popup, countries, rowTemplate)
  ACTIONS(ShowPopup, HidePopup, SaveStudentDetails)

 private:
  void MakeRows();
  void MarkChosenRow();
};
