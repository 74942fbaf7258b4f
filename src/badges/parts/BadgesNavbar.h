// The five headers of a badge page, and the categories for each. The page that uses this sets the buttons' actions.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/widgets/Button.h"

class BadgesNavbar : public Component {
 public:
  Ref<Button> starsHeaderButton, streaksHeaderButton, myLearningActivitiesHeaderButton, myPetHeaderButton,
      specialAwardsHeaderButton;
  bool isSecretFiles = false;
  std::vector<std::pair<Ref<Button>, std::vector<std::string>>> HeaderToCategories;

  void SelectHeaderButton(Ref<SceneObject> headerButton);
  Ref<Button> GetHeaderButtonByCategory(const std::string& category) const;  // null if the category is unknown
  bool Lists(const Ref<SceneObject>& headerButton, const std::string& category) const;
  void LogEvent(Ref<SceneObject> header);
  static Color LabelColor(bool isChosen);

  void Awake() override;

  FIELDS(starsHeaderButton, streaksHeaderButton, myLearningActivitiesHeaderButton, myPetHeaderButton,
         specialAwardsHeaderButton, isSecretFiles)
  ACTIONS(LogEvent)

 private:
  void UpdatePetHeaderText();
};
