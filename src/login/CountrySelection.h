// The child's country in the grown-ups' settings, with its flag, and the choice of another one.
#pragma once

#include <string>

#include "engine/drawing/Image.h"
#include "engine/tasks/Task.h"
#include "engine/widgets/TextField.h"
#include "login/CreateChildView.h"
#include "ui/OkPopup.h"
#include "ui/YesOrNoPopup.h"

class CountrySelection : public Component {
 public:
  Optional<CreateChildView> createChildProfileModal;
  Optional<Image> countryFieldImage;
  Ref<TextField> countryField;
  Ref<OkPopup> okPopup;
  Ref<YesOrNoPopup> confirmationPopup;
  std::string currentCountryCode;  // "eng"
  Event<> yesPressed;              // to the question whether its content shall be loaded

  void InitialiseSelectionButton();  // shows the stored country
  void UpdateCountryFieldTextAndImage(const std::string& countryCode);
  void ShowPopup();
  Task<void> HidePopup();  // offers the country's content, if there is more than is packaged
  Task<void> UpdateCurriculum();

  // The country of a new child.
  void SaveStudentDetails(const std::string& countryCode);
  void SaveStudentDetailsExistingParent(const std::string& countryCode);

  void Start() override;

  FIELDS(createChildProfileModal, countryFieldImage, countryField, okPopup, confirmationPopup, yesPressed)
  ACTIONS(ShowPopup, HidePopup, SaveStudentDetails)
};
