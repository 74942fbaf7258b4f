// For developers: a panel for changing build settings. Changes last until the app is closed.
#pragma once

#include <string>

#include "core/BuildSettings.h"
#include "engine/objects/Layouts.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/Toggle.h"

class BuildSettingsEditor : public Component {
 public:
  Ref<Button> buildSettingsEditorButton;  // opens the panel
  Template inputFieldTemplate, toggleTemplate;
  Ref<SceneObject> scrollViewContent;
  float activePositionX = 0, inactivePositionX = 0;

  void SetVisibility(bool visibility);
  void BuildSettingChanged(bool BuildSettings::* setting, bool isOn);
  void UpdateDateForBuildSettings(int BuildSettings::* setting, const std::string& typedNumber);

  void Start() override;

  FIELDS(buildSettingsEditorButton, inputFieldTemplate, toggleTemplate, scrollViewContent)
  ACTIONS(SetVisibility)

 private:
  void AddToggle(const std::string& name, bool BuildSettings::* setting);
  void UpdateTestDateInputs();
  void AddDateInput(const std::string& name, int BuildSettings::* setting, int siblingIndex);
};
