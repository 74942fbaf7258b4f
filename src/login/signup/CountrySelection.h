// Shows the child's country and flag in the grown-ups' settings, and lets the grown-up choose another one. In a
// browser, the texts for that country may have to be downloaded.
#pragma once

#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/widgets/TextField.h"
#include "login/account/CreateChildView.h"

class CountrySelection : public Component {
 public:
  OptionalRef<CreateChildView> createChildProfileModal;
  OptionalRef<Image> countryFieldImage;
  Ref<TextField> countryField;
  OptionalRef<SceneObject> popup, countries;  // the dialog, and the parent of its rows
  Template rowTemplate;
  std::string currentCountryCode;  // "eng"

  void InitialiseSelectionButton();                                     // shows the stored country
  void UpdateCountryFieldTextAndImage(const std::string& countryCode);  // chooses this country, without storing it
  void ShowPopup();
  void HidePopup();  // discards a choice that hasn't been stored

  // These create a new child with this country: a guest or, if a parent is signed in, another child of the family.
  void SaveStudentDetails(const std::string& countryCode);
  void SaveStudentDetailsExistingParent(const std::string& countryCode);

  FIELDS(createChildProfileModal, countryFieldImage, countryField, popup, countries, rowTemplate)
  ACTIONS(ShowPopup, HidePopup, SaveStudentDetails)

 private:
  void MakeRows();
  void MarkChosenRow();
};
