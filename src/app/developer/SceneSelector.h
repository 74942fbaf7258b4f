// For developers: opens any scene of this build, and clears caches and settings.
#pragma once

#include <string>

#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/DropDown.h"

class SceneSelector : public Component {
 public:
  Ref<DropDown> localeDropdown;
  Template sceneButton;  // its first child holds the label
  Ref<ScrollView> scrollView;

  void LoadQuestiontester();
  void SetLocaleOnClick();
  void ClearCatalogueCache();
  void ClearPlayerSettings();
  void ForceTestGroup(const std::string& group);
  Task<void> TestGrowthBookConnectivity();

  void Start() override;

  FIELDS(localeDropdown, sceneButton, scrollView)
  ACTIONS(LoadQuestiontester, SetLocaleOnClick, ClearCatalogueCache, ClearPlayerSettings, ForceTestGroup,
          TestGrowthBookConnectivity)

 private:
  void AddButton(const std::string& label, std::function<void()> onClick);
  void FillLocaleDropdown();
  Task<void> ShowOutcomeOnButton(std::string buttonName, bool succeeded);
};
