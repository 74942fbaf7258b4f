// The tab that names the app and its version, and the small parts on it.
#pragma once

#include <string>

#include "engine/text/Text.h"

class About : public Component {
 public:
  Ref<Text> applicationVersionText, productText;

  void OnShow();

  FIELDS(applicationVersionText, productText)
  ACTIONS(OnShow)
};

class Hyperlink : public Component {
 public:
  // An address; or "privacyPolicyUrl" or "termsAndConditionsUrl", which depend on installation and region.
  std::string url;

  void OpenUrl();

  FIELDS(url)
  ACTIONS(OpenUrl)
};

class InitPlayerPreferences : public Component {
 public:
  Ref<SceneObject> questionTesterButton;  // for developers

  void Init();  // switches the child's sounds, music and reading aloud on, unless something is stored
  void LoadQuestiontester();

  void Start() override;

  FIELDS(questionTesterButton)
  ACTIONS(Init, LoadQuestiontester)
};
