// The flag that says that the app is offline. NetworkManager shows and hides it, but each scene decides if and how it's
// visible. In builds with access codes, it also shows the backend's environment while online.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"

class OfflineFlag : public Component {
 public:
  static Ref<OfflineFlag> Instance;
  enum class ColourScheme { LearningZone, General };

  Ref<SceneObject> corner;  // holds the flag; hidden while a dialog is open, because the flag would cover part of it
  Ref<Group> offlineFlagButton;
  Ref<UIRoundedRect> badge;  // the flag's background
  Ref<Shadow> shadow;
  Ref<Text> label;
  Ref<Image> iconBackground, icon;
  Ref<SceneObject> explanationPopup;
  Ref<Text> message;               // the text in `explanationPopup`
  bool hideFlagIfOffline = false;  // true if the current scene never shows the flag
  std::vector<std::string> scenesToShow = {"Login", "MainMenu", "Results", "ResultsBaseline"};

  void Show();
  void Hide(bool instantHide);
  void SetFlagText(const std::string& text);
  void SetTheme(ColourScheme colourScheme);
  void SetThemeFromSceneName(const std::string& sceneName);  // also calls SetHideFlagIfOffline for this scene
  void SetHideFlagIfOffline(bool flagShouldHide);            // also hides the flag, or shows it if we're offline
  void OfflineButtonOnClick();                               // explains what the flag means
  void CloseExplanation();

  void Awake() override;
  void Update() override;

  FIELDS(corner, offlineFlagButton, badge, shadow, label, iconBackground, icon, explanationPopup, message)
  ACTIONS(OfflineButtonOnClick, CloseExplanation)

 private:
  bool isWanted = false;  // true after Show, even if the scene doesn't allow the flag; always false without accounts

  Tween FadeTo(float opacity);
  void SetVisibleImmediately(bool shown);
};
