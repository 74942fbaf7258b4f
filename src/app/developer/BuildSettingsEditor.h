// For developers: a panel for changing build settings. Changes last until the app is closed.
#pragma once

#include <string>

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
  void BuildSettingChanged(Ref<Toggle> toggleChanged);
  void UpdateDateForBuildSettings(Ref<TextField> inputFieldChanged);

  void Start() override;

  FIELDS(buildSettingsEditorButton, inputFieldTemplate, toggleTemplate, scrollViewContent)
  ACTIONS(SetVisibility)

 private:
  void AddToggle(const std::string& name, bool isOn);
  void UpdateTestDateInputs();
  void AddDateInput(const std::string& name, int value, int siblingIndex);
};
