// The tab with the app's name and version, and its small components.
#pragma once

#include <string>

#include "engine/text/Text.h"

class About : public Component {
 public:
  Ref<Text> applicationVersionText, productText;
  Ref<SceneObject> links;

  void OnShow();

  FIELDS(applicationVersionText, productText, links)
  ACTIONS(OnShow)
};

class Hyperlink : public Component {
 public:
  // A URL, or "privacyPolicyUrl" or "termsAndConditionsUrl", whose pages depend on the installation and the region.
  std::string url;

  void OpenUrl();

  FIELDS(url)
  ACTIONS(OpenUrl)
};

class InitPlayerPreferences : public Component {
 public:
  Ref<SceneObject> questionTesterButton;  // for developers

  void Init();  // stores defaults for sounds, music and reading aloud, which nothing reads
  void LoadQuestiontester();

  void Start() override;

  FIELDS(questionTesterButton)
  ACTIONS(Init, LoadQuestiontester)
};
